import { searchable } from '../../core/texts/searchable';
import { findCustomers as customersFor } from '../../customer/customerProviderLookup';
import { DbSvc } from '../../db/DbSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { getSearchList } from '../../settings/home/getSearchList';
import type { SettingsConfigItem } from '../../settings/settingsConfigs';
import type { ChainReport } from '../../statistics/diary/chainReports';
import { type FunctionItem, functionNames } from './functions/FunctionItem';
import { getFunctionItems } from './functions/getFunctionItems';

/** Without a term nothing is found. */
const finder =
  <Item>(find: (term: string, limit: number) => Item[] | Promise<Item[]>) =>
  async (term: string, limit: number) =>
    term ? find(term, limit) : [];

/** Whoever types right after the start waits for the shop's file. */
const finderInFile = <Item>(find: (term: string, limit: number) => Promise<Item[]>) =>
  finder(async (term, limit) => {
    await DbSvc.getInstance().ready();
    return find(term, limit);
  });

/** The goods with this barcode come first; the list may name their style again. */
export const findGoods = finderInFile<GoodsItem>(async (term, limit) => {
  const [scanned, styles] = await Promise.all([
    GoodsSvc.fetchGoodsItemWithBarcode(term),
    GoodsSvc.fetchSPUGoodsItemsWithParams({ limit, filterStr: term, offset: 0 }),
  ]);
  return (scanned ? [scanned, ...styles] : styles).slice(0, limit);
});

export const findCustomers = finderInFile(customersFor);

export const findProviders = finderInFile((term, limit) =>
  ProviderQuery.getProviderItems(term, limit),
);

/** What is known without the file is looked through while that one is read. */
const finderMeanwhile = <Item>(find: (term: string, limit: number) => Item[]) =>
  finder(async (term, limit) => {
    await new Promise((resolve) => setTimeout(resolve));
    return find(term, limit);
  });

export const findSettings = finderMeanwhile<SettingsConfigItem>((term, limit) =>
  (getSearchList(term) ?? []).slice(0, limit).map(({ data }) => data),
);

/** Any part of its name will do; of its other words, the beginning of each. */
function isCalled(item: FunctionItem, typed: string) {
  const [title, ...others] = functionNames(item);
  const name = searchable(title);
  const words = others.join(' ').split(' ').map(searchable);
  return typed
    .trim()
    .split(/\s+/)
    .map(searchable)
    .every((term) => name.includes(term) || words.some((word) => word.startsWith(term)));
}

export const findFunctions = (
  typed: string,
  most: number,
  chainReports: readonly ChainReport[] = [],
) =>
  finderMeanwhile<FunctionItem>((term, limit) =>
    getFunctionItems(chainReports)
      .filter((item) => isCalled(item, term))
      .slice(0, limit),
  )(typed, most);
