/*
 * Turns the records of a business into one flat list of signed movements, above 0 for pieces that
 * came to a shop and below 0 for those that left. Each kind of record picks its day, shop and
 * sign, and a common helper drops services and brings the lines into one shape. Adding up num over
 * a selection therefore gives what lies there, which worthOf uses to count and price the stock.
 */
import { minus, times } from '../../../src/core/numbers/DecimalMath';
import type { Rec } from '../../core/records/record';
import type { Sku } from '../../stock/openGoods';
import type { Papers } from './papers';
import { sumOf } from './sums';

const SENT = 1;
const RECEIVED = 2;
/**
 * The same number as RECEIVED, but a state of check plans and not of transfers.
 */
const PROCESSED = 2;

/** Pieces that came to a shop, or left it. */
export interface Pieces extends Sku {
  record: Rec;
  /**
   * Compared as text with the day of the papers, which is why a createdDate is cut to its first 10
   * characters.
   */
  day: string;
  shopId: number;
  num: number;
}

type TransferLine = Sku & { commitNum: number };

/** All that ever came to the shops of a business and left them. */
export function goodsMoved(papers: Papers): Pieces[] {
  // Services are sold on the same bills as goods but never lie in a shop, so their lines must not
  // change any stock.
  const services = new Set(
    papers
      .every('dres_style')
      .filter(({ servFlag }) => servFlag === 1)
      .map(({ id }) => id),
  );
  // The sign comes from numOf alone. A missing colour or size becomes 0, so such pieces still have
  // a complete key.
  const moved = <One extends Sku>(
    record: Rec,
    day: string,
    shopId: number,
    lines: One[],
    numOf: (line: One) => number,
  ) =>
    lines
      .filter(({ tenantSpuId }) => !services.has(tenantSpuId))
      .map((line) => ({
        record,
        day,
        shopId,
        tenantSpuId: line.tenantSpuId,
        colorId: Number(line.colorId) || 0,
        sizeId: Number(line.sizeId) || 0,
        num: numOf(line),
      }));
  // Transfer lines hold a plain count: 5 pieces are -5 for the shop that sends and 5 for the one
  // that receives.
  const sent = ({ commitNum }: TransferLine) => -commitNum;
  const received = ({ commitNum }: TransferLine) => commitNum;
  return [
    ...papers
      .inForce('sale')
      .flatMap((bill) =>
        moved(bill, bill.proDate, bill.shopId, papers.linesOf(bill), ({ num }) => -num),
      ),
    ...papers
      .inForce('purchase')
      .flatMap((bill) =>
        moved(bill, bill.proDate, bill.shopId, papers.linesOf(bill), ({ num }) => num),
      ),
    ...papers.every('transfer').flatMap((bill) => {
      // A transfer under way has left one shop and reached none; once received it gives two
      // movements, each on its own day. Without a receivedDate the day of the transfer stands for
      // both.
      const { flag, bizDate, shopId, otherShopId, billDetails, receivedDate = bizDate } = bill;
      return [
        ...(flag === SENT || flag === RECEIVED
          ? moved(bill, bizDate, shopId, billDetails, sent)
          : []),
        ...(flag === RECEIVED ? moved(bill, receivedDate, otherShopId, billDetails, received) : []),
      ];
    }),
    // Between two businesses each has a record of its own.
    ...papers.inForce('chainTransfer').flatMap((bill) => {
      // The sender's record gives only what left and the receiver's only what arrived, so neither
      // movement is counted twice.
      const { side, inOutFlag, bizDate, outShopId, inShopId, billDetails } = bill;
      const { receivedDate = bizDate } = bill;
      if (side !== 'in') return moved(bill, bizDate, outShopId, billDetails, sent);
      return inOutFlag === RECEIVED
        ? moved(bill, receivedDate, inShopId, billDetails, received)
        : [];
    }),
    ...papers
      .every('checkPlan')
      .filter(({ flag }) => flag === PROCESSED)
      .flatMap((plan) =>
        moved(plan, plan.bizDate, plan.shopId, papers.counted(plan), ({ diffNum }) => diffNum),
      ),
    ...papers
      .every('stockAdjust')
      .flatMap((one) =>
        moved(
          one,
          one.createdDate.slice(0, 10),
          one.shopId,
          one.details as (TransferLine & { beforeAdjustNum: number })[],
          (line) => minus(line.commitNum, line.beforeAdjustNum),
        ),
      ),
    ...papers
      .every('seasonalMove')
      .flatMap((one) =>
        papers
          .booked(one, 'stock')
          .flatMap(({ a, b, c, d, num }) =>
            moved(one, one.proDate, a, [{ tenantSpuId: b, colorId: c, sizeId: d }], () => num),
          ),
      ),
  ];
}

/** The pieces of goods in use, and what they would cost today. `former` says which were or weren't on another day. */
export function worthOf(pieces: Pieces[], papers: Papers, former = new Map<number, number>()) {
  const styles = new Map(papers.every('dres_style').map((style) => [style.id, style]));
  // Holds only prices that are set, so a missing one falls back to the style's. The joined key
  // must be built as in price().
  const own = new Map(
    papers
      .every('dres_shop_sku')
      .filter(({ purPrice }) => purPrice !== undefined)
      .map((sku) => [[sku.tenantSpuId, sku.colorId, sku.sizeId].join(), sku.purPrice]),
  );
  // A flag in `former` wins over the style's present one. Goods known to neither are left out.
  const inUse = pieces.filter(
    ({ tenantSpuId: id }) => (former.get(id) ?? styles.get(id)?.flag) === 1,
  );
  // With priceBySku, an own price of 8 beats the style's 10; without it the 10 counts. No usable
  // price at all gives 0.
  const price = ({ tenantSpuId, colorId, sizeId }: Pieces) => {
    const style = styles.get(tenantSpuId);
    const ownPrice = own.get([tenantSpuId, colorId, sizeId].join());
    return Number((style?.priceBySku ? ownPrice : undefined) ?? style?.purPrice) || 0;
  };
  // Movements are priced with their sign: 5 in and 2 out at 8 make 40 - 16 = 24, the worth of the
  // 3 left.
  return {
    num: sumOf(inUse, ({ num }) => num),
    money: sumOf(inUse, (one) => times(one.num, price(one))),
  };
}
