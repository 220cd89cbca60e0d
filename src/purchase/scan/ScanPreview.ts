import { plus, times } from '../../core/numbers/DecimalMath';
import type { GoodsDetail, Prices } from '../../goods/editor/GoodsDetail';
import type { PropertyChoice } from '../../goods/editor/goodsProperties';
import type { ConflictType } from '../../goods/editor/ScanStorageTypes';
import type { SupplierMoney } from '../SupplierPayment';

/** Pieces of one colour and size. Those that go back are below 0. */
export interface SkuRow {
  colorId: number;
  color: string;
  /** -1 where it couldn't be read. */
  sizeId: number;
  size: string;
  num: number;
  /** Absent for who may not see what goods cost. */
  price?: number;
  money?: number;
  barcode?: string;
  /** Tells rows of the same colour and size apart. */
  index: number | string;
}

/** Season, fabric and lining. */
export type SupplierProp = 'season' | 'liningId' | 'inmaterial';

/** A style as the supplier's bill has it, beside what the shop has of it already. */
export interface StyleRecord extends Prices {
  spuOrigId: number;
  spuOrigDocId?: string;
  providerStyleCode: string;
  providerStyleName: string;
  isStrictMatch?: number;
  /** The same goods in the shop, or others that have the code. */
  localTenantSpuId?: number;
  localDresCode?: string;
  localStdPrice?: number;
  localSpuDto?: Partial<Pick<GoodsDetail, 'spuCommonDto' | 'spuExtraDto' | 'spuProps'>>;
  /** Only of the same goods. */
  tenantSpuId?: number;
  dresName?: string;
  docId?: string;
  /** What the supplier says of his goods, in the shop's codes. */
  supplierProps?: Partial<Record<SupplierProp, PropertyChoice>>;
  tagPrice?: number;
  /** The sale price that was read on a photographed ticket. */
  aiStdPrice?: number | string;
  num?: number;
  money?: number;
  colorSizeDetails: SkuRow[];
}

/** A supplier's bill, or a ticket that was read, before it is in stock. */
export interface ScanPreview extends SupplierMoney {
  /** "2" for goods that the supplier hasn't sent yet. */
  type?: string;
  /** The shop's own supplier who sent it, if it knows him. */
  compId?: number | '';
  ocrTicketId?: number;
  /** Counts the supplier's changes of his bill. */
  billVer?: number;
  favorMoney?: number;
  otherCost?: number;
  details: StyleRecord[];
}

/** What stands in the way of a style. */
export interface Conflict {
  type: ConflictType;
  msg: string;
  handled?: boolean;
}

/** Goods of the shop into which the pieces of a style go. */
export interface BoundGoods {
  tenantSpuId: number;
  name: string;
  code: string;
  docId?: string;
}

/** Goods of the shop that have a code already, and for how much they are sold, if that is known. */
export interface Namesake {
  id?: number;
  code?: string;
  price?: number;
}

/** What the user has changed of a style, by the names that the server has for it. */
export interface StyleEdit extends Prices {
  code?: string;
  name?: string;
  /** Whose code was typed. */
  namesake?: Namesake;
  dresName?: string;
  /** The goods that the editor saved for it. */
  goodsId?: number;
  tagPrice?: number;
  /** Prices that changed by themselves, and that nobody has looked at yet. */
  priceHasUpdate?: boolean;
  detailPriceHasUpdate?: boolean;
  userSavePrice?: boolean;
  userCommonCalDefaultPrice?: boolean;
  /** The sale prices that somebody typed here, or that a profit rate made. */
  decidedPrices?: readonly string[];
  /** Its own rows, in place of those of the bill. */
  colorSizeFromScanPreviewMap?: ReadonlyMap<string, SkuRow>;
  /** How many there are of a merged style, if somebody said so. */
  mergedQuantity?: number;
  docIds?: string[];
}

/** Colour and size of goods that come without. */
export const UNIFORM = { colorId: 1, sizeId: 8 };

export const genSKUKey = (spuOrigId: number | string, { colorId, sizeId, index }: SkuRow) =>
  [spuOrigId, colorId, sizeId, index].join('_');

const moneyOf = (num: number, price?: number) =>
  price === undefined ? undefined : times(num, price);

/** The row with another number or price. */
export function changedRow(row: SkuRow, change: Partial<Pick<SkuRow, 'num' | 'price'>>): SkuRow {
  const next = { ...row, ...change };
  return { ...next, money: moneyOf(next.num, next.price) };
}

export const numOf = (rows: readonly SkuRow[]) => plus(0, ...rows.map(({ num }) => num));

export const sumOf = (rows: readonly SkuRow[]) => plus(0, ...rows.map(({ money = 0 }) => money));

/** The preview as the list works with it: each row has its place, and an order takes nothing back. */
export function preparedPreview(given: ScanPreview, isOrder: boolean): ScanPreview {
  const details = (given.details ?? []).flatMap((style) => {
    const rows = style.colorSizeDetails
      .map((row, index) => ({ ...changedRow(row, {}), index }))
      .filter(({ num }) => !isOrder || num > 0);
    return rows.length ? [{ ...style, colorSizeDetails: rows }] : [];
  });
  return { ...given, details };
}
