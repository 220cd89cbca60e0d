import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';

/** What an order's deposit pays of a delivery, among the ways in which it is paid. */
export const depositTexts = (money: number) =>
  money > 0 ? [`${t('paidByDeposit')} ${moneyText(money)}`] : [];
