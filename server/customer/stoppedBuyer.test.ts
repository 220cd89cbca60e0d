import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { NEEDS_CONSENT } from '../../src/bill/saveRefusals';
import type { Form } from '../core/people/session';
import { records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SALE = 'vx-rofa-saveBill';
const ORDER = 'vx-rofa-saveSaleOrder';
const RECHARGE = 'vx-mdm-payForRechargeMoney';
const PRICE = 100;

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
let line: Form;
let accountId: number;
let pass: Form;
let level: number;
let compId: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const { ask } = boss;
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  const price = { price: PRICE, realPrice: PRICE, money: PRICE };
  line = { tenantSpuId, colorId, sizeId, num: 1, ...price };
  const accounts: Form[] = ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  accountId = accounts.find(({ name }) => name === '现金')?.id;
  const [service] = records('dres_style', { servFlag: 1 }, BOSS);
  const offer = { title: '干洗卡', price: PRICE, times: 10, servGoods: { id: service.id } };
  ask('vx-rofa-timesCard-save', { hashKey: randomUUID(), ...offer });
  [pass] = ask('vx-rofa-timesCard-list', { flag: 1 }).rows;
  const rank = { name: '银卡', price: PRICE, effectiveMonths: 1, benefits: { score: 5 } };
  level = ask('vx-rofa-svip-save', { hashKey: randomUUID(), ...rank }).val;
});
afterAll(closeTestShop);

beforeEach(() => {
  compId = boss.ask('vx-mdm-saveCustomer', { userName: `停用${randomUUID()}` }).val;
});

const cash = (money = PRICE) => [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];

const formOf = ({ main, ...parts }: Form) => {
  const hashKey = randomUUID();
  const head = { hashKey, hashkey: hashKey, shopId: 11, compId, ...main };
  return { isPend: 0, details: [], payways: cash(), fin: {}, ...parts, main: head };
};

const save = (method: string, form: Form = {}) => boss.ask(method, formOf(form)).val as number;

const bought = () => ({ main: { totalMoney: PRICE }, details: [line] });

function stop() {
  const { code, msg } = boss.post('vx-mdm-user-cust-disable', { id: compId });
  // Somebody hears first what he owes or has.
  if (code !== 0) boss.ask('vx-mdm-user-cust-disable', { id: compId, consent: msg });
}

const isInUse = () =>
  boss.ask('vx-mdm-user-cust-getFullDtoById', undefined, { id: compId }).userCust.flag === 1;

test.each<[string, string, () => Form]>([
  ['buys', SALE, bought],
  ['owes what he buys', SALE, () => ({ ...bought(), payways: [] })],
  ['orders', ORDER, bought],
  ['recharges', RECHARGE, () => ({ main: { rechargeMoney: PRICE } })],
  [
    'buys a pass',
    'vx-rofa-timesCardRecharge-saveBill',
    () => ({ details: [{ timesCardId: pass.id, price: PRICE }] }),
  ],
  ['buys a level', 'vx-rofa-svipBill-saveBill', () => ({ main: { svipId: level, price: PRICE } })],
])('a stopped customer who %s is in use again, which is asked once', (_what, method, given) => {
  stop();
  const form = formOf(given());
  const { code, msg } = boss.post(method, form);
  expect([code, msg]).toEqual([NEEDS_CONSENT, '该客户已停用，保存后将恢复使用\n是否继续？']);
  expect(isInUse()).toBe(false);
  boss.ask(method, { ...form, consent: msg });
  expect(isInUse()).toBe(true);
  save(method, given());
});

test.each<[string, () => () => void]>([
  [
    'his debt is collected',
    () => {
      save(SALE, { ...bought(), payways: [] });
      return () => save(SALE, { main: { srcType: BillRecordType.CollectionBill } });
    },
  ],
  [
    'a bill settles what he owes',
    () => {
      const debt = save(SALE, { ...bought(), payways: [] });
      const fin = { verifyBillIds: String(debt), verifyMoney: -PRICE };
      return () => save(SALE, { main: { totalMoney: PRICE }, fin });
    },
  ],
  [
    'a recharge pays what he owes',
    () => {
      save(SALE, { ...bought(), payways: [] });
      return () => save(RECHARGE, { main: { rechargeMoney: PRICE } });
    },
  ],
  [
    'he has his money back',
    () => {
      save(RECHARGE, { main: { rechargeMoney: PRICE } });
      return () => save(RECHARGE, { main: { rechargeMoney: -PRICE }, payways: cash(-PRICE) });
    },
  ],
  [
    'he brings goods back',
    () => {
      save(SALE, bought());
      const details = [{ ...line, num: -1, money: -PRICE }];
      return () => save(SALE, { main: { totalMoney: -PRICE }, details, payways: cash(-PRICE) });
    },
  ],
  [
    'his order is delivered',
    () => {
      const relBillId = save(ORDER, bought());
      const { details } = boss.ask('vx-rofa-loadUnDeliveryData', { id: relBillId });
      const main = { srcType: BillRecordType.OrderBill, relBillId, totalMoney: PRICE };
      const lines = [{ ...line, relBillDetId: details[0].relBillDetId }];
      return () => save(SALE, { main, details: lines, payways: [] });
    },
  ],
  [
    'a remark is added to what he bought',
    () => {
      const id = save(SALE, bought());
      const { main, details } = boss.ask('vx-rofa-getBillFull', { id });
      const head = { id, ver: main.ver, totalMoney: PRICE, rem: '备注' };
      return () => save(SALE, { main: head, details });
    },
  ],
])('a stopped customer stays so when %s', (_what, prepare) => {
  const act = prepare();
  stop();
  act();
  expect(isInUse()).toBe(false);
});

test('who gives a recharge that is spent to a stopped customer hears everything at once', () => {
  const id = save(RECHARGE, { main: { rechargeMoney: PRICE } });
  save(SALE, { ...bought(), payways: [{ typeId: 16, money: PRICE, payFlag: 1, tallyType: 1 }] });
  compId = boss.ask('vx-mdm-saveCustomer', { userName: '真正的客户' }).val;
  stop();
  const { ver } = boss.ask('vx-rofa-finInVipRechargeBill-getBillFull', { id }).main;
  const form = formOf({ main: { id, ver, rechargeMoney: PRICE } });
  const { msg } = boss.post(RECHARGE, form);
  expect(msg).toMatch(/欠款100元.*恢复使用/s);
  boss.ask(RECHARGE, { ...form, consent: msg });
  expect(isInUse()).toBe(true);
});
