import dayjs from 'dayjs';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import type { DateBounds } from './dateBounds';

/** The shop filter's choice of every shop. */
export const ALL_SHOPS = '-1';

/** How many days before today a list begins, by the device's setting. */
const FIRST_DAYS: Record<string, number> = { '0-0': 0, '0-6': 6, '0-29': 29 };

/** The days that a list shows until somebody chooses others, and at least so many before today. */
export function defaultRange(leastBefore = 0): DateBounds {
  const setting = LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.FILTER_DEFAULT_DATE_RANGE);
  const daysBefore = Math.max(FIRST_DAYS[setting] ?? 0, leastBefore);
  const start = dayjs(shopNow()).subtract(daysBefore, 'day');
  return { start: DateUtl.dateStr(start.toDate()), end: DateUtl.currentDate() };
}

/** The shop whose records a list begins with, by the device's setting. */
export const firstShop = () =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SHOW_MULTI_SHOP_BILL) === '1'
    ? ALL_SHOPS
    : String(stores.commonStore.shopId);
