import { isCheaper, type TimeLimitRule, timeLimitPrice } from '../../src/bill/editor/linePrice';
import { isGiftLine } from '../../src/bill/giftLine';
import { couponLimitOf } from '../../src/bill/paying/coupons/couponLimitOf';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { OFFER_HAS_ENDED } from '../../src/bill/saveRefusals';
import { minus, plus, times } from '../../src/core/numbers/DecimalMath';
import { discountFrom } from '../../src/core/numbers/discount';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import { lackedBefore } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { roundBill, roundPrice, shopParam, toCoins, toPrice } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { onWrite, rows } from '../core/records/db';
import { type Counted, total } from '../core/records/ledger';
import {
  annotate,
  dateText,
  find,
  get,
  type Rec,
  records,
  roundMoney,
  timeText,
  update,
} from '../core/records/record';
import type { OfferedGoods } from '../goods/goodsRange';
import { styleOf } from '../goods/styles';
import { formerMoney, isAsSold, type Offer, soldWith } from './actTerms';
import type { CouponTerms } from './couponKinds';
import { Exchanges } from './exchanges';
import { buyXFreeY, countPrice, nthPiece } from './pieceOffers';

/** Groups of activities by their time, as lists are asked for. */
export const ACT_GROUP = { notStarted: 0, running: 1, ended: -1 } as const;

/** What is off from so much money, or so many pieces, on. */
type Step = Fields<'num' | 'value'>;

const stepsIn = (given: string | Step[]): Step[] =>
  typeof given === 'string' ? JSON.parse(given || '[]') : given;

export const isInShop = ({ shopIds }: Rec<'activity'>, { shopId }: Session) => {
  const shops = String(shopIds ?? '-1').split(',');
  return shops.includes('-1') || shops.includes(String(shopId));
};

type Offered = Fields<'flag' | 'startDate' | 'endDate'>;

/** Whether an activity runs at a moment, "YYYY-MM-DD HH:mm:ss"; a stopped one has flag 0. */
export function actGroup({ flag, startDate, endDate }: Offered, moment: string) {
  if (flag !== 1 || (endDate && endDate < moment)) return ACT_GROUP.ended;
  return startDate && startDate > moment ? ACT_GROUP.notStarted : ACT_GROUP.running;
}

let cachedActivities = new Map<number, Rec<'activity'>[]>();
onWrite((kind) => {
  if (kind === '' || kind === 'activity') cachedActivities = new Map();
});

/** Those that nobody ended. The till asks with every piece, and one may list the whole shop. */
export function activities(session: Session): readonly Rec<'activity'>[] {
  const found = cachedActivities.get(session.unitId) ?? records('activity', { flag: 1 }, session);
  cachedActivities.set(session.unitId, found);
  return found;
}

/** The activities that a sale of that day in this shop can use. */
export function runningActs(proDate: string, session: Session) {
  const moment = proDate === dateText() ? timeText() : `${proDate} 12:00:00`;
  return activities(session).filter(
    (act) => isInShop(act, session) && actGroup(act, moment) === ACT_GROUP.running,
  );
}

const listed = new WeakMap<OfferedGoods[], Set<number>>();

function isListed(spuList: OfferedGoods[], tenantSpuId: number) {
  const ids = listed.get(spuList) ?? new Set(spuList.map(({ spuId }) => Number(spuId)));
  listed.set(spuList, ids);
  return ids.has(Number(tenantSpuId));
}

/** Whether an activity or a coupon takes a style in. */
export function covers(
  { spuRange, spuList = [] }: Fields<'spuRange' | 'spuList'>,
  tenantSpuId: number,
  session: Session,
) {
  if (Number(spuRange) === 1 || !spuRange) return true;
  if (Number(spuRange) === 2) return styleOf(tenantSpuId, session)?.special !== 1;
  return isListed(spuList, tenantSpuId);
}

