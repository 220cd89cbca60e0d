/*
 * Plays both sides of the trade between a shop and its partners through the server's own calls. A
 * partner's sale is built by saleForm and saved, and the Sent that comes back carries its id.
 * Unpack takes that id, loads what the server shows the shop for it, and saves it as a purchase; a
 * corrected Sent or a delivery from an order can be unpacked in the same way. Partners are looked
 * up in the shared `partners`, so they must have joined before, and unpacking adds the names of
 * new goods to shop.goods.
 */
import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { type AskedLine, answerAskBill } from '../chain/askBills';
import type { Form } from '../core/people/session';
import { transaction } from '../core/records/db';
import { records } from '../core/records/record';
import { skuKey } from '../stock/openGoods';
import { act, cents, type Goods, head, type Pay, payways, sumOf } from './deeds';
import { shop } from './openStory';
import { type Partner, partners } from './partners';
import { as, ask, HERE, type Name } from './people';

/**
 * The cast hides a missing partner from the compiler; taking fields from one that hasn't joined
 * fails at run time.
 */
const joined = (name: Partner) =>
  partners.get(name) as NonNullable<ReturnType<typeof partners.get>>;

const SAVE = 'vx-rofa-saveBill';
const { AgentBill, WrReturn, WrStockIn } = BillRecordType;

/** The goods of such a name in the books of whoever sells them. */
function goodsOf(name: string, seller: Partner): Form {
  const { rows } = as(seller).ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  // Goods are matched by name, since the seller has ids of his own for them. An unknown name gives
  // undefined, and the callers fail as they take its id.
  return rows.find((goods: Form) => goods.name === name);
}

function inHisDrawer(money: number, seller: Partner): Form[] {
  const { shopId } = joined(seller);
  const { rows } = as(seller).ask('vx-fin-acct-list-by-tenantReal', { shopId });
  const { id: accountId } = rows.find(({ name }: Form) => name === '现金');
  // Nothing paid means no payment line at all, rather than one of 0.
  return money ? [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }] : [];
}

export interface Sending {
  goods: Goods;
  price?: number;
  /** To which shop. */
  to?: number;
  /** What he notes as paid, and what he lets off. */
  paid?: number;
  letOff?: number;
  from?: Partner;
}

/** What somebody has sold to a shop, in his books. */
export interface Sent extends Sending {
  id: number;
  kind: 'sale' | 'order';
}

function saleForm(sent: Sending, main: Form = {}): Form {
  const { goods, price = 50, to = HERE, paid = 0, letOff = 0, from = 'the wholesaler' } = sent;
  const { shopId, customers } = joined(from);
  const details = Object.entries(goods).map(([name, num]) => {
    const { id: tenantSpuId, colorIds, sizeIds } = goodsOf(name, from);
    const sku = { tenantSpuId, colorId: Number(colorIds), sizeId: Number(sizeIds) };
    return { ...sku, num, price, realPrice: price, money: cents(num * price) };
  });
  // The discount is for the whole bill, not for a piece: 10 at 50 with 50 off make 450. The
  // balance is what was paid less this total, so with 200 paid it is -250, which the shop still
  // owes.
  const totalMoney = sumOf(details, 'money') - letOff;
  return {
    isPend: 0,
    details,
    payways: inHisDrawer(paid, from),
    fin: { balance: paid - totalMoney },
    main: {
      ...head(shopId),
      compId: customers[to],
      srcType: BillRecordType.NormalBill,
      favorMoney: letOff,
      totalMoney,
      ...main,
    },
  };
}

const sellerOf = ({ from = 'the wholesaler' }: Sending) => from;

export const send = (sent: Sending): Sent => {
  const { val: id } = act(sellerOf(sent), SAVE, saleForm(sent));
  return { ...sent, id, kind: 'sale' };
};

