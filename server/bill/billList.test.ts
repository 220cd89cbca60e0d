import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { Features, functionCodes } from '../../src/core/rights/Features';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { rows } from '../core/records/db';
import { dateText, get, insert, records, update } from '../core/records/record';
import type { Kind } from '../core/records/recordFields';
import { RECEIVED } from '../core/records/schema';
import { payByScan } from '../demo/payByScan';
import { demoLogins } from '../demo/seed';
import { demoSecurityCode } from '../demo/seedUnit';
import { issueCoupons } from '../marketing/grantCoupons';
import { COUPON_STATE } from '../marketing/promotions';
import { RETURNS } from '../sale/goodsLeft';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { soldLinesQuery } from './laterCosts';

let boss: ReturnType<typeof logIn>;
let sku: Form;
let accounts: Record<string, Form>;
let customer: number;
let number = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const own = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accounts = Object.fromEntries(own.map((account) => [account.name, account]));
  customer = boss.ask('vx-mdm-saveCustomer', { userName: '记录客户', mobile: '13800990077' }).val;
});
afterAll(closeTestShop);

const cash = (money: number) => ({
  typeId: 1,
  accountId: accounts.现金.id,
  money,
  payFlag: 1,
  tallyType: 1,
});
const scanned = (money: number, payFlag: number, wallet = 2) => ({
  typeId: 16384 + wallet,
  accountId: accounts.扫码收款.id,
  money,
  payFlag,
  tallyType: 2,
});

interface Sold {
  main?: Form;
  num?: number;
  line?: Form;
  /** Coupons and what else belongs to the whole form. */
  more?: Form;
}

function sell(payways: Form[], { main, num = 1, line, more }: Sold = {}, who = boss) {
  number += 1;
  const { tenantSpuId, colorId, sizeId } = sku;
  const money = num * 100;
  const form = {
    isPend: 0,
    main: {
      hashKey: `list ${number}`,
      shopId: 11,
      compId: 0,
      proDate: dateText(),
      totalMoney: money,
      ...main,
    },
    details: [{ tenantSpuId, colorId, sizeId, num, price: 100, realPrice: 100, money, ...line }],
    payways,
    fin: { balance: 0 },
    ...more,
  };
  return who.ask('vx-rofa-saveBill', form).val as number;
}

const days = { proDateGte: dateText(), proDateLte: dateText() };
const today = { ...days, flag: 1 };

test('each filter brings the sales that fit, and the sums are theirs', () => {
  const paid = sell([cash(100)]);
  const alipay = payByScan(boss.ask, sell([scanned(100, 0)]), { wallet: 'alipay' });
  const refunded = payByScan(boss.ask, sell([scanned(100, 0)]), { wallet: 'alipay' });
  boss.ask('vx-rofa-salesbill-refound', { billId: refunded, securityCode: demoSecurityCode });
  const failed = sell([scanned(1300, -1, 256)], { num: 13 });
  const owed = sell([cash(40)], { main: { compId: customer } });
  const cancelled = sell([cash(100)]);
  boss.ask('vx-rofa-cancellationBill', { id: cancelled });
  const cases: [Form, number[]][] = [
    [{}, [owed, failed, refunded, alipay, paid]],
    [{ flag: -1 }, [cancelled]],
    [{ accountId: accounts.扫码收款.id }, [alipay]],
    [{ onlinePay: String(16384 + 256) }, [failed]],
    [{ onlinePay: [16384 + 2, 16384 + 256].join() }, [failed, refunded, alipay]],
    [{ onlinePayFlagIn: -1 }, [failed]],
    [{ onlinePayFlagIn: '-1,0' }, [failed]],
    [{ onlinePayFlagIn: -2 }, [refunded]],
    [{ verifyFlag: 0, compId: customer }, [owed]],
    [{ verifyFlag: 1 }, []],
    [{ printFlag: 1 }, []],
    [{ tenantSpuId: sku.tenantSpuId, totalNumGt: 1 }, [failed]],
    [{ searchToken: '记录客户' }, [owed]],
    [{ searchToken: '1300.00' }, [failed]],
    [{ searchToken: '1,300.00' }, [failed]],
    [{ searchToken: '1.300,00' }, [failed]],
    [{ searchToken: '1 300,00' }, [failed]],
    [{ searchToken: '100,01' }, []],
  ];
  for (const [filter, ids] of cases) {
    const { rows, sum } = boss.ask('vx-rofa-sales-bill-list', { ...today, ...filter });
    const named = JSON.stringify(filter);
    expect([named, (rows as Form[]).map(({ id }) => id)]).toEqual([named, ids]);
    // What isn't paid counts only for who asks for it.
    const counted = (rows as Form[]).filter(({ id }) => id !== failed || filter.onlinePayFlagIn);
    const money = counted.reduce((all, { totalMoney }) => all + totalMoney, 0);
    expect(sum).toMatchObject({ totalMoney: money, billNum: counted.length });
  }
  // Its payment was given up at the till.
  sell([scanned(100, 0)]);
  const waiting = () => boss.ask('vx-rofa-todo-list').salesPayFailureBill;
  expect(waiting()).toBeUndefined();
  // Nobody waits at a till so long.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 60_000 });
  expect(waiting()).toMatchObject({ itemCnt: 2 });
  expect(boss.ask('vx-rofa-index-diary', { startDate: dateText() }).unpaidSales).toBe(2);
  vi.useRealTimers();
});

