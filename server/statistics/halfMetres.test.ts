/*
 * Sells half a metre through the same requests that the pages use and checks that cost and profit
 * in the report add up to the 50 paid.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ownerOfShop } from '../core/people/session';
import { dateText, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test('what half a metre cost and brought come to what was paid for it, each written to the cent', () => {
  const boss = logIn();
  const days = { proDateGte: dateText(), proDateLte: dateText(), shopIds: '11', groupType: 'spu' };
  const [{ tenantSpuId, colorId, sizeId }] = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows;
  // Chosen so that half of it, 30.995, falls between two cents.
  update('dres_style', tenantSpuId, { purPrice: 61.99 }, ownerOfShop({ unitId: 1 }));
  const [{ id: accountId }] = boss.ask('vx-fin-acct-list-by-tenantReal', {
    shopId: 11,
    name: '现金',
  }).rows;
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId: 11, compId: 0, totalMoney: 50 },
    details: [{ tenantSpuId, colorId, sizeId, num: 0.5, price: 100, realPrice: 100, money: 50 }],
    payways: [{ typeId: 1, accountId, money: 50, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  const { rows } = boss.ask('vx-rofa-fetchProfitBySku', undefined, days);
  const { costMoney, profit } = rows.find(({ id }: { id: number }) => id === tenantSpuId);
  // The cost is rounded to 31 and the profit is what remains of 50. Rounding 30.995 and 19.005
  // separately would give 31 and 19.01, a cent too much.
  expect([costMoney, profit]).toEqual([31, 19]);
});
