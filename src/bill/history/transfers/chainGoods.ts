import type { ShopBillLine } from './ShopBill';

/** A line as a chain may send it, with names of its own for the goods. */
interface ChainLine extends ShopBillLine {
  spuId?: number;
  spuCode?: string;
  spuName?: string;
}

/** A bill of a chain whose goods have the names that they have on every other bill. */
export const withChainGoods = <Bill extends { details?: ShopBillLine[] }>(bill: Bill): Bill => ({
  ...bill,
  details: bill.details?.map(({ spuId, spuCode, spuName, ...line }: ChainLine) => ({
    ...line,
    tenantSpuId: line.tenantSpuId || spuId,
    dresCode: line.dresCode || spuCode,
    dresName: line.dresName || spuName,
  })),
});
