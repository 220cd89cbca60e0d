import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { wipedOffDebts } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { shopParam, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { type Rec, records, roundMoney } from '../core/records/record';
import { styleOf } from '../goods/styles';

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

/** Stored money without an order's deposit: nobody got points or merit for that yet. */
export const rechargedMoney = ({ storedPaid, depositUsed = 0, prepaid = 0 }: Bill) =>
  storedPaid - (depositUsed - prepaid);

/** What goods come to that a bill got back, as a number below 0. */
const moneyBack = (details: SaleFormLine[]) =>
  sum(details.filter(({ num }) => Number(num) < 0).map(({ money }) => Number(money)));

/** The points that goods took away which a bill got back beside those that it sold. */
function takenScore(bill: Bill, details: SaleFormLine[], session: Session) {
  const back = details.filter(({ num }) => Number(num) < 0);
  if (!back.length || back.length === details.length) return undefined;
  const nothingElse = {
    verified: 0,
    scoreMoney: 0,
    storedPaid: 0,
    giftPaid: 0,
    depositUsed: 0,
    prepaid: 0,
  };
  const taken = earnedScore({ ...bill, due: moneyBack(back), ...nothingElse }, back, session);
  return roundMoney(-taken * (bill.scoreTimes ?? 1));
}

/** By which the points of a sale go back with its goods, whatever the rule is by then. */
export const scoreNotes = (bill: Bill, details: SaleFormLine[], session: Session) =>
  bill.kind === 'sale'
    ? {
        scoreless: goodsWithoutPoints(details, session),
        scoreTaken: takenScore(bill, details, session),
      }
    : undefined;

/** The points that the goods of a sale brought: those that it took back have taken away their own, not these. */
export function soldScore(sale: Bill, details: SaleFormLine[], session: Session) {
  // Former sales don't say it: then it goes by the rule of today.
  const taken = sale.scoreTaken ?? takenScore(sale, details, session);
  const score = sale.score || 0;
  return taken === undefined ? score : Math.max(0, sum([score, taken]));
}

/** The points that a bill brings its customer; a return takes them back. */
export function earnedScore(bill: Bill, details: SaleFormLine[], session: Session) {
  const isRecharge = bill.kind === 'recharge';
  if (!isRecharge && bill.kind !== 'sale') return 0;
  if (bill.srcType === BillRecordType.CollectionBill || Number(bill.notProduceScore) === 1)
    return 0;
  // With goods of a known sale goes their share of what it brought, whatever the rule is by now.
  if (isRefund(bill)) return -bill.scoreBack || 0;
  if (!usesScore(session)) return 0;
  const rule = scoreRule(isRecharge ? SCORE_RULES.recharge : SCORE_RULES.consumption, session);
  if (rule?.flag !== 1 || !rule.money) return 0;

  const ownMoney =
    shopParam('store_value_cos_allow_cal_score', session) === '0' ? rechargedMoney(bill) : 0;
  const gift = shopParam('rofa_gift_pay_money_cal_score', session) === '1' ? 0 : bill.giftPaid;
  const money = isRecharge
    ? bill.payMoney
    : bill.due +
      bill.verified +
      // Debts have brought their points on their own day.
      wipedOffDebts(bill, bill.due + bill.verified - moneyBack(details)) +
      pointsMoney(bill, session) -
      ownMoney -
      gift -
      withoutPoints(details, session);
  // Money without points may count twice, as cheap goods that stored money paid: nobody loses by buying.
  const onlySells = !isRecharge && details.every(({ num }) => Number(num) >= 0);
  const score = ((onlySells ? Math.max(0, money) : money) / rule.money) * rule.score;
  const size = Math.round(Math.abs(score) * 100) / 100;
  const round = ROUND[shopParam('rofa_rounding_score', session) ?? '0'] ?? ((all: number) => all);
  return roundMoney(Math.sign(score) * round(size));
}
