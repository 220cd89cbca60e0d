import { moneyText } from '../../core/texts/moneyText';
import { billInfo } from './billInfo';

/** An amount with its currency; "***", for what the user may not see, has none. */
export const moneyInfo = (title: string, amount: number | string) =>
  billInfo(title, Number.isNaN(Number(amount)) ? amount : moneyText(Number(amount)));
