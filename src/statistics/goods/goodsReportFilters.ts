import dayjs from 'dayjs';
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { PickedResult, SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { ALL_SHOPS, type ShopItem } from '../shopFilter';

const TIME = 'YYYY-MM-DD HH:mm:ss';

export interface GoodsChoices {
  marketDate?: DateBounds;
  season?: PickedResult;
  brandId?: PickedResult;
  classId?: PickedResult;
  classIds?: PickedResult;
  suppId?: PickedResult;
}

/** What the panel's filters were set to. */
export interface GoodsReportValues {
  marketDate?: DateBounds;
  shopId?: string | string[];
  [filter: string]: unknown;
}

const isSet = (key: 'categoryMultipleChoice' | 'DIARY_SHOP_MULTI_SELECTABLE') =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys[key]) === '1';

/** The shops of a report without a head to choose them in; no item where there is no choice. */
export function shopFilters(shops: readonly ShopItem[], chosen: string): SlideFilterItem[] {
  if (!shops.length) return [];
  const takesSeveral = isSet('DIARY_SHOP_MULTI_SELECTABLE') || chosen.includes(',');
  const result = chosen || ALL_SHOPS;
  return [
    {
      key: 'shopId',
      title: t('shop'),
      filterType: FilterType.MultiSelectShop,
      enableMulti: takesSeveral,
      result: takesSeveral ? result.split(',') : result,
      options: shops.map(({ key, name }) => ({ value: key, label: name })),
    },
  ];
}

/** By what the goods of a report can be narrowed, beginning with what is in force. */
export function goodsReportFilters(
  chosen: GoodsChoices = {},
  takesSeveral = isSet('categoryMultipleChoice'),
): SlideFilterItem[] {
  const { DateType, DropDownType, GoodsClass } = FilterType;
  const classKey = takesSeveral ? 'classIds' : 'classId';
  const items: SlideFilterItem[] = [
    {
      key: 'marketDate',
      title: t('marketDate'),
      filterType: DateType,
      showExt: true,
      result: chosen.marketDate,
    },
    {
      key: 'season',
      title: t('season'),
      filterType: DropDownType,
      searchKey: 'season',
      showNoItem: true,
      result: chosen.season,
    },
    {
      key: 'brandId',
      title: t('brand'),
      filterType: DropDownType,
      searchKey: 'brand',
      showNoItem: true,
      result: chosen.brandId,
    },
    {
      key: classKey,
      title: t('class'),
      filterType: GoodsClass,
      enableMulti: takesSeveral,
      result: chosen.classIds ?? chosen.classId,
    },
    {
      key: 'suppId',
      title: t('provider'),
      filterType: DropDownType,
      showNoItem: true,
      result: chosen.suppId,
    },
  ];
  PermissionSvc.updateDataSourceGeneratePermission(items);
  return items;
}

/** The whole days of a span, as the server reads them. */
export const wholeDays = ({ start, end }: DateBounds = {}) => ({
  start: start && dayjs(start).startOf('day').format(TIME),
  end: end && dayjs(end).endOf('day').format(TIME),
});

const isGiven = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && String(value) !== '-1';

/** What the panel's values ask of the server. */
export function goodsReportParams({ marketDate, ...values }: GoodsReportValues = {}): ListParams {
  const { start, end } = wholeDays(marketDate);
  const params = {
    ...values,
    ...(start && { marketDateGte: start }),
    ...(end && { marketDateLte: end }),
  };
  return Object.fromEntries(Object.entries(params).filter(([, value]) => isGiven(value)));
}
