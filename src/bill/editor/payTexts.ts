import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { billKind } from '../billKinds';
import type { PayAccounts } from '../payment/PayAccounts';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

type PaidBill = Pick<CoreBillEditorStore, 'balance' | 'isReturn' | 'isOrder' | 'billType'>;

function balanceText({ balance, isReturn, isOrder, billType }: PaidBill) {
  if (isReturn && balance > 0) return [`${t('takenFromBalance')} ${moneyText(balance)}`];
  if (isReturn) return balance < 0 ? [`${t('balanceReturn')} ${moneyText(-balance)}`] : [];
  if (balance > 0) return [`${t('chargeMoney')} ${moneyText(balance)}`];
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
  ...balanceText(bill),
];
