/*
 * Plays both sides of a supply chain: the head office sends bills under its own session, and the
 * shop takes some of them in under its own. Calls go through `ask`, which throws on a refusal and
 * so stops the seeding there. The order matters, as one delivery has to be in stock before the
 * head office changes it, and a style's code has to be altered before that style is sent.
 * Deliveries that are never passed to `takeIn` are left for the shop to handle.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { callAs } from '../call';
import { distributionsOf, isWaiting } from '../chain/distribution';
import { type Pieces, sendingForm } from '../chain/sendingForm';
import { buyerAt, upstreamsOf } from '../chain/upstreams';
import type { Session } from '../core/people/session';
import { dateText, records, update } from '../core/records/record';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
/** So many of the wholesaler's deliveries are in stock. */
const TAKEN_IN = 3;
const dayBefore = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

/**
 * Any code other than zero becomes an exception with the server's message, so callers can use the
 * data without checking.
 */
function ask(session: Session, apiKey: string, form: object) {
  const { code, msg, data } = callAs(session, apiKey, form);
  if (code) throw new Error(msg);
  return data;
}

/** The shop takes a bill in as it is, and pays it from the bank. */
function takeIn(distBillId: number, chainUniCode: string, proDate: string, session: Session) {
  const bill = { distBillId, chainUniCode };
  const { main, details } = ask(session, 'vx-rofa-chain-pur-distBill-detail', bill);
  // The version read here goes into the purchase bill, which ties it to the state of the delivery
  // that was taken in.
  const { totalMoney, distBillVer, billNo } = main;
  const { id: accountId } = records('account', { chanId: AccountsTypes.CARD }, session)[0];
  const way = { typeId: PayTypes[AccountsTypes.CARD], accountId, payFlag: 1, tallyType: 1 };
  // The payment equals the total, so the balance is 0. The retail price is 2.4 times the price
  // paid, rounded up: 99 gives 237.6 and so 238.
  ask(session, 'vx-rofa-savePurchaseBill', {
    main: {
      srcType: main.isWr ? BillRecordType.WrStockIn : BillRecordType.AgentBill,
      hashKey: `distribution ${distBillId}`,
      proDate,
      partnerBillId: distBillId,
      partnerBillNo: billNo,
      distBillVer,
      chainUniCode,
      shopId: session.shopId,
      totalMoney,
    },
    details: details.map((line: SaleFormLine) => ({
      ...line,
      stdprice1: Math.ceil(line.price * 2.4),
    })),
    payways: [{ ...way, money: totalMoney }],
    fin: { balance: 0 },
  });
}

/**
 * What the head office has sent: goods that the shop knows and new ones, one whose code it uses itself,
 * some that go back, and a bill that was changed after it was taken in.
 */
export function seedDistributions({ session }: Unit, office: Unit) {
  const [upstream] = upstreamsOf(session, 'chain');
  const there = office.session;
  const buyer = buyerAt(upstream, session);
  const styles = records('dres_style', {}, there);
  const [ownStyle] = records('dres_style', { flag: 1, servFlag: 0 }, session);
  // Makes the head office's eighth style share a code with one of the shop's own. It has to happen
  // before the delivery of two days ago, which contains that style.
  update('dres_style', styles[7].id, { code: ownStyle.code }, there);
  // Takes up to `count` variants of the style at `place`, with `num` pieces of each: `piecesOf(0,
  // 8, 3)` is at most 24 pieces.
  const piecesOf = (place: number, count: number, num: number): Pieces[] =>
    records('dres_style_detail', { tenantSpuId: styles[place].id }, there)
      .slice(0, count)
      .map((sku) => [sku, num]);
  // `main` is spread last, so a caller can replace the key made from the days. Two bills of the
  // same day need that, or they would share one key.
  const send = (daysAgo: number, pieces: Pieces[], rem: string, main: object = {}) => {
    const proDate = dayBefore(daysAgo);
    const hashKey = `sent ${daysAgo}`;
    const form = sendingForm(pieces, buyer, there, { proDate, hashKey, rem, ...main });
    return ask(there, 'vx-rofa-saveBill', form) as { val: number; ver: number };
  };

  const first = send(20, [...piecesOf(0, 8, 3), ...piecesOf(1, 4, 2)], '换季首批');
  takeIn(first.val, upstream.chainUniCode, dayBefore(19), session);
  const second = send(6, piecesOf(2, 8, 2), '');
  takeIn(second.val, upstream.chainUniCode, dayBefore(5), session);
  const { val: id, ver } = second;
  // Passing `id` and `ver` addresses the saved bill instead of making a new one. It goes from 2 to
  // 3 pieces of each variant after the shop has taken in the 2.
  send(6, piecesOf(2, 8, 3), '少发的已补上', { id, ver, hashKey: 'sent 6 anew' });

  // Goods of the linked wholesaler too, which can go back to him.
  const waiting = distributionsOf('link', session).filter(isWaiting);
  // The last three of those waiting, or all if there are fewer; each is taken in on its own day.
  for (const { bill, upstream: wholesaler } of waiting.slice(-TAKEN_IN)) {
    takeIn(bill.id, wholesaler.chainUniCode, bill.proDate, session);
  }

  send(3, [...piecesOf(0, 4, 4), ...piecesOf(3, 8, 2), ...piecesOf(4, 8, 1)], '周末活动用货');
  send(2, [...piecesOf(7, 6, 2), ...piecesOf(5, 6, 4)], '');
  // A negative number of pieces stands for goods that go back.
  send(1, piecesOf(1, 2, -1), '调回总部');
}
