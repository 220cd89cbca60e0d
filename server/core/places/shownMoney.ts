import { marksOf, withMarks, withSymbol } from '../../../src/core/texts/figureMarks';
import { withDecimals } from '../../../src/core/texts/withDecimals';
import { priceScale } from '../params';
import type { Session } from '../people/session';
import { spokenNow } from '../texts/say';
import { currencyOf } from './currencies';

/** An amount as whoever asks reads it: "-¥1,688.40", "1 688,40 €". */
export function shownMoney(money: unknown, session: Pick<Session, 'unitId' | 'shopId'>) {
  const amount = Number(money) || 0;
  const { abbr, symbol } = currencyOf(session);
  const marks = marksOf(spokenNow(), abbr);
  const figure = withMarks(marks, withDecimals(Math.abs(amount), priceScale(session)));
  return (amount < 0 ? '-' : '') + withSymbol(marks, symbol, figure);
}
