import { DictMemoryCache } from './DictMemoryCache';
import { DictSvc } from './DictSvc';
import type { DictItem } from './tables/DictItem';

interface Specs {
  colorId?: number;
  sizeId?: number;
}

function orderIn(...lists: DictItem[][]) {
  const [colorPlace, sizePlace] = lists.map((entries) => {
    const places = new Map(entries.map(({ codeValue }, place) => [Number(codeValue), place]));
    return (code = 0) => places.get(code) ?? places.size;
  });
  return (a: Specs, b: Specs) =>
    colorPlace(a.colorId) - colorPlace(b.colorId) || sizePlace(a.sizeId) - sizePlace(b.sizeId);
}

/** Sorts by colour and size in the order of the shop's lists; what these lack comes last. */
export const specOrder = async () =>
  orderIn(
    ...(await Promise.all([
      DictSvc.getAllColorItemsWithCache(),
      DictSvc.getAllSizeItemsWithCache(),
    ])),
  );

/** The same at once, for pages that open from the editor of goods, which has read the lists. */
export const knownSpecOrder = () =>
  orderIn(DictMemoryCache.getData('colors') ?? [], DictMemoryCache.getData('sizes') ?? []);