test('an account brings what other shops took on theirs of that name', () => {
  const there = logIn();
  there.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  const theirs = there.ask('vx-fin-acct-list-by-tenantReal', { shopId: 12 }).rows as Form[];
  const accountId = theirs.find(({ name }) => name === '现金')?.id;
  const inOther = sell([{ ...cash(100), accountId }], { main: { shopId: 12 } }, there);
  const own = sell([cash(100)]);
  const paid = (shopId: number, account = accounts.现金) => {
    const asked = { ...today, shopId, accountId: account.id, idIn: [own, inOther].join() };
    return boss.ask('vx-rofa-sales-bill-list', asked).rows.map(({ id }: Form) => id);
  };
  expect([paid(11), paid(12), paid(-1)]).toEqual([[own], [inOther], [own, inOther]]);
  expect(paid(-1, accounts.微信)).toEqual([]);
});

test('what was received is put in order without opening each bill', () => {
  const [{ detail }] = rows(
    `EXPLAIN QUERY PLAN SELECT id FROM rec INDEXED BY rec_heads WHERE kind = 'sale'
     AND unitId = 1 AND json_extract(data, '$.proDate') IS NOT NULL ORDER BY ${RECEIVED}`,
  );
  expect(detail).toContain('COVERING INDEX');
});

test('what came back of a listed sale is found without reading the lines of all others', () => {
  const steps = rows(`EXPLAIN QUERY PLAN ${RETURNS}`, 1).map(({ detail }) => detail);
  expect(steps.join()).toContain('line_by_origin');
  expect(steps.join()).not.toContain('SCAN line');
});

test('what was sold at a wrong cost is found without reading all that was ever sold', () => {
  const steps = rows(`EXPLAIN QUERY PLAN ${soldLinesQuery('cost = 0')}`, 1);
  // The database makes an index of its own from all rows of a table.
  expect(steps.map(({ detail }) => detail).join()).not.toContain('AUTOMATIC');
});

test('kinds of sold lines add up, and customers count once', () => {
  const ask = (form: Form) => boss.ask('vx-rofa-loadSeleDetailBill', { ...days, ...form });
  const own = { compId: customer };
  sell([cash(100)], { main: own });
  sell([cash(-100)], { main: own, num: -1 });
  expect(ask({ ...own, isSale: 1 }).sum).toEqual({ num: 2, actualMoney: 200, compNum: 1 });
  expect(ask({ ...own, isSale: 1, isRefund: 1 }).sum).toMatchObject({ num: 1, actualMoney: 100 });
  expect(ask({ ...own, isRefund: 1 }).rows).toMatchObject([
    { num: -1, dresCode: expect.any(String) },
  ]);
  // "The blue one" is all that she remembers.
  const [{ colorId, vxCaption }] = ask(own).rows;
  const found = ask({ searchToken: vxCaption.colorId }).rows as Form[];
  expect(found.map((line) => line.colorId)).toContain(colorId);
  expect(ask({ searchToken: '没有这种颜色' }).rows).toEqual([]);
});

