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
