/** How a price that was worked out is rounded. */
export const PriceIntegerMethod = {
  Round: 'round',
  Ceil: 'ceil',
  Floor: 'floor',
  /** The decimals stay. */
  None: 'none',
  /** The last digit is a fixed one, the mantissa. */
  Custom: 'custom',
} as const;

export type PriceIntegerMethod = (typeof PriceIntegerMethod)[keyof typeof PriceIntegerMethod];
