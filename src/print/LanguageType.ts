/** The language of a printout. */
export const LanguageType = {
  ZH: 'zh',
  ZH_TW: 'zh-TW',
  EN: 'EN',
  KO: 'ko',
  TH: 'th',
  RU: 'ru',
} as const;

export type LanguageType = (typeof LanguageType)[keyof typeof LanguageType];

/** Nobody can ask every print server for the last three: who reads them asks for English. */
export type PaperLanguage = LanguageType | 'es' | 'ja' | 'ka';
