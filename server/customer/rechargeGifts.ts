import { times } from '../../src/core/numbers/DecimalMath';
import { isAllIn, payOut, rechargedOn, rechargesLeft } from '../bill/rechargeMoney';
import type { Bill } from '../core/billKinds';
import { toPrice, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { find, get, type Rec, records } from '../core/records/record';
import { giftOf, stepsOf } from '../marketing/cashBack';
import { rechargeScoreOf } from '../points/points';
import { rechargeOut } from '../standing/rechargeOut';

/** The rule by which the shop adds to recharges; each shop has its own. */
export const rechargeRule = (shopId: number, session: Session) =>
  records('rechargeRule', { flag: 1, shopId }, session).at(-1);

/** What the rule adds to a recharge of so much: the gift of the highest step that is reached. */
export function rechargeGift(
  money: number,
  session: Session,
  rule: Rec<'rechargeRule'> | undefined = rechargeRule(session.shopId, session),
) {
  const step = rule && stepsOf(rule).findLast(({ from }) => from <= money);
  if (!step) return undefined;
  const score = usesScore(session) ? step.score : 0;
  return { id: rule.id, cashMoney: giftOf(step, money, rule, session), score, step };
}

/** What came on top of the money of a recharge; below 0 what was taken back with it. */
export const giftOn = ({ giftsMoney, rechargeMoney, payMoney, form }: Bill) =>
  sum([amount(giftsMoney), isAllIn(rechargeMoney, form.payways) ? -amount(payMoney) : 0]);

/** What belongs to a recharge of which so much is still there: by the rule that gave it, or else its share. */
function giftFor(recharge: Bill, left: number, session: Session) {
  const whole = rechargedOn(recharge);
  const given = { money: giftOn(recharge), score: amount(recharge.giftsScore) };
  if (left >= whole) return given;
  const rule = find('rechargeRule', recharge.rechargeEventId, session);
  if (rule) {
    const { cashMoney = 0, score = 0 } = rechargeGift(left, session, rule) ?? {};
    return { money: cashMoney, score };
  }
  const share = left / whole;
  return {
    money: toPrice(times(given.money, share), session),
    score: Math.round(times(given.score, share)),
  };
}

/** What goes back of the gifts of somebody's recharges with so much of their money, the newest first. */
export function giftsBack(compId: number, paidOut: number, session: Session, payout = 0) {
  const back = { money: 0, score: 0 };
  const left = rechargesLeft(compId, payout || undefined);
  for (const [id, part] of payOut(left, paidOut)) {
    const recharge = get('recharge', id, session) as Bill;
    const rest = left.get(id) ?? 0;
    const [had, has] = [sum([rest, part]), rest].map((money) => giftFor(recharge, money, session));
    back.money = sum([back.money, had.money, -has.money]);
    back.score = sum([back.score, had.score, -has.score]);
  }
  return back;
}

/** What stays with a customer of these gifts though their money goes. */
export function warnOfGiftsLeft(
  compId: number,
  paidOut: number,
  session: Session,
  taken: { id: number; money: number; score: number },
) {
  const { money, score } = giftsBack(compId, paidOut, session, taken.id);
  const [moneyLeft, scoreLeft] = [sum([money, -taken.money]), sum([score, -taken.score])];
  return [
    ...(moneyLeft > CENT ? [`充值时赠送的赠送金还有${moneyLeft}元没有收回。`] : []),
    ...(scoreLeft > CENT ? [`充值时赠送的积分还有${scoreLeft}分没有收回。`] : []),
  ];
}

/** The same where recharged money goes out on other bills, which leave him all that it had brought. */
export function warnOfGiftsWith(bill: Bill, session: Session) {
  const { id, compId } = bill;
  const money = rechargeOut(bill, session);
  if (!money) return [];
  const score = -rechargeScoreOf(compId, money, id, session);
  return warnOfGiftsLeft(compId, money, session, { id, money: 0, score });
}
