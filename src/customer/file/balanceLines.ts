import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { CustomerFigures } from '../CustomerFigures';
import { freeBalance } from '../heldMoney';

/** Of what a customer's balance consists, where debts or gift money are kept apart. */
export function balanceLines(balances: CustomerFigures, keepsDebtApart: boolean) {
  const { storedBalance = 0, giftBalance } = balances;
  const balance = freeBalance(balances);
  const hasGift = giftBalance !== undefined && giftBalance !== null;
  const lines: [title: TextKey, ifMissing: TextKey, isShown: boolean, money: number][] = [
    ['loanBalance', 'customerOwes', keepsDebtApart, balance],
    ['rechargeBalance', 'customerOwes', keepsDebtApart && !hasGift, storedBalance],
    ['principal', 'customerOwes', hasGift, keepsDebtApart ? storedBalance : balance],
    ['giftAmount', 'giftOverspent', hasGift, giftBalance ?? 0],
  ];
  const isSeen = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  return lines
    .filter(([, , isShown]) => isShown)
    .map(([title, ifMissing, , money]) => ({
      title: t(isSeen && money < 0 ? ifMissing : title),
      value: isSeen ? moneyText(Math.abs(money)) : HIDDEN,
    }));
}
