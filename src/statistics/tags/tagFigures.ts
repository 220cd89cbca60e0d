import { DateUtl } from '../../core/numbers/DateUtl';
import { times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { Figure } from '../GoodsFiguresRow';
import { OrderMode } from './LabelMode';
import type { TaggedGoods } from './SmartTagSvc';

const NONE = '-';

const percent = (rate?: number | null) =>
  rate === undefined || rate === null ? NONE : percentText(NumberUtl.toFixed(times(rate, 100), 2));

function priceText({ unitPrice }: TaggedGoods) {
  const right = Features.goods[`stdprice${stores.commonStore.sellingPriceType}` as 'stdprice1'];
  if (!PermissionSvc.hasPermission(right)) return HIDDEN;
  return unitPrice === undefined ? NONE : moneyText(unitPrice);
}

/** What a row of a selling tag says at first sight. */
export const mainFigures = (row: TaggedGoods): Figure[] => [
  {
    key: OrderMode.by7DaysSales,
    title: t('recentlyXDaysSales', { day: 7 }),
    value: row.day7salesNum || 0,
  },
  {
    key: OrderMode.by30DaysSales,
    title: t('recentlyXDaysSales', { day: 30 }),
    value: row.day30salesNum || 0,
  },
  { title: t('stockNum'), value: row.stockNum || 0 },
  {
    key: OrderMode.byReplenishNum,
    title: t('suggestedPurchaseNum'),
    value: row.replenishNum || NONE,
  },
];

/** And what it says below that. */
export const moreFigures = (row: TaggedGoods): Figure[] => [
  { title: t('unitPrice'), value: priceText(row) },
  { title: t('cumulativeDiscountRate'), value: percent(row.totalDiscount) },
  { title: t('turnaroundDays'), value: row.turnoverDays || NONE },
  { title: t('cumulativeSellOutRate'), value: percent(row.sellThroughRate) },
  { title: t('purchaseCount'), value: row.purCount || NONE },
  {
    title: t('lastPurchase'),
    value: DateUtl.dateText(row.lastPurDate) || NONE,
  },
];
