import { times } from '../../src/core/numbers/DecimalMath';
import { isAllIn, rechargedOn } from '../bill/rechargeMoney';
import type { Bill } from '../core/billKinds';
import { toPrice, usesScore } from '../core/params';
import type { Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { find, type Rec, records } from '../core/records/record';
import { giftOf, stepsOf } from '../marketing/cashBack';
import { rechargeScoreBack } from '../points/points';
import { rechargesLess } from '../standing/question';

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

/** What belongs to money that leaves some recharges. */
export function giftsBack(less: ReturnType<typeof rechargesLess>, session: Session) {
  const parts = less.flatMap(({ recharge: id, ...money }) => {
    const recharge = find('recharge', id, session) as Bill | undefined;
    if (!recharge) return [];
    const [had, has] = [money.had, money.has].map((left) => giftFor(recharge, left, session));
    return { money: sum([had.money, -has.money]), score: sum([had.score, -has.score]) };
  });
  return {
    money: sum(parts.map(({ money }) => money)),
    score: sum(parts.map(({ score }) => score)),
  };
}

/** What stays with a customer of these gifts though their money goes with a bill. Only a recharge takes any along. */
function giftsLeftBy({ id, kind, compId, ...bill }: Bill, session: Session) {
  const isPaidOut = compId > 0 && (bill.payMoney < 0 || bill.storedPaid < 0);
  if (!isPaidOut) return { money: 0, score: 0 };
  const less = rechargesLess(compId, id);
  const { money, score } = giftsBack(less, session);
  return kind === 'recharge'
    ? {
        money: sum([money, giftOn({ id, kind, compId, ...bill } as Bill)]),
        score: sum([score, amount(bill.giftsScore)]),
      }
    : { money, score: sum([score, rechargeScoreBack(less, session)]) };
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
