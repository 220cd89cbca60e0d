import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { run } from '../../core/records/db';
import { dateText, find, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { stopOldStyles } from '../autoStop';

let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

test('old styles without stock stop, and nothing else', () => {
  const { unitId, id: userId } = boss.record;
  const session = { unitId, userId, shopId: 11, id: '', isBoss: true, origin: '' };
  const daysAgo = (days: number) => dateText(new Date(Date.now() - days * 24 * 60 * 60_000));
  const ids = boss
    .ask('vx-syncdata', { table: 'dres_style', pageSize: 6 })
    .rows.map(({ id }: { id: number }) => id);
  const [old, stocked, fresh, sent, putAway, expected] = ids;
  // They have been sold out since they came.
  for (const id of [old, fresh, sent, putAway, expected]) {
    run("DELETE FROM flow WHERE what = 'stock' AND b = ?", id);
  }
  for (const id of [old, stocked, sent, putAway, expected]) {
    update('dres_style', id, { marketDate: daysAgo(50) }, session);
  }
  update('dres_style', fresh, { marketDate: daysAgo(5) }, session);
  const { post, ask } = boss;
  // The last piece of one is on its way to another shop, that of the next waits for its season.
  const lastPiece = (tenantSpuId: number) => {
    const { colorIds, sizeIds } = find('dres_style', tenantSpuId, session) as Form;
    const [colorId, sizeId] = [colorIds, sizeIds].map((list) => Number(String(list).split(',')[0]));
    return [{ tenantSpuId, colorId, sizeId, commitNum: 1 }];
  };
  for (const id of [sent, putAway]) ask('vx-dres-adjustInv', { billDetails: lastPiece(id) });
  ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails: lastPiece(sent) });
  ask('vx-inv-trans-toSeasonalInv', { spuRange: { tenantSpuIds: String(putAway) } });
  const [{ commitNum: num, ...sku }] = lastPiece(expected);
  const details = [{ ...sku, num, price: 1, realPrice: 1, money: 1 }];
  const main = { hashKey: 'ordered', compId: 0, totalMoney: 1 };
  ask('vx-rofa-savePurchaseOrder', { main, details, payways: [], fin: { balance: -1 } });
  expect(post('vx-dres-autoStop-save', { flag: 1, marketDay: 0, stockZeroDay: 0 }).code).toBe(-1);
  ask('vx-dres-autoStop-save', { flag: 1, marketDay: 30, stockZeroDay: 0 });
  stopOldStyles(session, dateText());
  const states = () => ids.map((id: number) => find('dres_style', id, session)?.flag);
  expect(states()).toEqual([0, 1, 1, 1, 1, 1]);

  ask('vx-dres-adjustInv', { billDetails: lastPiece(old) });
  expect(states()[0]).toBe(1);
  // What somebody has stopped himself stays so.
  ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: String(old) } });
  ask('vx-dres-adjustInv', { billDetails: [{ ...lastPiece(old)[0], commitNum: 3 }] });
  expect(states()[0]).toBe(0);
});
