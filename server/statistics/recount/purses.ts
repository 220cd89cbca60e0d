import { minus, plus } from '../../../src/core/numbers/DecimalMath';
import type { Bill } from '../../core/billKinds';
import type { Counted } from '../../core/records/ledger';
import type { Rec } from '../../core/records/record';
import type { Kind } from '../../core/records/recordFields';
import { type Asked, report } from './asked';
import type { Papers } from './papers';
import { balanceOf } from './payments';
import { sumOf, type Told, toldByRow } from './sums';

const MALL = 15;

/** What a record did to what a customer or supplier has. */
interface Change {
  party: number;
  record: Rec;
  /** Credit, or a debt below 0. */
  balance: number;
  /** Money that was paid in before, and what was given on top. */
  stored: number;
  gift: number;
  score: number;
  /** Points that paid. */
  usedScore: number;
}

const isPaid = ({ form }: Bill) => form.payways.every(({ payFlag }) => Number(payFlag) === 1);

/** What a top-up brings: the gift only when all of it is paid. */
function ofRecharge(bill: Bill) {
  const { payMoney, giftsScore, score, rechargeMoney, paidDebt = 0 } = bill;
  // What belonged to money that pays debts by now was taken back.
  const { giftsMoney = 0, giftsLess = 0, scoreLess = 0 } = bill;
  // Some pay in a sum that has its gift in it, and all of it is gift money.
  const isOneSum = !Number(rechargeMoney) && payMoney;
  const gift = isPaid(bill) ? minus(giftsMoney, giftsLess) : isOneSum ? payMoney : 0;
  // What he owed was paid first.
  const debt = Math.max(0, Math.min(payMoney, paidDebt));
  return {
    balance: debt,
    stored: isOneSum ? 0 : minus(payMoney, debt),
    gift: isOneSum ? minus(gift, debt) : gift,
    score: isPaid(bill) ? plus(score, giftsScore ?? 0, -scoreLess) : 0,
  };
}

const PURSES = ['balance', 'stored', 'gift', 'score'] as const;

/** All that ever changed what the customers and suppliers of a business have. */
function changesOf(papers: Papers): Change[] {
  const nothing = { balance: 0, stored: 0, gift: 0, score: 0, usedScore: 0 };
  const change = (record: Rec, party: number, numbers: Partial<Change>) => ({
    ...nothing,
    record,
    party,
    ...numbers,
  });
  const booked = (kind: Kind, partyOf: (record: Rec) => number) =>
    papers.every(kind).map((record) => {
      const sum = (what: Counted) => sumOf(papers.booked(record, what), ({ num }) => num);
      const [balance, stored, gift, score] = PURSES.map(sum);
      return change(record, partyOf(record), { balance, stored, gift, score });
    });
  // What is paid on an order is to his credit until goods are delivered for it.
  const ordered = (['order', 'purchaseOrder', 'supplierPayment'] as const).flatMap((kind) =>
    papers.inForce(kind).map((bill) =>
      change(bill, bill.compId, {
        balance: balanceOf({ ...bill, due: 0 }),
        stored: -bill.storedPaid,
        gift: -bill.giftPaid,
      }),
    ),
  );
  const traded = (['sale', 'purchase'] as const).flatMap((kind) =>
    papers.inForce(kind).map((bill) =>
      change(bill, bill.compId, {
        balance: plus(balanceOf(bill), -bill.verified, -bill.prepaid),
        stored: -bill.storedPaid,
        gift: -bill.giftPaid,
        score: plus(bill.score, -bill.usedScore),
        usedScore: bill.usedScore,
      }),
    ),
  );
  return [
    ...traded,
    ...ordered,
    ...papers.inForce('recharge').map((bill) => change(bill, bill.compId, ofRecharge(bill))),
    ...papers.every('scoreChange').map((one) => change(one, one.custId, { score: one.score })),
    // What somebody brought from before, and what stays of a paid rank that was cancelled.
    ...booked('sc_user_cust', ({ id }) => id),
    ...booked('sc_org_supp', ({ id }) => id),
    ...booked('svipBill', ({ compId }) => compId),
  ].filter(({ party }) => party);
}

const totalOf = (own: readonly Change[], name: (typeof PURSES)[number]) =>
  sumOf(own, (change) => change[name]);

