import { amountText } from '../core/moneyText';

/** A figure of a report, below 0 too, with the decimals of the shop's money. */
export const figureText = (figure: unknown) => {
  const number = Number(figure) || 0;
  return `${number < 0 ? '-' : ''}${amountText(number)}`;
};
