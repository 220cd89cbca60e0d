/*
 * Finds the loader for a filter's options by the filter's key, and brings staff, providers, goods
 * classes and dictionary items into one shape of title and key. Search text, limit and offset are
 * handed through to the query, so paging is up to the caller.
 */
import { DictSvc } from '../../db/DictSvc';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import { StaffQuery } from '../../db/StaffQuery';
import type { SlideFilterOption } from './SlideFilterItem';

type Source = (searchToken: string, limit: number, offset: number) => Promise<SlideFilterOption[]>;

/**
 * A row without a name gets an empty title, as the other loaders do it, so that a title is text in
 * each case.
 */
const staff: Source = async (searchToken, limit, offset) =>
  (await StaffQuery.getFormerToo(searchToken, limit, offset)).map((item) => ({
    title: item.userName ?? '',
    key: item.id,
  }));

const providers: Source = async (searchToken, limit, offset) =>
  (await ProviderQuery.getProviderItems(searchToken, limit, offset)).map((item) => ({
    title: item.name ?? '',
    key: item.id,
  }));

const goodsClasses: Source = async (searchToken, limit, offset) =>
  (await GoodsClassQuery.getGoodsClassItems(searchToken, limit, offset)).map((item) => ({
    title: item.name ?? '',
    key: item.id,
  }));

const sources: Record<string, Source> = {
  class: goodsClasses,
  ownerId: staff,
  createdBy: staff,
  deliver: staff,
  suppId: providers,
  provider: providers,
  compId: providers,
};

/** Where the values of a filter lie on the device, if they do. */
export function valuesOf(key: string): Source | undefined {
  // The dictionary is asked first, so a key it knows never reaches `sources`. A key that neither
  // knows gives undefined, which callers must handle.
  const dictKey = DictSvc.getDictTypeByKey(key);
  if (!dictKey) return sources[key];
  return async (searchToken, limit, offset) =>
    (await DictSvc.getItemsWithSearchToken(dictKey, searchToken, limit, offset)).map((item) => ({
      title: item.codeName ?? '',
      key: item.codeValue ?? '',
    }));
}