test('who may not look at other shops gets his own, also when he asks for all', () => {
  const positions = boss.ask('vx-om-getPositionList').rows as Form[];
  const ownerId = positions.find(({ code }) => code === 'clerk')?.id;
  const who = logIn(demoLogins[2].account);
  const home = who.record.shopId;
  const other = home === 11 ? 12 : 11;
  for (const method of ['vx-rofa-sales-bill-list', 'vx-rofa-loadSeleDetailBill']) {
    for (const shopId of [other, -1, undefined]) {
      const { rows } = who.ask(method, { ...days, shopId });
      expect((rows as Form[]).filter((row) => row.shopId !== home)).toEqual([]);
    }
  }
  const receiver = logIn(demoLogins[3].account);
  const { rows, sum } = receiver.ask('vx-trade-purBill-findBill', { pageSize: 3 });
  expect(rows).toHaveLength(3);
  expect([rows[0].totalMoney, rows[0].payways, sum.totalMoney]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);

  const data = [{ code: 'only_show_own_sales', val: '1', ownerId }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, ownerId, data });
  const mine = sell([cash(100)], { main: { shopId: home } }, who);
  const own = who.ask('vx-rofa-sales-bill-list', today);
  expect(own.rows).toMatchObject([{ id: mine }]);
  const [theirs] = boss
    .ask('vx-rofa-sales-bill-list', today)
    .rows.filter(({ id }: Form) => id !== mine);
  const search = (searchToken: string) =>
    who.post('vx-rofa-sales-bill-list', { searchToken, proDateLte: '2020-01-01' }).msg;
  // His own is of another day.
  expect([theirs, own.rows[0]].map(({ billNo }) => search(billNo))).toEqual([
    '同事的单据，请找店长',
    '',
  ]);
  expect(own.sum).toMatchObject({ totalNum: 1 });
  expect(own.sum).not.toHaveProperty('totalMoney');
  const byAccount = who.ask('vx-rofa-sales-bill-accountPaySum', today).rows;
  expect(byAccount).toMatchObject([{ acctName: '现金', money: 0 }]);
  expect(who.ask('vx-rofa-loadSeleDetailBill', days).sum.num).toBe(1);
});

test.each([
  ['took back', 0],
  ['exchanged for something cheaper', 50],
])('who sees only his own sales finds what he %s of somebody else’s', (_, price) => {
  const who = logIn(demoLogins[2].account);
  const { userId, shopId } = who.record;
  const session = { id: '', unitId: 1, shopId, userId, isBoss: true, origin: '' };
  const role = Number(get('hr_staff', userId, session).roleIds);
  saveParam('role', role, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', session);
  const { funcs } = get('role', role, session);
  update('role', role, { funcs: [...funcs, { id: Features.sale.refund }] }, session);
  const relBillId = sell([cash(100)], { main: { shopId } });
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: relBillId }).details;
  const { tenantSpuId, colorId, sizeId } = sku;
  const goods = { tenantSpuId, colorId, sizeId, price: 100 };
  const back = { ...goods, num: -1, realPrice: 100, money: -100, relBillDetId };
  const taken = price ? [{ ...goods, num: 1, realPrice: price, money: price }] : [];
  const srcType = price ? BillRecordType.NormalBill : BillRecordType.SaleReturnBill;
  const main = { srcType, shopId, totalMoney: price - 100, ...(!price && { relBillId }) };
  const id = sell([cash(price - 100)], { main, more: { details: [...taken, back] } }, who);
  const bills = who.ask('vx-rofa-sales-bill-list', today);
  expect(bills.rows[0].id).toBe(id);
  const lines = who.ask('vx-rofa-loadSeleDetailBill', days);
  expect(lines.rows.map(({ num }: Form) => num)).toContain(-1);
  // It counts for who had sold it, here as on home.
  const home = who.ask('vx-rofa-index-diary', { startDate: dateText(), endDate: dateText() });
  const { salesNum } = home.salesDiary;
  expect([bills.sum.totalNum, lines.sum.num]).toEqual([salesNum, salesNum]);
});

