import { seesCosts } from '../core/rights/seesCosts';
import { withoutFigures } from '../core/rights/withoutFigures';
import { HIDDEN } from '../core/texts/hidden';
import { moneyText } from '../core/texts/moneyText';

/** What the shop paid or is to pay for goods, for whoever may know it. */
export const purchaseMoneyText = (money?: number, textOf = moneyText) =>
  money === undefined || !seesCosts() ? HIDDEN : textOf(money);

/** A form without prices: the server knows them, and works out what it comes to. */
export function withoutPrices({ main, details, ...form }: { main: object; details: object[] }) {
  return {
    ...form,
    main: { ...main, totalMoney: '' },
    details: details.map((line) => ({
      ...withoutFigures(line),
      price: '',
      realPrice: '',
      money: '',
    })),
  };
}
