import { times } from '../../core/DecimalMath';
import { stores } from '../../core/stores';
import { figureText } from '../figureText';
import type { ReportedGoods } from '../reportRows';

export const marginText = (fraction: unknown) =>
  `${figureText(times(Number(fraction) || 0, 100))}%`;

/** The list price of a goods row: that of the default price type, where there are several. */
export function getMatPrice(row: Partial<ReportedGoods>): number | undefined {
  if (!stores.commonStore.enableMultiplePrice) return row.stdprice1;
  const usual = stores.priceTypeStore.availablePriceList.find(({ isDefault }) => isDefault);
  return usual ? row[`stdprice${usual.codeValue}`] : 0;
}