const moneyOf = (lines: SaleFormLine[]) => plus(0, ...lines.map(({ money }) => Number(money)));

/** Activities count before lines are rounded. */
const priceOf = (lines: SaleFormLine[]) =>
  plus(0, ...lines.map(({ num, realPrice }) => times(Number(num), Number(realPrice))));

const numOf = (lines: SaleFormLine[]) => lines.reduce((all, { num }) => all + Number(num), 0);

/** The highest step that is reached. */
const reachedStep = (steps: Step[], reached: number) =>
  steps
    .filter(({ num }) => Number(num) <= reached)
    .sort((a, b) => Number(a.num) - Number(b.num))
    .at(-1);

/** Money off from an amount or a number of pieces on: by steps, or again and again. */
function fullReduction(act: Rec<'activity'>, lines: SaleFormLine[]) {
  const { execType, execNum, execOther } = act.execVal ?? {};
  const reached = Number(act.ruleType) === 3 ? numOf(lines) : priceOf(lines);
  if (String(execType) === '5') {
    const limit = Number(act.groupValueLimit);
    return limit > 0 ? Math.floor(reached / limit) * Number(execNum) : 0;
  }
  const step = reachedStep(stepsIn(execOther ?? []), reached);
  if (!step) return 0;
  // A discount is given in tenths: 8.5 leaves 85 %.
  return String(execType) === '21'
    ? times(priceOf(lines), minus(1, discountFrom('tenths', step.value)))
    : Number(step.value);
}

const MONEY_OFF: Record<number, (act: Rec<'activity'>, lines: SaleFormLine[]) => number> = {
  [ActivityType.fullReduction]: fullReduction,
  [ActivityType.countPrice]: countPrice,
  [ActivityType.buyXFreeY]: buyXFreeY,
  [ActivityType.nthPiece]: nthPiece,
};

interface Priced extends Pick<SaleForm, 'details'> {
  main: Pick<SaleForm['main'], 'id' | 'compId' | 'proDate'>;
}

type Promoted = Priced & Pick<SaleForm, 'actIds' | 'couponKeys'>;

/** The activities of a sale's day, and what a saved one was sold with, on the terms of then. */
function actsFor(
  { id, proDate }: Partial<Priced['main']> = {},
  session: Session,
): Rec<'activity'>[] {
  const sale = find('sale', id, session);
  const own = sale ? soldWith(sale, session) : [];
  const known = new Set(own.map((act) => act.id));
  const running = runningActs(String(proDate ?? dateText()).slice(0, 10), session);
  return [...running.filter((act) => !known.has(act.id)), ...own];
}

/**
 * What an activity takes off. Pieces that are exchanged bring no money by it, and what it had taken off the first ones
 * their price has already. One that held only for them, since it had ended, takes off what it did.
 */
function moneyOff(
  act: Rec<'activity'>,
  covered: SaleFormLine[],
  exchanges: Exchanges,
  ended?: Offer,
) {
  const offFrom = (lines: SaleFormLine[]) =>
    Math.min(MONEY_OFF[act.actType](act, lines), priceOf(lines));
  const { bought, dearer, offered } = exchanges.split(covered);
  const own = ended ? 0 : offFrom(bought);
  const all = ended?.money ?? minus(offFrom(covered), offered);
  const off = Math.min(plus(own, dearer), Math.max(own, all));
  exchanges.takeOff(covered, minus(off, own));
  return off;
}

