import { updateLanguage } from '../../core/i18n';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';

const LOCALES: Record<string, string> = {
  'zh-tw': 'zh-Hant-CN',
  'zh-cn': 'zh-Hans-CN',
  en: 'en',
  th: 'th',
  ru: 'ru',
  ja: 'ja',
  es: 'es',
  ka: 'ka',
};

async function loadLanguage(ownerId?: number): Promise<string | undefined> {
  const { data } = await NetClient.post('/api.do', {
    apiKey: 'vx-config-param-getParamVal',
    ownerKind: '13',
    domainKind: 'personal',
    code: 'user_language',
    ownerId,
  });
  return data?.val;
}

/** Switches to the language that the user has chosen; calendars follow the translator. */
export async function getCusLanguage() {
  const userId = stores.userStore.user?.userId;
  const language = await loadLanguage(userId).catch(() => 'zh-cn');
  if (!language || !Object.hasOwn(LOCALES, language)) return;
  if (stores.userStore.user?.userId !== userId) return;
  await updateLanguage(LOCALES[language]);
  NetClient.setCommonParams({ language });
}
