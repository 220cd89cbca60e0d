import type { HighlightPiece } from '../../components/form/highlightPieces';
import { t } from '../../core/texts/i18n';
import { offeredSettings } from '../openSetting';
import type { SettingsConfigItem } from '../settingsConfigs';

export interface SettingSearchResult {
  data: SettingsConfigItem;
  /** How many of its words were typed. */
  p: number;
  title: HighlightPiece[];
}

const normal = (text: string) => text.trim().toLowerCase();

/** The words by which a setting is found. Its name is one of them. */
const wordsOf = ({ title, keywords }: SettingsConfigItem) => [
  normal(t(title)),
  ...t(keywords).split(' '),
];

/** How many words of a setting stand in what was typed. */
export function settingScore(item: SettingsConfigItem, typed: string): number {
  const text = normal(typed);
  return wordsOf(item).filter((word) => text.includes(word)).length;
}

/** The settings named by what was typed, the best first; nothing without a search. */
export function getSearchList(keyword?: string): SettingSearchResult[] | null {
  if (!keyword) return null;
  const typed = normal(keyword);
  return offeredSettings()
    .map((data) => {
      const titles = [data.title, data.screenTitle].flatMap((key) => (key ? [t(key)] : []));
      const title = [...titles.join('-')].map((value) => ({
        value,
        highLight: typed.includes(value),
      }));
      return { data, p: settingScore(data, typed), title };
    })
    .filter(({ p }) => p > 0)
    .sort((a, b) => b.p - a.p);
}
