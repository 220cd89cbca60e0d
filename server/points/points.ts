import { BillRecordType } from '../../src/bill/BillRecordType';
import { partBetween, type Shares, shareBack } from '../../src/bill/refund/refundShares';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { linesOf } from '../bill/billLines';
import { wipedOffDebts } from '../bill/billMoney';
import { rechargedOn } from '../bill/rechargeMoney';
import type { Bill, Line } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { shopParam, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { find, get, type Rec, records, roundMoney } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { returnedOf, returnsOf, sharesOf } from '../sale/goodsLeft';
import { broughtFrom, originsOf, takeLatest } from '../sale/lastBought';
import { usedScoreBack } from '../sale/usedScoreBack';
import { payoutOn, rechargesLess } from '../standing/question';
import { endedScores } from './endedScore';

/** By `domainKind`: points for what is bought, points that pay, points for what is recharged. */
export const SCORE_RULES = { consumption: 21, deduction: 22, recharge: 23 } as const;

/** So much money for so many points. */
export const scoreRule = (domainKind: number, session: Session): Rec<'scoreRule'> | undefined =>
  records('scoreRule', { domainKind }, session)[0];

/** The line with which points pay. */
export const POINTS_GOODS = '66666';

const ROUND: Record<string, (score: number) => number> = {
  1: Math.floor,
  2: Math.ceil,
  3: Math.round,
};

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

/** Money with which nobody earns points. */
function withoutPoints(details: SaleFormLine[], session: Session) {
  const bringsPoints = pointsRule(session);
  const others = details.filter((line) => !bringsPoints(line));
  return sum(others.map(({ money }) => Number(money)));
}

const pricedGoods = ({ tenantSpuId, price, realPrice }: SaleFormLine) =>
  [tenantSpuId, price, realPrice].map(amount).join();

/** The goods of a sale that brought no points. */
function goodsWithoutPoints(details: SaleFormLine[], session: Session) {
  const bringsPoints = pointsRule(session);
  return [...new Set(details.filter((line) => !bringsPoints(line)).map(pricedGoods))];
}

/** The sold lines by which a sale's points go back. */
export function linesWithPoints<L extends SaleFormLine>(sale: Bill, lines: L[], session: Session) {
  // Former sales don't say it: by the rule of today all may have brought them.
  const others: string[] = sale.scoreless ?? goodsWithoutPoints(lines, session);
  const found = lines.filter((line) => Number(line.num) > 0 && !others.includes(pricedGoods(line)));
  return found.length ? found : lines;
}

/** What was paid with points earns new ones only where the shop wants it. */
function pointsMoney({ scoreMoney = 0 }: Bill, session: Session) {
  const [goods] = records('specialGoods', { code: POINTS_GOODS }, session);
  return Number(goods?.scoreCount) === 0 ? scoreMoney : 0;
}

/** Goods of a known sale that come back. */
export const isRefund = ({ srcType, relBillId }: Fields<'srcType' | 'relBillId'>) =>
  Number(srcType) === BillRecordType.SaleReturnBill && Number(relBillId) > 0;

/** Stored money that was recharged: for credit and an order's deposit nobody got points or merit yet. */
export const rechargedMoney = ({ storedPaid, depositUsed = 0, prepaid = 0, ...sale }: Bill) =>
  storedPaid - (sale.creditPaid ?? depositUsed - prepaid);

const isBack = ({ num }: SaleFormLine) => Number(num) < 0;

/** What goods come to that a bill got back, as a number below 0. */
const moneyBack = (details: SaleFormLine[]) =>
  sum(details.filter(isBack).map(({ money }) => Number(money)));

/** The points that a sale brought go back in whole ones, if it brought whole ones. */
export const scorePart = (shares: Shares, score: number) =>
  partBetween(shares, score, Number.isInteger(score) ? 0 : 2);

/** So much money brings by the rule of today. */
function scoreFor(money: number, domainKind: number, session: Session) {
  const rule = usesScore(session) ? scoreRule(domainKind, session) : undefined;
  if (rule?.flag !== 1 || !rule.money) return 0;
  const score = (money / rule.money) * rule.score;
  const size = Math.round(Math.abs(score) * 100) / 100;
  const round = ROUND[shopParam('rofa_rounding_score', session) ?? '0'] ?? ((all: number) => all);
  return roundMoney(Math.sign(score) * round(size));
}

/** What a return took of a sale's points, with those that had ended by then; nothing where they were left aside. */
function takenFrom(sale: Bill, { relBillId, score, scoreShares, scoreEnded, takenBySale }: Bill) {
  if (relBillId !== sale.id) return takenBySale?.[sale.id] ?? { ended: 0 };
  return { score: scoreShares ? -score : undefined, ended: amount(scoreEnded) };
}

/**
 * What goes back of the points that a sale brought, and how many of these its customer had lost by then. When a return
 * is cancelled, those after it keep the points on their papers: the next one makes up for what rounding leaves, unless
 * its points would go the other way.
 */
export function scoreBackOf(
  sale: Bill,
  sharesNow: (lines: Line[]) => Shares,
  session: Session,
  until = Number.POSITIVE_INFINITY,
) {
  const all = linesOf(sale.id);
  const lines = linesWithPoints(sale, all, session);
  const whole = soldScore(sale, all, session);
  const bills = new Set(returnsOf(sale.id).map(({ bill }) => bill));
  const former = Array.from(bills)
    .filter((id) => id < until)
    .map((id) => ({
      id,
      relBillId: sale.id,
      ...takenFrom(sale, get('sale', id, session) as Bill),
    }));
  const missing = former.map(({ score: taken, ...bill }) =>
    taken === undefined ? 0 : sum([scorePart(sharesOf(bill, lines), whole), -taken]),
  );
  const score = sum([scorePart(sharesNow(lines), whole), ...missing]);
  if (score * whole <= 0) return { score: 0, ended: 0 };
  const leftAside = former.map(({ ended }) => -ended);
  const lost = sum([endedScores([sale.compId])(sale, until), ...leftAside]);
  return { score, ended: score > 0 ? Math.min(score, lost) : 0 };
}

/** Which pieces of which sales come back; a saved bill has noted it. */
function piecesBack(bill: Bill, details: SaleFormLine[], session: Session) {
  if (bill.flag) return originsOf(bill.id);
  const taken = new Map<number, number>();
  return details.filter(isBack).flatMap((line) => {
    const pieces = takeLatest(broughtFrom(line, bill, session), -Number(line.num), taken);
    return pieces.map(({ bill: sale, ...piece }) => ({ ...piece, sale }));
  });
}

/**
 * The points that goods had brought their customer which come back on a bill of their own, less those that had paid them,
 * whatever the rule and the multiple of the day are by now. What he hadn't bought himself had brought him none.
 */
function broughtScore(bill: Bill, details: SaleFormLine[], session: Session) {
  const until = bill.id || Number.POSITIVE_INFINITY;
  const takenBySale: Record<number, ReturnType<typeof scoreBackOf> & { used: number }> = {};
  const pieces = piecesBack(bill, details, session).filter(({ compId }) => compId === bill.compId);
  const scores = Array.from(new Set(pieces.map(({ sale }) => sale)), (id) => {
    const sale = get('sale', id, session) as Bill;
    const former = returnsOf(id).filter((other) => other.bill < until);
    const returned = returnedOf(id, former);
    const before = (line: Line) => returned.get(line.id) ?? 0;
    const now = (line: Line) => pieces.filter((one) => one.id === line.id).map(({ num }) => num);
    const after = (line: Line) => sum([before(line), ...now(line)]);
    const sharesNow = (own: Line[]): Shares => [shareBack(own, before), shareBack(own, after)];
    const back = scoreBackOf(sale, sharesNow, session, until);
    const used = usedScoreBack(sale, sharesNow);
    takenBySale[id] = { ...back, used };
    return sum([back.score, -back.ended, -used]);
  });
  return { score: sum(scores), takenBySale };
}

/** The points of goods that a bill got back: if it sold others for them, they are in these now. */
const takenScore = (bill: Bill, details: SaleFormLine[], session: Session) =>
  !isRefund(bill) && details.some(isBack) ? broughtScore(bill, details, session) : undefined;

/** By which the points of a sale go back with its goods, whatever the rule is by then. */
export function scoreNotes(bill: Bill, details: SaleFormLine[], session: Session) {
  if (bill.kind !== 'sale') return undefined;
  const { score: scoreTaken, takenBySale } = takenScore(bill, details, session) ?? {};
  return { scoreless: goodsWithoutPoints(details, session), scoreTaken, takenBySale };
}

/** The points that the goods of a sale brought, with those of the goods that they were got for. */
export function soldScore(sale: Bill, details: SaleFormLine[], session: Session) {
  // Former sales don't say it.
  const taken = sale.scoreTaken ?? takenScore(sale, details, session)?.score ?? 0;
  return sum([sale.score || 0, taken]);
}

/** The points that recharges had brought go with their money, whatever the rule and the multiple are by now. */
export const rechargeScoreBack = (less: ReturnType<typeof rechargesLess>, session: Session) =>
  sum(
    less.map(({ recharge: id, had, has }) => {
      const recharge = find('recharge', id, session) as Bill | undefined;
      if (!recharge) return 0;
      const whole = rechargedOn(recharge);
      const [before, after] = [had, has].map((money) => Math.max(0, whole - money) / whole);
      return scorePart([before, after], recharge.score);
    }),
  );

/** The points that a bill brings its customer; a return takes them back. */
export function earnedScore(bill: Bill, details: SaleFormLine[], session: Session) {
  const isRecharge = bill.kind === 'recharge';
  if (!isRecharge && bill.kind !== 'sale') return 0;
  if (bill.srcType === BillRecordType.CollectionBill || Number(bill.notProduceScore) === 1)
    return 0;
  // With goods of a known sale goes their share of what it brought, whatever the rule is by now.
  if (isRefund(bill)) return -bill.scoreBack || 0;
  if (isRecharge) {
    const money = rechargedOn(bill);
    if (money >= 0) return scoreFor(money, SCORE_RULES.recharge, session);
    return (
      -rechargeScoreBack(rechargesLess(bill.compId, bill.id, payoutOn(bill, session)), session) || 0
    );
  }
  const back = details.filter(isBack);
  const isReturn = back.length > 0 && back.length === details.length;
  if (isReturn) return -broughtScore(bill, back, session).score || 0;

  const ownMoney =
    shopParam('store_value_cos_allow_cal_score', session) === '0' ? rechargedMoney(bill) : 0;
  const gift = shopParam('rofa_gift_pay_money_cal_score', session) === '1' ? 0 : bill.giftPaid;
  const money =
    bill.due +
    bill.verified +
    // Debts have brought their points on their own day.
    wipedOffDebts(bill, bill.due + bill.verified - moneyBack(details)) +
    pointsMoney(bill, session) -
    ownMoney -
    gift -
    withoutPoints(details, session);
  if (money >= 0) return scoreFor(money, SCORE_RULES.consumption, session);
  // Money without points may count twice, as cheap goods that stored money paid: nobody loses by buying.
  if (!back.length) return 0;
  // What isn't in the new goods takes along the points that it had brought.
  const worth = moneyBack(back) - withoutPoints(back, session);
  const gone = worth && Math.min(1, money / worth);
  return -scorePart([0, gone], broughtScore(bill, back, session).score) || 0;
}
