/** Names of fields from which a price could be told. */
const MONEY = /money|price|cost|due$|balance|paid|payway|discount|benefits|score|verified|settled/i;
const HARMLESS = ['priceType', 'priceBySku', 'discountFlag'];

/** A record for who may not know what goods cost. */
export function withoutFigures(fields: object): Record<string, unknown> {
  const kept = Object.entries(fields).filter(
    ([name]) => !MONEY.test(name) || HARMLESS.includes(name),
  );
  return Object.fromEntries(kept);
}
