import type { TextKey } from '../../core/i18n';

/** The states of a scan payment in the order of their sums. */
const payStates: [payFlag: number, title: TextKey][] = [
  [1, 'paySuccess'],
  [0, 'inPaying'],
  [-1, 'onlinePayFailed'],
  [-3, 'refuning'],
  [-2, 'isRefund'],
  [-4, 'refundFailed'],
];

export const placeOf = (payFlag?: number) => {
  const place = payStates.findIndex(([state]) => state === Number(payFlag));
  return place < 0 ? payStates.length : place;
};

export const stateOf = (payFlag?: number): TextKey =>
  payStates[placeOf(payFlag)]?.[1] ?? 'unknownState';
