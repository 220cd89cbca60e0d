import { isChineseLocale } from './i18n';

/** What a name of so many Chinese characters takes where people write with letters. */
export const longestName = (characters: number) =>
  isChineseLocale() ? characters : characters * 3;
