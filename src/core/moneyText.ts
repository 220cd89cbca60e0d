import { round } from './DecimalMath';
import { stores } from './stores';

/** An amount as people read it, with as many decimals as the shop's money has: "1,688.40". */
export function amountText(amount: number): string {
  const { priceScale } = stores.commonStore;
  return round(Math.abs(amount), priceScale).toLocaleString('en-US', {
    minimumFractionDigits: priceScale,
    maximumFractionDigits: priceScale,
  });
}

/** The same with its currency, and the sign of a returned amount before it: "-¥20.00". */
export function moneyText(money: number): string {
  return `${money < 0 ? '-' : ''}${stores.commonStore.curMoneySymbol}${amountText(money)}`;
}