/** The activities of a sale with the lines that they take in, and what they take off these. */
function matched(details: SaleFormLine[], main: Partial<Priced['main']>, session: Session) {
  const exchanges = new Exchanges(details, main ?? {}, session);
  const sale = find('sale', main?.id, session);
  const noted: Offer[] = sale?.offers ?? [];
  const ended = new Map(noted.filter(({ hasEnded }) => hasEnded).map((offer) => [offer.id, offer]));
  const found = actsFor(main, session)
    .filter(({ id, actType }) => ended.has(id) || actType in MONEY_OFF)
    .map((act) => {
      const covered = details.filter(
        (line) =>
          Number(line.num) > 0 && !isGiftLine(line) && covers(act, line.tenantSpuId, session),
      );
      const off = moneyOff(act, covered, exchanges, ended.get(act.id));
      return {
        act,
        covered,
        hasEnded: ended.has(act.id),
        actMoney: toCoins(roundMoney(off), session),
      };
    });
  const ids = new Set<number>(sale?.form.actIds?.map(Number));
  const own = found.filter(({ act }) => ids.has(act.id));
  // Who changes nothing of the goods changes nothing of the sum.
  if (!sale || !own.length || !isAsSold(sale.id, details)) return found;
  const money = formerMoney(
    sale,
    own.map(({ act }) => act.id),
    own.map(({ actMoney }) => actMoney),
  );
  for (const [index, one] of own.entries()) one.actMoney = money[index];
  return found;
}

/** What each activity of the day takes off these lines. */
export const matchActs = ({ main, details = [] }: Priced, session: Session) =>
  matched(details, main, session).map(({ act: { id, actName }, actMoney }) => {
    return { id, actName, reachedAct: actMoney > 0, actMoney };
  });

/** The same for activities that a bill names. */
function counted(actIds: unknown[] = [], ...[details, main, session]: Parameters<typeof matched>) {
  const chosen = new Set(actIds.map(Number));
  if (![...chosen].some((id) => id > 0)) return [];
  return matched(details, main, session).filter(({ act }) => chosen.has(act.id));
}

/** The money that the activities named in the form take off: all together no more than the goods cost. */
export function fullReductionOf({ actIds, details = [], main }: Promoted, session: Session) {
  const off = plus(0, ...counted(actIds, details, main, session).map(({ actMoney }) => actMoney));
  const worth = priceOf(details.filter(({ num }) => Number(num) > 0));
  return toPrice(Math.min(off, worth), session);
}

/** What of them a sale notes, to be changed on the same terms. */
export const offersOf = ({ actIds, details = [], main }: SaleForm, session: Session): Offer[] =>
  counted(actIds, details, main, session).map(({ act: { id, ver }, actMoney, hasEnded }) => ({
    id,
    ver,
    money: actMoney,
    ...(hasEnded && { hasEnded }),
  }));

/** Refuses an activity that has ended since the till worked the bill out: a changed one would bring it back. */
export function refuseEndedActivity({ actIds = [], main }: Promoted, session: Session) {
  const running = actsFor(main, session);
  const ended = actIds
    .map((id) => (Number(id) > 0 ? find('activity', id, session) : undefined))
    .find((act) => act && !running.some(({ id }) => id === act.id));
  if (ended) refuse(`活动“${ended.actName}”已结束`, OFFER_HAS_ENDED);
}

/** What was taken off each line. Coupons count with what is left, and goods come back for that. */
export type Reductions = Map<SaleFormLine, number>;

/** Goods bear together what is taken off them, each by what it still costs. */
function takeOff(reduced: Reductions, covered: SaleFormLine[], money: number) {
  const sold = covered.filter(({ num }) => Number(num) > 0);
  const left = sold.map((line) => Math.max(0, Number(line.money) - (reduced.get(line) ?? 0)));
  const all = plus(0, ...left);
  for (const [index, line] of all > 0 ? sold.entries() : []) {
    const part = (Math.min(money, all) * left[index]) / all;
    reduced.set(line, plus(reduced.get(line) ?? 0, part));
  }
}

/** What the activities named in a form take off each line. */
export function actReductions({ actIds, details = [], main }: Promoted, session: Session) {
  const reduced: Reductions = new Map();
  for (const { covered, actMoney } of counted(actIds, details, main, session)) {
    takeOff(reduced, covered, actMoney);
  }
  return reduced;
}