test('nobody sells for a shop in which he isn’t working', () => {
  const line = { tenantSpuId: sku.tenantSpuId, colorId: sku.colorId, sizeId: sku.sizeId };
  const details = [{ ...line, num: 1, price: 10, realPrice: 10, money: 10 }];
  const main = { hashKey: 'other shop', shopId: 12, totalMoney: 10 };
  const form = { isPend: 0, main, details, payways: [cash(10)], fin: { balance: 0 } };
  expect(logIn(demoLogins[1].account).post('vx-rofa-saveBill', form).msg).toMatch('切换');
});

test('of what a sale brought along only the ticked effects end with it', () => {
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const terms = { spuRange: 1, shopIds: [-1], execDto: { execType: 2, execNum: 20 } };
  const life = { effectPeriodType: 0, effectiveDate: dateText(), expiresDate: '2099-12-31' };
  const { id: couponId } = insert('coupon', { title: '减20', ...terms, ...life }, session);
  const rules = [{ treshold: 0, coupons: [{ id: couponId, num: 1 }] }];
  insert('couponPlan', { planKind: 'billedCoupsPlan', rules }, session);
  const coupons = (condition: Form) => records('custCoupon', condition, session);

  /** Pays with one coupon, and gets another one and gift money. */
  const sellWithAll = () => {
    issueCoupons([{ couponId, custIds: [customer] }], session);
    const mineId = coupons({ custId: customer, flag: COUPON_STATE.usable }).at(-1)?.id;
    const more = { couponKeys: [{ mineId }], giveCoupons: 1, giveBilledCash: 1 };
    return sell([cash(380)], { num: 4, main: { compId: customer, totalMoney: 380 }, more });
  };
  const outcome = (sale: number) => ({
    returnUsedCoupons: !coupons({ usedBillId: sale }).length,
    deleteGrantCoupons: !coupons({ givenBillId: sale }).length,
    deleteBilledCash: !records('recharge', { relBillId: sale, flag: 1 }, session).length,
  });

  const none = { returnUsedCoupons: false, deleteGrantCoupons: false, deleteBilledCash: false };
  for (const ticked of [{}, ...Object.keys(none).map((name) => ({ [name]: true }))]) {
    const id = sellWithAll();
    const [row] = boss.ask('vx-rofa-sales-bill-list', { ids: id, flag: '1,-1' }).rows;
    expect(row).toMatchObject({ usedCoupon: true, hasGrantCoupon: true, hasBilledCash: true });
    expect(outcome(id)).toEqual(none);
    boss.ask('vx-rofa-cancellationBill', { id, ...none, ...ticked });
    expect(outcome(id)).toEqual({ ...none, ...ticked });
  }
});

test('a position that may look back only some days gets its transfers of these days, and all that are under way', () => {
  const ownerId = boss
    .ask('vx-om-getPositionList')
    .rows.find(({ code }: Form) => code === 'receiver').id;
  const limit = (val: string) =>
    boss.ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.role,
      data: [{ ownerId, code: 'search_prodate_his', val }],
    });
  const who = logIn(demoLogins[3].account);
  const { shopId } = who.record;
  const session = { id: '', unitId: 1, shopId, userId: 101, isBoss: true, origin: '' };
  const shops = { shopId, otherShopId: 12, outShopId: shopId, inShopId: 12 };
  for (const [kind, method, from, state] of [
    ['transfer', 'vx-inv-move-bill-list', 'bizDateS', 'flag'],
    ['chainTransfer', 'vx-inv-chain-move-bill-list', 'bizDateGte', 'inOutFlag'],
  ] as const) {
    const add = (bizDate: string, isReceived: boolean) => {
      const fields = { ...shops, bizDate, billNo: `${kind} ${bizDate}` };
      return insert(kind, { ...fields, [state]: isReceived ? 2 : 1 }, session).id;
    };
    const ids = [add('2020-01-01', true), add(dateText(), true), add('2020-01-01', false)];
    const found = (since: string) => {
      const { rows } = who.ask(method, { inOutType: 1, [from]: since }) as { rows: Form[] };
      return ids.map((id) => rows.some((row) => row.id === id));
    };
    expect(found('2019-01-01')).toEqual([true, true, true]);
    limit('7');
    expect(found('2019-01-01')).toEqual([false, true, true]);
    // A day that he chose himself holds for all of them.
    expect(found('2020-01-02')).toEqual([false, true, false]);
    limit('');
  }
});

