import { stores } from '../../core/stores';

/** An amount with the sign of a returned one before the currency: "-¥20.00". */
export function moneyText(money: number): string {
  const { curMoneySymbol, priceScale } = stores.commonStore;
  return `${money < 0 ? '-' : ''}${curMoneySymbol}${Math.abs(money).toFixed(priceScale)}`;
}
