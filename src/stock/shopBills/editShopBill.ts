import type { ChainTransfer, ShopBillLine, Transfer } from '../../bill/history/transfers/ShopBill';
import type { OtherShop } from './ShopBillStore';

const DELETED = -1;

interface Particulars {
  otherShop: OtherShop;
  ownerId?: number;
  proDate: string;
}

/** A saved bill as it was, with its lines. */
export type SavedShopBill = Partial<Transfer & ChainTransfer> & { lines?: ShopBillLine[] };

const skuOf = ({ tenantSpuId, colorId, sizeId }: ShopBillLine) => ({
  tenantSpuId,
  colorId,
  sizeId,
});

/** A saved bill as its editor takes it up. It keeps its prices. */
export const toEdit = (
  bill: Pick<Transfer, 'id' | 'ver' | 'billNo' | 'outBillNo' | 'shopId' | 'rem'>,
  lines: readonly ShopBillLine[],
  particulars: Particulars,
) => ({
  main: {
    id: bill.id,
    ver: bill.ver,
    shopId: bill.shopId,
    rem: bill.rem,
    compId: 0,
    billNo: bill.billNo ?? bill.outBillNo,
    ...particulars,
    saved: { ...bill, lines },
  },
  details: lines.map((line) => ({
    ...skuOf(line),
    num: line.commitNum ?? line.num,
    rem: line.rem,
    unit: line.unit,
    ...(line.price !== undefined && { price: line.price, realPrice: line.price }),
  })),
});

/** The goods of a saved bill for another one: at today's prices, and for nobody yet. */
export const toCopy = (lines: readonly ShopBillLine[]) => ({
  main: { isFromCopy: true },
  details: lines
    .filter(({ shopSpuFlag }) => shopSpuFlag !== DELETED)
    .map((line) => ({ ...skuOf(line), num: line.commitNum ?? line.num, unit: line.unit })),
});
