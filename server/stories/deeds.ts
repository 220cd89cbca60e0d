import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { splitRefund } from '../../src/bill/refund/splitRefund';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import { portionChange } from '../../src/orders/portionChange';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { COLOR, LARGE, minuteLater, SMALL, shop } from './openStory';
import { as, ask, HERE, type Name, SELLERS } from './people';

/** By name, such as `{ coat: 1, 'dress L': -1 }`: what comes back is below 0. */
export type Goods = Record<string, number>;

/** What somebody pays, by way; below 0 he gets it. */
export type Pay = Partial<Record<'cash' | 'card' | 'phone' | 'own' | 'gift', number>>;

const WAYS = { cash: 1, card: 4, phone: 16384, own: 16, gift: 33554432 };
const CONSENTS = 5;
const POINTS_FOR_ONE = 100;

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

export function payways(pay: Pay, shopId = HERE): Form[] {
  const { drawer, card, wallet, 'drawer there': drawerThere } = shop.accounts;
  const accounts: Pay = { cash: shopId === HERE ? drawer : drawerThere, card, phone: wallet };
  return (Object.keys(WAYS) as (keyof Pay)[])
    .filter((way) => cents(pay[way] ?? 0))
    .map((way) => ({
      typeId: WAYS[way],
      accountId: accounts[way],
      money: cents(pay[way] ?? 0),
      // A phone pays later.
      payFlag: way === 'phone' ? 0 : 1,
      tallyType: way === 'phone' ? 2 : 1,
    }));
}

export function pieceOf(name: string) {
  const [, goods, isLarge] = /^(.+?)( L)?$/.exec(name) ?? [];
  return {
    tenantSpuId: shop.goods[goods],
    colorId: COLOR,
    sizeId: isLarge ? LARGE : SMALL,
  };
}

/** Each kind of bill with how it is saved, cancelled and read. */
const KINDS = {
  sale: ['vx-rofa-saveBill', 'vx-rofa-cancellationBill', 'vx-rofa-getBillFull'],
  payment: ['vx-rofa-saveBill', 'vx-mdm-canclePayForCollectMoney', 'vx-rofa-getBillFull'],
  recharge: [
    'vx-mdm-payForRechargeMoney',
    'vx-rofa-finInVipRechargeBill-deleteBill',
    'vx-rofa-finInVipRechargeBill-getBillFull',
  ],
  order: ['vx-rofa-saveSaleOrder', 'vx-rofa-orderCancellation', 'vx-rofa-loadOrderDetails'],
} as const;

export interface Bill {
  id: number;
  kind: keyof typeof KINDS;
  /** As it went out. */
  form: Form;
}

export const pageOf = ({ kind, id }: Bill): Form => ask(KINDS[kind][2], { id });

function save(who: Name, kind: Bill['kind'], form: Form): Bill {
  return { id: act(who, KINDS[kind][0], form, form.main.shopId).val, kind, form };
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
  /** Points that pay, 100 of them for 1. */
  points?: number;
  /** Pays with a coupon of hers. */
  coupon?: boolean;
  /** Pays what is open of earlier sales, too. */
  settles?: boolean;
  postage?: number;
  shopId?: number;
}

/** As the card says; what comes back does so at the price that the till proposes. */
function linesOf(goods: Goods, compId: number, agreed?: number): Form[] {
  const { rows } = ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  return Object.entries(goods).map(([name, num]) => {
    const piece = { ...pieceOf(name), num };
    const { stdprice1: price } = rows.find(({ id }: Form) => id === piece.tenantSpuId);
    const proposed = num < 0 && ask('vx-config-loadReturnPrice', { ...piece, compId }).val;
    const realPrice = agreed ?? (proposed || price);
    return { ...piece, price, realPrice, money: cents(num * realPrice) };
  });
}

/** Another size costs what the first one did. */
function asExchanged(lines: Form[]): Form[] {
  return lines.map((line) => {
    const back = lines.find(({ num, tenantSpuId }) => num < 0 && tenantSpuId === line.tenantSpuId);
    const realPrice = back?.realPrice ?? line.realPrice;
    return { ...line, realPrice, money: cents(line.num * realPrice) };
  });
}

function openSalesOf(compId: number) {
  const { rows } = ask('vx-rofa-salesbill-openBills', { compId });
  const verifyBillIds = rows.map(({ id }: Form) => id).join();
  return { verifyBillIds, verifyMoney: sumOf(rows, 'balance') };
}

const couponsOf = (compId: number): Form[] =>
  ask('vx-rofa-salesbill-usableCoups', { main: { compId }, details: [] }).usableCoups;

