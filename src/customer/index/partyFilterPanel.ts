import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { type TextKey, t } from '../../core/texts/i18n';
import { StaffQuery } from '../../db/StaffQuery';
import { paidRankOptions } from '../paidRanks/paidRankApi';

interface Days {
  start?: string;
  end?: string;
}

interface Ends {
  min?: string;
  max?: string;
}

/** What the panel gives for those items that aren't conditions as they are. */
interface PanelValues {
  debtFlag: boolean;
  flag: boolean;
  createDate: Days;
  birthdayDate: Days;
  unConsumeDaysGte: number | string;
  pointsLabel: Ends;
  balanceLabel: Ends;
  vipFlag: number[];
  cardRecFlag: number[];
  haveCard: number[];
}

type Query = Record<string, unknown>;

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

/** Whoever looks after a customer, or did until he left; the first entry finds those who have nobody. */
async function staffOptions() {
  const staff = await StaffQuery.getFormerToo();
  const known = staff.map(({ id, userName }) => ({ key: id, title: userName }));
  return [{ key: NOBODY, title: t('withoutStaff') }, ...known];
}

export const customerFilterOptions = { staffIds: staffOptions, svipId: paidRankOptions };

export const supplierFilterItems = (): SlideFilterItem[] => [
  { key: 'flag', title: t('onlyShowNoUseSupplier'), filterType: FilterType.CheckBoxType },
];

const between = (field: string) => (ends: Ends) => ({
  ...(ends.min && { [`${field}Gte`]: Number(ends.min) }),
  ...(ends.max && { [`${field}Lte`]: Number(ends.max) }),
});

/** Conditions for the server by the panel's item; what says nothing gives none. */
const CONDITIONS: { [Key in keyof PanelValues]: (value: PanelValues[Key]) => Query | undefined } = {
  debtFlag: (isOn) => (isOn ? { debtFlag: 1 } : undefined),
  // The list shows those in use, unless the others are asked for.
  flag: (isOn) => (isOn ? { flag: 0 } : undefined),
  createDate: ({ start, end }) => ({
    ...(start && { createdDateGte: `${start} 00:00:00` }),
    ...(end && { createdDateLte: `${end} 23:59:59` }),
  }),
  birthdayDate: ({ start, end }) => ({
    ...(start && { nextBirthdayGte: start }),
    ...(end && { nextBirthdayLte: end }),
  }),
  // After no days at all everybody counts, also who never bought.
  unConsumeDaysGte: (value) =>
    value === 'lastDateNull'
      ? { lastDateNull: 1 }
      : Number(value)
        ? { unConsumeDaysGte: Number(value) }
        : undefined,
  pointsLabel: between('score'),
  balanceLabel: between('balance'),
  vipFlag: ([value]) => (value === undefined ? undefined : { vipFlag: value }),
  cardRecFlag: ([value]) => (value === undefined ? undefined : { cardRecFlag: value }),
  haveCard: ([value]) => (value === undefined ? undefined : { haveCard: value }),
};

/** The panel's confirmed values as conditions of a list and of what is done to all that it shows. */
export function conditionsOf(values: Query): Query {
  const found = Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([key, value]) =>
      key in CONDITIONS ? CONDITIONS[key as keyof PanelValues](value as never) : { [key]: value },
    );
  return Object.assign({}, ...found);
}
