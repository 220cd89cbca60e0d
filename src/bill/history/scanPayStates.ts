import type { StatusTone } from '../../components/list/StatusTag';
import type { TextKey } from '../../core/texts/i18n';
import type { FooterTag } from './BillHistoryRow';

/** The states of a scan payment in the order of their sums. */
const payStates: [payFlag: number, title: TextKey, tone: StatusTone][] = [
  [1, 'paySuccess', 'success'],
  [0, 'inPaying', 'warning'],
  [-1, 'onlinePayFailed', 'error'],
  [-3, 'refunding', 'warning'],
  [-2, 'isRefund', 'info'],
  [-4, 'refundFailed', 'error'],
];

export const placeOf = (payFlag?: number) => {
  const place = payStates.findIndex(([state]) => state === Number(payFlag));
  return place < 0 ? payStates.length : place;
};

export const stateOf = (payFlag?: number): TextKey =>
  payStates[placeOf(payFlag)]?.[1] ?? 'unknownState';

/** The same as a tag of the bill. */
export const payTag = (payFlag?: number): FooterTag => ({
  content: stateOf(payFlag),
  tone: payStates[placeOf(payFlag)]?.[2] ?? 'default',
  status: 'normal',
});
