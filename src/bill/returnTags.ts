import { BillRecordType } from './BillRecordType';
import { BillType } from './BillType';
import type { BillFullMain } from './details/BillFullRecord';
import type { FooterTag } from './history/BillHistoryRow';

const RETURN: FooterTag = { content: 'returnBill', tone: 'orange', status: 'normal' };
const EXCHANGE: FooterTag = { content: 'exchangeBill', tone: 'orange', status: 'normal' };
const ALL_CAME_BACK: FooterTag = { content: 'allCameBack', tone: 'info', status: 'normal' };

/** The `returnFlag` of a sale whose goods all came back. */
export const NOTHING_LEFT = 2;
/** From here on down the money of a scan payment went back, or is on its way. */
const GOING_BACK = -2;

type Head =
  'srcType' | 'totalMoney' | 'totalNum' | 'salesNum' | 'backNum' | 'returnFlag' | 'onlinePayFlag';
type Returned = Partial<Pick<BillFullMain, Head>>;

/** Whether a bill brings back what another one sold or bought. What a collection lets off has come back from nobody. */
export const isReturn = (billType: string, { srcType, totalMoney, totalNum }: Returned) =>
  billType === BillType.SALE
    ? srcType === BillRecordType.SaleReturnBill ||
      (srcType !== BillRecordType.CollectionBill && Number(totalMoney) < 0)
    : Number(totalNum) < 0;

/** Whether a sale has goods that went out and others that came back. Not every server says it in a list. */
export const isExchange = ({ salesNum, backNum }: Pick<Returned, 'salesNum' | 'backNum'>) =>
  Number(salesNum) > 0 && Number(backNum) < 0;

/** Tells a return, an exchange, and a sale that was undone by returns from all others. */
export function returnTags(billType: string, bill: Returned): FooterTag[] {
  const wentBothWays = billType === BillType.SALE && isExchange(bill);
  if (!wentBothWays && isReturn(billType, bill)) return [RETURN];
  // A scan payment has a tag of its own for that.
  const isSaid = Number(bill.onlinePayFlag) <= GOING_BACK;
  return [
    ...(wentBothWays ? [EXCHANGE] : []),
    ...(bill.returnFlag === NOTHING_LEFT && !isSaid ? [ALL_CAME_BACK] : []),
  ];
}
