import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let sku: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
});
afterAll(closeTestShop);

const DAY_MS = 86_400_000;
const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

const KINDS = {
  sale: 'vx-rofa-saveBill',
  purchase: 'vx-rofa-savePurchaseBill',
};

function trade(kind: keyof typeof KINDS, compId: number, realPrice: number, proDate: string) {
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 200, realPrice, money: realPrice };
  const main = { hashKey: randomUUID(), shopId: 11, compId, proDate, totalMoney: realPrice };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: -realPrice } };
  return boss.ask(KINDS[kind], form);
}

test.each([
  ['sale', () => boss.ask('vx-mdm-saveCustomer', { userName: '张三', mobile: '13800990077' }).val],
  ['purchase', () => boss.ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows[0].id],
] as const)(
  'the last price of a %s is that of the last day, whenever it was entered',
  (type, partner) => {
    const compId = partner();
    trade(type, compId, 80, daysAgo(1));
    trade(type, compId, 120, daysAgo(3));
    const asked = { type, compId, tenantSpuIds: sku.tenantSpuId };
    const prices = ['vx-rofa-fetchLastPrice', 'vx-rofa-salesBillDetail-getSkuLastPrice'].map(
      (method) => boss.ask(method, asked).rows[0].price,
    );
    expect(prices).toEqual([80, 80]);
    if (type === 'purchase') return;
    expect(boss.ask('vx-config-loadReturnPrice', { ...sku, compId, num: -1 }).val).toBe(80);
    trade(type, compId, 90, daysAgo(1));
    expect(boss.ask('vx-rofa-fetchLastPrice', asked).rows[0].price).toBe(90);
  },
);
