import type { SaleForm } from '../../src/bill/saleForm';
import { RETURN_IS_LATE } from '../../src/bill/saveRefusals';
import { linesOf } from '../bill/billLines';
import { shopParam } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { daysAgo, get } from '../core/records/record';
import { type Bought, broughtFrom, takeLatest } from './lastBought';

/**
 * The shop asks before it takes back what was sold too long ago, or doesn't take it at all. What a changed bill had taken
 * back before was in time.
 */
export function checkReturnDays(form: SaleForm, session: Session) {
  const days = Number(shopParam('sales_backmat_expiredays', session) ?? 0);
  const isRefused = shopParam('sales_back_expiredays_level', session) === '2';
  if (!(days > 0) || (!isRefused && Number(form.backExpireDaysAffirm) === 1)) return;
  const isByEntry = shopParam('expiredays_sales_prodate', session) === '1';
  const { main, details = [] } = form;
  const known = new Map(linesOf(Number(main.id) || 0).map(({ id, num }) => [id, num]));
  const taken = new Map<number, number>();
  const pieces = details.flatMap((line) => {
    const num = Math.max(0, -amount(line.num));
    if (!num) return [];
    // Whose they are that somebody unknown brings nobody can tell: they may be the last ones.
    const held = broughtFrom(line, main, session);
    const latest = held.toSorted((a, b) => b.proDate.localeCompare(a.proDate));
    const before = Math.min(num, Math.max(0, -(known.get(Number(line.id)) ?? 0)));
    takeLatest(latest, before, taken);
    return takeLatest(latest, sum([num, -before]), taken);
  });
  const soldOn = ({ bill, proDate }: Bought) =>
    isByEntry ? get('sale', bill, session).createdDate.slice(0, 10) : proDate;
  const isLate = pieces.some((from) => soldOn(from) < daysAgo(days));
  if (!isLate) return;
  if (isRefused) refuse(`已超过${days}天的退货期限，不能退货`);
  refuse(`已超过${days}天的退货期限，是否继续？`, RETURN_IS_LATE);
}
