import { minus, plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { billKind } from '../billKinds';
import type { PayAccounts } from '../payment/PayAccounts';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

type PaidBill = Pick<
  CoreBillEditorStore,
  'balance' | 'otherDebt' | 'creditMoney' | 'isReturn' | 'isOrder' | 'billType'
>;

/** What was paid in advance pays what the accounts leave open. */
function creditText({ balance, creditMoney }: PaidBill) {
  const paid = Math.min(creditMoney, Math.max(0, -balance));
  return paid ? [`${t('payFromCredit')} ${moneyText(paid)}`] : [];
}

function balanceText(bill: PaidBill) {
  const { balance: left, otherDebt, creditMoney, isReturn, isOrder, billType } = bill;
  const balance = left < 0 ? Math.min(0, plus(left, creditMoney)) : left;
  if (isReturn && balance > 0) return [`${t('takenFromBalance')} ${moneyText(balance)}`];
  if (isReturn) return balance < 0 ? [`${t('balanceReturn')} ${moneyText(-balance)}`] : [];
  if (balance > 0) {
    const repaid = Math.min(balance, -otherDebt);
    const kept = minus(balance, repaid);
    return [
      ...(repaid ? [`${t('oldDebtPaid')} ${moneyText(repaid)}`] : []),
      ...(kept ? [`${t('chargeMoney')} ${moneyText(kept)}`] : []),
    ];
  }
  const { debtTitle = 'balancePaying' } = billKind(billType);
  // Nobody owes for goods that he hasn't got yet.
  if (balance < 0 && isOrder) return [`${t('toBePaid')} ${moneyText(-balance)}`];
  return balance < 0 ? [`${t(debtTitle)} ${moneyText(-balance)}`] : [];
}

/** What stands on the accounts, and what is left or too much. */
export const payTexts = (
  bill: PaidBill,
  { filled, otherWays }: Pick<PayAccounts, 'filled' | 'otherWays'>,
) => [
  ...filled.map(({ account, value }) => `${account.name} ${moneyText(Number(value))}`),
  ...otherWays.map(
    ({ vxCaption, money }) => `${vxCaption?.accountId} ${moneyText(Math.abs(money))}`,
  ),
  ...creditText(bill),
  ...balanceText(bill),
];
