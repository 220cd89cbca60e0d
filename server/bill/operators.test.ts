/*
 * Plays a clerk whose position may do everything except name somebody else on a bill, and a boss
 * whom nothing holds back, in a shop opened once for both tests. The boss leaves bills that name a
 * colleague; the clerk then finishes or changes them, or enters his own, and the message that
 * comes back shows whether the name was let through. An empty message means that the save
 * succeeded.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { functionCodes } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText, get, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const COLLEAGUE = 105;

let boss: ReturnType<typeof logIn>;
/** He may do everything but say who made a bill. */
let clerk: ReturnType<typeof logIn>;
let sku: Form;
let compId: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  const role = Number(get('hr_staff', clerk.record.userId, OWNER).roleIds);
  const cols = Object.values(Generals).map((colAlias) => ({ colAlias, mode: 1 }));
  // With all function codes and columns given to the role, a refusal below is left to the two
  // parameters that follow.
  update('role', role, { funcs: functionCodes.map((id) => ({ id })), cols }, OWNER);
  const { MODIFY_SALE_BILL_OWNER, MODIFY_SALE_BILL_OWNER_ON_EDIT } = RoleParamKeys;
  for (const code of [MODIFY_SALE_BILL_OWNER, MODIFY_SALE_BILL_OWNER_ON_EDIT]) {
    // One is read for new bills, the other for changed ones, and '0' is the value that forbids.
    saveParam('role', role, code, '0', OWNER);
  }
  const { tenantSpuId, colorId, sizeId } = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows[0];
  sku = { tenantSpuId, colorId, sizeId };
  compId = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows[0].id;
});
afterAll(closeTestShop);

function purchaseOf(main: Form, more?: Form) {
  const line = { ...sku, num: 1, price: 10, realPrice: 10, money: 10 };
  const head = { hashKey: randomUUID(), shopId: 11, compId, proDate: dateText() };
  // A plain save names the colleague, so from the clerk it is an attempt to name somebody else.
  const sums = { ownerId: COLLEAGUE, totalNum: 1, totalMoney: 10 };
  const parts = { details: [line], payways: [], fin: { balance: -10 }, isPend: 0 };
  // main overrides single fields of the head, while more replaces whole parts, such as all the
  // details.
  return { ...parts, main: { ...head, ...sums, ...main }, ...more };
}

const save = (who: typeof boss, main: Form = {}, more?: Form, method = 'savePurchaseBill') =>
  who.post(`vx-rofa-${method}`, purchaseOf(main, more));

test('who may not say who bought something leaves whom the page proposes', () => {
  const own = { ownerId: clerk.record.userId };
  const refusal = '您的岗位不能修改经办人';
  // On a new bill the clerk's own name is left out of the check, so it passes though no former
  // bill proposes it.
  expect([save(clerk).msg, save(clerk, own).msg]).toEqual([refusal, '']);
  expect(save(clerk, {}, { isPend: 1 }).msg).toBe(refusal);

  // The suspended bill already names the colleague, so the clerk who finishes it only leaves him
  // there.
  const { val: pendId } = save(boss, {}, { isPend: 1 }).data;
  expect(save(clerk, {}, { pendId }).msg).toBe('');

  const { val: relBillId } = save(boss, {}, {}, 'savePurchaseOrder').data;
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadPurOrderDetail', { id: relBillId }).details;
  const details = [{ relBillDetId, num: 1 }];
  expect(save(clerk, { relBillId }, { details }, 'orderStorage').msg).toBe('');

  const { val: id, ver } = save(boss).data;
  // On a changed bill his own name counts like any other: only the 105 that stood there is known.
  expect(save(clerk, { id, ver, ...own }).msg).toBe(refusal);
  expect(save(clerk, { id, ver, rem: '改' }).msg).toBe('');
  const { ver: now } = get('purchase', id, OWNER);
  // A form without an ownerId names nobody, so there is nothing to refuse, and the bill keeps 105.
  expect(save(clerk, { id, ver: now, ownerId: undefined }).msg).toBe('');
  expect(get('purchase', id, OWNER).ownerId).toBe(COLLEAGUE);
});

test('the same holds for who sends goods to another shop', () => {
  const send = (who: typeof boss, form: Form) =>
    who.post('vx-rofa-saveTransfersBill', {
      otherShopId: 12,
      billDetails: [{ ...sku, commitNum: 1 }],
      ...form,
    });
  expect(send(clerk, { deliver: COLLEAGUE }).msg).toContain('经办人');
  expect(send(clerk, {}).msg).toBe('');
  const { val: id, ver } = send(boss, { deliver: COLLEAGUE }).data;
  expect(send(clerk, { id, ver, deliver: clerk.record.userId }).msg).toContain('经办人');
  // The refused change wrote nothing, so the ver of the boss's save still fits.
  expect(send(clerk, { id, ver, deliver: COLLEAGUE, rem: '改' }).msg).toBe('');
  expect(get('transfer', id, OWNER).deliver).toBe(COLLEAGUE);
});
