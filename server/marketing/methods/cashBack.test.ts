import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import type { Form, Session } from '../../core/people/session';
import { findSession } from '../../core/people/sessions';
import { total } from '../../core/records/ledger';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { cashBackRule } from '../cashBack';

const SAVE = 'vx-act-billedCashPlan-save';

let boss: ReturnType<typeof logIn>;
let accountId: number;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  const [found] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  sku = { tenantSpuId: found.tenantSpuId, colorId: found.colorId, sizeId: found.sizeId };
});
afterAll(closeTestShop);

const proportion = (roundMode: number) => ({
  execVal: { execType: 31, execOther: [{ num: 200, value: 5 }] },
  roundMode,
});
const ladder = {
  execVal: {
    execType: 32,
    execOther: [
      { num: 200, value: 20 },
      { num: 500, value: 60 },
    ],
  },
};

test.each([
  ['5 % rounded up', proportion(0), 250, 13],
  ['5 % rounded down', proportion(1), 250, 12],
  ['5 % rounded', proportion(4), 250, 13],
  ['5 % as it is', proportion(-1), 250, 12.5],
  ['nothing below the amount', proportion(4), 199, 0],
  ['the highest step', ladder, 700, 60],
])('%s: promised, given, counted, taken back', (_what, rule, money, back) => {
  boss.ask(SAVE, rule);
  const { id, flag, execVal } = boss.ask('vx-act-billedCashPlan-get');
  expect(execVal.execType).toBe(rule.execVal.execType);
  if (flag !== 1) boss.ask('vx-act-billedCashPlan-enable', { id });
  const userName = `返利${randomUUID().slice(0, 8)}`;
  const compId = boss.ask('vx-mdm-saveCustomer', { userName }).val;
  const form = {
    isPend: 0,
    giveBilledCash: 1,
    fin: { balance: 0 },
    main: { hashKey: randomUUID(), shopId: 11, compId, totalMoney: money },
    details: [{ ...sku, num: 1, price: money, realPrice: money, money }],
    payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
  };
  const given = () =>
    (boss.ask('vx-rofa-billedGifts-stat', { searchToken: userName, shopIds: '11' }).rows as Form[])
      .map(({ giftsMoney }) => giftsMoney)
      .filter(Boolean);
  expect(boss.ask('vx-act-billedCashPlan-apply', form).billedCashAmount).toBe(back);
  const sale = boss.ask('vx-rofa-saveBill', form).val;
  expect([total('gift', compId), given()]).toEqual([back, back ? [back] : []]);
  boss.ask('vx-rofa-cancellationBill', { id: sale });
  expect([total('gift', compId), given()]).toEqual([0, []]);
});

test('gift money counts against the goods of a rule only by their share', () => {
  const styles = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 200 }).rows;
  const other = styles.find(({ tenantSpuId }: Form) => tenantSpuId !== sku.tenantSpuId);
  const spuList = [{ spuId: sku.tenantSpuId }];
  boss.ask(SAVE, {
    execVal: { execType: 31, execOther: [{ num: 0, value: 10 }] },
    roundMode: -1,
    spuRange: 3,
    spuList,
    includeGiftPay: 0,
  });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '赠送金客户' }).val;
  const cash = (money: number) => ({ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 });
  const head = () => ({ hashKey: randomUUID(), shopId: 11, compId });
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { ...head(), rechargeMoney: 200, giftsMoney: 100 },
    isPend: 0,
    details: [],
    payways: [cash(200)],
    fin: { balance: 0 },
  });
  const gift = { typeId: BillCustomPayModelType.storedGiftPay, money: 100 };
  const line = { num: 1, price: 500, realPrice: 500, money: 500 };
  const { tenantSpuId, colorId, sizeId } = other;
  const form = {
    isPend: 0,
    giveBilledCash: 1,
    fin: { balance: 0 },
    main: { ...head(), totalMoney: 1000 },
    details: [
      { ...sku, ...line },
      { tenantSpuId, colorId, sizeId, ...line },
    ],
    payways: [cash(900), { ...gift, payFlag: 1, tallyType: 1 }],
  };
  const promised = boss.ask('vx-act-billedCashPlan-apply', form).billedCashAmount;
  boss.ask('vx-rofa-saveBill', form);
  expect([promised, total('gift', compId)]).toEqual([45, 45]);
});

