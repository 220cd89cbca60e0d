import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { partyPage } from '../../customer/partyPage';
import { readArrears } from '../../customer/readArrears';
import { seesPartyMoney } from '../../customer/seesPartyMoney';
import { TargetType } from '../../customer/TargetType';
import { seesBalances } from '../../finance/accounts/balanceText';
import { readCash } from '../../finance/accounts/readCash';
import { reportMoney } from '../reportMoney';
import type { SumItem } from './MarketSumStore';

const KEYS = ['cashNow', 'customersOweNow', 'owedToSuppliersNow'] as const;

type Key = (typeof KEYS)[number];

/** Each figure that is known. */
export type MoneyNow = Partial<Record<Key, number>>;

interface Figure {
  /** Who may open the page behind it. */
  right: string;
  isSeen: () => boolean;
  read: () => Promise<number | undefined>;
  /** The page behind it has what belongs to the own shop alone, not to all. */
  isOfOwnShop: () => boolean;
  page: () => string;
  params: object;
}

const debts = (type: TargetType) => ({
  isSeen: () => seesPartyMoney(type),
  read: () => readArrears(type),
  page: partyPage,
  params: { kind: type, start: 'oweMost' },
});

const FIGURES: Record<Key, Figure> = {
  cashNow: {
    right: Features.accounts.query,
    isSeen: seesBalances,
    read: readCash,
    isOfOwnShop: () => true,
    page: () => 'MyAccountScreen',
    params: {},
  },
  customersOweNow: {
    ...debts(TargetType.customer),
    right: Features.customer.query,
    isOfOwnShop: () => stores.commonStore.clientSearchDiffbyShop,
  },
  owedToSuppliersNow: {
    ...debts(TargetType.supplier),
    right: Features.provider.query,
    isOfOwnShop: () => stores.commonStore.suppSearchDiffByShop,
  },
};

const seenKeys = () =>
  KEYS.filter((key) => PermissionSvc.hasPermission(FIGURES[key].right) && FIGURES[key].isSeen());

/** The report is complete without those that can't be read. */
export async function readMoneyNow(): Promise<MoneyNow> {
  const read = seenKeys().map(async (key) => [
    key,
    await FIGURES[key].read().catch(() => undefined),
  ]);
  return Object.fromEntries(await Promise.all(read));
}

/** What is in the till and what is owed now, whichever days are shown. Each figure stands beside those of the same shops. */
export const moneyNow = (
  { isOwn, isAll }: { isOwn: boolean; isAll: boolean },
  known: MoneyNow = {},
): SumItem[] =>
  seenKeys()
    .filter((key) => (FIGURES[key].isOfOwnShop() ? isOwn : isAll))
    .map((key) => {
      const { page, params } = FIGURES[key];
      const money = known[key];
      return {
        key,
        title: t(key),
        value: money === undefined ? UNKNOWN_SUM : reportMoney(money),
        disable: false,
        actionParam: { target: page(), payload: () => params },
      };
    });
