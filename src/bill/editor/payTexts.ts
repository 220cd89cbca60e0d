import { minus, plus } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { billKind } from '../billKinds';
import type { BillPayment } from '../payment/BillPayment';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

type PaidBill = Pick<
  CoreBillEditorStore,
  | 'balance'
  | 'otherDebt'
  | 'endedDebt'
  | 'creditMoney'
  | 'creditTitle'
  | 'isReturn'
  | 'isOrder'
  | 'billType'
> &
  Partial<Pick<CoreBillEditorStore, 'customer'>>;

/** What isn't given back of a return lies on its customer's balance. A supplier, or who isn't known, has it still to come. */
export const staysOnBalance = ({ customer, billType }: Pick<PaidBill, 'customer' | 'billType'>) =>
  Boolean(customer && billKind(billType).isSold);

const said = (title: TextKey, money: number) => (money ? [`${t(title)} ${moneyText(money)}`] : []);

/** What is paid beyond what is due: it repays an old debt first. */
export function surplusTexts(money: number, debt: number) {
  const repaid = Math.min(money, debt);
  return [...said('oldDebtPaid', repaid), ...said('chargeMoney', minus(money, repaid))];
}

/** What nobody gives back of a return: less is owed at once, and the rest is still to come. */
export function refundTexts(
  open: number,
  bill: Pick<PaidBill, 'otherDebt' | 'endedDebt' | 'customer' | 'billType'>,
) {
  const { otherDebt, endedDebt } = bill;
  const offDebt = Math.min(open, -otherDebt);
  return [
    ...said('neverPaidOfReturn', plus(endedDebt, offDebt)),
    ...said(staysOnBalance(bill) ? 'chargeMoney' : 'balanceReturn', minus(open, offDebt)),
  ];
}

/** What goes back beside the goods' own money, or what of that nobody gives. */
export const returnTexts = (balance: number, bill: Parameters<typeof refundTexts>[1]) => [
  ...said('takenFromBalance', Math.max(0, balance)),
  ...refundTexts(Math.max(0, -balance), bill),
];

/** What was paid in advance pays what the accounts leave open. */
function creditText({ balance, creditMoney, creditTitle }: PaidBill) {
  return said(creditTitle, Math.min(creditMoney, Math.max(0, -balance)));
}

function balanceText(bill: PaidBill) {
  const { balance: left, otherDebt, creditMoney, isReturn, isOrder, billType } = bill;
  const balance = left < 0 ? Math.min(0, plus(left, creditMoney)) : left;
  if (isReturn) return returnTexts(balance, bill);
  if (balance > 0) return surplusTexts(balance, -otherDebt);
  // Nobody owes for goods that he hasn't got yet.
  return said(isOrder ? 'toBePaid' : (billKind(billType).debtTitle ?? 'balancePaying'), -balance);
}

/** What stands on the accounts, and what is left or too much. */
export const payTexts = (
  bill: PaidBill,
  { filled, otherWays }: Pick<BillPayment, 'filled' | 'otherWays'>,
) => [
  ...filled.map(({ account, value }) => `${account.name} ${moneyText(Number(value))}`),
  ...otherWays.map(
    ({ vxCaption, money }) => `${vxCaption?.accountId} ${moneyText(Math.abs(money))}`,
  ),
  ...creditText(bill),
  ...balanceText(bill),
];
