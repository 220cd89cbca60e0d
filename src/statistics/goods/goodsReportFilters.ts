import dayjs from 'dayjs';
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { PickedResult, SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { LocalEventKeys, LocalSettings } from '../../core/LocalSettings';
import { PermissionSvc } from '../../core/PermissionSvc';

const TIME = 'YYYY-MM-DD HH:mm:ss';

/** By what the goods of a report can be narrowed, beginning with what is in force. */
export function goodsReportFilters(
  chosen: Record<string, PickedResult | undefined> = {},
): SlideFilterItem[] {
  const { DateType, DropDownType, GoodsClass } = FilterType;
  const takesSeveral =
    LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.categoryMultipleChoice) === '1';
  const classKey = takesSeveral ? 'classIds' : 'classId';
  const items: SlideFilterItem[] = [
    { key: 'marketDate', title: t('marketDate'), filterType: DateType, showExt: true },
    {
      ...{ key: 'season', title: t('season'), filterType: DropDownType, searchKey: 'season' },
      result: chosen.season,
    },
    {
      ...{ key: 'brandId', title: t('brand'), filterType: DropDownType, searchKey: 'brand' },
      result: chosen.brandId,
    },
    {
      ...{ key: classKey, title: t('class'), filterType: GoodsClass, enableMutil: takesSeveral },
      result: chosen.classIds,
    },
    { key: 'suppId', title: t('provider'), filterType: DropDownType, result: chosen.suppId },
  ];
  PermissionSvc.updateDataSourceGeneratePermission(items);
  return items;
}

const isGiven = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && String(value) !== '-1';

/** What the panel's values ask of the server. */
export function goodsReportParams({ marketDate, ...values }: Json = {}): ListParams {
  const { start, end }: DateBounds = marketDate ?? {};
  const params = {
    ...values,
    marketDateGte: start && dayjs(start).startOf('day').format(TIME),
    marketDateLte: end && dayjs(end).endOf('day').format(TIME),
  };
  return Object.fromEntries(Object.entries(params).filter(([, value]) => isGiven(value)));
}
