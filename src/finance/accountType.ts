import { AccountsTypes } from '../bill/AccountsTypes';

const CARD_KIND = 13;
const WALLET_KIND = 14;
const ONLINE_PAY_KIND = 15;
const MALL_KIND = 16;

/** The account that online payments run through, whatever its channel. */
export const isOnlinePayAccount = (acctType: number) => Number(acctType) === ONLINE_PAY_KIND;

/** The channel of a money account; none for an online-pay account of an unknown channel. */
export function getAccountType(acctType: number, chanId: number): number | undefined {
  const channel = Number(chanId);
  switch (Number(acctType)) {
    case CARD_KIND:
      return AccountsTypes.CARD;
    case WALLET_KIND:
      if (channel === AccountsTypes.ALIPAY || channel === AccountsTypes.WECHAT) return channel;
      return AccountsTypes.CASH;
    case ONLINE_PAY_KIND:
      if (channel === AccountsTypes.ONLINE_PAY || channel === AccountsTypes.ONLINE_PAY_MS) {
        return channel;
      }
      return undefined;
    case MALL_KIND:
      return AccountsTypes.MALL;
    default:
      return AccountsTypes.CASH;
  }
}