/** The activity of a bill that took something off a line. */
export function actOfLine(
  actIds: unknown[],
  line: Fields<'num' | 'typeId' | 'tenantSpuId'>,
  session: Session,
) {
  if (Number(line.num) <= 0 || isGiftLine(line)) return undefined;
  const act = actIds
    .map((id) => find('activity', id, session))
    .find((found) => found && covers(found, line.tenantSpuId, session));
  return act && { actId: act.id, actType: act.actType };
}

/** Tells for each line by which time-limited discount it got its price, if by any. */
export function timeLimitActs(lines: SaleFormLine[], proDate: string, session: Session) {
  const acts = runningActs(proDate, session).filter(
    ({ actType }) => actType === ActivityType.timeLimitDiscount,
  );
  return lines.map((line): number | undefined => {
    const { num, tenantSpuId, price, realPrice } = line;
    const isSold = Number(num) > 0 && !isGiftLine(line);
    const act = acts.find(({ spuList = [] }) => {
      const rule = (spuList as TimeLimitRule[]).find(
        ({ spuId }) => Number(spuId) === Number(tenantSpuId),
      );
      if (!rule || !isSold || !isCheaper(rule, Number(price))) return false;
      return roundPrice(timeLimitPrice(rule, Number(price)), session) === Number(realPrice);
    });
    return act?.id;
  });
}

// --- Coupons ----------------------------------------------------------------------------------

/** States of a coupon in a customer's hands. */
export const COUPON_STATE = { usable: 1, used: 3, void: -1 } as const;

const isDiscount = (terms?: CouponTerms) => Number(terms?.execDto?.execType) === 1;

const NOTHING_OFF = { money: 0, covered: [] as SaleFormLine[] };

const coveredBy = (coupon: CouponTerms, lines: SaleFormLine[], session: Session) =>
  lines.filter(({ tenantSpuId }) => covers(coupon, tenantSpuId, session));

/** What a coupon takes off, and which lines it is for: what was taken off others is no matter of it. */
function couponOff(
  coupon: CouponTerms,
  lines: SaleFormLine[],
  reduced: Reductions,
  session: Session,
) {
  const covered = coveredBy(coupon, lines, session);
  const off = plus(0, ...covered.map((line) => reduced.get(line) ?? 0));
  const left = roundMoney(moneyOf(covered) - off);
  if (left <= 0 || left < Number(coupon.groupValueLimit ?? 0)) return NOTHING_OFF;
  const { execNum } = coupon.execDto ?? {};
  const money = isDiscount(coupon)
    ? times(left, minus(1, discountFrom('tenths', execNum)))
    : Number(execNum);
  return { money: toCoins(Math.min(money, left), session), covered };
}

const sharesOf = (bill?: Rec<'sale'>): { mineId: number; money: number }[] =>
  bill?.couponShares ?? [];

/** What a coupon took off a saved sale, which can be the first of two that it pays since a return was cancelled. */
const keptShare = (own: Rec<'custCoupon'>, sale: unknown) =>
  sharesOf(find('sale', sale, own)).find(({ mineId }) => mineId === own.id);

/**
 * A customer's coupon that holds on a day. The bill that spent it may keep it when it is edited; the one that gave it
 * isn't paid with it.
 */
export function isCouponValid(own: Rec<'custCoupon'>, proDate: string, editedBill = 0) {
  if (own.flag === COUPON_STATE.void) return false;
  if (keptShare(own, editedBill)) return true;
  if (editedBill && own.givenBillId === editedBill) return false;
  return (
    own.flag === COUPON_STATE.usable &&
    String(own.effectiveDate ?? '').slice(0, 10) <= proDate &&
    (!own.expiresDate || proDate <= String(own.expiresDate).slice(0, 10))
  );
}

/** What a held coupon promises: its kind says so, or itself where it was made for one sale. */
export const termsOf = (own: Rec<'custCoupon'>, session: Session): CouponTerms | undefined =>
  own.execDto ? own : find('coupon', own.coupId, session);

