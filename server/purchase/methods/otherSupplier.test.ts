/*
 * Checks that someone who may take goods in, but not change suppliers, can't move a debt from one
 * supplier to another. The receiver adds a supplier of his own before the tests, and each test
 * tries to put him in the place of the right one: on a wholesaler's bill, a correction, goods or
 * an order. Attempts that must fail come before those that must succeed, so that they meet a bill
 * or order nobody has used up yet. The boss shows that the same change is possible with the right
 * to it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const own: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
/** Takes goods in and adds suppliers, but changes none. */
let receiver: ReturnType<typeof logIn>;
/**
 * The supplier that is wrong in each test. The receiver creates him, which also shows that adding
 * one is allowed.
 */
let friend: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
  friend = receiver.ask('vx-mdm-saveSupplier', { org: { name: '老友批发' } }).val;
});
afterAll(closeTestShop);

/**
 * Uses post, which hands back the code of a refusal; ask stands where a call has to succeed.
 */
const isRefused = (apiKey: string, form: Form) => receiver.post(apiKey, form).code < 0;
/**
 * The balance is negative while the shop owes money. Taking it from 0 gives 0 for an empty
 * balance, where a minus sign would give -0.
 */
const owed = (supplier: number) => 0 - total('balance', supplier);

test('who takes in a wholesaler’s bill leaves it to others who he is', () => {
  const [{ billId }] = (
    boss.ask('vx-rofa-ticketBrief-list', { ignoreTicketAlbum: 1, doneFlag: 0 }).rows as Form[]
  ).filter(({ type }) => type === '1');
  const preview = (who: typeof boss) => who.ask('vx-rofa-loadScanPreData', { billId });
  // Everything but the supplier comes from the receiver's own preview, so the supplier is the only
  // reason for a refusal.
  const form = (compId: number) => ({
    ...preview(receiver),
    hashKey: randomUUID(),
    proDate: '',
    compId,
  });
  const { compId: wholesaler } = preview(boss);
  expect(isRefused('vx-rofa-commitScanData', form(friend))).toBe(true);
  const boughtFrom = (compId: number) => records('purchase', { compId }, own).length;
  const before = boughtFrom(wholesaler);
  receiver.ask('vx-rofa-commitScanData', form(wholesaler));
  // The one bill is counted with the wholesaler, and the refused attempt has left none with the
  // other.
  expect([boughtFrom(wholesaler), boughtFrom(friend)]).toEqual([before + 1, 0]);
});

/**
 * The given main is spread last, so a test can replace the new hashKey by that of an earlier save.
 */
const purchase = (main: Form, line: Form) => ({
  isPend: 0,
  details: [line],
  payways: [],
  fin: { balance: 0 },
  main: {
    hashKey: randomUUID(),
    shopId: 11,
    proDate: dateText(),
    totalMoney: line.num * line.realPrice,
    ...main,
  },
});

test.each([
  ['purchase', 'vx-rofa-savePurchaseBill'],
  ['order', 'vx-rofa-savePurchaseOrder'],
])('who corrects a %s leaves it with its supplier', (_kind, save) => {
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  const [{ id: compId }] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
  const line = (num: number) => ({
    tenantSpuId,
    colorId,
    sizeId,
    num,
    price: 10,
    realPrice: 10,
    money: num * 10,
  });
  const { val: id, ver } = boss.ask(save, purchase({ compId }, line(4)));
  // Neither another supplier nor none at all is accepted. Both attempts leave the version as it
  // was, so the correction below can still use ver.
  expect(isRefused(save, purchase({ id, ver, compId: friend }, line(4)))).toBe(true);
  expect(isRefused(save, purchase({ id, ver, compId: 0 }, line(4)))).toBe(true);
  const { ver: corrected } = receiver.ask(save, purchase({ id, ver, compId }, line(5)));
  // Who changes suppliers may.
  boss.ask(save, purchase({ id, ver: corrected, compId: friend }, line(5)));

  // His own slip, which he corrects before anybody has seen it.
  const slip = purchase({ compId }, line(1));
  // Here the receiver made the bill himself and sends the same hashKey again, which is what lets
  // him name another supplier.
  const saved = receiver.ask(save, slip);
  const { hashKey } = slip.main;
  receiver.ask(save, purchase({ id: saved.val, ver: saved.ver, compId: friend, hashKey }, line(1)));
});

test('goods that have a supplier get another one from who may change suppliers', () => {
  const suppliers = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows as Form[];
  const give = (id: number, orgSuppId: number) => ({ id, spuExtraDto: { orgSuppId } });
  const save = 'vx-dres-saveGoods';
  const { val: id } = receiver.ask(save, { spuCommonDto: { name: '风衣' } });
  // Goods without a supplier may get their first one from the receiver; only replacing him is
  // refused.
  receiver.ask(save, give(id, suppliers[0].id));
  expect(isRefused(save, give(id, friend))).toBe(true);
  boss.ask(save, give(id, friend));
});

test('what an order brings is owed to its supplier', () => {
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  const [{ id: compId }] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
  const goods = { tenantSpuId, colorId, sizeId, price: 10, realPrice: 10 };
  const ordered = purchase({ compId }, { ...goods, num: 4, money: 40 });
  const { val: relBillId } = boss.ask('vx-rofa-savePurchaseOrder', ordered);
  const { details } = boss.ask('vx-rofa-loadPurchaseOrderDetails', { id: relBillId });
  const line = { ...goods, num: 2, money: 20, relBillDetId: details[0].id };
  const counted = (supplier: number) => {
    const main = { hashKey: randomUUID(), relBillId, shopId: 11, compId: supplier };
    return { main, details: [line] };
  };
  // One of two ways to take in ordered goods: an ordinary purchase that names the order, while
  // counted stores the order directly. Both must keep to its supplier.
  const brought = (supplier: number) => purchase({ compId: supplier, srcType: 2, relBillId }, line);
  expect(isRefused('vx-rofa-savePurchaseBill', brought(friend))).toBe(true);
  expect(isRefused('vx-rofa-orderStorage', counted(friend))).toBe(true);
  const before = owed(compId);
  receiver.ask('vx-rofa-savePurchaseBill', brought(compId));
  receiver.ask('vx-rofa-orderStorage', counted(compId));
  // Two pieces at 10 came in each way: 20 + 20 = 40, and the four ordered pieces are used up.
  expect(owed(compId) - before).toBe(40);
});