/** He opens his bill and saves it with something else. */
export function correctSent(sent: Sent, changes: Sending | Partial<Sending>): Sent {
  const seller = sellerOf(sent);
  const { main, details } = as(seller).ask('vx-rofa-getBillFull', { id: sent.id });
  // Changes win over what was sent, field by field: a new price keeps the goods, but new goods
  // replace the old ones as a whole.
  const now = { ...sent, ...changes };
  // The version is read anew from the saved bill, and id, version and type override what saleForm
  // would fill in, so that the old bill is changed instead of a new one made.
  const form = saleForm(now, { id: sent.id, ver: main.ver, srcType: main.srcType });
  // Lines keep their ids by position, so changed goods should be given in their old order. A line
  // beyond the old ones has no id.
  const lines = form.details.map((line: Form, at: number) => ({ ...line, id: details[at]?.id }));
  act(seller, SAVE, { ...form, details: lines });
  return now;
}

export interface Unpacking {
  who?: Name;
  at?: number;
  /** How many have come, if that isn't what he says. */
  num?: number;
  pay?: Pay;
  /** For how much new goods are sold. */
  price?: number;
}

/** A shop takes in what waits for it, as the page of that shows it. */
export function unpack(
  { id: distBillId, from = 'the wholesaler' }: Sent,
  { who = 'the owner', at = HERE, num, pay = {}, price = 100 }: Unpacking = {},
) {
  const { chainUniCode } = joined(from);
  const detail = as(who, at).ask('vx-rofa-chain-pur-distBill-detail', { distBillId, chainUniCode });
  const { main, details: sent, codeRepeatMap } = detail;
  // A missing id becomes NaN, which isn't greater than 0, so such a line counts as new goods, too.
  const isKnown = (line: Form) => Number(line.tenantSpuId) > 0;
  const details = sent.map((line: Form) => {
    // The count holds for each line of the parcel, not for their sum. 9 counted at 50 make 450.
    const counted = num === undefined ? {} : { num, money: cents(num * (line.price ?? 0)) };
    return {
      ...line,
      ...counted,
      ...(!isKnown(line) && who === 'the owner' && { stdprice1: price }),
    };
  });
  // If the bill was unpacked before, `former` brings the payments of that time, and `pay` is
  // ignored. The sender's total is taken as it is unless something else was counted; then it is
  // worked out from the lines, the other costs and the discount.
  const { favorMoney = 0, otherCost = 0, former } = main;
  const goods = sumOf(details, 'money');
  const form = {
    main: {
      ...head(at),
      srcType: from === 'the head office' ? AgentBill : WrStockIn,
      partnerBillId: distBillId,
      partnerBillNo: main.billNo,
      distBillVer: main.distBillVer,
      chainUniCode,
      favorMoney,
      otherCost,
      totalMoney: num === undefined ? main.totalMoney : cents(goods + otherCost - favorMoney),
    },
    details,
    prices: detail.prices,
    payways: former ? former.payways : payways(pay),
    fin: { balance: 0 },
    codeRepeatStrategy: Object.fromEntries(
      Object.entries(codeRepeatMap as Record<string, Form>).map(([code, { tenantSpuId }]) => [
        code,
        { type: 'bind', tenantSpuId },
      ]),
    ),
  };
  const { val } = act(who, 'vx-rofa-savePurchaseBill', form, at);
  nameGoods();
  return val as number;
}

/** Goods that have come are called what their sender calls them. */
function nameGoods() {
  const { rows } = as('the owner').ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  // The first id found for a name stays, so goods that a story already refers to aren't replaced
  // by later ones of the same name.
  for (const { id, name } of rows) shop.goods[name] ??= id;
}

/** Pieces go back to a wholesaler, who has them in his books at once. */
export function giveBack(
  goods: Goods,
  price = 50,
  from: Partner = 'the wholesaler',
  at = HERE,
  srcType: number = WrReturn,
) {
  const details = Object.entries(goods).map(([name, num]) => {
    const { rows } = as('the owner', at).ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
    const { id: tenantSpuId, colorIds, sizeIds } = rows.find((one: Form) => one.name === name);
    const sku = { tenantSpuId, colorId: Number(colorIds), sizeId: Number(sizeIds) };
    // The number and the money turn negative, the price doesn't: 2 pieces at 50 become -2 and
    // -100.
    return { ...sku, num: -num, price, realPrice: price, money: -cents(num * price) };
  });
  const totalMoney = sumOf(details, 'money');
  const main = { ...head(at), compId: joined(from).suppId, srcType, totalMoney };
  const form = { isPend: 0, details, payways: [], fin: { balance: 0 }, main };
  return act('the owner', 'vx-rofa-savePurchaseBill', form, at).val as number;
}

