import { divide, minus, type Operand, times } from './DecimalMath';

/** How many of each make a whole price. Customers, goods and ranks keep plain shares, 0.85. */
const whole = {
  /** 85: on the screen, in prompts and sheets. */
  percent: 100,
  /** 8.5: activities, time-limited discounts, coupons and paid ranks. */
  tenths: 10,
};

type DiscountUnit = keyof typeof whole;

/** The share of the price that remains: 85 percent and 8.5 tenths are 0.85. */
export const discountFrom = (unit: DiscountUnit, written: Operand) => divide(written, whole[unit]);

/** 0.85 as it is written elsewhere: 85 percent, 8.5 tenths. */
export const discountIn = (unit: DiscountUnit, discount: Operand) => times(discount, whole[unit]);

/**
 * "85% of the price" for "8.5/10 of the price", and in Japanese, where people read what is taken off,
 * "15%引き" for "8.5/10引き". Languages that count in tenths have no "/10". What is only read takes
 * `percentText` as well; names that are stored and compared keep the marks that they had.
 */
export const tenthsAsPercent = (text: string, written = (percent: number) => `${percent}%`) =>
  text.replace(/([\d.]+)\/10(引き)?/g, (_tenths, tenths, off = '') => {
    const percent = discountIn('percent', discountFrom('tenths', tenths));
    return written(off ? minus(100, percent) : percent) + off;
  });
