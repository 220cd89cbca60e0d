import { contentOf } from '../../src/bill/sale/contentOf';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import type { Session } from '../core/people/session';
import { amount, spread } from '../core/records/amounts';
import { find, insert, type Rec, records } from '../core/records/record';

/** An activity that took something off a sale, in the version that held then. */
export interface Offer {
  id: number;
  ver: number;
  money: number;
  /** It had ended by then, and held only for goods that were exchanged: these have its price by now. */
  hasEnded?: boolean;
}

/** Somebody changes an activity: what was sold with it keeps its terms. */
export function keepTerms(act: Rec<'activity'>, session: Session) {
  insert('activityTerms', { actId: act.id, actVer: act.ver, terms: act }, session);
}

/** The terms that an activity had in a version, or the oldest that are known. */
function termsOf({ id, ver }: Pick<Offer, 'id' | 'ver'>, session: Session) {
  const [former] = records('activityTerms', { actId: id, actVerGte: ver }, session);
  return (former?.terms ?? find('activity', id, session)) as Rec<'activity'> | undefined;
}

/** The activities that a saved sale was sold with, whatever became of them since. */
export function soldWith(sale: Rec<'sale'>, session: Session) {
  const noted: Offer[] = sale.offers ?? [];
  const ids = new Set<number>(sale.form.actIds?.map(Number));
  return [...ids].flatMap((id) => {
    const ver = noted.find((offer) => offer.id === id)?.ver ?? 0;
    return (id > 0 && termsOf({ id, ver }, session)) || [];
  });
}

/** The goods of a saved sale, their quantities and prices are what they were. */
export const isAsSold = (saleId: number, lines: readonly SaleFormLine[]) =>
  contentOf(linesOf(saleId)) === contentOf(lines);

/** What each of its activities took off a saved sale; older ones noted only the sum. */
export function formerMoney(sale: Rec<'sale'>, ids: number[], counted: number[]) {
  const noted: Offer[] | undefined = sale.offers;
  if (noted) return ids.map((id) => noted.find((offer) => offer.id === id)?.money ?? 0);
  return spread(amount(sale.actMoney), counted.some(Boolean) ? counted : counted.map(() => 1));
}
