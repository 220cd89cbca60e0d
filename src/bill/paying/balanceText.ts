import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText, withCurrency } from '../../core/texts/moneyText';
import { freeBalance } from '../../customer/heldMoney';
import type { BillCustomer } from '../editor/BillCustomer';

function shown(amount: unknown, kind = '', missing = kind + t('customerOwes')) {
  if (!PermissionSvc.hasGeneralPermission(Generals.customerBalance)) {
    return kind + withCurrency(HIDDEN);
  }
  const money = Number(amount) || 0;
  return money < 0 ? `${missing} ${moneyText(-money)}` : kind + moneyText(money);
}

/** So much, or so much of each kind. */
export function balanceFigures(amount: unknown, giftBalance: unknown, isSplit: boolean) {
  if (amount === undefined) return t('notKnown');
  if (!isSplit) return shown(amount);
  const gift = shown(giftBalance, t('giftAmount'), t('giftOverspent'));
  return `${shown(amount, t('principal'))}/${gift}`;
}

/** What the customer has beside his orders' deposits, or owes; on request with his gift money beside it. */
export function balanceText(customer: BillCustomer, isSplit: boolean) {
  const { name, balance, giftBalance } = customer;
  const free = balance === undefined ? undefined : freeBalance(customer);
  return `${name}, ${balanceFigures(free, giftBalance, isSplit)}`;
}

/** The same of what he recharged. */
export function storedBalanceText({ storedBalance, giftBalance }: BillCustomer, isSplit: boolean) {
  return balanceFigures(storedBalance, giftBalance, isSplit);
}
