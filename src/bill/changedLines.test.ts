import { beforeAll, expect, test } from 'vitest';
import { changedLines } from './changedLines';
import { openTestShop } from './testShop';

beforeAll(() => openTestShop());

const at = (...prices: number[]) =>
  prices.map((realPrice) => ({ tenantSpuId: 1, name: '外套', num: 1, realPrice }));

test.each([
  ['at one price', at(100), at(90), ['外套 ¥100.00 → ¥90.00']],
  ['at two', at(100, 30), at(90, 30), ['外套 ¥100.00、¥30.00 → ¥90.00、¥30.00']],
  ['as they were', at(100, 30), at(100, 30), []],
])('goods of which the price has changed are told with both: %s', (_case, before, now, told) => {
  expect(changedLines(before, now)).toEqual(told);
});
