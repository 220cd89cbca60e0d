import { withoutFigures } from '../../../src/core/rights/withoutFigures';

export interface WholeBill {
  main: object;
  details: object[];
}

/** A whole bill for who may not see what goods cost: no figure of it tells a price. */
export function withoutMoney({ main, details, ...parts }: WholeBill) {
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
