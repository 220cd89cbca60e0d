import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
} from '../goods/goodsReportFilters';
import { ALL_SHOPS } from '../shopFilter';

export const seesOtherStock = () =>
  PermissionSvc.hasPermission(Features.other.showMultiShopStock) &&
  stores.commonStore.shops.length !== 1;

/** The shops of this business, all of them first; no item where the user sees only his own. */
function shopFilter(chosen: string): SlideFilterItem[] {
  const shops = seesOtherStock() ? stores.shopManageStore.shopsInCurrUnit : [];
  if (!shops.length) return [];
  const options = [
    { key: ALL_SHOPS, title: t('allShops') },
    ...shops.map(({ id, name }) => ({ key: String(id), title: name ?? '' })),
  ];
  const { key, title: name } = options.find((shop) => shop.key === chosen) ?? options[0];
  return [
    {
      key: 'shopId',
      title: t('shop'),
      filterType: FilterType.DropDownType,
      options,
      result: { key, name },
    },
  ];
}

interface Shown {
  /** The shop that the page begins with. */
  shopId?: string;
  /** Colours and sizes are listed for themselves. */
  bySku?: boolean;
}

/** By what the goods of a page about stock are narrowed. */
export function stockFilters({ shopId = ALL_SHOPS, bySku = false }: Shown = {}): SlideFilterItem[] {
  const { spec1, spec2 } = stores.commonStore;
  const { ColorSize, CheckBoxType } = FilterType;
  const specs: SlideFilterItem[] = [
    { key: 'colorIds', title: spec1.name, filterType: ColorSize },
    { key: 'sizeIds', title: spec2.name, filterType: ColorSize },
  ];
  return [
    ...shopFilter(shopId),
    ...goodsReportFilters(),
    ...(bySku ? specs : []),
    { key: 'flag', title: t('showDisableGoods'), filterType: CheckBoxType, result: false },
  ];
}

/** What the panel's values ask of the server: nothing that wasn't chosen. */
export const stockFilterParams = ({ flag, ...values }: GoodsReportValues): ListParams => ({
  ...goodsReportParams(values),
  ...(flag ? { flag: 0 } : {}),
});
