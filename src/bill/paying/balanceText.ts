import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { BillCustomer } from '../editor/BillCustomer';

function shown(amount: unknown) {
  if (!PermissionSvc.hasGeneralPermission(Generals.customerBalance)) {
    return stores.commonStore.curMoneySymbol + HIDDEN;
  }
  const money = Number(amount) || 0;
  return money < 0 ? `${t('customerOwes')} ${moneyText(-money)}` : moneyText(money);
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
