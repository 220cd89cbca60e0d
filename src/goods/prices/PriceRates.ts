import type { PriceField } from '../editor/GoodsDetail';
import type { PriceIntegerMethod } from './PriceIntegerMethod';

/** How the prices of a brand's, class's or supplier's goods follow from another one: 1.5 stands for 150 %. */
export interface PriceRates extends Partial<Record<PriceField, number>> {
  priceIntegerMethod?: PriceIntegerMethod;
  /** The last digit for the custom method. */
  mantissa?: number | string;
}
