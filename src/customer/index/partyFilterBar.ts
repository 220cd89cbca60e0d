import { FilterBarModel, type FilterOption } from '../../components/filter/FilterBarModel';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';

/** What such a list can be opened for. */
export type PartyStart = 'oweMost' | 'recentBirthdays';

/** The home page counts who has his birthday until then. */
const SOON_DAYS = 7;

const order = (
  key: string,
  title: TextKey,
  orderBy: string,
  orderByDesc: boolean,
  conditions?: () => object,
) => ({
  key,
  title,
  displayName: t(title),
  get rule() {
    return { orderBy, orderByDesc, ...conditions?.() };
  },
});

/** A list may stay open over night. */
const isSoon = () => ({
  nextBirthdayGte: DateUtl.currentDate(),
  nextBirthdayLte: DateUtl.daysAgo(-SOON_DAYS),
});

/** The orders in which a list of customers or suppliers can stand, and customers whose birthday is near. */
function ordersOf(isOfCustomers: boolean) {
  const ofAll = [
    order('1', 'default', 'updatedDate', true),
    order('2', 'oweMost', 'balance', false),
    order('3', 'balanceMost', 'balance', true),
  ];
  if (!isOfCustomers) return ofAll;
  const ofPoints = [
    order('4', 'scoreMost', 'score', true),
    order('5', 'scoreLeast', 'score', false),
  ];
  return [
    ...ofAll,
    ...(stores.commonStore.useScore ? ofPoints : []),
    order('6', 'recentBirthdays', 'updatedDate', true, isSoon),
  ];
}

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
  const orders = ordersOf(isOfCustomers);
  const item = barItem(key, t('smartOrder'), orders);
  const chosen = orders.find(({ title }) => title === start);
  if (!chosen) return item;
  return Object.assign(item, { currentSelectedKey: chosen.key, displayName: chosen.displayName });
}

export const selectedOption = ({ dataSource, currentSelectedKey }: FilterBarModel) =>
  dataSource.find(({ key }) => String(key) === String(currentSelectedKey));
