import { FilterBarModel, type FilterOption } from '../../components/filter/FilterBarModel';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';

/** An order in which a list of customers or suppliers can stand. */
interface PartyOrder {
  key: string;
  title: TextKey;
  rule: { orderBy: string; orderByDesc: boolean; nextBirthdayGte?: string };
  /** Only of customers. */
  isOfCustomers?: boolean;
  /** Only where the shop gives points. */
  isOfPoints?: boolean;
}

/** What such a list can be opened for. */
export type PartyStart = 'oweMost' | 'recentBirthdays';

const order = (orderBy: string, orderByDesc: boolean) => ({ orderBy, orderByDesc });

/** The home page counts who has his birthday until then. */
const SOON_DAYS = 7;

const ORDERS: readonly PartyOrder[] = [
  { key: '1', title: 'default', rule: order('updatedDate', true) },
  { key: '2', title: 'oweMost', rule: order('balance', false) },
  { key: '3', title: 'balanceMost', rule: order('balance', true) },
  {
    key: '4',
    title: 'scoreMost',
    rule: order('score', true),
    isOfCustomers: true,
    isOfPoints: true,
  },
  {
    key: '5',
    title: 'scoreLeast',
    rule: order('score', false),
    isOfCustomers: true,
    isOfPoints: true,
  },
  {
    key: '6',
    title: 'recentBirthdays',
    get rule() {
      const [nextBirthdayGte, nextBirthdayLte] = [
        DateUtl.currentDate(),
        DateUtl.daysAgo(-SOON_DAYS),
      ];
      return { ...order('updatedDate', true), nextBirthdayGte, nextBirthdayLte };
    },
    isOfCustomers: true,
  },
];

/** An item of the filter bar, whose first option stands for no restriction. */
export function barItem(key: string, displayName: string, dataSource: FilterOption[]) {
  const [{ key: defaultKey }] = dataSource;
  const item = { key, type: 'one', displayName, dataSource, defaultKey };
  return Object.assign(new FilterBarModel(), item, { currentSelectedKey: defaultKey });
}

/** The key of the option that restricts nothing. */
const ALL = '-1';

/** Customers' ranks come from the device's own tables. */
export async function rankOptions(): Promise<FilterOption[]> {
  const ranks = await DictSvc.getVipRankItems();
  return ranks.map(({ codeValue, codeName }) => ({ key: codeValue, displayName: codeName }));
}

/** The choice of a rank; one is chosen already where a page was opened for it. */
export function rankItem(options: FilterOption[], chosen: FilterOption['key'] = ALL) {
  const all = { key: ALL, displayName: t('allRanks') };
  const item = barItem('rank', t('vipRank'), [all, ...options]);
  const known = options.find(({ key }) => String(key) === String(chosen));
  return Object.assign(item, {
    currentSelectedKey: chosen,
    ...(known && { displayName: known.displayName }),
  });
}

export function smartItem(key: string, isOfCustomers: boolean, start?: PartyStart) {
  const orders = ORDERS.filter(
    (one) =>
      (isOfCustomers || !one.isOfCustomers) && (stores.commonStore.useScore || !one.isOfPoints),
  );
  const options = orders.map((one) => ({
    key: one.key,
    displayName: t(one.title),
    rule: one.rule,
  }));
  const item = barItem(key, t('smartOrder'), options);
  const chosen = orders.find(({ title }) => title === start);
  if (!chosen) return item;
  return Object.assign(item, { currentSelectedKey: chosen.key, displayName: t(chosen.title) });
}

export const selectedOption = ({ dataSource, currentSelectedKey }: FilterBarModel) =>
  dataSource.find(({ key }) => String(key) === String(currentSelectedKey));
