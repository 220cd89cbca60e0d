type Prices = { [Field in `stdprice${1 | 2 | 3 | 4 | 5}`]?: unknown };

const RETAIL = 1;

/**
 * The type of price at which goods are sold: where nobody has entered the wanted price, they cost the retail one,
 * or what most pay.
 */
export const soldPriceType = (priceOf: (type: number) => number, wanted: number, usual: number) =>
  [wanted, RETAIL, usual].find((type) => priceOf(type) > 0) ?? RETAIL;

export function soldPrice(goods: Prices, wanted: number, usual: number) {
  const priceOf = (type: number) => Number(goods[`stdprice${type as 1}`]) || 0;
  return priceOf(soldPriceType(priceOf, wanted, usual));
}
