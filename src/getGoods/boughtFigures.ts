import { moneyInWords } from '../core/texts/moneyText';
import { purchaseMoneyText } from '../purchase/purchasePrices';

/** Who may not see what goods cost gets no amount. */
export const sumText = (money?: number) => purchaseMoneyText(money, moneyInWords);
