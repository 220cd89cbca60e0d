import { t } from '../../core/i18n';
import { billKind } from '../billKinds';
import type { PayAccounts } from '../payment/PayAccounts';
import type { CoreBillEditorStore } from './CoreBillEditorStore';

function balanceText({ balance, isReturn, isOrder, billType }: CoreBillEditorStore) {
  if (isReturn && balance > 0) return [`${t('takenFromBalance')} ${balance}`];
  if (isReturn) return balance < 0 ? [`${t('balanceReturn')} ${-balance}`] : [];
  if (balance > 0) return [`${t('chargeMoney')} ${balance}`];
  const { debtTitle = 'balancePaying' } = billKind(billType);
  // Nobody owes for goods that he hasn't got yet.
  if (balance < 0 && isOrder) return [`${t('toBePaid')} ${-balance}`];
  return balance < 0 ? [`${t(debtTitle)} ${-balance}`] : [];
}

/** What stands on the accounts, and what is left or too much. */
export const payTexts = (bill: CoreBillEditorStore, { filled, otherWays }: PayAccounts) => [
  ...filled.map(({ account, value }) => `${account.name} ${value}`),
  ...otherWays.map(({ vxCaption, money }) => `${vxCaption?.accountId} ${Math.abs(money)}`),
  ...balanceText(bill),
];