/** What a customer's coupon takes off these lines; 0 when it can't be used on them. */
export function ownCouponOff(
  own: Rec<'custCoupon'>,
  form: Priced,
  reduced: Reductions,
  session: Session,
) {
  const proDate = String(form.main?.proDate ?? dateText()).slice(0, 10);
  const coupon = termsOf(own, session);
  const { id = 0 } = form.main ?? {};
  const lines = form.details ?? [];
  const kept = keptShare(own, id);
  if (kept && coupon && isAsSold(Number(id), lines)) {
    return { money: kept.money, covered: coveredBy(coupon, lines, session) };
  }
  const shops = (coupon?.shopIds ?? [-1]).map(Number);
  const isHere = shops.includes(-1) || shops.includes(session.shopId);
  const isValid = isCouponValid(own, proDate, Number(form.main?.id));
  if (!coupon || !isHere || !isValid) return NOTHING_OFF;
  return couponOff(coupon, lines, reduced, session);
}

/** What a coupon can take off a bill at most: in an exchange more may come back than is bought. */
export function dueForCoupons(form: Promoted, session: Session) {
  // Where bills are rounded down, coupons for all of it would leave less than nothing.
  const due = roundBill(moneyOf(form.details ?? []), session);
  return Math.max(0, roundMoney(due - fullReductionOf(form, session)));
}

/** The chosen coupons, one after the other: what each takes off, and by how much each line is cheaper. */
function chosenCoupons(form: Promoted, session: Session) {
  const reduced = actReductions(form, session);
  const chosen = (form.couponKeys ?? []).map(({ mineId }) => get('custCoupon', mineId, session));
  const newest = chosen[chosen.length - 1];
  const limitOf = (own: Rec<'custCoupon'>) => Number(termsOf(own, session)?.groupValueLimit) || 0;
  // After the others, the amount from which one holds might not be reached any more.
  chosen.sort((a, b) => limitOf(b) - limitOf(a));
  const hasDiscount = chosen.some((own) => isDiscount(termsOf(own, session)));
  if (hasDiscount && chosen.length > 1) refuse('折扣券不能与其他优惠券同时使用');
  const nameOf = (own: Rec<'custCoupon'>) => own.title ?? termsOf(own, session)?.title ?? own.id;
  const due = chosen.length ? dueForCoupons(form, session) : 0;
  const fitsAlone = (own: Rec<'custCoupon'>) =>
    due > 0 && ownCouponOff(own, form, actReductions(form, session), session).money > 0;
  let left = due;
  const shares = chosen.map((own) => {
    if (own.custId !== Number(form.main.compId)) refuse('优惠券不属于该客户');
    const { money: promised, covered } = ownCouponOff(own, form, reduced, session);
    const money = roundMoney(Math.min(promised, left));
    const isSpent = own.flag === COUPON_STATE.used && !keptShare(own, form.main.id);
    if (isSpent) refuse(`优惠券“${nameOf(own)}”已使用，请重新选择`);
    // The till takes the newest one off the bill then.
    if (!money && fitsAlone(own)) refuse(`优惠券“${nameOf(newest)}”不能与已选的优惠券同时使用`);
    if (!money) refuse(`优惠券“${nameOf(own)}”不能用于本单，请重新选择`);
    takeOff(reduced, covered, money);
    left = minus(left, money);
    return { mineId: own.id, money };
  });
  return { shares, reduced };
}

/** The money that each of the chosen coupons takes off. */
export function couponShares(form: SaleForm, session: Session) {
  const keys = form.couponKeys ?? [];
  if (!keys.length) return [];
  const sold = (form.details ?? []).filter(({ num }) => Number(num) > 0);
  const pieces = sold.reduce((all, { num }) => all + Number(num), 0);
  const limit = couponLimitOf(shopParam('sales_bill_coupon_num_limit', session), pieces);
  if (limit !== -1 && keys.length > limit) refuse(`每单最多使用${limit}张优惠券`);
  if (new Set(keys.map(({ mineId }) => Number(mineId))).size < keys.length)
    refuse('优惠券重复使用');
  return chosenCoupons(form, session).shares;
}

