import { times } from '../../core/DecimalMath';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { figureText } from '../figureText';

export const marginText = (fraction: Json) => `${figureText(times(fraction || 0, 100))}%`;

/** The list price of a goods row: that of the default price type, where there are several. */
export function getMatPrice(row: Json): number {
  if (!stores.commonStore.enableMultiplePrice) return row.stdprice1;
  const usual = stores.priceTypeStore.availablePriceList.find(({ isDefault }) => isDefault);
  return usual ? row[`stdprice${usual.codeValue}`] : 0;
}
