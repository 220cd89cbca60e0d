import { setPageLanguage } from '../../platform/pageLanguage';
import type zhHansCn from '../../resource/texts/zhHansCn';
import start from '../../resource/texts/zhHansCn/start';
import { type Texts, Translator } from './Translator';

const DEFAULT_LOCALE = 'zh-Hans-CN';
const CHINESE_LOCALES = [DEFAULT_LOCALE, 'zh-Hant-CN', 'zh-Hant-TW'];

const zhHantCn = () => import('../../resource/texts/zhHantCn');

const TABLES: Record<string, () => Promise<{ default: Texts }>> = {
  'zh-Hant-CN': zhHantCn,
  'zh-Hant-TW': zhHantCn,
  en: () => import('../../resource/texts/en'),
  th: () => import('../../resource/texts/th'),
  ru: () => import('../../resource/texts/ru'),
  ja: () => import('../../resource/texts/ja'),
  ka: () => import('../../resource/texts/ka'),
  es: () => import('../../resource/texts/es'),
};

export const i18n = new Translator(DEFAULT_LOCALE, start);

/** Tables that name texts have this type; a key that the texts lack doesn't compile. */
export type TextKey = keyof typeof zhHansCn;

export const t = (key: TextKey, params?: Record<string, unknown>) => i18n.t(key, params);

export function isChineseLocale() {
  return CHINESE_LOCALES.includes(i18n.locale);
}

/** A language whose texts can't be loaded leaves the current one in force. */
export async function updateLanguage(code: string, translator = i18n) {
  try {
    // With its texts at hand a language holds at once.
    if (Object.hasOwn(TABLES, code) && !translator.has(code)) {
      translator.store({ [code]: (await TABLES[code]()).default });
    }
    translator.locale = code;
    if (translator === i18n) setPageLanguage(code);
  } catch (error) {
    console.warn(`The texts of "${code}" can't be loaded`, error);
  }
}
