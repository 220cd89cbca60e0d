import { Features } from '../../../src/core/rights/Features';
import type { Period } from '../../../src/statistics/periods';
import type { Fields } from '../forms/form';
import { authorizationOf, shopsOf } from '../people/authorizations';
import { notBeforeAllowed, seesOwnSalesOnly } from '../people/limits';
import { may } from '../people/rights';
import { refuse, type Session } from '../people/session';
import { dateText, find } from './record';

/** What a report is about. */
export interface Scope {
  period: Period;
  shops: number[];
  session: Session;
}

/**
 * The shops of a report. Whoever may not see several gets his own, whatever he asks for; all others
 * choose among those in which they may work.
 */
export function reportShops({ shopIds }: Fields<'shopIds'>, session: Session): number[] {
  if (!may(Features.diary.multiShop, session)) return [session.shopId];
  const authorization = authorizationOf(session.userId, session);
  const own = (authorization ? shopsOf(authorization) : [session.shopId]).filter(
    (id) => find('shop', id, session)?.flag === 1,
  );
  const asked = String(shopIds ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  if (!asked.length || asked.includes(-1)) return own;
  const chosen = own.filter((id) => asked.includes(id));
  return chosen.length ? chosen : refuse('您没有查看该门店统计的权限');
}

/** A day of a form, today when it names none. */
export function dayOf(given: unknown) {
  const day = String(given || dateText());
  return /^\d{4}-\d\d-\d\d/.test(day) ? day.slice(0, 10) : refuse('日期不正确');
}

/** The days and shops of a form that filters a ranking. */
export function scopeOf(
  form: Fields<'proDateGte' | 'proDateLte' | 'shopIds'>,
  session: Session,
): Scope {
  const startDate = dayOf(form.proDateGte);
  const period = { startDate, endDate: dayOf(form.proDateLte || startDate) };
  return { period, shops: reportShops(form, session), session };
}

/** The business, days and shops of a scope; no day before those that the person may look at. */
export const boundDays = ({ period, shops, session }: Scope) => {
  const from = notBeforeAllowed(period.startDate, session);
  return [session.unitId, from, period.endDate, JSON.stringify(shops)] as const;
};

const IN_DAYS = `unitId = ? AND proDate BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?))`;

/** A scope as a condition on the lines that were sold, and the values bound in it. */
export const IN_SCOPE = `${IN_DAYS}
  AND (? OR bill IN (SELECT own.bill FROM sold own WHERE instr(',' || own.ownerIds || ',', ?)))`;

/** The same for whole sales, and for the sums of their days. */
export const SALES_IN_SCOPE = `${IN_DAYS} AND (? OR instr(',' || ownerIds || ',', ?))`;

export const bound = (scope: Scope) => {
  const { session } = scope;
  const seesAll = seesOwnSalesOnly(session) ? 0 : 1;
  return [...boundDays(scope), seesAll, `,${session.userId},`] as const;
};
