/*
 * Builds the filters for shop and days, and turns chosen days into parameters of a request. The
 * store puts the models in its filter bar and reads their selection whenever it forms a request.
 */
import { type DateSpan, FilterBarModel } from '../../components/filter/FilterBarModel';
import { optionFilter } from '../../components/filter/optionFilter';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';

/**
 * A key for the filter only: GoodsStatisticalStore sends no shopId while it is chosen, and takes
 * it as the choice where there is no shop filter.
 */
export const ALL_SHOPS = '-1';

/** The shops whose figures can be chosen; no item for who sees only the own one. */
export function shopFilterItem(): FilterBarModel | undefined {
  const { shops, shopId } = stores.commonStore;
  const seesOthers = PermissionSvc.hasPermission(Features.other.showMultiShopStock);
  // With a single shop, "all shops" and that shop would be the same choice.
  if (!seesOthers || shops.length < 2) return undefined;
  const options = shops.map(({ id, name = '' }) => ({
    key: String(id),
    title: id === shopId ? name + counted(t('currentShop')) : name,
  }));
  return optionFilter('shopId', [{ key: ALL_SHOPS, title: t('allShop') }, ...options]);
}

/**
 * Without chosen days the range is undefined, and daysOf then adds no parameter.
 */
export const dateFilterItem = () =>
  Object.assign(new FilterBarModel(), {
    key: 'dateRange',
    type: 'date' as const,
    displayName: t('allTime'),
  });

/** A filter's days as the server takes them. */
export const daysOf = (range?: DateSpan): ListParams =>
  range ? { proDateGte: range.start.dateString, proDateLte: range.end.dateString } : {};
