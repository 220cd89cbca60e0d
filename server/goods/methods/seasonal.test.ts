/*
 * Moves goods into the seasonal stock and back by the methods that a client calls, and compares
 * what the lists say before and after. The tests share one shop and one login, opened once, so
 * what a test leaves in stock is there for the next. That is why the refused moves compare the
 * stock with itself and not with a fixed number.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;
const IN = 'vx-inv-trans-toSeasonalInv';
const OUT = 'vx-inv-trans-backFromSeasonalInv';
const SEASONAL = 'vx-dres-spu-listInSeasonalInv';
let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

const list = (form: Form, method = 'vx-dres-spu-list') => boss.ask(method, form);

test('what a list announces leaves the stock, and the same comes back', () => {
  const [{ brandId }] = list({}).rows;
  const query = { brandId, flags: '0,1' };
  const before = list(query);
  // The brand must have stock for the move to work at all, since a move of nothing is refused.
  expect(before.sum.invTotalNum).toBeGreaterThan(0);
  const moved = boss.ask(IN, { spuRange: { tenantSpuIds: '', spuQryParam: query } });
  expect(moved.totalNum).toBe(before.sum.invTotalNum);
  expect(list(query).sum.invTotalNum).toBe(0);

  const { invTotalNum, invTotalCost } = list(query, SEASONAL).sum;
  expect({ invTotalNum, invTotalCost }).toEqual({
    invTotalNum: before.sum.invTotalNum,
    invTotalCost: before.sum.invTotalCost,
  });
  const [first] = list(query, SEASONAL).rows;
  // Who takes goods in sees no prices, wherever they lie.
  const receiver = logIn('13800000009');
  // The boss gets the price from the same list, so its absence for the receiver comes from the
  // rights.
  expect(first).toHaveProperty('stdprice1');
  expect(receiver.ask(SEASONAL, query).rows[0]).not.toHaveProperty('stdprice1');
  // A ticked style comes back alone, whatever the query says.
  const tenantSpuIds = String(first.tenantSpuId);
  // No style has the brand -5: if the query counted, nothing would be found to move.
  boss.ask(OUT, { spuRange: { tenantSpuIds, spuQryParam: { brandId: -5 } } });
  // The stock of this brand was 0 after the first move, so its sum is now what the one style
  // brought back.
  expect(list(query).sum.invTotalNum).toBe(first.invNum);
  boss.ask(OUT, { spuRange: { tenantSpuIds: '', spuQryParam: query } });
  expect(list(query).sum).toEqual(before.sum);
  expect(list(query, SEASONAL).total).toBe(0);
});

test('a size too many and one that is owed hide nothing of what is put away', () => {
  const styles: Form[] = list({ pageSize: 0 }).rows;
  // A comma means at least two sizes, one to have too many and one to be owed.
  const style = styles.find(({ sizeIds }) => String(sizeIds).includes(',')) as Form;
  const colorId = Number(String(style.colorIds).split(',')[0]);
  const [small, large] = String(style.sizeIds).split(',').map(Number);
  const tenantSpuIds = String(style.id);
  const former = boss.ask('vx-dres-stockSheet', { tenantSpuId: style.id, shopId: SHOP }).rows;
  // Everything else of the style is set to 0 first, so that the two sizes below make up its whole
  // stock: 1 and -1, together 0.
  const none = former.map((sku: Form) => ({ ...sku, tenantSpuId: style.id, commitNum: 0 }));
  boss.ask('vx-dres-adjustInv', { billDetails: none });
  const sku = (sizeId: number, commitNum: number) => ({
    tenantSpuId: style.id,
    colorId,
    sizeId,
    commitNum,
  });
  boss.ask('vx-dres-adjustInv', { billDetails: [sku(small, 1), sku(large, -1)] });
  boss.ask(IN, { spuRange: { tenantSpuIds } });
  // The style must be listed although its number is 0, because its sizes still lie there.
  expect(list({ tenantSpuIds }, SEASONAL).rows).toMatchObject([{ id: style.id, invNum: 0 }]);
  boss.ask(OUT, { spuRange: { tenantSpuIds } });
  expect(list({ tenantSpuIds }, SEASONAL).total).toBe(0);
});

// Each move is a function because this table is built while the tests are collected, before
// beforeAll has opened the shop.
test.each<[string, () => Form, message: string]>([
  [
    'without the right',
    () => logIn('13800000003').post(IN, { spuRange: { tenantSpuIds: '1' } }),
    '权限',
  ],
  ['of another shop', () => boss.post(IN, { spuRange: { spuQryParam: { shopId: 12 } } }), '门店'],
  ['of nothing', () => boss.post(OUT, { spuRange: { spuQryParam: {} } }), '没有可转移'],
  ['without a choice', () => boss.post(IN, { spuRange: {} }), '请选择'],
])('a move %s is refused', (_reason, move, message) => {
  const before = total('stock', SHOP);
  expect(move().msg).toContain(message);
  expect(total('stock', SHOP)).toBe(before);
});
