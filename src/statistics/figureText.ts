import { amountText, minusOf } from '../core/texts/moneyText';

/** A figure of a report, below 0 too, with the decimals of the shop's money. */
export const figureText = (figure: unknown) => {
  const number = Number(figure) || 0;
  return `${minusOf(number)}${amountText(number)}`;
};

export const HIDDEN_COST = '******';

/** What goods cost; the server leaves it out for those who may not know it. */
export const costText = (cost: unknown) => (cost === undefined ? HIDDEN_COST : figureText(cost));