/** The money that the chosen coupons take off. */
export const coupMoneyOf = (form: SaleForm, session: Session) =>
  roundMoney(plus(0, ...couponShares(form, session).map(({ money }) => money)));

/** What activities and coupons took off each line of a sale. */
export function offByLine(sale: Bill, details: SaleFormLine[], session: Session) {
  const { actIds, couponKeys } = sale.form;
  const form = { actIds, couponKeys, main: sale, details };
  const { reduced } = chosenCoupons(form, session);
  const byActs = couponKeys?.length ? actReductions(form, session) : undefined;
  return details.map((line) => {
    const off = reduced.get(line) ?? 0;
    const byCoupons = byActs && roundMoney(off - (byActs.get(line) ?? 0));
    return { offMoney: roundMoney(off), couponOff: byCoupons };
  });
}

// The paths stand in the text: only so are they found by index, and lists ask for each of their rows.
const couponsBy = (field: 'usedBillId' | 'givenBillId', bill: number) =>
  rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'custCoupon' AND json_extract(data, '$.${field}') = ?`,
    bill,
  );

/** What nobody expects who takes a bill out of force, or its goods back: coupons that it gave have paid others. */
export const warnOfSpentCoupons = (bill: number, session: Session, isTakenBack = false) =>
  givenCoupons(bill, session)
    .filter((own) => own.flag === COUPON_STATE.used && (!isTakenBack || own.isTakenBack))
    .map(({ billNo }) => `赠送的优惠券已用于单据${billNo}，不能收回。`);

export const SPENT = {
  gift: (num: number) => `赠送的赠送金已用${num}元。`,
  score: (num: number) => `赠送的积分已用${num}分。`,
} satisfies Partial<Record<Counted, (num: number) => string>>;

/** What a customer has spent already of what a bill gave him: whoever takes it back hears that first. */
export function warnOfSpentGifts(bill: number, session: Session) {
  // What sales bring goes by their goods.
  if (find('sale', bill, session)) return warnOfSpentCoupons(bill, session);
  const given = rows<{ what: keyof typeof SPENT; a: number; num: number }>(
    "SELECT what, a, sum(num) num FROM flow WHERE bill = ? AND +what IN ('gift', 'score') GROUP BY what, a",
    bill,
  );
  const spent = given.flatMap(({ what, a, num }) => {
    // What he lacked before, he hasn't spent of it.
    const missing = Math.min(num, sum([lackedBefore(bill, a, what), num, -total(what, a)]));
    return missing > CENT ? SPENT[what](missing) : [];
  });
  return [...warnOfSpentCoupons(bill, session), ...spent];
}

export const hasGivenCoupons = (bill: number) => couponsBy('givenBillId', bill).length > 0;

/** The coupons that paid a bill are free while it is edited, but stay with it until it is saved. */
export function freeUsedCoupons(bill: number, session: Session) {
  for (const { id } of couponsBy('usedBillId', bill)) {
    update('custCoupon', id, { flag: COUPON_STATE.usable }, session);
  }
}

/** Coupons that are spent with a cancelled bill have cost the shop nothing. */
export function forgetCouponCosts(bill: number, session: Session) {
  for (const { id } of couponsBy('usedBillId', bill)) {
    annotate('custCoupon', id, { usedMoney: 0 }, session);
  }
}

export const couponsOf = (bill: Bill) => sharesOf(bill).map(({ mineId }) => mineId);

/** Each coupon notes what it took off: the shop wants to know what its coupons cost. */
function spend(mineId: number, bill: Bill, session: Session) {
  const usedMoney = sharesOf(bill).find((share) => share.mineId === mineId)?.money;
  const { id: usedBillId, billNo } = bill;
  const used = { flag: COUPON_STATE.used, usedBillId, billNo, usedMoney };
  update('custCoupon', mineId, used, session);
}

/** Another sale that a coupon made cheaper: it was free for a while, since the goods of that one had come back. */
const alsoPaidBy = ({ id, custId, usedBillId }: Rec<'custCoupon'>) =>
  rows<{ id: number }>(
    `SELECT id FROM rec WHERE kind = 'sale' AND json_extract(data, '$.compId') = ?1 AND flag = 1 AND id <> ?2
     AND ?3 IN (SELECT json_extract(value, '$.mineId') FROM json_each(data, '$.couponShares'))
     AND ?3 NOT IN (SELECT value FROM json_each(data, '$.terms.couponsBack')) ORDER BY id LIMIT 1`,
    custId,
    usedBillId,
    id,
  )[0];

/**
 * A coupon that pays no bill any more can be used again, unless the bill that gave it has gone before, or another one
 * still has its money off.
 */
function release(id: number, session: Session) {
  const own = get('custCoupon', id, session);
  const other = alsoPaidBy(own);
  if (other) return spend(id, get('sale', other.id, session) as Bill, session);
  const flag = own.isTakenBack ? COUPON_STATE.void : COUPON_STATE.usable;
  update('custCoupon', id, { flag, usedBillId: 0 }, session);
}

/** The coupons that paid a bill which was cancelled, or whose goods came back. */
export function returnUsedCoupons(bill: number, session: Session) {
  for (const { id } of couponsBy('usedBillId', bill)) release(id, session);
}

export function spendCoupons(bill: Bill, session: Session) {
  const spent = new Set(couponsOf(bill));
  for (const mineId of spent) spend(mineId, bill, session);
  for (const former of couponsBy('usedBillId', bill.id)) {
    if (!spent.has(former.id)) release(former.id, session);
  }
}

/** Coupons that came back pay their bill again, but for those that pay another one by now. */
export function spendCouponsAgain(ids: number[], bill: Bill, session: Session) {
  for (const id of ids) {
    const { flag, isTakenBack } = get('custCoupon', id, session);
    if (flag === COUPON_STATE.usable || (flag === COUPON_STATE.void && isTakenBack))
      spend(id, bill, session);
  }
}

/** The coupons that a bill gave, spent ones first. */
export const givenCoupons = (bill: number, session: Session) =>
  couponsBy('givenBillId', bill)
    .map(({ id }) => get('custCoupon', id, session))
    .sort((a, b) => Number(b.flag === COUPON_STATE.used) - Number(a.flag === COUPON_STATE.used));

/**
 * A coupon stays with its customer as long as the bill holds that gave it. Else it is void, and one already spent will be
 * should it come back.
 */
export function holdCoupon(
  { id, flag, isTakenBack }: Rec<'custCoupon'>,
  isHeld: boolean,
  session: Session,
) {
  if (isHeld === !isTakenBack || (flag === COUPON_STATE.void && !isTakenBack)) return;
  const [from, to] = isHeld
    ? [COUPON_STATE.void, COUPON_STATE.usable]
    : [COUPON_STATE.usable, COUPON_STATE.void];
  update(
    'custCoupon',
    id,
    { isTakenBack: Number(!isHeld), ...(flag === from && { flag: to }) },
    session,
  );
}

export function voidGivenCoupons(bill: number, session: Session) {
  for (const own of givenCoupons(bill, session)) holdCoupon(own, false, session);
}

/** The bill that gave them holds again. */
export function giveCouponsAgain(ids: number[], session: Session) {
  for (const id of ids) {
    const { flag } = get('custCoupon', id, session);
    const isVoid = flag === COUPON_STATE.void;
    const change = { isTakenBack: 0, ...(isVoid && { flag: COUPON_STATE.usable }) };
    update('custCoupon', id, change, session);
  }
}