test('what still waits for somebody is listed and opened however old it is, what is done with isn’t', () => {
  const who = logIn(demoLogins[3].account);
  const { userId, shopId } = who.record;
  const session = { id: '', unitId: 1, shopId, userId: 101, isBoss: true, origin: '' };
  const role = Number(get('hr_staff', userId, session).roleIds);
  const { funcs } = get('role', role, session);
  update('role', role, { funcs: functionCodes.map((id) => ({ id })) }, session);
  saveParam('role', role, 'search_prodate_his', '1', session);

  const day = '2020-01-01';
  const early = { bizDate: day, proDate: day, askDate: day, billDetails: [], details: [] };
  const add = (kind: Kind, fields: Form) => insert(kind, { ...early, ...fields }, session).id;
  const plans = [1, 2].map((flag) => add('checkPlan', { shopId, flag }));
  const [sent, asked] = [{ otherShopId: shopId }, { targetShopId: shopId }];
  const order = { shopId, form: { payways: [] } };
  const upstream = { shopId, side: 'out', type: 'chain' };
  const cases: [Kind, method: string, state: string, Form, values?: number[]][] = [
    ['transfer', 'vx-inv-move-out-bill-getBeanById', 'flag', { shopId: 12, ...sent }],
    ['chainTransfer', 'vx-inv-chain-move-bill-detail', 'inOutFlag', { inShopId: shopId }],
    ['askBill', 'vx-inv-askBill-getBillDetail', 'doneFlag', { shopId: 12, ...asked }],
    ['requisition', 'vx-inv-chain-move-ask-bill-detail', 'askFlag', { shopId: 12, ...asked }],
    ['chainAskBill', 'vx-rofa-chain-askBill-detail', 'askFlag', upstream],
    ['order', 'vx-rofa-loadOrderDetails', 'diffNum', order, [3, 0]],
    ['purchaseOrder', 'vx-rofa-loadPurchaseOrderDetails', 'diffNum', order, [3, 0]],
    ['checkPlan', 'vx-rofa-fetchCheckPlanDetail', 'flag', { shopId }],
    ['checkBill', 'vx-rofa-fetchCheckBillDetail', 'planId', { shopId }, plans],
  ];
  const lists: Partial<Record<Kind, [method: string, Form?]>> = {
    transfer: ['vx-inv-move-bill-list', { inOutType: 2 }],
    chainTransfer: ['vx-inv-chain-move-bill-list', { inOutType: 2 }],
    askBill: ['vx-inv-askBill-listBill', { type: 2 }],
    requisition: ['vx-inv-chain-move-ask-bill-list', { type: 2 }],
    chainAskBill: ['vx-rofa-chain-askBill-list'],
    order: ['vx-rofa-sales-order-list'],
    purchaseOrder: ['vx-rofa-loadPurOrderBills'],
    checkPlan: ['vx-rofa-fetchCheckPlanList'],
    checkBill: ['vx-rofa-checkBill-list'],
  };
  const isListed = (kind: Kind, id: number) => {
    const [method, form] = lists[kind] ?? [''];
    return who.ask(method, { ...form, pageSize: 0 }).rows.some((row: Form) => row.id === id);
  };
  const found = cases.map(([kind, method, state, fields, values = [1, 2]]) => [
    kind,
    ...values.flatMap((value) => {
      const id = add(kind, { ...fields, [state]: value });
      return [who.post(method, { id }).msg, isListed(kind, id)];
    }),
  ]);
  expect(found).toEqual(cases.map(([kind]) => [kind, '', true, '您没有查看该单据的权限', false]));

  update('role', role, { funcs }, session);
  saveParam('role', role, 'search_prodate_his', '', session);
});

