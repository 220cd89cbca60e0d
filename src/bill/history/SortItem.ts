import type { TextKey } from '../../core/texts/i18n';

export const SortStatus = { ascending: 1, descending: 2 } as const;

/** One order in which a list can stand. Exactly one of a list is enabled. */
export interface SortItem {
  /** The field by which the server orders. */
  key: string;
  title: TextKey;
  status: 1 | 2;
  enable: boolean;
}

/** The orders of a list, of which the first holds until the user chooses. */
export const sortItems = (...items: [key: string, title: TextKey][]): SortItem[] =>
  items.map(([key, title], index) => ({
    key,
    title,
    status: SortStatus.descending,
    enable: index === 0,
  }));

/** Another order begins with the greatest; the same one turns round. */
export const withSortChosen = (items: readonly SortItem[], key: string): SortItem[] =>
  items.map((item) => {
    if (item.key !== key) return { ...item, enable: false };
    const turns = item.enable && item.status === SortStatus.descending;
    return {
      ...item,
      enable: true,
      status: turns ? SortStatus.ascending : SortStatus.descending,
    };
  });

export function orderByOf(items: readonly SortItem[]) {
  const chosen = items.find(({ enable }) => enable) ?? items[0];
  const order = `${chosen.key} ${chosen.status === SortStatus.ascending ? 'asc' : 'desc'}`;
  return chosen.key === 'billNo' ? order : `${order},billNo desc`;
}