test('goods that come for others outside the rule bring what their page says: cash for what is paid now', () => {
  const styles = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 200 }).rows;
  const other = styles.find(({ tenantSpuId }: Form) => tenantSpuId !== sku.tenantSpuId);
  const spuList = [{ spuId: sku.tenantSpuId }];
  boss.ask(SAVE, { ...proportion(-1), spuRange: 3, spuList });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '换货客户' }).val;
  const line = ({ tenantSpuId, colorId, sizeId }: Form, num: number) => {
    return { tenantSpuId, colorId, sizeId, num, price: 400, realPrice: 400, money: 400 * num };
  };
  const form = (details: Form[]) => ({
    isPend: 0,
    giveBilledCash: 1,
    fin: { balance: 0 },
    main: { hashKey: randomUUID(), shopId: 11, compId, totalMoney: 400 },
    details,
    payways: [{ typeId: 1, accountId, money: 400, payFlag: 1, tallyType: 1 }],
  });
  boss.ask('vx-rofa-saveBill', form([line(other, 1)]));
  const exchange = form([line(other, -1), line(sku, 2)]);
  const promised = boss.ask('vx-act-billedCashPlan-apply', exchange).billedCashAmount;
  boss.ask('vx-rofa-saveBill', exchange);
  expect([promised, total('gift', compId)]).toEqual([20, 20]);
});

test('a sale on credit brings its cash back as it is paid, whatever the rule is by then', () => {
  const { id } =
    boss.ask(SAVE, { ...proportion(-1), shopIds: '-1' }) && boss.ask('vx-act-billedCashPlan-get');
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '赊账客户' }).val;
  const cash = (money: number) => [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
  const head = { shopId: 11, compId };
  const line = { ...sku, num: 1, price: 1000, realPrice: 1000, money: 1000 };
  const form = {
    isPend: 0,
    giveBilledCash: 1,
    fin: { balance: -600 },
    main: { ...head, hashKey: randomUUID(), totalMoney: 1000 },
    details: [line],
    payways: cash(400),
  };
  expect(boss.ask('vx-act-billedCashPlan-apply', form).billedCashAmount).toBe(20);
  boss.ask('vx-rofa-saveBill', form);
  const gift = () => total('gift', compId);
  expect(gift()).toBe(20);
  boss.ask('vx-act-billedCashPlan-disable', { id });
  const collect = (money: number) =>
    boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      fin: { balance: money },
      main: { ...head, hashKey: randomUUID(), totalMoney: 0, srcType: 8 },
      details: [],
      payways: cash(money),
    }).val;
  collect(100);
  const rest = collect(500);
  expect(gift()).toBe(50);
  boss.ask('vx-rofa-cancellationBill', { id: rest });
  expect(gift()).toBe(25);
  boss.ask('vx-act-billedCashPlan-enable', { id });
});

test.each([
  ['all of it, on its own page', 2, true, [0, 0]],
  ['all of it, on another bill', 2, false, [0, 0]],
  ['a half, on its own page', 1, true, [0, 25]],
  ['a half, on another bill', 1, false, [0, 25]],
])('what comes back unpaid brings no cash: %s', (_what, num, isNamed, [back, paid]) => {
  boss.ask(SAVE, { ...proportion(-1), shopIds: '-1' });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `退货${randomUUID()}` }).val;
  const save = (main: Form, details: Form[], payways: Form[] = []) =>
    boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      giveBilledCash: 1,
      fin: {},
      main: { hashKey: randomUUID(), shopId: 11, compId, ...main },
      details,
      payways,
    }).val;
  const line = { ...sku, price: 500, realPrice: 500 };
  const relBillId = save({ totalMoney: 1000 }, [{ ...line, num: 2, money: 1000 }]);
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: relBillId }).details;
  const money = -500 * num;
  const own = { ...line, num: -num, money };
  const refund = isNamed
    ? save({ totalMoney: money, srcType: 9, relBillId }, [{ ...own, relBillDetId }])
    : save({ totalMoney: money }, [own]);
  const gift = () => total('gift', compId);
  expect(gift()).toBe(back);
  const cash = { typeId: 1, accountId, payFlag: 1, tallyType: 1 };
  const rest = 1000 + money;
  if (rest) save({ totalMoney: 0, srcType: 8 }, [], [{ ...cash, money: rest }]);
  expect(gift()).toBe(paid);
  if (!rest) boss.ask('vx-rofa-cancellationBill', { id: refund });
  expect(gift()).toBe(paid);
});

