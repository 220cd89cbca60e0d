import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { act, cents, type Goods, head, type Pay, payways, sumOf } from './deeds';
import { shop } from './openStory';
import { type Partner, partners } from './partners';
import { as, HERE, type Name } from './people';

const joined = (name: Partner) =>
  partners.get(name) as NonNullable<ReturnType<typeof partners.get>>;

const SAVE = 'vx-rofa-saveBill';
const { AgentBill, WrReturn, WrStockIn } = BillRecordType;

/** The goods of such a name in the books of whoever sells them. */
function goodsOf(name: string, seller: Partner): Form {
  const { rows } = as(seller).ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  return rows.find((goods: Form) => goods.name === name);
}

function inHisDrawer(money: number, seller: Partner): Form[] {
  const { shopId } = joined(seller);
  const { rows } = as(seller).ask('vx-fin-acct-list-by-tenantReal', { shopId });
  const { id: accountId } = rows.find(({ name }: Form) => name === '现金');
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
  const now = { ...sent, ...changes };
  const form = saleForm(now, { id: sent.id, ver: main.ver, srcType: main.srcType });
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

const LISTS = ['vx-rofa-chain-link-getLinkDistBillList', 'vx-rofa-chain-pur-distBill-list'];

/** What waits for a shop. */
export const waitingAt = (shopId = HERE): Form[] =>
  LISTS.flatMap((list) => as('the owner', shopId).ask(list, { flag: 1, pageSize: 0 }).rows);

/** A shop takes in what waits for it, as the page of that shows it. */
export function unpack(
  { id: distBillId, from = 'the wholesaler' }: Sent,
  { who = 'the owner', at = HERE, num, pay = {}, price = 100 }: Unpacking = {},
) {
  const { chainUniCode } = joined(from);
  const detail = as(who, at).ask('vx-rofa-chain-pur-distBill-detail', { distBillId, chainUniCode });
  const { main, details: sent, codeRepeatMap } = detail;
  const isKnown = (line: Form) => Number(line.tenantSpuId) > 0;
  const details = sent.map((line: Form) => {
    const counted = num === undefined ? {} : { num, money: cents(num * (line.price ?? 0)) };
    return {
      ...line,
      ...counted,
      ...(!isKnown(line) && who === 'the owner' && { stdprice1: price }),
    };
  });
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
  for (const { id, name } of rows) shop.goods[name] ??= id;
}

/** Pieces go back to a wholesaler, who has them in his books at once. */
export function giveBack(goods: Goods, price = 50, from: Partner = 'the wholesaler', at = HERE) {
  const details = Object.entries(goods).map(([name, num]) => {
    const { rows } = as('the owner', at).ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
    const { id: tenantSpuId, colorIds, sizeIds } = rows.find((one: Form) => one.name === name);
    const sku = { tenantSpuId, colorId: Number(colorIds), sizeId: Number(sizeIds) };
    return { ...sku, num: -num, price, realPrice: price, money: -cents(num * price) };
  });
  const totalMoney = sumOf(details, 'money');
  const main = { ...head(at), compId: joined(from).suppId, srcType: WrReturn, totalMoney };
  const form = { isPend: 0, details, payways: [], fin: { balance: 0 }, main };
  return act('the owner', 'vx-rofa-savePurchaseBill', form, at).val as number;
}
