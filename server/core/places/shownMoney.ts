import { withCurrencyOf } from '../../../src/core/texts/figureMarks';
import { withDecimals } from '../../../src/core/texts/withDecimals';
import { priceScale } from '../params';
import type { Session } from '../people/session';
import { sayFigure, spokenNow } from '../texts/say';
import { currencyOf } from './currencies';

/** An amount as whoever asks reads it: "-¥1,688.40", "1 688,40 €". */
export function shownMoney(money: unknown, session: Pick<Session, 'unitId' | 'shopId'>) {
  const amount = Number(money) || 0;
  const figure = sayFigure(withDecimals(Math.abs(amount), priceScale(session)));
  const { symbol } = currencyOf(session);
  return (amount < 0 ? '-' : '') + withCurrencyOf(spokenNow().slice(0, 2), symbol, figure);
}
