/*
 * Checks through real saves which returns the return period refuses, in one test shop whose bills
 * stay from test to test. Each test starts with a period of five days and a new customer, sells
 * goods with a back-dated day, then brings them back and compares the messages. An empty message
 * means that the bill was saved.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { daysAgo, records, update } from '../core/records/record';
import { sessionOf } from '../everyForm';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SAVE = 'vx-rofa-saveBill';
const DAYS = 5;

let owner: Session;
let boss: ReturnType<typeof logIn>;
let sku: Form;
let accountId: number;
let compId: number;

beforeAll(() => {
  openTestShop();
  owner = sessionOf('13800000001');
  boss = logIn();
  const [{ tenantSpuId, colorId, sizeId }] = records('dres_style_detail', {}, owner);
  sku = { tenantSpuId, colorId, sizeId };
  const prices = { stdprice1: 100, stdprice2: 100, priceBySku: 0, special: 0, discount: 1 };
  update('dres_style', tenantSpuId, prices, owner);
  // The cash account that each bill of these tests is paid with or refunded from.
  accountId = records('account', { shopId: 11, name: '现金' }, owner)[0].id;
  // Nobody takes back what was sold earlier.
  saveParam('shop', 11, 'sales_back_expiredays_level', '2', owner);
});
afterAll(closeTestShop);
beforeEach(() => {
  limit(DAYS);
  compId = boss.ask('vx-mdm-saveCustomer', { userName: randomUUID(), discount: 1 }).val;
});

/**
 * Parameters are stored as text, hence the conversion.
 */
const limit = (days: number) =>
  saveParam('shop', 11, 'sales_backmat_expiredays', String(days), owner);

/**
 * A bill of one line, paid in full. A negative count makes it a return: -1 gives -100 as line
 * money, total and payment alike. The last two arguments override the head and the line.
 */
function bill(num: number, main: Form = {}, line: Form = {}) {
  const money = num * 100;
  const own = { ...sku, num, price: 100, realPrice: 100, money, ...line };
  const head = { hashKey: randomUUID(), shopId: 11, compId, totalMoney: money, ...main };
  const payways = [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }];
  return { isPend: 0, main: head, details: [own], payways, fin: {} };
}

const LATE = expect.stringContaining('退货期限');

test('what was bought too long ago stays sold, whatever its customer has bought since', () => {
  boss.ask(SAVE, bill(1, { proDate: daysAgo(DAYS + 1) }));
  boss.ask(SAVE, bill(1));
  const bring = (num: number) => boss.post(SAVE, bill(-num)).msg;
  // Of two pieces one is late; so is the one that is left.
  expect([bring(2), bring(1), bring(1)]).toEqual([LATE, '', LATE]);
});

test.each([
  ['somebody known', 0],
  ['somebody unknown', 1],
])('goods that %s brought back in time can be corrected later', (_who, size) => {
  // The unknown customer gets another size, so that pieces sold in the other tests don't mix with
  // his.
  const { tenantSpuId, colorId, sizeId } = records('dres_style_detail', {}, owner)[size];
  const goods = { tenantSpuId, colorId, sizeId };
  const main = size ? { compId: 0 } : {};
  boss.ask(SAVE, bill(1, { ...main, proDate: daysAgo(DAYS + 1) }, goods));
  boss.ask(SAVE, bill(1, { ...main, proDate: daysAgo(DAYS + 1) }, goods));
  // Six days make the goods just in time, as the day on the limit still counts; back at five they
  // are late.
  limit(DAYS + 1);
  const { val: id, ver } = boss.ask(SAVE, bill(-1, main, goods));
  limit(DAYS);
  const [{ id: line }] = boss.ask('vx-rofa-getBillFull', { id }).details;
  // Naming the saved line lets its one piece count as taken back before. A second piece is new and
  // therefore late. The first change raises the version, so the next one sends one more.
  const change = (num: number, at: number) =>
    boss.post(SAVE, bill(-num, { ...main, id, ver: at, rem: '有污渍' }, { ...goods, id: line }))
      .msg;
  expect([change(1, ver), change(2, ver + 1)]).toEqual(['', LATE]);
});

test('who doesn’t say his name may have bought what was sold last to anybody', () => {
  const unknown = { compId: 0 };
  boss.ask(SAVE, bill(1, { ...unknown, proDate: daysAgo(DAYS + 1) }));
  const bring = () => boss.post(SAVE, bill(-1, unknown)).msg;
  // Has to run before the sale below: until then the latest piece to be found is a late one.
  const before = bring();
  boss.ask(SAVE, bill(1));
  expect([before, bring()]).toEqual([LATE, '']);
});
