import type { Form } from '../../core/people/session';
import type { Pieces } from './goodsMoved';
import type { Moved } from './moneyMoved';
import type { Papers } from './papers';
import type { Sold } from './sold';

type Asking = Record<string, string | number>;

/** Somebody at work in a shop, who asks as its pages do. */
export interface Reader {
  shopId: number;
  ask(method: string, jsonParam?: unknown, fields?: Asking): Form;
}

/** What a page is about: some shops of a business, with all that counts there. */
export interface Asked {
  at: Reader;
  shops: number[];
  papers: Papers;
  /** What was sold on the day. */
  sold: Sold[];
  /** All that ever moved their money and their goods. */
  money: Moved[];
  pieces: Pieces[];
}

/** Asks a report about the day. */
export function report({ at, shops, papers: { day } }: Asked, method: string, more: Asking = {}) {
  const days = { proDateGte: day, proDateLte: day };
  const form = { ...days, shopIds: shops.join(), pageSize: 0, ...more };
  return at.ask(`vx-rofa-${method}`, undefined, form);
}
