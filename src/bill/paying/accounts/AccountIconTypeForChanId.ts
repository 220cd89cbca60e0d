import { AccountIconType } from '../../../components/icons/AccountIcons';
import { AccountsTypes } from '../../AccountsTypes';

/** Channels under which stored money is given back. */
const STORED = 9991;
const STORED_GIFT = 9992;

const ICONS: Record<number, AccountIconType> = {
  [AccountsTypes.CASH]: AccountIconType.Cash,
  [AccountsTypes.ALIPAY]: AccountIconType.Alipay,
  [AccountsTypes.WECHAT]: AccountIconType.Wechat,
  [AccountsTypes.ONLINE_PAY]: AccountIconType.OnlinePay,
  [AccountsTypes.ONLINE_PAY_MS]: AccountIconType.OnlinePay,
  [AccountsTypes.MALL]: AccountIconType.MicroMall,
  [AccountsTypes.CARD]: AccountIconType.Card,
  [STORED]: AccountIconType.Stored,
  [STORED_GIFT]: AccountIconType.StoredBonus,
};

/** The icon of a money account by its channel. */
export const AccountIconTypeForChanId = (chanId: number | string): AccountIconType =>
  ICONS[Number(chanId)] ?? AccountIconType.All;
