import { FilterBarModel, type FilterOption } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { Json } from '../../core/Json';
import { type TextKey, t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';
import { StaffQuery } from '../../db/StaffQuery';
import { paidRankOptions } from '../paidRanks/paidRankApi';

type Query = Record<string, Json>;

export interface OrderItem {
  key: string;
  title: TextKey;
  rule: { orderBy: string; orderByDesc: boolean };
  /** Points are a matter of customers. */
  isOfCustomers?: boolean;
}

const order = (orderBy: string, orderByDesc: boolean) => ({ orderBy, orderByDesc });

export const SMART_ORDERS: readonly OrderItem[] = [
  { key: '1', title: 'default', rule: order('updatedDate', true) },
  { key: '2', title: 'oweMost', rule: order('balance', false) },
  { key: '3', title: 'balanceMost', rule: order('balance', true) },
  { key: '4', title: 'scoreMost', rule: order('score', true), isOfCustomers: true },
  { key: '5', title: 'scoreLeast', rule: order('score', false), isOfCustomers: true },
];

/** An item of the filter bar, whose first option stands for no restriction. */
export function barItem(key: string, displayName: string, dataSource: FilterOption[]) {
  const [{ key: defaultKey }] = dataSource;
  const item = { key, type: 'one', displayName, dataSource, defaultKey };
  return Object.assign(new FilterBarModel(), item, { currentSelectedKey: defaultKey });
}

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

export const smartItem = (key: string, isOfCustomers: boolean) =>
  barItem(
    key,
    t('smartOrder'),
    SMART_ORDERS.filter((one) => isOfCustomers || !one.isOfCustomers).map((one) => ({
      key: one.key,
      displayName: t(one.title),
      rule: one.rule,
    })),
  );

export const selectedOption = ({ dataSource, currentSelectedKey }: FilterBarModel) =>
  dataSource.find(({ key }) => String(key) === String(currentSelectedKey));

const yesOrNo = (yes: TextKey, no: TextKey) => [
  { key: 1, title: t(yes) },
  { key: 0, title: t(no) },
];

/** What the panel beside a list of customers asks. */
export const customerFilterItems = (): SlideFilterItem[] => [
  { key: 'debtFlag', title: t('showOweCustomer'), filterType: FilterType.CheckBoxType },
  { key: 'flag', title: t('onlyShowNoUseCustomer'), filterType: FilterType.CheckBoxType },
  {
    key: 'staffIds',
    title: t('ownerStaff'),
    filterType: FilterType.DropDownType,
    enableMulti: true,
  },
  {
    key: 'createDate',
    title: t('searchByRegisterDate'),
    filterType: FilterType.DateType,
    showExt: true,
  },
  {
    key: 'birthdayDate',
    title: t('searchByNextBir'),
    filterType: FilterType.DateType,
    showExt: true,
    dataType: 'birthday',
  },
  {
    key: 'unConsumeDaysGte',
    title: t('daysNotConsumed'),
    filterType: FilterType.InputType,
    showExt: true,
    keyboardType: 'number-pad',
    maxLength: 9,
    isShowDefault: false,
  },
  {
    key: 'nonFollowUpDays',
    title: t('daysSinceLastFollowUp'),
    filterType: FilterType.InputType,
    showExt: true,
    dateType: 'followUp',
    keyboardType: 'number-pad',
    maxLength: 9,
    isShowDefault: false,
  },
  { key: 'referrerId', title: t('referrer'), filterType: FilterType.CustomerType },
  { key: 'customerLabel', title: t('customerLabels'), filterType: FilterType.CustomerLabelType },
  {
    key: 'vipFlag',
    title: t('isVipCus'),
    filterType: FilterType.RadioType,
    options: yesOrNo('vip', 'notVip'),
  },
  { key: 'svipId', title: t('svip'), filterType: FilterType.DropDownType },
  {
    key: 'cardRecFlag',
    title: t('whetherGetVipCard'),
    filterType: FilterType.RadioType,
    options: yesOrNo('cardReceived', 'noReceive'),
  },
];

/** For whom the server lists those who have nobody; the panel takes -1 for no choice at all. */
const NOBODY = 0;

/** Whoever looks after a customer; the first entry finds those who have nobody. */
async function staffOptions() {
  const staff = await StaffQuery.getStaffItems('', false);
  const known = staff.map(({ id, userName }) => ({ key: id, title: userName }));
  return [{ key: NOBODY, title: t('withoutStaff') }, ...known];
}

export const customerFilterOptions = { staffIds: staffOptions, svipId: paidRankOptions };

export const supplierFilterItems = (): SlideFilterItem[] => [
  { key: 'flag', title: t('onlyShowNoUseSupplier'), filterType: FilterType.CheckBoxType },
];

const between = (field: string) => (ends: { min?: string; max?: string }) => ({
  ...(ends.min && { [`${field}Gte`]: Number(ends.min) }),
  ...(ends.max && { [`${field}Lte`]: Number(ends.max) }),
});

/** Conditions for the server by the panel's item; what says nothing gives none. */
const CONDITIONS: Record<string, (value: Json) => Query | undefined> = {
  debtFlag: (isOn) => (isOn ? { debtFlag: 1 } : undefined),
  // The list shows those in use, unless the others are asked for.
  flag: (isOn) => (isOn ? { flag: 0 } : undefined),
  createDate: ({ start, end }) => ({
    ...(start && { createdDateGte: `${start} 00:00:00` }),
    ...(end && { createdDateLte: `${end} 23:59:59` }),
  }),
  birthdayDate: ({ start, end }) =>
    end ? { nextBirthdayGte: start, nextBirthdayLte: end } : undefined,
  unConsumeDaysGte: (value) =>
    value === 'lastDateNull' ? { lastDateNull: 1 } : { unConsumeDaysGte: Number(value) },
  pointsLabel: between('score'),
  balanceLabel: between('balance'),
  vipFlag: ([value]) => (value === undefined ? undefined : { vipFlag: value }),
  cardRecFlag: ([value]) => (value === undefined ? undefined : { cardRecFlag: value }),
};

/** The panel's confirmed values as conditions of a list and of what is done to all that it shows. */
export function conditionsOf(values: Record<string, Json>): Query {
  const found = Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([key, value]) => (CONDITIONS[key] ?? (() => ({ [key]: value })))(value));
  return Object.assign({}, ...found);
}
