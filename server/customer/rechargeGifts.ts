import { times } from '../../src/core/numbers/DecimalMath';
import { isAllIn, payOut, rechargedOn, rechargesLeft } from '../bill/rechargeMoney';
import type { Bill } from '../core/billKinds';
import { toPrice, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { find, type Rec, records } from '../core/records/record';
import { giftOf, stepsOf } from '../marketing/cashBack';
import { rechargeScoreOf } from '../points/points';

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
    const recharge = find('recharge', id, session) as Bill | undefined;
    if (!recharge) continue;
    const rest = left.get(id) ?? 0;
    const [had, has] = [sum([rest, part]), rest].map((money) => giftFor(recharge, money, session));
    back.money = sum([back.money, had.money, -has.money]);
    back.score = sum([back.score, had.score, -has.score]);
  }
  return back;
}

/** What stays with a customer of these gifts though their money goes with a bill. Only a recharge takes any along. */
function giftsLeftBy(bill: Bill, session: Session) {
  const { id, kind, compId, payMoney, giftsScore, rechargeOut = 0 } = bill;
  const isRecharge = kind === 'recharge';
  const paidOut = isRecharge ? -payMoney : rechargeOut;
  if (paidOut <= 0) return { money: 0, score: 0 };
  const { money, score } = giftsBack(compId, paidOut, session, id);
  return isRecharge
    ? { money: sum([money, giftOn(bill)]), score: sum([score, amount(giftsScore)]) }
    : { money, score: sum([score, rechargeScoreOf(compId, paidOut, id, session)]) };
}

/** Who has agreed to it isn't asked again. */
export function warnOfGiftsLeft(bill: Bill, session: Session, old?: Bill) {
  const now = giftsLeftBy(bill, session);
  const known = old?.compId === bill.compId ? giftsLeftBy(old, session) : { money: 0, score: 0 };
  const isMore = (what: keyof typeof now) => now[what] > Math.max(0, known[what]) + CENT;
  return [
    ...(isMore('money') ? [`充值时赠送的赠送金还有${now.money}元没有收回。`] : []),
    ...(isMore('score') ? [`充值时赠送的积分还有${now.score}分没有收回。`] : []),
  ];
}