/** As the payment page of a sale sends it. */
export function saleForm(given: Sale): Form {
  const { to = 'Anna', wipedOff = 0, points = 0, who = 'Mei', postage = 0, ...sale } = given;
  const compId = shop.customers[to] ?? 0;
  const details = asExchanged(linesOf(sale.goods, compId, sale.price));
  const older = sale.settles ? openSalesOf(compId) : undefined;
  const [coupon] = sale.coupon ? couponsOf(compId) : [];
  const byPoints = points / POINTS_FOR_ONE;
  const off =
    wipedOff - postage + byPoints + (coupon?.execDto.execNum ?? 0) + (older?.verifyMoney ?? 0);
  const totalMoney = cents(sumOf(details, 'money') - off);
  const ways = payways(sale.pay ?? { cash: totalMoney }, sale.shopId);
  const score = { matId: 0, matCode: '66666', num: -1, price: byPoints, money: -byPoints };
  return {
    isPend: 0,
    details,
    payways: ways,
    fin: { balance: cents(sumOf(ways, 'money') - totalMoney), ...older },
    specials: points ? [score] : [],
    useGiftPay: sale.pay?.gift ? 1 : 0,
    actIds: [],
    couponKeys: coupon ? [{ coupId: coupon.coupId, mineId: coupon.mineId }] : [],
    giveCoupons: 1,
    giveBilledCash: 1,
    main: {
      ...head(sale.shopId),
      compId,
      ownerIds: (sale.sellers ?? [who]).map((name) => SELLERS[name]).join(),
      srcType: BillRecordType.NormalBill,
      totalNum: sumOf(details, 'num'),
      totalMoney,
      favorMoney: wipedOff,
      otherCost: postage,
      usedScore: points,
    },
  };
}

/** Who sells in the other shop is the owner. */
const sellerOf = ({ who = 'Mei', shopId = HERE }: Sale): Name =>
  shopId === HERE ? who : 'the owner';

export const sell = (sale: Sale) => save(sellerOf(sale), 'sale', saleForm(sale));

/** The phone that was scanned has paid at the second look. */
export function payByPhone({ id: billId }: Bill) {
  const service = 'vx-rofa-salesbill';
  ask(`${service}-launchMisOnlinePay`, { billId, payCode: '130000000000000001' });
  for (const _look of [1, 2]) ask(`${service}-checkMisPayFlag`, { billId });
}

/** It is put aside, and taken up again as this sale. */
export function putAside(sale: Sale) {
  const form = { ...saleForm({ ...sale, pay: {} }), isPend: 1 };
  const { val: pendId } = act('Mei', KINDS.sale[0], form);
  return (later: Sale) => save('Mei', 'sale', { ...saleForm(later), pendId });
}

/** Money for what she owes or will buy; `letOff` is what she needn't pay. */
export function collect({
  to = 'Anna',
  letOff = 0,
  shopId = HERE,
  ...pay
}: Pay & { to?: string; letOff?: number; shopId?: number }) {
  const ways = payways(pay, shopId);
  const money = sumOf(ways, 'money');
  const compId = shop.customers[to];
  const srcType = BillRecordType.CollectionBill;
  const main = {
    ...head(shopId),
    compId,
    ownerId: SELLERS.Mei,
    srcType,
    totalNum: 0,
    totalMoney: 0,
  };
  return save(shopId === HERE ? 'Mei' : 'the owner', 'payment', {
    isPend: '0',
    main: { ...main, mainDiscount: 1, favorMoney: letOff, payways: money },
    details: [],
    payways: ways,
    fin: { balance: cents(money + letOff) },
  });
}

/** With the gift that the page proposes for so much. */
function rechargeForm(compId: number, pay: Pay): Form {
  const ways = payways(pay);
  const rechargeMoney = sumOf(ways, 'money');
  const gift = ask('vx-mdm-applyForRechargeMoney', { main: { compId, rechargeMoney } });
  const { id: rechargeEventId, cashMoney = 0, score = 0 } = gift.flag === 1 ? gift : {};
  const given = { rechargeEventId, giftsMoney: cashMoney, giftsScore: score };
  const main = { ...head(), compId, rechargeMoney, ownerId: SELLERS.Mei, ...given };
  return { isPend: '0', payways: ways, main };
}

/** Money that she keeps at the shop; below 0 she gets it back. */
export const recharge = ({ to = 'Anna', ...pay }: Pay & { to?: string }) =>
  save('Mei', 'recharge', rechargeForm(shop.customers[to], pay));

/** Another amount was meant. */
export function correctRecharge(bill: Bill, pay: Pay) {
  const { hashKey, ...main } = rechargeForm(bill.form.main.compId, pay).main;
  return correct(bill, { pay, form: { main } });
}

export function order({ pay = {}, ...sale }: Sale) {
  return save('Mei', 'order', saleForm({ ...sale, pay }));
}

