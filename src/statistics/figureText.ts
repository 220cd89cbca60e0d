import { seesCosts } from '../core/rights/seesCosts';
import { amountText, minusOf } from '../core/texts/moneyText';

/** A figure of a report, below 0 too, with the decimals of the shop's money. */
export const figureText = (figure: unknown) => {
  const number = Number(figure) || 0;
  return `${minusOf(number)}${amountText(number)}`;
};

export const HIDDEN_COST = '******';

/** What goods cost, for whoever may know it. */
export const costText = (cost: unknown) =>
  cost === undefined || !seesCosts() ? HIDDEN_COST : figureText(cost);
