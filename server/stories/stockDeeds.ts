import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { act, cents, type Goods, head, type Pay, payways, pieceOf, sumOf } from './deeds';
import { COLOR, SMALL, shop } from './openStory';
import { as, ask, HERE, type Name, THERE } from './people';

/** Makes goods that cost `cost`, sold for `price`; several ways lead to them and to their stock. */
export const goodsForm = (name: string, price: number, cost?: number, pieces = 0): Form => ({
  spuCommonDto: {
    name,
    colorIds: `${COLOR}`,
    sizeIds: `${SMALL}`,
    stdprice1: price,
    ...(cost && { purPrice: cost }),
  },
  spuExtraDto: { isPublic: 1 },
  stock: pieces ? [{ colorId: COLOR, sizeId: SMALL, stockNum: pieces }] : [],
});

export function enterGoods(name: string, price: number, cost?: number, pieces = 0) {
  const form = { ...goodsForm(name, price, cost, pieces), hashKey: randomUUID() };
  shop.goods[name] = act('the owner', 'vx-dres-saveGoods', form).val;
}

/** What the card says from now on. */
export const changeCard = (name: string, spuCommonDto: Form) =>
  act('the owner', 'vx-dres-saveGoods', { id: shop.goods[name], spuCommonDto });

/** Somebody corrects how many there are. */
export const setStock = (name: string, stockNum: number, shopId = HERE) =>
  act(
    'the owner',
    'vx-dres-saveGoods',
    { id: shop.goods[name], stock: [{ colorId: COLOR, sizeId: SMALL, stockNum }] },
    shopId,
  );

/** Many goods on one page; those that don't come directly wait as a purchase. */
export function enterBatch(spus: Form[], directInv: boolean) {
  const form = { spus, directInv: directInv ? 1 : 0, isPublic: 1, hashKey: randomUUID() };
  const ids = String(act('the owner', 'vx-dres-spu-createBatch', form).ids).split(',');
  for (const [at, { spuCommonDto }] of spus.entries())
    shop.goods[spuCommonDto.name] = Number(ids[at]);
}

// --- Suppliers ------------------------------------------------------------------------------------

const BILLS = {
  purchase: ['vx-rofa-savePurchaseBill', 'vx-rofa-cancelPurchaseBill', 'vx-rofa-loadOrderDetail'],
  purchaseOrder: [
    'vx-rofa-savePurchaseOrder',
    'vx-rofa-purchaseOrderCancellation',
    'vx-rofa-loadPurOrderDetail',
  ],
} as const;

export interface BoughtBill {
  id: number;
  kind: keyof typeof BILLS;
  form: Form;
}

export interface Purchase {
  goods: Goods;
  /** What a piece costs; who doesn't see that says nothing. */
  price?: number;
  from?: string;
  pay?: Pay;
  who?: Name;
}

const linesAt = (goods: Goods, price = 0): Form[] =>
  Object.entries(goods).map(([name, num]) => {
    const money = cents(num * price);
    return { ...pieceOf(name), num, price, realPrice: price, money };
  });

function saveBought(who: Name, kind: BoughtBill['kind'], form: Form, compId: number): BoughtBill {
  const whole: Form = { isPend: 0, payways: [], fin: { balance: 0 }, actIds: [-1], ...form };
  const main = { ...head(), compId, totalMoney: sumOf(whole.details, 'money'), ...form.main };
  const sent = { ...whole, main };
  return { id: act(who, BILLS[kind][0], sent).val, kind, form: sent };
}

const bought =
  (kind: BoughtBill['kind']) =>
  ({ goods, price, from = 'Lee', pay = {}, who = 'the owner' }: Purchase) =>
    saveBought(
      who,
      kind,
      { details: linesAt(goods, price), payways: payways(pay) },
      shop.suppliers[from],
    );

export const buy = bought('purchase');
export const orderThere = bought('purchaseOrder');

/** Money for what he will bring, or for what is owed. */
export function paySupplier(payMoney: number, from = 'Lee') {
  const by = { accountId: shop.accounts.drawer, payCap: 1 };
  const { rows } = ask('vx-mdm-fetchSupplierList', { pageSize: 0 });
  const { id: compId } = rows.find(({ name }: Form) => name === from);
  const form = { ...head(), compId, payMoney, ...by };
  return act('the owner', 'vx-mdm-payForGiveMoney', form);
}

/** What the page of a purchase proposes to pay: what is due, less what he has got already, but not for what is ordered. */
export function dueTo(money: number, from = 'Lee') {
  const purse = { traderKind: 1, traderId: shop.suppliers[from] };
  const { balance, orderRestMoney } = ask('vx-acct-get-balanceAndScore', purse);
  return Math.max(0, money - Math.max(0, balance - orderRestMoney));
}

export const cancelBought = ({ id, kind }: BoughtBill) => act('the owner', BILLS[kind][1], { id });

/** A saved bill is opened and saved again with another number or price, or only with a remark. */
export function correctBought(
  { id, kind, form }: BoughtBill,
  { num, price, pay }: { num?: number; price?: number; pay?: Pay } = {},
) {
  const { main, details, payways: paid } = ask(BILLS[kind][2], { id });
  const lines = form.details.map((line: Form, at: number) => {
    const own = { num: num ?? line.num, price: price ?? details[at].realPrice };
    const money = cents(own.num * own.price);
    return { ...line, ...own, id: details[at].id, realPrice: own.price, money };
  });
  const { ver, rem = '' } = main;
  const own = { ...form.main, hashKey: randomUUID(), id, ver, rem: `${rem}.` };
  const totalMoney = sumOf(lines, 'money');
  return saveBought(
    'the owner',
    kind,
    {
      ...form,
      details: lines,
      payways: pay ? payways(pay) : paid,
      main: { ...own, totalMoney },
    },
    form.main.compId,
  );
}