/** What was ordered goes out, or so many of it; the rest of the money comes now. */
export function fetchOrder({ id }: Bill, num = Number.POSITIVE_INFINITY) {
  const { main, details: ordered } = ask('vx-rofa-loadUnDeliveryData', { id });
  const details = ordered.map((line: Form) => {
    const out = Math.min(num, line.unDeliveryNum);
    return { ...line, id: undefined, num: out, money: cents(out * line.realPrice) };
  });
  const goodsMoney = sumOf(details, 'money');
  const isLast = sumOf(details, 'num') === sumOf(ordered, 'unDeliveryNum');
  const change = portionChange({ ...main, goodsMoney, isLast });
  const totalMoney = cents(goodsMoney + change.otherCost - change.favorMoney);
  const { compId, prepaid, ownerIds } = main;
  const srcType = BillRecordType.OrderBill;
  return save('Mei', 'sale', {
    isPend: 0,
    details,
    payways: payways({ cash: Math.max(0, totalMoney - prepaid) }),
    fin: {},
    giveCoupons: 1,
    giveBilledCash: 1,
    main: { ...head(), compId, ownerIds, srcType, relBillId: id, totalMoney, ...change },
  });
}

/** What of an order can't be had won't come any more. */
export const finishOrder = ({ id }: Bill) => act('the owner', 'vx-rofa-orderDone', { id });

/** Pieces come back on the page of their sale, all that are left unless it names some, paid out as they were paid. */
export function bringBack(
  sale: Bill,
  { goods, as: how, ...code }: { goods?: Goods; as?: 'credit'; securityCode?: string } = {},
) {
  const { main, details: sold, waysBack } = pageOf(sale);
  const left = sold
    .map((line: Form) => ({ ...line, left: line.num - (line.returnNum ?? 0) }))
    .filter((line: Form) => line.left > 0);
  const numOf = ({ tenantSpuId, left: all }: Form) => {
    if (!goods) return all;
    const name = Object.keys(goods).find((one) => pieceOf(one).tenantSpuId === tenantSpuId);
    return name ? goods[name] : 0;
  };
  const details = left.filter(numOf).map((line: Form) => {
    const { tenantSpuId, colorId, sizeId, price, id: relBillDetId } = line;
    const money = cents((line.moneyForReturn / line.left) * numOf(line));
    const piece = { relBillDetId, tenantSpuId, colorId, sizeId, price, num: -numOf(line) };
    return { ...piece, realPrice: money / numOf(line), money: -money };
  });
  const worth = -sumOf(details, 'money');
  const payable = cents(worth - Math.min(main.unpaidMoney ?? 0, worth));
  const ways = how === 'credit' ? [] : splitRefund(payable, waysBack, 2);
  const pieces = details.map(({ relBillDetId, num, money }: Form) => {
    return { id: relBillDetId, num: -num, money: -money };
  });
  const goes = ask('vx-rofa-salesbill-goesAlong', { id: sale.id, details: pieces });
  const isLast = left.every((line: Form) => numOf(line) >= line.left);
  const { compId, id: relBillId, ver: relBillVer } = main;
  const srcType = BillRecordType.SaleReturnBill;
  const relBillLeft = sumOf(left, 'left');
  return save('the owner', 'sale', {
    isPend: 0,
    details,
    payways: ways.map(({ typeId, accountId, tallyType = 1, money }: Form) => {
      return { typeId, accountId, money: -money, payFlag: 1, tallyType };
    }),
    ...code,
    fin: { balance: 0 },
    returnUsedScore: true,
    deductScore: true,
    deleteBilledCash: true,
    deleteGrantCoupons: goes.coupons,
    returnUsedCoupons: isLast,
    revokeGroupon: isLast,
    main: { ...head(), compId, srcType, relBillId, relBillVer, relBillLeft, totalMoney: -worth },
  });
}

/** On cancelling, all boxes are ticked by which something goes back. */
const TAKES = { deleteBilledCash: true, deleteGrantCoupons: true, returnUsedCoupons: true };

export const cancel = ({ id, kind }: Bill) => act('the owner', KINDS[kind][1], { id, ...TAKES });

/** A saved bill is opened, changed and saved again; without changes it only gets a remark. */
export function correct(bill: Bill, changes: { to?: string; pay?: Pay; form?: Form } = {}): Bill {
  const { main, details = [], payways: paid } = pageOf(bill);
  const { to, pay, form = {} } = changes;
  const { id, ver } = main;
  const lines = (bill.form.details ?? []).map((line: Form, at: number) => ({
    ...line,
    id: details[at]?.id,
  }));
  return save(bill.kind === 'sale' ? 'Mei' : 'the owner', bill.kind, {
    ...bill.form,
    details: lines,
    payways: pay ? payways(pay) : paid,
    ...form,
    main: {
      ...bill.form.main,
      ...(to && { compId: shop.customers[to] }),
      ...form.main,
      id,
      ver,
      hashKey: randomUUID(),
      rem: `${main.rem ?? ''}.`,
    },
  });
}
