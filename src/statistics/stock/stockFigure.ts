import { figureText } from '../figureText';

export const MONEY = ['stockMoney', 'salesValue'];

/** Pieces as they are, money with its decimals. */
export const stockFigure = (field: string, figure: unknown) =>
  MONEY.includes(field) ? figureText(figure) : String(figure ?? 0);
