import { isChineseLocale } from './i18n';
import { nameLimit } from './nameLimit';

/** What a field takes for a name of so many Chinese characters. */
export const longestName = (characters: number) =>
  isChineseLocale() ? characters : nameLimit('', characters);
