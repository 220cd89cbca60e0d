/*
 * Checks, against an open test shop, when money and gifts start to count in the reports. One test
 * writes bills whose payways haven't been paid, reads three reports, pays by scan and reads them
 * again. The other switches a parameter on and measures how the gift expense moves. Both share one
 * shop and one login, so shop-wide figures are compared with a reading taken beforehand, and each
 * test works with a customer of its own.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { transaction } from '../core/records/db';
import { dateText } from '../core/records/record';
import { payByScan } from '../demo/payByScan';
import { walletOf } from '../finance/wallet';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const SHOP = 11;
const SESSION = { unitId: 1, shopId: SHOP, userId: 101, id: '', isBoss: true, origin: '' };

/**
 * Filled in beforeAll once the shop is open, so it can be used inside the tests but not while they
 * are being declared.
 */
let boss: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

test('what a phone hasn’t paid yet is told by no list and no ranking, and by all of them afterwards', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '扫码客' });
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  // A payFlag of 0 puts the way on the bill although its money hasn't come. The wallet is looked
  // up on each call, when the shop is already open.
  const online = (money: number) => ({
    typeId: 16384,
    accountId: walletOf(SHOP, SESSION)?.id,
    money,
    payFlag: 0,
    tallyType: 2,
  });
  // Each call draws a new hashKey, so no two bills written here share one.
  const head = () => ({ hashKey: randomUUID(), shopId: SHOP, compId, proDate: dateText() });
  const save = (main: Form, details: Form[], payways: Form[]): number =>
    boss.ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { ...head(), ...main },
      details,
      payways,
      fin: {},
    }).val;

  const days = { proDateGte: dateText(), proDateLte: dateText(), shopIds: `${SHOP}`, pageSize: 0 };
  // Reads recharge, gift and let-off from three places in the same order, so that one expected
  // array fits them all. A customer without a row in the ranking counts as zeros.
  const sums = () => {
    const asked = { compId, proDateGte: dateText() };
    const recharges = boss.ask('vx-rofa-finInVipRechargeBill-listWithPayWays', asked).sum;
    const collections = boss.ask('vx-mdm-searchCollectMoneyList', asked).sum;
    const staff = boss.ask('vx-rofa-fetchRechargeRankingData', undefined, days).sum;
    const { rows } = boss.ask('vx-rofa-fetchCustomerAnalyseDataWithRecharge', undefined, days);
    const customer = rows.find((row: Form) => row.compId === compId) ?? {};
    return {
      list: [recharges.rechargeMoney, recharges.giftsMoney, collections.favorMoney],
      staff: [staff.rechargeMoney, staff.giftsMoney, staff.recFavorMoney],
      customer: [customer.recharge ?? 0, customer.giftsMoney ?? 0, customer.recFavorMoney ?? 0],
    };
  };
  // The staff sums cover the whole shop, not just the new customer. They have to be read before
  // the first bill is saved, and told() takes them off again.
  const before = sums().staff;
  const told = () => {
    const { staff, ...others } = sums();
    return { ...others, staff: staff.map((sum, index) => sum - before[index]) };
  };

  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  save({ totalMoney: 100 }, [goods], []);
  // The sale above left 100 owing. This collection settles it with 80 online and 20 let off.
  const collection = { srcType: BillRecordType.CollectionBill, totalMoney: 0, favorMoney: 20 };
  const collected = save(collection, [], [online(80)]);
  const { val: recharge } = boss.ask('vx-mdm-payForRechargeMoney', {
    main: { ...head(), rechargeMoney: 300, giftsMoney: 60 },
    payways: [online(300)],
  });
  // The gift of 60 and the 20 let off must stay out as well, although nobody pays them: they count
  // only together with the money they came with.
  const nothing = [0, 0, 0];
  expect(told()).toEqual({ list: nothing, staff: nothing, customer: nothing });

  payByScan(boss.ask, collected);
  payByScan(boss.ask, recharge, { kind: 'recharge' });
  // Recharged, given and let off, in the order of sums(). The 80 collected is in none of the
  // three.
  const all = [300, 60, 20];
  expect(told()).toEqual({ list: all, staff: all, customer: all });
});

test('where all that customers pay in becomes gift money, only what the shop adds is an expense', () => {
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '合并客' });
  const expense = () =>
    boss.ask('vx-rofa-diary-findOperatingProfit', undefined, {
      proDateGte: dateText(),
      proDateLte: dateText(),
      shopIds: `${SHOP}`,
    }).giftMoney;
  // Must be saved before the recharge, which is to be booked under this setting.
  transaction(() => saveParam('unit', 1, 'recharge_allin_give_account', '1', SESSION));
  const before = expense();
  const [{ id: accountId }] = boss.ask('vx-fin-acct-list-by-tenantReal', {
    shopId: SHOP,
    name: '现金',
  }).rows;
  // The customer hands over 100 and gets 120 as gift money with nothing as recharge money, so the
  // shop adds 20.
  const head = { shopId: SHOP, compId, proDate: dateText() };
  boss.ask('vx-mdm-payForRechargeMoney', {
    main: { ...head, hashKey: randomUUID(), rechargeMoney: 0, giftsMoney: 120 },
    payways: [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }],
  });
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  // Priced at 120 to use up the whole gift in one sale.
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 120, realPrice: 120, money: 120 };
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...head, hashKey: randomUUID(), totalMoney: 120 },
    details: [goods],
    payways: [{ typeId: 33554432, money: 120, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  // 120 given less 100 paid in; counting the whole gift would give 120.
  expect(expense() - before).toBe(20);
});