test('the list of receipts sums up what customers were let off', () => {
  const main = { compId: customer, srcType: 8, totalMoney: 0, favorMoney: 5 };
  const form = { isPend: 0, details: [], payways: [cash(80)], fin: { balance: 85 } };
  const head = { hashKey: 'let off', shopId: 11, proDate: dateText(), ...main };
  boss.ask('vx-rofa-saveBill', { ...form, main: head });
  const { sum } = boss.ask('vx-rofa-sales-bill-list', { ...today, srcType: 8 });
  expect(sum).toEqual({ payMoney: 80, favorMoney: 5 });
});

test('who may not look at other shops can’t open their bills either, nor see what transfers are worth', () => {
  // A clerk who takes goods in, too.
  const who = logIn('13800000008');
  const { shopId, userId } = who.record;
  const session = { id: '', unitId: 1, shopId: 12, userId: 101, isBoss: true, origin: '' };
  expect(shopId).not.toBe(session.shopId);
  const head = { proDate: dateText(), form: { payways: [] } };
  for (const [kind, method] of [
    ['sale', 'vx-rofa-getBillFull'],
    ['order', 'vx-rofa-loadOrderDetails'],
    ['purchase', 'vx-rofa-loadOrderDetail'],
    ['purchaseOrder', 'vx-rofa-loadPurOrderDetail'],
    ['recharge', 'vx-rofa-finInVipRechargeBill-getBillFull'],
    ['supplierPayment', 'vx-mdm-payMoneyDetail'],
  ] as const) {
    const [other, own] = [session.shopId, shopId].map(
      (shop) => insert(kind, { ...head, kind, shopId: shop, ownerId: userId }, session).id,
    );
    expect([kind, who.post(method, { id: other }).msg]).toEqual([
      kind,
      '您不能查看其他门店的单据，请找老板',
    ]);
    expect(who.ask(method, { id: own }).main.id).toBe(own);
    expect(boss.ask(method, { id: other }).main.id).toBe(other);
  }

  const [foreign, own] = [session.shopId, shopId].map((shop) => {
    const suspended = { billKind: 'sale', shopId: shop, totalMoney: 1, details: [], form: {} };
    return insert('pend', suspended, session).id;
  });
  for (const method of ['vx-rofa-getBillFull', 'vx-rofa-deletePendBill']) {
    const { msg } = who.post(method, { id: foreign, isPend: 1 });
    expect([method, msg]).toEqual([method, '您不能查看其他门店的单据，请找老板']);
  }
  expect(who.ask('vx-rofa-getBillFull', { id: own, isPend: 1 }).pendId).toBe(own);
  const done = insert(
    'pend',
    { billKind: 'sale', shopId, billNo: 'GD1', flag: -1, doneBy: 1 },
    session,
  );
  const { msg: sold } = who.post('vx-rofa-deletePendBill', { id: done.id });
  expect(sold).toBe('挂单GD1已完成，不能删除');
  const waiting = ({ ask }: typeof who) =>
    new Set(ask('vx-trade-pendBill-findPendSimpleBill').rows.map((pend: Form) => pend.shopId));
  expect(waiting(who)).toEqual(new Set([shopId]));
  expect(waiting(boss)).toContain(session.shopId);

  const receiver = logIn(demoLogins[3].account);
  const billDetails = [{ ...sku, commitNum: 2, price: 50, money: 100 }];
  const moved = { outShopId: shopId, inShopId: 12, bizDate: dateText(), inOutFlag: 1 };
  const worth = { totalNum: 2, totalMoney: 100, billDetails };
  const { id } = insert('chainTransfer', { ...moved, ...worth }, session);
  const told = ({ ask }: typeof receiver) => {
    const { rows, sum } = ask('vx-inv-chain-move-bill-list', { inOutType: 1, ids: id });
    const detail = ask('vx-inv-chain-move-bill-detail', { id });
    const [line] = detail.billDetails;
    return [rows[0].totalMoney, sum.totalMoney, detail.totalMoney, line.price, line.money];
  };
  expect(told(boss)).toEqual([100, 100, 100, 50, 100]);
  expect(told(receiver)).toEqual(Array(5).fill(undefined));
});
