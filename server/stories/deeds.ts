import { randomUUID } from 'node:crypto';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { COLOR, LARGE, minuteLater, SMALL, shop } from './openStory';
import { as, ask, HERE, type Name, SELLERS } from './people';

/** By name, such as `{ coat: 1, 'dress L': -1 }`: what comes back is below 0. */
export type Goods = Record<string, number>;

/** What somebody pays, by way; below 0 he gets it. */
export type Pay = Partial<Record<'cash' | 'card' | 'own' | 'gift', number>>;

const WAYS = { cash: 1, card: 4, own: 16, gift: 33554432 };
const [SALE, COLLECTION] = [1, 8];
const CONSENTS = 5;

export const cents = (money: number) => Math.round((money + Number.EPSILON) * 100) / 100 || 0;
export const sumOf = (rows: Form[], field: string) =>
  cents(rows.reduce((sum, row) => sum + Number(row[field] ?? 0), 0));

/** Does it as somebody, who says yes where the server wants to know whether he really should. */
export function act(who: Name, method: string, form: Form, shopId = HERE): Form {
  minuteLater();
  const { post } = as(who, shopId);
  let reply = post(method, form, { language: 'en' });
  for (let asked = 0; reply.code === NEEDS_CONSENT && asked < CONSENTS; asked += 1)
    reply = post(method, { ...form, consent: reply.msg }, { language: 'en' });
  if (reply.code !== 0) throw new Error(`${method}: ${reply.msg}`);
  return reply.data;
}

export const head = (shopId = HERE) => ({ hashKey: randomUUID(), shopId, proDate: dateText() });

export const payways = (pay: Pay, place = ''): Form[] =>
  (Object.keys(WAYS) as (keyof typeof WAYS)[]).flatMap((way) => {
    const money = cents(pay[way] ?? 0);
    const accountId = { cash: shop.accounts[`drawer${place}`], card: shop.accounts.card }[
      way as string
    ];
    const way_ = { typeId: WAYS[way], money, payFlag: 1, tallyType: 1 };
    return money ? [{ ...way_, ...(accountId && { accountId }) }] : [];
  });

export function pieceOf(name: string) {
  const [, goods, isLarge] = /^(.+?)( L)?$/.exec(name) ?? [];
  return {
    tenantSpuId: shop.goods[goods],
    colorId: COLOR,
    sizeId: isLarge ? LARGE : SMALL,
  };
}

export interface Sale {
  goods: Goods;
  to?: string;
  /** All of it in cash, unless it says otherwise. */
  pay?: Pay;
  /** What one piece costs, where somebody agreed to another price. */
  price?: number;
  wipedOff?: number;
  who?: keyof typeof SELLERS;
  /** Who gets it counted, if that isn't only who sells it. */
  sellers?: (keyof typeof SELLERS)[];
  /** What the form has on top. */
  form?: Form;
}

/** As the card says; what comes back does so at the price that the till proposes. */
function linesOf(goods: Goods, compId: number, agreed?: number): Form[] {
  return Object.entries(goods).map(([name, num]) => {
    const piece = { ...pieceOf(name), num };
    const { stdprice1: price } = ask('vx-dres-spu-list', { id: piece.tenantSpuId, flag: 1 })
      .rows[0];
    const proposed = num < 0 && ask('vx-config-loadReturnPrice', { ...piece, compId }).val;
    const realPrice = agreed ?? (proposed || price);
    return { ...piece, price, realPrice, money: cents(num * realPrice) };
  });
}

export function sell({ goods, to = 'Anna', wipedOff = 0, who = 'Mei', ...sale }: Sale): number {
  const compId = shop.customers[to] ?? 0;
  const details = linesOf(goods, compId, sale.price);
  const older = sale.form?.fin?.verifyMoney ?? 0;
  const totalMoney = cents(sumOf(details, 'money') - wipedOff - older);
  const ownerIds = (sale.sellers ?? [who]).map((name) => SELLERS[name]).join();
  const { main, ...form } = sale.form ?? {};
  return act(who, 'vx-rofa-saveBill', {
    isPend: 0,
    fin: {},
    details,
    payways: payways(sale.pay ?? { cash: totalMoney }),
    giveBilledCash: 1,
    giveCoupons: 1,
    ...form,
    main: { ...head(), compId, ownerIds, srcType: SALE, totalMoney, favorMoney: wipedOff, ...main },
  }).val;
}

/** Money for what she owes or will buy; `letOff` is what she needn't pay. */
export function collect({ to = 'Anna', pay = {} as Pay, letOff = 0 }): number {
  const main = { ...head(), compId: shop.customers[to], srcType: COLLECTION, totalMoney: -letOff };
  const form = { isPend: 0, fin: {}, details: [], payways: payways(pay), main };
  return act('Mei', 'vx-rofa-saveBill', form).val;
}

/** With new goods she pays what is open of earlier sales, too. */
export function settle({ to = 'Anna', ...sale }: Sale): number {
  const open: Form[] = ask('vx-rofa-salesbill-openBills', { compId: shop.customers[to] }).rows;
  const verifyMoney = sumOf(open, 'balance');
  const fin = { verifyBillIds: open.map(({ id }) => id).join(), verifyMoney };
  return sell({ to, ...sale, form: { ...sale.form, fin } });
}

/** Money that she keeps at the shop, with the gift that the page proposes; below 0 she gets it back. */
export function recharge({ to = 'Anna', pay = {} as Pay }): number {
  const compId = shop.customers[to];
  const rechargeMoney = sumOf(payways(pay), 'money');
  const gift = ask('vx-mdm-applyForRechargeMoney', { main: { compId, rechargeMoney } });
  const given = gift.flag === 1 && {
    rechargeEventId: gift.rechargeEventId,
    giftsMoney: gift.cashMoney,
    giftsScore: gift.score,
  };
  const main = { ...head(), compId, rechargeMoney, ownerIds: SELLERS.Mei, ...given };
  return act('Mei', 'vx-mdm-payForRechargeMoney', { payways: payways(pay), main }).val;
}
