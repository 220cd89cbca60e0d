import { operation, type Rows } from '../../net/operation';

/** Pieces that came in and went out, and what they changed. */
export interface MovedSum {
  inNum: number;
  outNum: number;
  num: number;
}

interface Goods {
  tenantSpuId: number;
  name: string;
  code: string;
  docId?: string;
  /** The words by which they were found. */
  matchedTokens?: string[];
}

interface Sku extends Goods {
  colorId?: number;
  sizeId?: number;
  /** The shop has a name where several are asked about, and each has rows of its own. */
  vxCaption?: { colorId?: string; sizeId?: string; shopId?: string };
}

/** Where pieces are. */
interface StockFigures {
  stockNum: number;
  puringNum: number;
  orderNum: number;
  movingNum: number;
  /** Held back by a platform that only some businesses work with. */
  occupyNum?: number;
}

interface ShopStock extends StockFigures {
  shopId: number;
  shopName: string;
}

/** A style or one of its colours and sizes, with its shops where there are several. */
export interface StockRow extends Sku, StockFigures {
  shopInvNums?: ShopStock[];
}

/** Goods of which there are fewer or more than there should be. */
export interface WarnedGoods extends Sku {
  stockNum: number;
  lower: number;
  upper: number;
  diffNum: number;
}

/** By what the goods of the shop are put together. */
export type PropertyField = 'classId' | 'colorId' | 'sizeId' | 'suppId' | 'brandId' | 'season';

/** Money isn't there for who may not see it. It stands there twice: under its name in a sort, too. */
export interface PropertyFigures {
  stockNum: number;
  salesNum: number;
  stockMoney?: number;
  invCost?: number;
  salesValue?: number;
  invSalesCost?: number;
}

/** One value of a property; of classes those below it are rows of their own. */
export interface PropertyRow extends PropertyFigures, Partial<Record<PropertyField, number>> {
  level?: number;
  subRows?: PropertyRow[];
  vxCaption?: Partial<Record<PropertyField, string>>;
}

export interface PropertyInShop extends PropertyFigures {
  shopId: number;
  vxCaption?: { shopId?: string };
}

/** What one bill did to the stock of some goods. */
export interface Movement extends Goods {
  billId: number;
  /** The kind of its record. */
  kind?: string;
  billNo?: string;
  bizType: number;
  bizDate: string;
  shopId: number;
  num: number;
  /** What the shop had of them after it. */
  remainNum?: number;
  /** Its colours and sizes, such as "黑色 M". */
  specs?: { name: string; num: number; remainNum?: number }[];
  vxCaption?: { shopId?: string; bizType?: string };
}

interface Flow extends Rows<Movement, MovedSum> {
  sumByDay?: (MovedSum & { bizDate: string })[];
}

/** What the shops have, where it came from and where it went. */
export const StockSvc = {
  ofStyles: operation<Rows<StockRow>>('vx-inv-stat-spuInvNumList'),
  ofSkus: operation<Rows<StockRow>>('vx-inv-stat-skuInvNumList'),
  warnings: operation<Rows<WarnedGoods>>('vx-inv-stat-warnList'),
  byProperty: operation<Rows<PropertyRow>>('vx-inv-stat-propList'),
  byPropertyInShops: operation<Rows<PropertyInShop>>('vx-inv-stat-propShops'),
  flow: operation<Flow>('vx-inv-stat-flowList'),
};
