/** A customer pays from 1 to 10000 percent of the price. */
export const isDiscountAllowed = (fraction: number) => fraction >= 0.01 && fraction <= 100;
