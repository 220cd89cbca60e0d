/*
 * Saves things in a test shop, sends a second form under the same `hashKey`, and checks what that
 * may do to customers, goods and coupons. Forms go through `boss` or a clerk, while `owner` reads
 * and prepares records directly. `keyOf` joins the key with `id` and `ver`, so a second form that
 * names its record counts as another save, and `wasMadeBy` looks under the bare key for whether
 * the first one made that record. All tests share one shop, so what one changes is there for the
 * next.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { logIn, openTestShop } from '../../testShop';
import type { Form, Session } from '../people/session';
import { run } from './db';
import { total } from './ledger';
import { find, get, insert, records, update } from './record';

const owner: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const CLERK = '13800000005';

let boss: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  boss = logIn();
});

test('a customer who is renamed twice under one key keeps what he brought', () => {
  const userCust = { userName: '带储值来', mobile: '13711112222' };
  const { val: id } = boss.ask('vx-mdm-saveCustomer', { userCust, balance: 500, initScore: 40 });
  const account = () => ['balance', 'stored', 'score'].map((what) => total(what as never, id));
  const before = account();
  // Without this, three zeros before and after would pass as well.
  expect(before.some(Boolean)).toBe(true);
  const hashKey = randomUUID();
  boss.ask('vx-mdm-saveCustomer', { userCust: { id, userName: '改名' }, hashKey });
  // Here `id` also stands at the top, where `keyOf` finds it; the form before had it only in
  // `userCust` and was kept under the bare key. The customer is older than both, so its `isMade`
  // is false.
  boss.post('vx-mdm-saveCustomer', { id, userCust: { id, userName: '再改名' }, hashKey });
  expect(account()).toEqual(before);
});

test('the key of a change gives nobody the rights of who has made the goods', () => {
  const clerk = logIn(CLERK);
  const { roleIds } = get('hr_staff', clerk.record.userId, owner);
  const funcs = [Features.goods.add, Features.goods.goodsEditName, Features.goods.stdprice1].map(
    (id) => ({ id }),
  );
  // `funcs` is replaced as a whole, so each of the clerk's roles is left with just these three.
  for (const id of String(roleIds).split(',')) update('role', Number(id), { funcs }, owner);
  const [style] = records('dres_style', { flag: 1 }, owner);
  const hashKey = randomUUID();
  // `tenantSpuId` isn't part of the key, so this change of old goods is noted under the bare key,
  // as the making of new ones would be.
  const named = { tenantSpuId: style.id, hashKey, spuCommonDto: { name: '新名' } };
  expect(clerk.post('vx-dres-saveGoods', named).code).toBe(0);
  const priced = { id: style.id, hashKey, spuCommonDto: { stdprice1: 1 } };
  clerk.post('vx-dres-saveGoods', priced);
  // The answer's code doesn't matter here, only that the price hasn't become 1.
  expect(find('dres_style', style.id, owner)?.stdprice1).toBe(style.stdprice1);
});

test('new goods that are corrected hours after a lost answer get back nothing that was sold since', () => {
  const rows: Form[] = boss.ask('vx-config-list-dict', { pageSize: 0 }).rows;
  const code = (typeId: number) =>
    Number(rows.find((row) => Number(row.typeId) === typeId && !row.props)?.codeValue);
  const [colorId, sizeId] = [code(630), code(603)];
  const common = { name: '新款', stdprice1: 100, colorIds: `${colorId}`, sizeIds: `${sizeId}` };
  const stock = [{ colorId, sizeId, stockNum: 10 }];
  const form = { hashKey: randomUUID(), spuCommonDto: common, stock };
  const { val: id } = boss.ask('vx-dres-saveGoods', form);
  const left = () => total('stock', 11, id, colorId, sizeId);
  const line = { tenantSpuId: id, colorId, sizeId, num: 3, price: 100, realPrice: 100, money: 300 };
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    fin: { balance: 0 },
    details: [line],
    main: { hashKey: randomUUID(), shopId: 11, compId: 0, totalMoney: 300 },
    payways: [{ typeId: 1, accountId, money: 300, payFlag: 1, tallyType: 1 }],
  });
  // 10 pieces came with the goods and 3 were sold.
  expect(left()).toBe(7);
  // Puts the first save back to the start of 1970, so the ten minutes of `isOwnSave` are long
  // over, though `isMade` still holds.
  run(
    "UPDATE savedRecords SET records = json_set(records, '$[0].at', 0) WHERE key = ?",
    form.hashKey,
  );
  // The form still says 10 pieces. Booked afresh they would undo the sale, so 7 must stay while
  // the price goes from 100 to 120.
  boss.ask('vx-dres-saveGoods', { ...form, id, spuCommonDto: { ...common, stdprice1: 120 } });
  expect([left(), find('dres_style', id, owner)?.stdprice1]).toEqual([7, 120]);
});

test('a coupon that its customer has spent isn’t given again with the corrected sale', () => {
  const { id: coupon } = insert(
    'coupon',
    {
      title: '减20',
      effectPeriodType: 0,
      effectiveDate: '2026-01-01',
      expiresDate: '2099-12-31',
      groupValueLimit: 0,
      execDto: { execType: 5, execNum: 20 },
      spuRange: 1,
    },
    owner,
  );
  // Plans that are already there get flag 0, so that they don't add coupons to those of the rule
  // below.
  for (const { id } of records('couponPlan', {}, owner))
    update('couponPlan', id, { flag: 0 }, owner);
  const rules = [{ treshold: '100', coupons: [{ id: coupon, num: 1 }] }];
  boss.ask('vx-rofa-billedCoupsPlan-save', { rules });
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '用券人', mobile: '13711113333' }).val;
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const accounts: Form[] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const accountId = accounts.find(({ name }) => name === '现金')?.id;
  const sell = (num: number, main: Form, more: Form) => {
    // A sale with a coupon is paid with 20 less: one piece costs 180 instead of 200.
    const money = 200 * num - (more.couponKeys ? 20 : 0);
    const line = { tenantSpuId, colorId, sizeId, num, price: 200, realPrice: 200 };
    return boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      fin: { balance: 0 },
      details: [{ ...line, money: 200 * num }],
      main: { shopId: 11, compId, totalMoney: money, ...main },
      payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
      ...more,
    });
  };
  const usable = () => records('custCoupon', { custId: compId, flag: 1 }, owner);
  const hashKey = randomUUID();
  sell(1, { hashKey }, { giveCoupons: 1 });
  const [{ id: mineId }] = usable();
  sell(1, { hashKey: randomUUID() }, { couponKeys: [{ mineId }] });
  // The first sale is asked for by its key alone; its `id` and `ver` then make the correction a
  // save of its own.
  const { val: id, ver } = boss.ask('vx-rofa-findSavedBill', { hashKey });
  const corrected = sell(2, { hashKey, id, ver }, { giveCoupons: 1 });
  // Two pieces come to 400, well over the 100 of the rule, yet the coupon given for this sale is
  // already spent.
  expect(usable()).toEqual([]);

  // Nor to somebody else, whose sale it turns out to be.
  const next = boss.ask('vx-mdm-saveCustomer', { userName: '另一位' }).val;
  // The version the correction left makes the key new once more, so this isn't taken for a
  // repetition of it.
  sell(2, { hashKey, id, ver: corrected.ver, compId: next }, { giveCoupons: 1 });
  expect(records('custCoupon', { custId: next, flag: 1 }, owner)).toEqual([]);
});
