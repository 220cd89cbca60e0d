import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import type { BillResult } from '../editor/BillResult';
import { billInfo } from './billInfo';
import { moneyInfo } from './moneyInfo';

/** How money went between the shop and somebody, and what is left between them. */
export const paymentInfo = (data: BillResult, balance: TextKey = 'balance') => [
  billInfo(t('payway'), data.payway),
  ...(data.favorMoney ? [moneyInfo(t('letOff'), data.favorMoney)] : []),
  ...(data.balance ? [billInfo(t(balance), data.balance)] : []),
  ...(data.owed === undefined ? [] : [moneyInfo(t('stillOwed'), data.owed)]),
  billInfo(t('businessTime'), DateUtl.dateText(data.date)),
];
