import type { ListParams } from '../../../components/list/ListBaseStore';
import { AccountsTypes } from '../../AccountsTypes';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../../PayTypes';

const isNothing = (value: unknown) =>
  value === undefined ||
  value === null ||
  value === '' ||
  value === false ||
  String(value) === '-1' ||
  (Array.isArray(value) && !value.length);

/** Under what an online payment stands in a bill once its wallet is known. */
const paidBy = (wallet: number) => UN_PAY_ONLINE_TYPEID + (PayTypes[wallet] ?? 0);

const WALLETS: Record<string, number> = {
  alipay: paidBy(AccountsTypes.ALIPAY),
  wechat: paidBy(AccountsTypes.WECHAT),
};

/** Choices that stand for other fields than their own. */
// biome-ignore lint/suspicious/noExplicitAny: the panel's values have the shapes of their kinds
const SPECIAL: Record<string, (value: any) => ListParams> = {
  shape: (days) => ({ proDateGte: days?.start, proDateLte: days?.end }),
  createDate: (times) => ({ createdDateGte: times?.start, createdDateLte: times?.end }),
  flag: (isInvalid) => ({ flag: isInvalid ? -1 : 1 }),
  // -1 is a state here: the payment failed.
  onlinePayFlagIn: (states = []) => (states.length ? { onlinePayFlagIn: states.join() } : {}),
  onlinePay: (wallets = []) =>
    wallets.length ? { onlinePay: wallets.map((name: string) => WALLETS[name]).join() } : {},
  wallets: (asked = []) => {
    if (asked.length > 1) return { hasOnlinePay: '1' };
    return Object.fromEntries(asked.map((field: string) => [field, '1']));
  },
  billKind: ([kind] = []) => {
    if (!kind) return {};
    return kind === 'return' ? { totalNumLt: 0 } : { totalNumGt: 0 };
  },
  /** Each choice is a field and its value: "isSale_1". */
  bizType: (choices = []) => Object.fromEntries(choices.map((choice: string) => choice.split('_'))),
  shopId: (shopId) => (shopId === undefined ? {} : { shopId }),
};

/** What the filter panel's values ask of the server. */
export function filterRequest(values: Record<string, unknown>): ListParams {
  const parts = Object.entries(values).map(([key, value]) => {
    if (SPECIAL[key]) return SPECIAL[key](value ?? undefined);
    if (isNothing(value)) return {};
    return { [key]: Array.isArray(value) ? value.join() : value };
  });
  return Object.assign({}, ...parts);
}
