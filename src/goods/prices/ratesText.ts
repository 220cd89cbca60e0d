import { t } from '../../core/texts/i18n';
import { PRICE_FIELDS } from '../editor/GoodsDetail';
import type { PriceRates } from './PriceRates';

/** Stands in the row that leads to the ratios: a way of rounding alone makes no price. */
export const ratesText = (rates: PriceRates = {}) =>
  PRICE_FIELDS.some((field) => Number(rates[field])) ? t('chosen') : '';
