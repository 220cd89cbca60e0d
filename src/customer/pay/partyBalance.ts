import { balanceFigures } from '../../bill/paying/balanceText';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { bracketed } from '../../core/texts/punctuation';
import { balanceInWords } from '../balanceFigure';
import { customerMoneyInWords } from '../customerMoney';
import { freeBalance } from '../heldMoney';
import { TargetType } from '../TargetType';
import type { CustomerPayStore } from './CustomerPayStore';

/** What stands between the shop and the party, for who may see it. */
export function partyBalance({
  kind,
  balanceInfo,
}: Pick<CustomerPayStore, 'kind' | 'balanceInfo'>) {
  if (!balanceInfo) return '';
  const { balance = 0, storedBalance, giftBalance, orderRestMoney } = balanceInfo;
  if (kind === 'pay') return balanceInWords(balance, TargetType.supplier);
  if (kind === 'receipt') return customerMoneyInWords(balanceInfo);
  const { keepsDebtApart } = stores.commonStore;
  const own = keepsDebtApart ? storedBalance : freeBalance(balanceInfo);
  const text = balanceFigures(own, giftBalance, giftBalance !== undefined);
  const deposits = keepsDebtApart ? 0 : Number(orderRestMoney) || 0;
  const isShown = deposits > 0 && PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  return isShown ? text + bracketed(t('depositsOfOrders', { money: moneyText(deposits) })) : text;
}
