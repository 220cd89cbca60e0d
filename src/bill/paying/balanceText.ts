import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { BillCustomer } from '../editor/BillCustomer';

function shown(amount: unknown) {
  const isVisible = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  const { curMoneySymbol } = stores.commonStore;
  // No line ends behind a minus.
  return isVisible
    ? moneyText(Number(amount) || 0).replace('-', '-\u2060')
    : curMoneySymbol + HIDDEN;
}

/** So much, or so much of each kind. */
export function balanceFigures(amount: unknown, giftBalance: unknown, isSplit: boolean) {
  if (amount === undefined) return t('notKnown');
  if (!isSplit) return shown(amount);
  return `${t('principal')}${shown(amount)}/${t('giftAmount')}${shown(giftBalance)}`;
}

/** What the customer has to his credit, on request with his gift money beside it. */
export function balanceText({ name, balance, giftBalance }: BillCustomer, isSplit: boolean) {
  return `${name}, ${balanceFigures(balance, giftBalance, isSplit)}`;
}

/** The same of what he recharged. */
export function storedBalanceText({ storedBalance, giftBalance }: BillCustomer, isSplit: boolean) {
  return balanceFigures(storedBalance, giftBalance, isSplit);
}
