import { DictSvc } from '../../db/DictSvc';
import type { GoodsItem } from '../../db/GoodsItem';
import type { DictItem } from '../../db/tables/DictItem';

/** A colour or a size of a style. */
export interface ColorSizeItem {
  ID: number;
  name: string;
  /** Its group. */
  parentID: number;
}

/** Goods that come in one size only have no entry for it. */
const ONLY_SIZE: ColorSizeItem = { ID: 0, name: '', parentID: 0 };

const toItem = ({ codeValue, codeName, parentCode }: DictItem): ColorSizeItem => ({
  ID: codeValue,
  name: codeName,
  parentID: parentCode,
});

/** The entries that a style names, in the order of the dictionary. */
function named(entries: DictItem[], codes: string) {
  const wanted = new Set(codes.split(','));
  return entries.filter(({ codeValue }) => wanted.has(String(codeValue))).map(toItem);
}

export async function loadColorSizes({ colorIDs, sizeIDs }: GoodsItem) {
  const [colors, sizes] = await Promise.all([
    DictSvc.getAllColorItemsWithCache(),
    DictSvc.getAllSizeItemsWithCache(),
  ]);
  return {
    colors: named(colors, colorIDs),
    sizes: sizeIDs ? named(sizes, sizeIDs) : [ONLY_SIZE],
  };
}
