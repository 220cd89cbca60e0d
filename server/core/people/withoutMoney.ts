import type { Form } from './session';

/** Names of fields from which a price could be told. */
const MONEY = /money|price|cost|due$|balance|paid|payway|discount|benefits|score|verified/i;
const HARMLESS = ['priceType', 'priceBySku', 'discountFlag'];

export function withoutFigures(fields: Form): Form {
  const kept = Object.entries(fields).filter(
    ([name]) => !MONEY.test(name) || HARMLESS.includes(name),
  );
  return Object.fromEntries(kept);
}

/** A whole bill for who may not see what goods cost: no figure of it tells a price. */
export function withoutMoney({ main, details, ...parts }: Form): Form {
  const { payways: _ways, fin: _fin, specials: _specials, ...rest } = withoutFigures(parts);
  return {
    ...rest,
    main: withoutFigures(main),
    details: details.map(withoutFigures),
    payways: [],
    fin: {},
    specials: [],
  };
}
