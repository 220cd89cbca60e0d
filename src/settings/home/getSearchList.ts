import { highlightPieces } from '../../components/form/highlightPieces';
import type { TextPiece } from '../../core/texts/foundPieces';
import { t } from '../../core/texts/i18n';
import { searchable } from '../../core/texts/searchable';
import { offeredSettings } from '../openSetting';
import type { SettingsConfigItem } from '../settingsConfigs';

export interface SettingSearchResult {
  data: SettingsConfigItem;
  /** By how many of its words it was found. */
  p: number;
  title: TextPiece[];
}

const normal = (text: string) => searchable(text).trim();

/** The words by which a setting is found. Its name is one of them. */
const wordsOf = ({ title, keywords }: SettingsConfigItem) => [
  normal(t(title)),
  ...(keywords ? t(keywords).split(' ').map(searchable) : []),
];

/** The words of a setting that somebody has typed, or begun to type; of its name any part will do. */
const foundWords = (item: SettingsConfigItem, typed: string) =>
  wordsOf(item).filter(
    (word, place) =>
      typed.includes(word) || (place === 0 ? word.includes(typed) : word.startsWith(typed)),
  );

/** The settings named by what was typed, the best first; nothing without a search. */
export function getSearchList(keyword?: string): SettingSearchResult[] | null {
  if (!keyword) return null;
  const typed = normal(keyword);
  if (!typed) return [];
  return offeredSettings()
    .map((data) => {
      const titles = [data.title, data.screenTitle].flatMap((key) => (key ? [t(key)] : []));
      const words = foundWords(data, typed);
      const title = highlightPieces(titles.join('-'), words.join(' '), [typed]);
      return { data, p: words.length, title };
    })
    .filter(({ p }) => p > 0)
    .sort((a, b) => b.p - a.p);
}
