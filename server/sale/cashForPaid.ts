import { partBetween, type Shares, shareBack, surplusOf } from '../../src/bill/refund/refundShares';
import { linesOf } from '../bill/billLines';
import { billBalance, pendingMoney } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import { priceScale } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, find, get } from '../core/records/record';
import { cashBackOf, ruleInForce } from '../marketing/cashBack';
import { bookCashBack, cashBackBill, cashFor, giveCashAgain, takeBackCash } from './givenCash';
import { returnedOf } from './goodsLeft';

/** What a sale that was made on credit has brought so far, by the rule of its day. */
interface CashTerms {
  rule: NonNullable<ReturnType<typeof ruleInForce>>;
  given: number;
}

export const ownPrice = ({ dueAlone, due }: Bill) => dueAlone ?? due;

/** What was paid of a debt later. Goods that came back ended a part of it, but nobody paid that. */
const repaidOf = ({ id }: Bill) =>
  value(
    `SELECT total(num) FROM debtMark WHERE what = 'repaid' AND sale = ?1 AND bill NOT IN (
       SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.relBillId') = ?1
       UNION ALL SELECT used.bill FROM line JOIN returnedPiece used ON used.soldLine = line.id
       WHERE line.bill = ?1)`,
    id,
  ) ?? 0;

/** What the customer hasn't paid of a sale. Scan pay that is on its way isn't a debt. */
export function owedOf(sale: Bill, session: Session): number {
  const paid = [billBalance(sale), pendingMoney(sale.form.payways), repaidOf(sale)];
  const owed = Math.max(0, -sum(paid));
  const settling = find('sale', sale.verifiedBy, session) as Bill | undefined;
  if (!owed || !settling) return owed;
  // Whatever is missing on the bill that settles it is missing for that one's own goods first.
  return Math.min(owed, Math.max(0, sum([owedOf(settling, session), -ownPrice(settling)])));
}

function earnedCash(
  sale: Bill,
  details: readonly Form[],
  rule: CashTerms['rule'],
  session: Session,
  owed = owedOf(sale, session),
) {
  const due = sum([ownPrice(sale), -owed]);
  return cashBackOf({ details, due, giftPaid: sale.giftPaid }, session, rule)?.money ?? 0;
}

/** What a sale on credit brings once all of it is paid. */
export function promisedCash(sale: Bill, session: Session) {
  const terms: CashTerms | undefined = sale.cashTerms;
  return terms && earnedCash(sale, linesOf(sale.id), terms.rule, session, 0);
}

/** The part of a sale's cash that goes back with goods. */
export function cashWithGoods(sale: Bill, shares: Shares, session: Session) {
  const promised = promisedCash(sale, session);
  if (promised === undefined) return cashFor(sale.id, shares, session);
  return surplusOf(givenCash(sale), promised, shares, priceScale(session));
}

const givenCash = ({ id }: Bill): number => cashBackBill(id)?.giftsMoney ?? 0;

/** What the goods that are still with the customer can bring at most, beyond what he got already. */
function openCash(sale: Bill, session: Session) {
  const returned = returnedOf(sale.id);
  const share = shareBack(linesOf(sale.id), ({ id }) => returned.get(id) ?? 0);
  const most = partBetween([share, 1], promisedCash(sale, session) ?? 0, priceScale(session));
  return Math.max(0, sum([most, -givenCash(sale)]));
}

/** Cash for what is paid of a new sale. */
export function giveCashBack(sale: Bill, details: readonly Form[], session: Session) {
  const isWanted = Number(sale.form.giveBilledCash) === 1 && sale.compId;
  const rule = isWanted ? ruleInForce(session) : undefined;
  const given = rule ? earnedCash(sale, details, rule, session) : 0;
  if (given) bookCashBack(sale, given, session);
  const cashTerms = rule && owedOf(sale, session) ? { rule, given } : undefined;
  if (cashTerms || sale.cashTerms) annotate('sale', sale.id, { cashTerms }, session);
}

/** The customer's sales whose debt this bill may have paid, or has no longer, with what each still promises. */
export function salesRepaidBy(bill: Bill, terms: 'cashTerms' | 'couponTerms', session: Session) {
  const { compId, ver, flag, form } = bill;
  const isNew = ver === 1 && flag === 1;
  const settles = billBalance(bill) > 0 || Boolean(form.fin?.verifyBillIds);
  if (!compId || (isNew && !settles)) return [];
  return rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.compId') = ? AND flag = 1
     AND json_extract(data, ?) IS NOT NULL`,
    compId,
    `$.${terms}`,
  ).map(({ id }) => get('sale', id, session) as Bill);
}

/** A debt was paid, or isn't any more: the cash for it follows, but what the customer has spent of it. */
export function followPaidDebts(bill: Bill, given: Session) {
  const { compId } = bill;
  for (const sale of salesRepaidBy(bill, 'cashTerms', given)) {
    const { id } = sale;
    const session = { ...given, shopId: sale.shopId };
    const { rule, given: former }: CashTerms = sale.cashTerms;
    const more = sum([earnedCash(sale, linesOf(id), rule, session), -former]);
    const change = Math.max(
      Math.min(more, openCash(sale, session)),
      -Math.max(0, total('gift', compId)),
    );
    if (!change) continue;
    if (change > 0) giveCashAgain(sale, compId, change, session);
    else takeBackCash(id, session, -change);
    annotate('sale', id, { cashTerms: { rule, given: sum([former, change]) } }, session);
  }
}