test('of a sale that is paid in part, goods that come back take only what the others don’t bring', () => {
  boss.ask(SAVE, { ...proportion(-1), shopIds: '-1' });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '部分付款' }).val;
  const cash = (money: number) => [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
  const save = (main: Form, details: Form[], payways: Form[], more: Form = {}) =>
    boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      giveBilledCash: 1,
      fin: {},
      main: { hashKey: randomUUID(), shopId: 11, compId, ...main },
      details,
      payways,
      ...more,
    }).val;
  const line = { ...sku, price: 500, realPrice: 500 };
  const relBillId = save({ totalMoney: 1000 }, [{ ...line, num: 2, money: 1000 }], cash(400));
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: relBillId }).details;
  const back = { ...line, num: -1, money: -500, relBillDetId };
  const head = { totalMoney: -500, srcType: 9, relBillId };
  const gifts = [total('gift', compId)];
  save(head, [back], [], { deleteBilledCash: true });
  gifts.push(total('gift', compId));
  save({ totalMoney: 0, srcType: 8 }, [], cash(100));
  gifts.push(total('gift', compId));
  save(head, [back], cash(-500), { deleteBilledCash: true });
  expect([...gifts, total('gift', compId)]).toEqual([20, 20, 25, 0]);
});

test.each([
  ['all that he has', 0, 0],
  ['beside other gift money', 20, 20],
  ['and he has spent it', -15, 0],
])('the cash that a sale gave doesn’t pay it when it is changed: %s', (_what, more, free) => {
  boss.ask(SAVE, { ...proportion(-1), shopIds: '-1' });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: `改单${randomUUID()}` }).val;
  const way = { payFlag: 1, tallyType: 1 };
  const cash = (money: number) => ({ ...way, typeId: 1, accountId, money });
  const gift = (money: number) => ({
    ...way,
    typeId: BillCustomPayModelType.storedGiftPay,
    money,
  });
  const form = (money: number, payways: Form[], id?: number) => ({
    isPend: 0,
    giveBilledCash: 1,
    fin: { balance: 0 },
    main: { id, hashKey: randomUUID(), shopId: 11, compId, totalMoney: money },
    details: [{ ...sku, num: 1, price: money, realPrice: money, money }],
    payways,
  });
  const sale = boss.ask('vx-rofa-saveBill', form(300, [cash(300)])).val;
  expect(total('gift', compId)).toBe(15);
  if (more > 0) {
    boss.ask('vx-mdm-payForRechargeMoney', {
      main: { hashKey: randomUUID(), shopId: 11, compId, rechargeMoney: 1, giftsMoney: more },
      isPend: 0,
      details: [],
      payways: [cash(1)],
      fin: { balance: 0 },
    });
  }
  if (more < 0) boss.ask('vx-rofa-saveBill', form(15, [gift(15)]));
  const asked = { traderKind: 2, traderId: compId, finIoId: sale };
  expect(boss.ask('vx-acct-get-balanceAndScore', asked).giftBalance).toBe(free);
  const changed = (money: number) => form(300, [cash(300 - money), gift(money)], sale);
  expect(boss.post('vx-rofa-saveBill', changed(free + 1)).msg).toContain('赠送金余额不足');
  if (free) boss.ask('vx-rofa-saveBill', changed(free));
  expect(total('gift', compId)).toBeGreaterThanOrEqual(0);
});

test('a rule for this shop alone is no longer one for all', () => {
  boss.ask(SAVE, { ...ladder, shopIds: '-1' });
  boss.ask(SAVE, ladder);
  expect(boss.ask('vx-act-billedCashPlan-get').shopIds).toBeUndefined();
});

test('a rule for all that was stopped doesn’t keep other shops from making their own', () => {
  const session = findSession(boss.record.sessionId, '') as Session;
  const ruleElsewhere = () => cashBackRule({ ...session, shopId: 12 })?.id;
  const id = boss.ask(SAVE, { ...ladder, shopIds: '-1' }).val;
  boss.ask('vx-act-billedCashPlan-enable', { id });
  expect(ruleElsewhere()).toBe(id);
  boss.ask('vx-act-billedCashPlan-disable', { id });
  expect(ruleElsewhere()).toBeUndefined();
});

test.each([
  ['a share above 100 %', { execVal: { execType: 31, execOther: [{ num: 0, value: 101 }] } }],
  [
    'a step that gives more than was paid',
    { execVal: { execType: 32, execOther: [{ num: 5, value: 6 }] } },
  ],
  ['no rule', {}],
])('%s is refused', (_what, rule) => {
  expect(boss.post(SAVE, rule).code).toBeLessThan(0);
});
