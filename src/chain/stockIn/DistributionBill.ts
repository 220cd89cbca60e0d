import type { BillFullPayWay } from '../../bill/details/BillFullRecord';
import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';
import type { SupplierMoney } from '../../purchase/SupplierPayment';

/** How a bill was taken in that its sender has changed since. */
interface FormerStockIn {
  proDate?: string;
  rem?: string;
  ownerId?: number;
  vxCaption?: { ownerId?: string };
  payways?: BillFullPayWay[];
  /** What it did to the shop's balance with the supplier; below 0 that much of it is owed. */
  balance?: number;
}

/** What the head office or the linked wholesaler has sent to the shop, or takes back. */
export interface DistributionBill extends SupplierMoney {
  distBillId: number;
  billNo: string;
  distBillVer: number;
  chainUniCode: string;
  chainOrgId: number;
  upUniCode: string;
  upUnitId: number;
  /** The purchase that was made of it. */
  purBillId?: number;
  /** Below 0 when the bill takes goods back; absent for who may not see it. */
  totalMoney?: number;
  totalNum: number;
  favorMoney?: number;
  otherCost?: number;
  proDate: string;
  updatedDate?: string;
  rem?: string;
  orgName?: string;
  suppId?: number;
  /** 1: changed since it was taken in. */
  changedFlag?: number;
  /** 1: in stock as it is. */
  doneFlag?: number;
  /** 1: its sender has taken it back, though it is in stock. */
  withdrawnFlag?: number;
  former?: FormerStockIn;
  vxCaption?: { suppId?: string };
}

/** What one style is sold for, as "stdprice1" and so on. */
export interface SpuPrices extends Record<string, number | undefined> {
  chainSpuId: number;
}

export interface DistributionLine {
  id: number;
  dresCode: string;
  dresName: string;
  num: number;
  price: number;
  money: number;
  chainSpuId: number;
  chainSkuId?: number;
  /** The shop's own goods that it is bound to. */
  tenantSpuId?: number;
  color?: string;
  colorId?: number;
  size?: string;
  sizeId?: number;
  barcode?: string;
  isPublic?: number;
  useUpBarcode?: number;
  vxDocCaptions?: { docId?: PictureVariants };
  [salePrice: `stdprice${number}`]: number | undefined;
}

/** What its sender takes back isn't sold any more: it needs no price. */
export const comesIn = ({ num }: DistributionLine) => num > 0;

/** A style whose code the shop uses for goods of its own. */
export interface RepeatedStyle {
  chainSpuId: number;
  dresCode: string;
  dresName: string;
  /** The shop's goods. */
  tenantSpuId: number;
  name: string;
  /** What these are sold for. */
  prices?: Record<string, number | undefined>;
}

/** What becomes of it: it is the same as the shop's, or gets another code. */
export type CodeChoice = { type: 'bind'; tenantSpuId: number } | { type: 'new'; code: string };

/** By their codes. */
export type CodeStrategy = Record<string, CodeChoice>;

export type DistributionSums = Record<
  'salesNum' | 'backNum' | 'salesMoney' | 'backMoney' | 'totalNum',
  number
>;

export class ChainDistBillDetailItem {
  main?: DistributionBill & Partial<DistributionSums> = undefined;
  details: DistributionLine[] = [];
  payways: BillFullPayWay[] = [];
  prices: SpuPrices[] = [];
  codeRepeatMap?: Record<string, RepeatedStyle> = undefined;
}

export interface ChainSupplier {
  suppId: number;
  suppName?: string;
}

/** By these the server knows a bill. */
export const keysOf = (bill: DistributionBill) => {
  const { distBillId, chainUniCode, chainOrgId, upUniCode, upUnitId } = bill;
  return { distBillId, chainUniCode, chainOrgId, upUniCode, upUnitId };
};
