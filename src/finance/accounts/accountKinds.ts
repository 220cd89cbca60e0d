import { AccountsTypes } from '../../bill/AccountsTypes';
import type { TextKey } from '../../core/texts/i18n';
import type { Account } from '../accountApi';

interface AccountKind {
  title: TextKey;
  acctType: number;
  chanId: number;
}

/** What a new account can be, in the order in which it is offered. */
export const ACCOUNT_KINDS: readonly AccountKind[] = [
  { title: 'cash', acctType: 12, chanId: AccountsTypes.CASH },
  { title: 'alipay', acctType: 14, chanId: AccountsTypes.ALIPAY },
  { title: 'wechat', acctType: 14, chanId: AccountsTypes.WECHAT },
  { title: 'bankAccount', acctType: 13, chanId: AccountsTypes.CARD },
];

const KINDS_BY_HAND = ACCOUNT_KINDS.map(({ acctType }) => acctType);

/** Online payments and the mall fill their accounts by themselves; nobody chooses these. */
export const isFilledByHand = ({ acctType }: Pick<Account, 'acctType'>) =>
  KINDS_BY_HAND.includes(Number(acctType));
