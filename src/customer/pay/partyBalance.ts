import { storedBalanceText } from '../../bill/paying/balanceText';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyText } from '../../core/texts/moneyText';
import type { CustomerPayStore } from './CustomerPayStore';

/** What stands between the shop and the party, for who may see it. */
export function partyBalance({ kind, balanceInfo }: CustomerPayStore) {
  if (!balanceInfo) return '';
  const { balance = 0, storedBalance, giftBalance } = balanceInfo;
  if (kind === 'pay') {
    const isVisible = PermissionSvc.hasGeneralPermission(Generals.providerBalance);
    return isVisible ? moneyText(Number(balance) || 0) : HIDDEN;
  }
  // Debts are paid here, whatever was recharged besides.
  const own = kind === 'recharge' && stores.commonStore.keepsDebtApart ? storedBalance : balance;
  const isSplit = kind === 'recharge' && giftBalance !== undefined;
  return storedBalanceText({ storedBalance: own, giftBalance } as never, isSplit);
}
