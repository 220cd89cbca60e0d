import { storedBalanceText } from '../../bill/paying/balanceText';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { bracketed } from '../../core/texts/punctuation';
import { balanceInWords } from '../balanceFigure';
import { customerMoneyInWords } from '../customerMoney';
import { TargetType } from '../TargetType';
import type { CustomerPayStore } from './CustomerPayStore';

/** What stands between the shop and the party, for who may see it. */
export function partyBalance({
  kind,
  balanceInfo,
}: Pick<CustomerPayStore, 'kind' | 'balanceInfo'>) {
  if (!balanceInfo) return '';
  const { balance = 0, storedBalance, giftBalance } = balanceInfo;
  if (kind === 'pay') return balanceInWords(balance, TargetType.supplier);
  if (kind === 'receipt') return customerMoneyInWords(balanceInfo);
  const own = kind === 'recharge' && stores.commonStore.keepsDebtApart ? storedBalance : balance;
  const isSplit = kind === 'recharge' && giftBalance !== undefined;
  const text = storedBalanceText({ storedBalance: own, giftBalance } as never, isSplit);
  const deposits = own === balance ? Number(balanceInfo.orderRestMoney) || 0 : 0;
  const isShown = deposits > 0 && PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  return isShown ? text + bracketed(t('depositsInBalance', { money: moneyText(deposits) })) : text;
}
