import { moneyInWords } from '../core/texts/moneyText';
import { HIDDEN } from '../purchase/purchasePrices';

/** Who may not see what goods cost gets no amount. */
export const sumText = (money?: number) => (money === undefined ? HIDDEN : moneyInWords(money));
