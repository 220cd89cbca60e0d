import { BillRecordType } from '../../src/bill/BillRecordType';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import { linesOf } from '../bill/billLines';
import { cashBackBill } from '../bill/cashBackBill';
import { forgetFormer } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { ownerOfShop, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows, run } from '../core/records/db';
import { annotate, get, records } from '../core/records/record';
import { cashTerms } from '../marketing/cashBack';
import { rewardTerms } from '../marketing/referralRewards';
import { accountOf } from './account';
import { entriesOf } from './entries';
import { bookLetOff } from './letOff';
import { stateOf } from './settle';
import type { Standing } from './standing';
import type { SaleTerms } from './terms';

/** What returns in force took back of a sale, as former programs noted it on them. */
interface Taken {
  sale: number;
  cash: number;
  coupons: number[];
  spent?: number[];
}

const takenBy = ({ relBillId: sale, takenBack = [], ...refund }: Bill): Taken[] => {
  const { cashTaken, couponsTaken: coupons = [], couponsBack: spent = [] } = refund;
  return [...takenBack, { sale, cash: amount(cashTaken), coupons, spent }];
};

const markTaken = (coupons: readonly number[]) =>
  run(
    `UPDATE rec SET data = json_set(data, '$.isTakenBack', 1)
     WHERE kind = 'custCoupon' AND id IN (SELECT value FROM json_each(?))`,
    JSON.stringify(coupons),
  );

/** What a sale has given becomes its terms: from now on only what changes is booked. */
function formerTerms(
  sale: Bill,
  standing: Standing,
  taken: readonly Taken[],
  session: Session,
): SaleTerms {
  const given = cashBackBill(sale.id)?.giftsMoney ?? 0;
  const whole = sum([given, ...taken.map(({ cash }) => cash)]);
  const rule = sale.cashTerms?.rule;
  markTaken(taken.flatMap((one) => one.coupons));
  const spent = taken.flatMap((one) => one.spent ?? []);
  const hasCoupons = rows(
    "SELECT 1 FROM rec WHERE kind = 'custCoupon' AND json_extract(data, '$.givenBillId') = ? LIMIT 1",
    sale.id,
  ).length;
  const [reward] = records('referralReward', { relBillId: sale.id, flag: '-1,0,1' }, session);
  return {
    cash: rule
      ? { rule: cashTerms(rule, linesOf(sale.id), session) }
      : whole
        ? { more: whole }
        : undefined,
    coupons: sale.couponTerms ? { plan: sale.couponTerms } : hasCoupons ? {} : undefined,
    reward: reward?.rule ?? (standing.owed ? rewardTerms(sale.compId, session) : undefined),
    couponsBack: spent.length ? spent : undefined,
  };
}

/** Who has bought something, as the owner of a shop in which he did. */
const buyers = () =>
  rows<{ compId: number; unitId: number; shopId: number }>(
    `SELECT json_extract(data, '$.compId') compId, unitId, min(shopId) shopId FROM rec
     WHERE kind = 'sale' AND flag = 1 AND json_extract(data, '$.compId') > 0 GROUP BY 1, 2`,
  ).map(({ compId, ...shop }) => ({ compId, session: ownerOfShop(shop) }));

/** Sales that promised or gave something, or were paid with coupons. */
const PROMISING = `SELECT json_extract(data, '$.relBillId') id FROM rec WHERE kind = 'recharge'
    AND json_extract(data, '$.srcType') = ${RechargeBillSrcType.billedCash}
  UNION SELECT json_extract(data, '$.relBillId') FROM rec WHERE kind = 'referralReward'
  UNION SELECT json_extract(data, '$.givenBillId') FROM rec WHERE kind = 'custCoupon'
  UNION SELECT json_extract(data, '$.usedBillId') FROM rec WHERE kind = 'custCoupon'
  UNION SELECT id FROM rec WHERE kind = 'sale' AND (json_extract(data, '$.cashTerms') IS NOT NULL
    OR json_extract(data, '$.couponTerms') IS NOT NULL OR json_extract(data, '$.due') > 0
    AND json_extract(data, '$.due') > json_extract(data, '$.payMoney')
    OR json_array_length(data, '$.couponShares') > 0)`;

/**
 * Sales of former programs don't say what they promise: what each has given by now is as it should be.
 */
export function noteFormerStandings() {
  const promising = new Set(rows<{ id: number }>(PROMISING).map(({ id }) => id));
  run("DELETE FROM flow WHERE what = 'repaid'");
  for (const { compId, session } of buyers()) {
    const entries = entriesOf(compId);
    const taken = entries
      .filter(({ returned }) => returned?.length)
      .flatMap(({ id }) => takenBy(get('sale', id, session) as Bill));
    for (const standing of accountOf(entries).bills.values()) {
      if (!promising.has(standing.id) || standing.id === compId) continue;
      const sale = get('sale', standing.id, session) as Bill;
      const own = { ...session, shopId: sale.shopId };
      const terms = formerTerms(
        sale,
        standing,
        taken.filter((one) => one.sale === sale.id),
        own,
      );
      const former = { cashTerms: undefined, couponTerms: undefined };
      annotate('sale', sale.id, { ...former, terms, settledAs: '' }, own);
    }
  }
}

/**
 * What sales have given by former rules stays, until something becomes of them. By then it is their customer's. What was
 * let off stands with the goods that it made cheaper.
 */
export function noteFormerStates() {
  run(
    `UPDATE rec SET data = json_set(data, '$.terms.cash', json_extract(data, '$.terms.cash.aside'))
     WHERE kind = 'sale' AND json_extract(data, '$.terms.cash.aside') IS NOT NULL`,
  );
  const taken = rows<{ value: number }>(
    "SELECT value FROM rec, json_each(data, '$.terms.coupons.taken') WHERE kind = 'sale'",
  );
  markTaken(taken.map(({ value }) => value));
  for (const { compId, session } of buyers()) {
    const entries = entriesOf(compId);
    const { bills } = accountOf(entries);
    bookLetOff(bills, entries, session);
    for (const { id, settledAs } of entries) {
      const standing = bills.get(id);
      if (!standing || settledAs === undefined) continue;
      const state = stateOf(standing);
      if (state !== settledAs) annotate('sale', id, { settledAs: state }, session);
    }
  }
  forgetFormer();
}

/** Returns said once by their points alone which of them they were to take. */
export const noteFormerPoints = () =>
  run(
    `UPDATE rec SET data = json_set(data,
       '$.form.deductScore', json(iif(json_extract(data, '$.scoreShares') IS NOT NULL
         OR json_extract(data, '$.score') < 0, 'true', 'false')),
       '$.form.returnUsedScore', json(iif(json_extract(data, '$.usedScore') < 0, 'true', 'false')))
     WHERE kind = 'sale' AND json_extract(data, '$.srcType') = ${BillRecordType.SaleReturnBill}`,
  );
