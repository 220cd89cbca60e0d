import { t } from '../core/i18n';
import { amountText } from '../core/moneyText';
import { stores } from '../core/stores';
import { HIDDEN } from '../purchase/purchasePrices';

export const piecesText = (num = 0) => `${num}${t('numUnit')}`;

/** An amount with the shop's money unit behind it; who may not see what goods cost gets none. */
export const sumText = (money?: number) =>
  money === undefined
    ? HIDDEN
    : `${money < 0 ? '-' : ''}${amountText(money)}${stores.commonStore.curMoneyUnit}`;
