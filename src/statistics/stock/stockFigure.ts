import { figureText } from '../../core/texts/figureText';
import { reportMoney } from '../reportMoney';

export const MONEY = ['stockMoney', 'salesValue'];

/** Pieces as they are, money with its decimals. */
export const stockFigure = (field: string, figure: unknown) =>
  MONEY.includes(field) ? reportMoney(figure) : figureText(Number(figure) || 0);
