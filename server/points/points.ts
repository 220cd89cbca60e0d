import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { round } from '../../src/core/numbers/DecimalMath';
import { linesOf } from '../bill/billLines';
import { rechargedOn } from '../bill/rechargeMoney';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { shopParam, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { onlyFields } from '../core/records/onlyFields';
import { find, type Rec, records } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { payoutOn, rechargesLess } from '../standing/question';
import { endsAfter } from './endedScore';
import { scoreTimesOf } from './scoreMultiples';
import { pricedGoods, type ScoreTerms, scoreFor } from './scoreTerms';

/** By `domainKind`: points for what is bought, points that pay, points for what is recharged. */
export const SCORE_RULES = { consumption: 21, deduction: 22, recharge: 23 } as const;

/** So much money for so many points. */
export const scoreRule = (domainKind: number, session: Session): Rec<'scoreRule'> | undefined =>
  records('scoreRule', { domainKind }, session)[0];

/** The line with which points pay. */
export const POINTS_GOODS = '66666';

/** Whether goods bring points: special offers and what is sold too cheaply don't, where the shop says so. */
function pointsRule(session: Session) {
  const skipsOffers = shopParam('rofa_special_produce_score', session) === '0';
  const least =
    shopParam('discount_not_produce_score', session) === '1'
      ? Number(shopParam('discount_not_produce_score_limit', session)) || 0
      : 0;
  const isCheap = ({ price, realPrice }: SaleFormLine) =>
    Number(price) > 0 && Number(realPrice) / Number(price) < least;
  return (line: SaleFormLine) =>
    !isCheap(line) && !(skipsOffers && styleOf(line.tenantSpuId, session)?.special === 1);
}

/** Goods of a known sale that come back. */
export const isRefund = ({ srcType, relBillId }: Fields<'srcType' | 'relBillId'>) =>
  Number(srcType) === BillRecordType.SaleReturnBill && Number(relBillId) > 0;

/** Stored money that was recharged: for credit and an order's deposit nobody got points or merit yet. */
export const rechargedMoney = ({ storedPaid, depositUsed = 0, prepaid = 0, ...sale }: Bill) =>
  storedPaid - (sale.creditPaid ?? depositUsed - prepaid);

/** What decides about the points of a bill today; `beside` follows from how it is paid. */
function termsOfToday(bill: Bill, session: Session): ScoreTerms {
  const kind = SCORE_RULES[bill.kind === 'recharge' ? 'recharge' : 'consumption'];
  const rule = usesScore(session) ? scoreRule(kind, session) : undefined;
  const [goods] = records('specialGoods', { code: POINTS_GOODS }, session);
  return {
    money: rule?.flag === 1 ? rule.money : 0,
    score: rule?.score ?? 0,
    round: shopParam('rofa_rounding_score', session) ?? '',
    times: bill.scoreTerms?.times ?? bill.scoreTimes ?? scoreTimesOf(bill, session),
    byStored: shopParam('store_value_cos_allow_cal_score', session) !== '0',
    byGift: shopParam('rofa_gift_pay_money_cal_score', session) === '1',
    byPoints: Number(goods?.scoreCount) === 0,
    beside: 0,
  };
}

/** The goods of a sale that bring no points; what was on it before stays as it was. */
function withoutPoints(details: SaleFormLine[], old: Bill | undefined, session: Session) {
  const bringsPoints = pointsRule(session);
  const known = new Set(old?.scoreless && linesOf(old.id).map(pricedGoods));
  return details.filter((line) =>
    known.has(pricedGoods(line))
      ? old?.scoreless.includes(pricedGoods(line))
      : Number(line.num) > 0 && !bringsPoints(line),
  );
}

/** Only points that were multiplied mark a bill, which can't be edited any more. */
const pointsFor = (price: number, scoreTerms: ScoreTerms) => {
  const score = scoreFor(price, scoreTerms);
  return { scoreTerms, score, scoreTimesFlag: score > 0 && scoreTerms.times > 1 ? 1 : 0 };
};

/** The points that the money of a recharge brings; what is paid out takes along those of its own. */
export function rechargeScore(bill: Bill, session: Session) {
  const money = rechargedOn(bill);
  const points = pointsFor(money, bill.scoreTerms ?? termsOfToday(bill, session));
  if (money >= 0) return points;
  const less = rechargesLess(bill.compId, bill.id, payoutOn(bill, session));
  return { ...points, score: -rechargeScoreBack(less, session) || 0 };
}

/**
 * The points that a bill brings its customer, by the terms of its day. Those of goods that come back on it follow once it
 * is saved.
 */
export function earnedScore(
  bill: Bill,
  details: SaleFormLine[],
  old: Bill | undefined,
  session: Session,
) {
  const { kind, compId, proDate, due, verified, grouponPaid = 0, scoreMoney = 0 } = bill;
  const known = old?.compId === compId && old.proDate === proDate ? old : undefined;
  // Older bills say only what it came to.
  const isAsItWas = !known?.scoreTerms && known?.due === due && known.payMoney === bill.payMoney;
  if (known && (isAsItWas || endsAfter(known).length)) {
    return onlyFields(known, 'score scoreTerms scoreTimes scoreTimesFlag scoreless');
  }
  const terms: ScoreTerms = known?.scoreTerms ?? termsOfToday(bill, session);
  if (kind === 'recharge') return rechargeScore({ ...bill, scoreTerms: terms }, session);
  const without = withoutPoints(details, known, session);
  const bringsNone =
    bill.srcType === BillRecordType.CollectionBill || Number(bill.notProduceScore) === 1;
  const beside = sum([
    grouponPaid,
    terms.byPoints ? scoreMoney : 0,
    terms.byStored ? 0 : -Math.max(0, rechargedMoney(bill)),
    terms.byGift ? 0 : -Math.max(0, bill.giftPaid),
    ...without.map(({ money }) => -Number(money)),
  ]);
  // Debts have brought their points on their own day.
  const price = Math.max(0, sum([due, verified, -grouponPaid]));
  return {
    scoreless: [...new Set(without.map(pricedGoods))],
    ...pointsFor(price, { ...terms, beside: bringsNone ? null : beside }),
  };
}

/** The points that recharges had brought go with their money, in whole ones if they brought such. */
export const rechargeScoreBack = (less: ReturnType<typeof rechargesLess>, session: Session) =>
  sum(
    less.flatMap(({ recharge: id, had, has }) => {
      const recharge = find('recharge', id, session) as Bill | undefined;
      if (!recharge) return [];
      const decimals = Number.isInteger(recharge.score) ? 0 : 2;
      const whole = rechargedOn(recharge);
      return [had, -has].map((money) => round((recharge.score * money) / whole, decimals));
    }),
  );
