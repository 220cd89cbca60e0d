import { priceScale } from '../params';
import type { Session } from '../people/session';
import { sayFigure } from '../texts/say';
import { currencyOf } from './currencies';

/** An amount as the shop's customers read it. */
export function shownMoney(money: unknown, session: Pick<Session, 'unitId' | 'shopId'>) {
  const amount = Number(money) || 0;
  const symbol = currencyOf(session)?.symbol ?? '';
  const figure = sayFigure(Math.abs(amount).toFixed(priceScale(session)));
  return `${amount < 0 ? '-' : ''}${symbol}${figure}`;
}
