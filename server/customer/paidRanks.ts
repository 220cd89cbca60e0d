import dayjs from 'dayjs';
import { cancelBill } from '../bill/bill';
import { checkGivingBack } from '../bill/onlineMoney';
import { isPaidUp } from '../bill/rechargeMoney';
import { addSteps, type Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { usesScore } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { askFirst } from '../core/records/consent';
import { addFlows, type Flow } from '../core/records/ledger';
import { annotate, dateText, find, get, type Rec, records } from '../core/records/record';
import { givenKind } from '../marketing/couponKinds';
import { grantCoupons, RECEIVE_CHANNEL } from '../marketing/grantCoupons';
import { voidGivenCoupons, warnOfSpentGifts } from '../marketing/promotions';
import { priceDue, soldInAdvance } from './paidInAdvance';
import type { RankBill } from './runningRanks';

const benefitFlows = ({ compId, benefits }: RankBill): Flow[] => [
  { what: 'score', a: compId, num: amount(benefits.score) },
  { what: 'gift', a: compId, num: amount(benefits.giftMoney) },
];

/** Calendar months, of which the last day is the one before the same date. */
export function lastDayOf(first: string, months: number) {
  const end = dayjs(first).add(months, 'month');
  const isCut = end.date() < dayjs(first).date();
  return (isCut ? end : end.subtract(1, 'day')).format('YYYY-MM-DD');
}

const dayAfter = (day: string) => dayjs(day).add(1, 'day').format('YYYY-MM-DD');

/** What it brings by now: no points where customers have none, and nothing that can't be given any more. */
function benefitsNow({ benefits }: Rec<'svip'>, session: Session): Rec<'svip'>['benefits'] {
  for (const { couponId } of benefits.coupons ?? []) givenKind(couponId, session);
  return usesScore(session) ? benefits : { ...benefits, score: 0 };
}

/** It runs from today, or goes on from the end of what the customer bought of it before. */
function setPeriod({ id, compId, svipId, effectiveMonths }: RankBill, session: Session) {
  const today = dateText();
  const former = records('svipBill', { compId, svipId, flag: 1, svipToGte: today }, session);
  const end = former
    .map((membership) => String(membership.svipTo))
    .sort()
    .at(-1);
  const svipFrom = end ? dayAfter(end) : today;
  const svipTo = lastDayOf(svipFrom, effectiveMonths);
  annotate('svipBill', id, { svipFrom, svipTo }, session);
}

/** What was to follow a cancelled one doesn't wait for its end. */
function moveUp({ compId, svipId }: RankBill, session: Session) {
  const later = { compId, svipId, flag: 1, svipFromGte: dayAfter(dateText()) };
  const waiting = records('svipBill', later, session) as RankBill[];
  for (const { id } of waiting) annotate('svipBill', id, { svipFrom: '', svipTo: '' }, session);
  for (const bill of waiting) setPeriod(bill, session);
}

/** With the last of the money the rank begins, and brings what it promises. */
function begin(given: Bill, session: Session) {
  const bill = given as RankBill;
  if (!isPaidUp(bill) || bill.svipTo) return;
  const { id, compId, benefits } = bill;
  setPeriod(bill, session);
  for (const { couponId, num } of benefits.coupons ?? []) {
    const coupon = find('coupon', couponId, session);
    const origin = { channel: RECEIVE_CHANNEL.paidRank, givenBillId: id };
    if (coupon) grantCoupons({ coupon, custIds: [compId], num, ...origin }, session);
  }
}

addSteps('svipBill', {
  prepare(form, session) {
    const main: Partial<Rec<'svipBill'>> = form.main;
    const rank = find('svip', main.svipId, session);
    if (rank?.flag !== 1) refuse('该付费会员等级已停售，请重新选择');
    const { id: svipId, name: svipName, price, effectiveMonths } = rank;
    if (amount(main.price) !== price) refuse('会员等级价格已变更，请重新选择');
    const benefits = benefitsNow(rank, session);
    const sold = { svipId, svipName, price, effectiveMonths, benefits };
    return soldInAdvance('svipBill', form, sold, session);
  },
  due: priceDue,
  brings: (bill) => (isPaidUp(bill) ? benefitFlows(bill as RankBill) : []),
  undo(bill, { isCancelled }, session) {
    if (isCancelled) return moveUp(bill as RankBill, session);
    voidGivenCoupons(bill.id, session);
    annotate('svipBill', bill.id, { svipFrom: '', svipTo: '' }, session);
  },
  follow: (bill, _lines, _givesAnew, session) => begin(bill, session),
  paid: begin,
});

/** The money goes back, and so does what it brought, if the shop wants it: what of it is spent he owes. */
export function cancelRank(
  form: Fields<'id' | 'reclaimBenefits' | 'securityCode' | 'consent' | 'moneyDay'>,
  session: Session,
) {
  const bill = get('svipBill', form.id, session) as RankBill;
  checkGivingBack(bill, form, session);
  const isReclaimed = [true, 1, '1', 'true'].includes(form.reclaimBenefits);
  if (isReclaimed) askFirst(warnOfSpentGifts(bill.id, session), form);
  cancelBill('svipBill', bill.id, session, form.moneyDay);
  if (isReclaimed) voidGivenCoupons(bill.id, session);
  else if (isPaidUp(bill)) addFlows(bill.id, bill.proDate, benefitFlows(bill));
  return { val: bill.id };
}