/** What the customers have, and what points did on the day. */
export function points(asked: Asked): Told {
  const { at, papers, shops } = asked;
  const changes = changesOf(papers);
  const isApart = papers.setting('rofa_enable_verification', at.shopId) === '1';
  const known = new Set(papers.inForce('sc_user_cust').map(({ id }) => id));
  const list = at.ask('vx-mdm-user-cust-list', { flag: 1, pageSize: 0 });
  const purses = toldByRow(
    list.rows,
    'id',
    changes.filter(({ party }) => known.has(party)),
    ({ party }) => party,
    (own) => ({
      balance: plus(totalOf(own, 'balance'), isApart ? 0 : totalOf(own, 'stored')),
      storedBalance: isApart
        ? totalOf(own, 'stored')
        : Math.max(
            0,
            Math.min(totalOf(own, 'stored'), plus(totalOf(own, 'balance'), totalOf(own, 'stored'))),
          ),
      giftBalance: totalOf(own, 'gift'),
      score: totalOf(own, 'score'),
    }),
  );
  const today = changes
    .filter(({ score, usedScore }) => score || usedScore)
    .filter(({ record }) => shops.includes(record.shopId) && record.proDate === papers.day);
  const gained = ({ record, score, usedScore }: Change) =>
    ['sale', 'recharge'].includes(record.kind) || score > 0 ? plus(score, usedScore) : 0;
  const ranking = report(asked, 'fetchCustomerAnalyseDataWithScore');
  const moves = toldByRow(
    ranking.rows,
    'compId',
    today,
    ({ party }) => party,
    (own, id) => ({
      balScore: totalOf(
        changes.filter(({ party }) => party === id),
        'score',
      ),
      gainedScore: sumOf(own, gained),
      exchangeScore: sumOf(
        own.filter(({ record }) => record.srcType !== MALL),
        ({ usedScore }) => usedScore,
      ),
    }),
  );
  return { ...purses, ...moves };
}

/** What was bought of each supplier, and what is still to be paid. */
export function suppliers({ at, papers }: Asked): Told {
  const { rows } = at.ask('vx-mdm-fetchSupplierList', { fillData: 1, flag: 1, pageSize: 0 });
  const shown = new Set((rows as { id: number }[]).map(({ id }) => id));
  return toldByRow(
    rows,
    'id',
    changesOf(papers).filter(({ party }) => shown.has(party)),
    ({ party }) => party,
    (own) => {
      const bought = own.map(({ record }) => record).filter(({ kind }) => kind === 'purchase');
      return {
        balance: totalOf(own, 'balance'),
        billCount: bought.length,
        totalNum: sumOf(bought, ({ totalNum = 0 }) => totalNum),
        totalSum: sumOf(bought, ({ totalMoney = 0 }) => totalMoney),
      };
    },
  );
}

/** What became of the coupons that customers got, and what they took off sales. */
export function coupons({ at, papers }: Asked): Told {
  const sales = papers.inForce('sale');
  const cameBack = new Set(
    sales.flatMap(({ id: sale, terms }) =>
      ((terms?.couponsBack ?? []) as number[]).map((id) => [sale, id].join()),
    ),
  );
  const used = new Map(
    sales.flatMap(({ id, couponShares = [] }) =>
      (couponShares as { mineId: number; money: number }[])
        .filter(({ mineId }) => !cameBack.has([id, mineId].join()))
        .map(({ mineId, money }) => [mineId, money] as const),
    ),
  );
  const given = papers.every('custCoupon').filter(({ flag }) => flag !== -1);
  const isUsed = ({ id }: Rec<'custCoupon'>) => used.has(id);
  const isOver = (own: Rec<'custCoupon'>) =>
    !isUsed(own) && own.expiresDate && own.expiresDate.slice(0, 10) < papers.day;
  const percent = (part: number, all: number) => Math.round((1000 * part) / all) / 10;
  const kinds = at.ask('vx-rofa-coupon-stat', { pageSize: 0 }).rows;
  const holders = at.ask('vx-rofa-coupon-custStat', { pageSize: 0 }).rows;
  return {
    ...toldByRow(
      kinds,
      'id',
      given,
      ({ coupId }) => coupId,
      (own) => ({
        couponNum: own.length,
        favorMoney: sumOf(own, ({ id }) => used.get(id) ?? 0),
        usedRate: percent(own.filter(isUsed).length, own.length),
        expiredRate: percent(own.filter(isOver).length, own.length),
      }),
    ),
    ...toldByRow(
      holders,
      'id',
      given,
      ({ custId }) => custId,
      (own) => ({
        couponNum: own.length,
        usedQuantity: own.filter(isUsed).length,
        validQuantity: own.filter((one) => !isUsed(one) && !isOver(one)).length,
      }),
    ),
  };
}
