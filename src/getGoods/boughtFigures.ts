import { t } from '../core/i18n';
import { moneyInWords } from '../core/moneyText';
import { HIDDEN } from '../purchase/purchasePrices';

export const piecesText = (num = 0) => `${num}${t('numUnit')}`;

/** Who may not see what goods cost gets no amount. */
export const sumText = (money?: number) => (money === undefined ? HIDDEN : moneyInWords(money));
