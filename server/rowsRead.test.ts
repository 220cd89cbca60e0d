import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { saveParam } from './core/params';
import type { Form, Session } from './core/people/session';
import { rows } from './core/records/db';
import { closeTestShop, logIn, openTestShop } from './testShop';

const asked = vi.hoisted(() => new Set<string>());

vi.mock('./core/records/db', async (original) => {
  const db = await original<typeof import('./core/records/db')>();
  const noted =
    <Values extends unknown[], Answer>(ask: (sql: string, ...values: Values) => Answer) =>
    (sql: string, ...values: Values) => {
      asked.add(sql);
      return ask(sql, ...values);
    };
  return { ...db, rows: noted(db.rows), row: noted(db.row), value: noted(db.value) };
});

/** Most lines are of one kind, and most movements of one sort. Few debts are let off. */
const readsAll = (sql: string) =>
  !sql.includes("'letOff'") &&
  rows<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).some(({ detail }) =>
    /^SCAN (line|flow)\b|INDEX (line|flow)_\w+ \((kind|what)=\?\)/.test(detail),
  );

let boss: ReturnType<typeof logIn>;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const { rows: skus } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  const [{ tenantSpuId, colorId, sizeId }] = skus;
  sku = { tenantSpuId, colorId, sizeId };
});
beforeEach(() => asked.clear());
afterAll(closeTestShop);

function formOf(num: number, main: Form, line: Form = {}) {
  const money = num * 5;
  return {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, totalMoney: money, ...main },
    details: [{ ...sku, num, price: 5, realPrice: 5, money, ...line }],
    payways: [],
    fin: { balance: -money },
  };
}

test('who sells, changes a sale, takes goods back or cancels that waits for no search among all sales', () => {
  // He may sell for less only at the customer's last price.
  const trainee = logIn('13800000005');
  saveParam('shop', 11, 'sales_use_lastsaleprice', '1', { unitId: 1, shopId: 11 } as Session);
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '王芳' });
  const save = (num: number, main: Form = {}, line: Form = {}, who = boss) =>
    who.ask('vx-rofa-saveBill', formOf(num, { compId, ...main }, line));
  boss.ask('vx-mdm-fetchLastSaleDays', { compId });
  const { val: id, ver } = save(3);
  save(4, { id, ver });
  save(1, {}, {}, trainee);
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id, isPend: 0 }).details;
  const back = [save(-1, {}, { relBillDetId }), save(-1)];
  for (const { val } of [...back, { val: id }]) boss.ask('vx-rofa-cancellationBill', { id: val });
  expect([...asked].filter(readsAll)).toEqual([]);
});

test('nor does who buys, changes a purchase, sends goods back or cancels that', () => {
  const [{ id: compId }] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
  const save = (num: number, main: Form = {}) =>
    boss.ask('vx-rofa-savePurchaseBill', formOf(num, { compId, ...main }));
  const { val: id, ver } = save(3);
  save(4, { id, ver });
  const { val: back } = save(-1);
  for (const bill of [back, id]) boss.ask('vx-rofa-cancelPurchaseBill', { id: bill });
  expect([...asked].filter(readsAll)).toEqual([]);
});
