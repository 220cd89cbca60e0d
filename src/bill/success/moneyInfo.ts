import { stores } from '../../core/stores';
import { billInfo } from './billInfo';

/** An amount with its currency; "***", for what the user may not see, has none. */
export const moneyInfo = (title: string, amount: number | string) =>
  billInfo(
    title,
    Number.isNaN(Number(amount)) ? amount : stores.commonStore.curMoneySymbol + amount,
  );