/** So many pieces of an order come. */
export function storeOrdered({ id: relBillId }: BoughtBill, num: number) {
  const { main, details } = ask('vx-rofa-loadPurchaseUnDeliveryData', { id: relBillId });
  const form = {
    main: { ...head(), relBillId, relBillVer: main.ver, compId: main.compId },
    details: [{ relBillDetId: details[0].id, num }],
  };
  return act('the owner', 'vx-rofa-orderStorage', form);
}

export const finishThere = ({ id }: BoughtBill) =>
  act('the owner', 'vx-rofa-purchaseOrderDone', { id });

/** Goods go back for what the page proposes, to whoever it finds unless somebody is named. */
export function sendBack(goods: Goods, { from, pay = {} }: { from?: string; pay?: Pay } = {}) {
  const compId = from ? shop.suppliers[from] : 0;
  const lines = linesAt(goods).map((line): Form => ({ ...line, num: -line.num, compId }));
  const { rows } = ask('vx-rofa-checkAllGoodPurchageNum', { details: lines });
  const cards = ask('vx-dres-spu-list', { flag: 1, pageSize: 0 }).rows;
  const details = lines.map((line, at) => {
    const { purPrice } = cards.find(({ id }: Form) => id === line.tenantSpuId);
    const { paidPrice: price = purPrice } = rows[at];
    return { ...line, price, realPrice: price, money: cents(line.num * price) };
  });
  const main = { autoMatchSuppFlag: from ? 0 : 1 };
  return saveBought('the owner', 'purchase', { details, payways: payways(pay), main }, compId);
}

/** What waits as a purchase comes, and is bought on credit. */
export function buyWaiting(from = 'Lee') {
  const [{ id }] = ask('vx-trade-pendBill-findPendPurchaseBill', { flag: 1 }).rows;
  const { main, details } = ask('vx-rofa-getBillFull', { id, isPend: 1 });
  const lines = details.map(({ id: _id, ...line }: Form) => line);
  const form = { pendId: id, pendVer: main.ver, details: lines };
  return saveBought('the owner', 'purchase', form, shop.suppliers[from]);
}

// --- Counting, and the other shop -----------------------------------------------------------------

const ONLY_COUNTED = 5;

/** Each number was counted at another place; what is done meanwhile comes before the count is booked. */
export function count(name: string, nums: number[], meanwhile?: () => unknown) {
  const plan = { checkType: ONLY_COUNTED, shopId: HERE, rem: randomUUID() };
  const { val: planId } = act('the owner', 'vx-rofa-saveCheckPlan', plan);
  for (const commitNum of nums) {
    const billDetails = [{ ...pieceOf(name), commitNum }];
    act('the storekeeper', 'vx-rofa-saveCheckBill', { planId, billDetails });
  }
  meanwhile?.();
  act('the owner', 'vx-rofa-dealCheckPlan', { id: planId, bizDate: dateText() });
}

const billDetailsOf = (goods: Goods) =>
  Object.entries(goods).map(([name, commitNum]) => ({ ...pieceOf(name), commitNum }));

/** Goods leave for the other shop; with an id the sender corrects what he has sent. */
export function sendOver(goods: Goods, { id, from = HERE }: { id?: number; from?: number } = {}) {
  const otherShopId = from === HERE ? THERE : HERE;
  const ver = id && ask('vx-inv-move-out-bill-getBeanById', { id }).ver;
  const form = { shopId: from, otherShopId, billDetails: billDetailsOf(goods), id, ver };
  return act('the owner', 'vx-rofa-saveTransfersBill', form, from).val as number;
}

export const receive = (id: number, at = THERE) =>
  act('the owner', 'vx-inv-move-in-bill-receive', { id }, at);

export const refuseGoods = (id: number) =>
  act('the owner', 'vx-inv-move-prein-bill-cancel', { id }, THERE);

/** A sale in the other shop, in cash there unless the customer has money at the shop. */
export function sellThere(goods: Goods, { to, own = 0 }: { to?: string; own?: number } = {}) {
  const { rows } = as('the owner', THERE).ask('vx-dres-spu-list', { flag: 1, pageSize: 0 });
  const details = Object.entries(goods).map(([name, num]) => {
    const piece = { ...pieceOf(name), num };
    const { stdprice1: price } = rows.find(({ id }: Form) => id === piece.tenantSpuId);
    return { ...piece, price, realPrice: price, money: cents(num * price) };
  });
  const totalMoney = sumOf(details, 'money');
  const [cash] = payways({ cash: totalMoney - own });
  const ways = [
    ...(cash ? [{ ...cash, accountId: shop.accounts['drawer there'] }] : []),
    ...payways({ own }),
  ];
  const srcType = BillRecordType.NormalBill;
  const compId = to ? shop.customers[to] : 0;
  return act(
    'the owner',
    'vx-rofa-saveBill',
    {
      isPend: 0,
      details,
      payways: ways,
      fin: { balance: 0 },
      main: { ...head(THERE), compId, srcType, totalMoney },
    },
    THERE,
  );
}
