import { minus } from '../core/numbers/DecimalMath';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import { HIDDEN } from '../core/texts/hidden';
import { type TextKey, t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { listed } from '../core/texts/punctuation';

type Amount = number | string;

/** As the server and bills have it. */
interface Held {
  balance?: Amount;
  storedBalance?: Amount;
  giftBalance?: Amount;
  orderRestMoney?: Amount;
}

const numberIn = (amount?: Amount) => Number(amount) || 0;

/** What a customer has beside the deposits of his orders, which pay for their goods alone; below 0 what he owes. */
export const freeBalance = ({ balance, orderRestMoney }: Held) =>
  minus(numberIn(balance), numberIn(orderRestMoney));

/**
 * What a customer has or owes, in the same words and sums wherever he is shown. His gift money stands beside it, or
 * what he spent of it before its goods came back, and so does what he recharged where the shop keeps that apart.
 */
export function customerMoney(held: Held): { title: TextKey; value: string }[] {
  if (!PermissionSvc.hasGeneralPermission(Generals.customerBalance)) {
    return [{ title: 'balance', value: HIDDEN }];
  }
  if (held.balance === undefined) return [{ title: 'balance', value: t('notKnown') }];
  const free = freeBalance(held);
  const stored = stores.commonStore.keepsDebtApart ? numberIn(held.storedBalance) : 0;
  const gift = numberIn(held.giftBalance);
  const own = numberIn(held.orderRestMoney) > 0 ? 'availableBalance' : 'balance';
  return [
    { title: free < 0 ? 'customerOwes' : own, value: moneyText(Math.abs(free)) },
    ...(stored ? [{ title: 'rechargeBalance' as const, value: moneyText(stored) }] : []),
    ...(gift
      ? [{ title: gift < 0 ? 'giftOverspent' : '赠金', value: moneyText(Math.abs(gift)) } as const]
      : []),
  ];
}

/** The same in a row that is called his balance. */
export const customerMoneyInWords = (held: Held) =>
  listed(
    customerMoney(held).map(({ title, value }) =>
      title === 'balance' ? value : `${t(title)} ${value}`,
    ),
  );
