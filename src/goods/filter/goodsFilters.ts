import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem, SlideFilterOption } from '../../components/filter/SlideFilterItem';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';

export const FilterTypeOptionKey = {
  /** Ticked, it leaves the special offers alone. */
  onlyShowSpecial: 'onlyShowSpecial',
} as const;

/** The sale has ended; any other warning means that its end is near. */
export const SALE_ENDED = 'has';
export const SALE_ENDS_SOON = 'soon';

/** Goods that have no special price. */
export const NOT_SPECIAL = -99;

const options = (...entries: [key: string | number, title: TextKey][]): SlideFilterOption[] =>
  entries.map(([key, title]) => ({ key, title: t(title) }));

const mayFilterBy: Record<string, () => boolean> = {
  shopId: () =>
    stores.commonStore.shops.length > 1 &&
    PermissionSvc.hasPermission(Features.other.showMultiShopStock),
};

/** All that goods can be narrowed by, for whoever may see it, less what a page settles itself. */
export function goodsFilters(without: readonly string[] = []): SlideFilterItem[] {
  const { DateType, DropDownType, CheckBoxType, ColorSize, RadioType, RangeInput } = FilterType;
  const { shopId, shops, spec1, spec2 } = stores.commonStore;
  const items: SlideFilterItem[] = [
    { key: 'date', title: t('marketDate'), filterType: DateType, showExt: true },
    { key: 'brandId', title: t('brand'), filterType: DropDownType, showNoItem: true },
    { key: 'provider', title: t('provider'), filterType: DropDownType, showNoItem: true },
    { key: 'season', title: t('season'), filterType: DropDownType, showNoItem: true },
    { key: 'flag', title: t('onlyShowStopGoods'), filterType: CheckBoxType },
    { key: 'hiddenZeroStockNum', title: t('hideStock'), filterType: CheckBoxType },
    {
      key: FilterTypeOptionKey.onlyShowSpecial,
      title: t('onlyShowSpecialGoods'),
      filterType: CheckBoxType,
    },
    {
      key: 'shopId',
      title: t('shop'),
      filterType: DropDownType,
      // Without a choice the list is about this one.
      options: [
        { key: -1, title: t('thisShop') },
        ...shops
          .filter(({ id }) => id !== shopId)
          .map(({ id, name }) => ({ key: id, title: name })),
      ],
    },
    { key: 'colorIds', title: spec1.name, filterType: ColorSize },
    { key: 'sizeIds', title: spec2.name, filterType: ColorSize },
    {
      key: 'special',
      title: t('specialPrice'),
      filterType: RadioType,
      options: options([1, 'On special offer'], [NOT_SPECIAL, 'Non-special price']),
    },
    { key: 'discount', title: t('discountPercent'), filterType: RangeInput },
    { key: 'salePrice', title: t('Price range'), filterType: RangeInput },
    {
      key: 'showWarning',
      title: t('saleEndDate'),
      filterType: RadioType,
      options: options([SALE_ENDED, 'saleHasEnded'], [SALE_ENDS_SOON, 'saleEndsSoon']),
    },
    {
      key: 'hasPic',
      title: t('goodsPicture'),
      filterType: RadioType,
      options: options([1, 'withPicture'], [0, 'withoutPicture']),
    },
  ];
  return items.filter(
    ({ key }) =>
      !without.includes(key) && (mayFilterBy[key]?.() ?? PermissionSvc.filterHandler(key)),
  );
}
