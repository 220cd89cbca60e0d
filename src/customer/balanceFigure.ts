import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { HIDDEN } from '../core/texts/hidden';
import { type TextKey, t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import type { TargetType } from './TargetType';

const PARTIES = {
  customer: { right: Generals.customerBalance, debt: 'customerOwes', credit: 'balance' },
  supplier: { right: Generals.providerBalance, debt: 'oweSupplier', credit: 'paidAhead' },
} as const;

/** What stands between the shop and a party; the title says who owes whom. */
export function balanceFigure(
  balance: unknown,
  party: TargetType,
): { title: TextKey; value: string } {
  const { right, debt, credit } = PARTIES[party];
  if (!PermissionSvc.hasGeneralPermission(right)) return { title: 'balance', value: HIDDEN };
  const money = Number(balance) || 0;
  const title = money < 0 ? debt : money > 0 ? credit : 'balance';
  return { title, value: moneyText(Math.abs(money)) };
}

/** The same where something else is the title. */
export function balanceInWords(balance: unknown, party: TargetType) {
  const { title, value } = balanceFigure(balance, party);
  return title === 'balance' ? value : `${t(title)} ${value}`;
}
