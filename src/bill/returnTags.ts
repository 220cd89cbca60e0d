import { BillRecordType } from './BillRecordType';
import { BillType } from './BillType';
import type { BillFullMain } from './details/BillFullRecord';
import type { FooterTag } from './history/BillHistoryRow';

const RETURN: FooterTag = { content: 'returnBill', tone: 'orange', status: 'normal' };
const REFUNDED: FooterTag = { content: 'isRefund', tone: 'info', status: 'normal' };

/** The `returnFlag` of a sale whose goods all came back. */
export const NOTHING_LEFT = 2;
/** From here on down the money of a scan payment went back, or is on its way. */
const GOING_BACK = -2;

type Head = 'srcType' | 'totalMoney' | 'totalNum' | 'returnFlag' | 'onlinePayFlag';
type Returned = Partial<Pick<BillFullMain, Head>>;

/** Whether a bill brings back what another one sold or bought. What a collection lets off has come back from nobody. */
export const isReturn = (billType: string, { srcType, totalMoney, totalNum }: Returned) =>
  billType === BillType.SALE
    ? srcType === BillRecordType.SaleReturnBill ||
      (srcType !== BillRecordType.CollectionBill && Number(totalMoney) < 0)
    : Number(totalNum) < 0;

/** Tells a return, and a sale that was undone by returns, from all others. */
export function returnTags(billType: string, bill: Returned): FooterTag[] {
  if (isReturn(billType, bill)) return [RETURN];
  // A scan payment has a tag of its own for that.
  const isSaid = Number(bill.onlinePayFlag) <= GOING_BACK;
  return bill.returnFlag === NOTHING_LEFT && !isSaid ? [REFUNDED] : [];
}
