import { plus } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { payWayName } from '../payWayName';
import type { SaleFormPayWay } from '../saleForm';
import { isSentByHand } from './refundAccounts';
import { withoutChange } from './withoutChange';

export interface PaidBill {
  payways?: readonly (SaleFormPayWay & { vxCaption?: Record<string, string> })[];
  /** Paid less due. */
  balance?: number;
  compId?: number;
  /** What the deposit of its order paid. */
  prepaid?: number;
  /** What of its money, or of its goods that came back, was taken off older debts. */
  offDebtMoney?: number;
  /** What the earlier bills had left that were settled with it: below 0 their debts. */
  verified?: number;
  /** The parcel that was ordered for its goods. */
  logisNo?: string;
}

/** What is left of the money that a bill had brought, or cost. */
function paidWays({ payways = [], balance = 0, compId }: PaidBill, isPurchase: boolean) {
  // What somebody unknown paid too much he got back at once.
  const change = compId || isPurchase ? 0 : Math.max(0, balance);
  return withoutChange(payways, change).filter(
    ({ payFlag, money }) => Number(payFlag) === 1 && money,
  );
}

/** What its customer gets back only once somebody sends it to him. */
export function moneyToSend(bill: PaidBill, isPurchase = false) {
  const sent = isPurchase ? [] : paidWays(bill, isPurchase).filter(isSentByHand);
  const money = plus(0, ...sent.map((way) => way.money));
  return money > 0 ? [t('sendMoneyBack', { money: moneyText(money) })] : [];
}

/** What its order has again once it is cancelled, so that nobody pays it out. */
export const depositBack = ({ prepaid }: PaidBill) =>
  prepaid ? [t('depositBackAtOrder', { money: moneyText(prepaid) })] : [];

/** What is owed again once it is cancelled. */
function debtBack({ offDebtMoney = 0, verified = 0 }: PaidBill) {
  const money = plus(offDebtMoney, Math.max(0, -verified));
  return money ? [`${t('scanStillOwed')} ${moneyText(money)}`] : [];
}

/**
 * Asks before a bill is cancelled, and says which money has to change hands again, and that the carrier
 * still comes for its parcel. For a purchase the shop had paid.
 */
export function cancelQuestion(question: TextKey, bill: PaidBill, isPurchase = false): string {
  const lines = paidWays(bill, isPurchase).map((way) => {
    const isGiven = way.money > 0 !== isPurchase;
    const money = moneyText(Math.abs(way.money));
    return t(isGiven ? 'givesMoneyBack' : 'getsMoneyBack', { way: payWayName(way), money });
  });
  const parcel = bill.logisNo ? [t('parcelStaysOrdered', { no: bill.logisNo })] : [];
  const sent = moneyToSend(bill, isPurchase);
  return [t(question), ...lines, ...debtBack(bill), ...depositBack(bill), ...sent, ...parcel].join(
    '\n',
  );
}
