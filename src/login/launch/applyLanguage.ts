import { updateLanguage } from '../../core/texts/i18n';
import { NetClient } from '../../net/NetClient';

/** The translator's locales by the server's names of the languages. */
export const LOCALES: Record<string, string> = {
  'zh-tw': 'zh-Hant-CN',
  'zh-cn': 'zh-Hans-CN',
  en: 'en',
  th: 'th',
  ru: 'ru',
  ja: 'ja',
  es: 'es',
  ka: 'ka',
};

/** From now on screens and server speak this language. */
export async function applyLanguage(language: string) {
  NetClient.setCommonParams({ language });
  await updateLanguage(LOCALES[language]);
}
