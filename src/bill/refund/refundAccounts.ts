import { AccountIconType } from '../../components/icons/AccountIcons';
import { AccountsTypes } from '../AccountsTypes';
import { PayTypes } from '../PayTypes';
import { isOnline } from '../payment/onlineWays';

/** Codes of the ways to pay. */
export const PayTypeValues = {
  CASH: 1,
  ALIPAY: 2,
  CARD: 4,
  STORED: 16,
  WECHAT: 256,
  ONLINE_PAY: 16384,
  STORED_BONUS: 33554432,
} as const;

/** Money on these accounts was only noted down: the shop sends it back itself. */
const { ALIPAY, WECHAT, CARD } = PayTypeValues;
export const isSentByHand = (way: { typeId?: unknown; tallyType?: unknown }) =>
  !isOnline(way) && [ALIPAY, WECHAT, CARD].some((type) => type === Number(way.typeId));

/** Channels of accounts, and two for what the shop keeps for the customer. */
export const RefundAccountsTypes = {
  ...AccountsTypes,
  STORED_PAY: 9991,
  STORED_BONUS: 9992,
} as const;

export const RefundPayTypes: Record<number, number | undefined> = {
  ...PayTypes,
  [RefundAccountsTypes.STORED_PAY]: PayTypeValues.STORED,
  [RefundAccountsTypes.STORED_BONUS]: PayTypeValues.STORED_BONUS,
};

const ICONS: Record<number, AccountIconType | undefined> = {
  [RefundAccountsTypes.CASH]: AccountIconType.Cash,
  [RefundAccountsTypes.ALIPAY]: AccountIconType.Alipay,
  [RefundAccountsTypes.WECHAT]: AccountIconType.Wechat,
  [RefundAccountsTypes.CARD]: AccountIconType.Card,
  [RefundAccountsTypes.STORED_PAY]: AccountIconType.Stored,
  [RefundAccountsTypes.STORED_BONUS]: AccountIconType.StoredBonus,
};

export const refundIcon = (chanId: number) => ICONS[chanId] ?? AccountIconType.OnlinePay;