// --- What a shop wants ----------------------------------------------------------------------------

/** What a shop asks its supplier for from the phone. */
export function askFor(goods: Goods, from: Partner = 'the wholesaler') {
  const details = Object.entries(goods).map(([name, num]) => {
    // These ids come from the supplier's books, so a shop can ask for goods that it has no card
    // for yet.
    const { id: spuId, colorIds, sizeIds } = goodsOf(name, from);
    return { spuId, colorId: Number(colorIds), sizeId: Number(sizeIds), num };
  });
  const form = { hashKey: randomUUID(), suppId: joined(from).suppId, details };
  return act('the owner', 'vx-rofa-chain-askBill-save', form).billNo as string;
}

/** He sends what he has of it. */
export function sendAsked(billNo: string, goods: Goods, from: Partner = 'the wholesaler'): Sent {
  const { shopId, unitId } = joined(from);
  const session = { unitId, shopId, userId: 0, id: '', isBoss: true, origin: '' };
  const [asked] = records('chainAskBill', { billNo }, session);
  // The sale and the answer to the request are made in one transaction. Goods that he doesn't name
  // count as 0 sent; of 30 asked, 20 may go out.
  return transaction(() => {
    const sent = send({ goods, from });
    const nums = new Map<string, number>(
      asked.details.map((line: AskedLine & { name: string }) => [
        skuKey(line),
        goods[line.name] ?? 0,
      ]),
    );
    answerAskBill(asked, nums, { id: sent.id, billNo: '' }, session);
    return sent;
  });
}

/** An order that stands in both books, with its deposit. */
export function orderAt(sent: Sending): { his: Sent; own: number } {
  const seller = sellerOf(sent);
  const { val: id } = act(seller, 'vx-rofa-saveSaleOrder', saleForm(sent));
  const named = { billId: id, sn: joined(seller).uniCode, targetUnitId: joined(seller).unitId };
  const preview = ask('vx-rofa-loadScanOrderPreData', named);
  const totalMoney = sumOf(preview.details, 'money');
  const { val: own } = act('the owner', 'vx-rofa-commitScanOrderData', {
    ...preview,
    hashKey: randomUUID(),
    totalMoney,
    payways: payways({ cash: sent.paid ?? 0 }),
  });
  // `his` is what deliver needs, and `own` is the id by which the shop ends its side of the order.
  return { his: { ...sent, id, kind: 'order' }, own };
}

/** So many pieces of an order go out, at its price unless he says another one. */
export function deliver({ id: relBillId, ...sent }: Sent, num: number, agreed?: number): Sent {
  const seller = sellerOf(sent);
  const { main, details } = as(seller).ask('vx-rofa-loadUnDeliveryData', { id: relBillId });
  const lines = details.map((line: Form) => {
    const realPrice = agreed ?? line.realPrice;
    // The lines lose the ids they have in the order, as they go into a new bill. Its relBillId
    // ties them to the order instead.
    return { ...line, id: undefined, num, realPrice, money: cents(num * realPrice) };
  });
  const totalMoney = sumOf(lines, 'money');
  const own = { compId: main.compId, srcType: BillRecordType.OrderBill, relBillId, totalMoney };
  const form = { isPend: 0, details: lines, payways: [], fin: { balance: 0 } };
  const { val: id } = act(seller, SAVE, {
    ...form,
    main: { ...head(joined(seller).shopId), ...own },
  });
  // From here on it is an ordinary sale under its new id, which unpack takes like any other.
  return { ...sent, id, kind: 'sale' };
}
