/*
 * Offers two times cards and one paid rank, and sells one card and the rank to the last two
 * customers in use. Each offer is inserted before its sale because the bill carries the offer's
 * id. The sell helper saves a cash bill, moves its date back and only then posts it.
 */
import { saveBill } from '../bill/bill';
import { postBill } from '../bill/postBill';
import type { Bill, BillKind } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { annotate, dateText, insert, records } from '../core/records/record';
import '../customer/paidRanks';
import '../customer/timesCards';

const DAY_MS = 24 * 60 * 60 * 1000;
const DAYS_AGO = 6;

/** Somebody bought it some days ago, for cash. */
function sell(
  kind: BillKind,
  price: number,
  sold: { main?: object; details?: object[] },
  custId: number,
  session: Session,
) {
  // The shop must already have such an account in use, since cash.id is read without a check.
  const [cash] = records('account', { shopId: session.shopId, chanId: 1, flag: 1 }, session);
  const main = { hashKey: `demo ${kind}`, compId: custId, price, ...sold.main };
  const payways = [{ typeId: 1, accountId: cash.id, money: price, payFlag: 1, tallyType: 1 }];
  // The merged main comes after the spread of sold, so it replaces sold.main instead of being
  // replaced by it. Details given by the caller likewise replace the empty default.
  const form = { isPend: 0, details: [], ...sold, main, payways };
  const { val } = saveBill(kind)(form, session) as { val: number };
  const proDate = dateText(new Date(Date.now() - DAYS_AGO * DAY_MS));
  // The date is changed before posting, so that postBill receives the bill with the day six days
  // ago and not with today.
  postBill(annotate(kind, val, { proDate }, session) as Bill, session);
}

/** Two cards for a number of uses and a paid rank, with a customer for each. */
export function seedMemberships(session: Session) {
  for (const [index, nickName] of ['小鹿', 'Anna'].entries()) {
    const number = 880_001 + index;
    const visitor = { nickName, mobile: `1392222000${index}`, cardNo: `VIP${number}` };
    insert('cardVisitor', { ...visitor, vipId: number }, session);
  }
  const service = records('dres_style', { servFlag: 1, flag: 1 }, session).at(-1);
  const [holder, member] = records('sc_user_cust', { flag: 1 }, session).slice(-2);
  // Checking member covers holder too: with a single customer the slice has one entry, which
  // becomes holder and leaves member undefined. The card visitors above are inserted either way.
  if (!service || !member) return;
  const { id, name } = service;
  const card = { times: 10, flag: 1, servGoods: { id, name } };
  const { id: timesCardId } = insert(
    'offeredCard',
    { ...card, title: '干洗十次卡', price: 380 },
    session,
  );
  insert('offeredCard', { ...card, title: '干洗三次卡', price: 120, times: 3 }, session);
  // The line's money has to agree with the price passed to sell, which becomes both the bill's
  // price and the cash paid: one card at 380.
  const details = [{ timesCardId, price: 380, num: 1, money: 380 }];
  sell('timesCard', 380, { details }, holder.id, session);

  const benefits = { discount: 0.88, score: 200, giftMoney: 20 };
  const rank = { name: '金卡会员', price: 299, effectiveMonths: 12, benefits, rem: '', flag: 1 };
  const { id: svipId } = insert('svip', rank, session);
  sell('svipBill', 299, { main: { svipId } }, member.id, session);
}
