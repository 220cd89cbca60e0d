import { round, times } from '../../core/numbers/DecimalMath';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { sightOfPrice } from '../../goods/editor/goodsRights';
import type { ReportedGoods } from '../reportRows';

/** A share in percent. Profit has none in what came back alone, where both don't even have the same sign. */
export const marginText = (fraction: unknown, profit: unknown = fraction) =>
  Math.sign(Number(fraction) || 0) === Math.sign(Number(profit) || 0)
    ? percentText(round(times(Number(fraction) || 0, 100), 2).toFixed(2))
    : '--';

/** The number of the price that stands for goods: that of the default type, where there are several. */
function usualPrice() {
  if (!stores.commonStore.enableMultiplePrice) return 1;
  return stores.priceTypeStore.availablePriceList.find(({ isDefault }) => isDefault)?.codeValue;
}

/** The list price of a goods row, for who may see it. */
export function getMatPrice(row: Partial<ReportedGoods>): number | undefined {
  const type = usualPrice();
  if (!type) return 0;
  const field = `stdprice${type}` as const;
  return PermissionSvc.hasPermission(sightOfPrice[field]) ? row[field] : undefined;
}
