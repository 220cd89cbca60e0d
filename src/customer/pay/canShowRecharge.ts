import { DateUtl } from '../../core/numbers/DateUtl';

/** Whether a recharge can be shown as a poster: it brought something, and its day has come. */
export const canShowRecharge = (money: number, proDate: string) =>
  money > 0 && DateUtl.dateStr(proDate) <= DateUtl.currentDate();
