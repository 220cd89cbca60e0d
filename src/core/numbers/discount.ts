import { divide, type Operand, times } from './DecimalMath';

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
