import { round } from '../numbers/DecimalMath';
import { stores } from '../stores';
import { withMarks, withSymbol } from './figureMarks';
import { marksHere } from './figureText';
import { isChineseLocale } from './i18n';
import { withDecimals } from './withDecimals';

/** An amount as people read it, with as many decimals as the shop's money has: "1,688.40". */
export function amountText(amount: number): string {
  const { priceScale } = stores.commonStore;
  return withMarks(marksHere(), withDecimals(round(Math.abs(amount), priceScale), priceScale));
}

/** What stands before an amount that was returned; one of less than a cent is none. */
export const minusOf = (amount: number) =>
  round(amount, stores.commonStore.priceScale) < 0 ? '-' : '';

export const withCurrency = (amount: string) =>
  withSymbol(marksHere(), stores.commonStore.curMoneySymbol, amount);

/** The same with its currency, and the sign of a returned amount before it: "-¥20.00". */
export const moneyText = (money: number): string =>
  minusOf(money) + withCurrency(amountText(money));

/** As it stands in a field, where somebody types over it: cents are two digits there, too. */
export const amountInField = (amount: number | string) =>
  stores.commonStore.priceScale > 1 ? String(amount).replace(/\.\d$/, '$&0') : String(amount);

/** As it is told among words: "50元", where Chinese isn't read "¥50.00". */
export const moneyInWords = (money: number) =>
  isChineseLocale() ? `${money}${stores.commonStore.curMoneyUnit}` : moneyText(money);
