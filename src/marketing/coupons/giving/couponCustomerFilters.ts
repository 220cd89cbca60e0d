import { FilterType } from '../../../components/filter/FilterType';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import type { LazyOptions } from '../../../components/filter/SlideFilterStore';
import { stores } from '../../../core/stores';
import { type TextKey, t } from '../../../core/texts/i18n';
import { rankOptions } from '../../../customer/index/partyFilterBar';
import { customerFilterItems } from '../../../customer/index/partyFilterPanel';
import { paidRankOptions } from '../../../customer/paidRanks/paidRankApi';

const range = (key: string, title: TextKey): SlideFilterItem => ({
  key,
  title: t(title),
  filterType: FilterType.RangeInput,
  keyboardType: 'numeric',
  maxLength: 9,
  showExt: true,
  isShowDefault: false,
});

/** What the panel beside the customers of a coupon asks; `onlyCardHolders` settles one of its questions. */
export function couponCustomerFilters(onlyCardHolders: boolean): SlideFilterItem[] {
  const common = new Map(customerFilterItems().map((item) => [item.key, item]));
  const shared = (...keys: string[]) => keys.flatMap((key) => common.get(key) ?? []);
  // This list has a name of its own for who has the shop's card.
  const cardHolders = shared('cardRecFlag').map((item) => ({ ...item, key: 'haveCard' }));
  return [
    { key: 'rank', title: t('vipRank'), filterType: FilterType.DropDownType },
    { key: 'svipId', title: t('svip'), filterType: FilterType.DropDownType },
    ...shared('birthdayDate', 'unConsumeDaysGte'),
    ...(stores.commonStore.useScore ? [range('pointsLabel', 'score')] : []),
    range('balanceLabel', 'rechargeBalance'),
    ...shared('customerLabel'),
    ...(onlyCardHolders ? [] : cardHolders),
  ];
}

export const couponCustomerOptions: LazyOptions = {
  async rank() {
    const ranks = await rankOptions();
    return ranks.map(({ key, displayName }) => ({ key, title: displayName }));
  },
  svipId: paidRankOptions,
};
