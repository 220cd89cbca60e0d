import { expect, test } from 'vitest';
import { loadRoleParams } from '../../core/parameters/parameterLoaders';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { discountFault } from '../../customer/discountFault';
import { openTestShopAs } from '../testShop';
import { discountLeft } from './discountLeft';
import { mostChange } from './mostChange';

test('a lowest discount holds for what is wiped off and for customers’ discounts, too, also where prices may be changed', async () => {
  await openTestShopAs('13800000003', Features.sale.modifyPrice);
  await loadRoleParams();
  expect([mostChange(0, 70), mostChange(0, 500), mostChange(60, 500)]).toEqual([6.99, 9.99, 60]);
  expect([discountFault('69'), discountFault('70')]).toEqual([
    expect.stringContaining('70%'),
    undefined,
  ]);
  stores.commonStore.roleParams = {};
  expect([mostChange(0, 70), discountFault('69')]).toEqual([Number.POSITIVE_INFINITY, undefined]);
});

test.each([
  ['a tenth of the list price', [{ num: 1, price: 8900, money: 8900 }], 890],
  ['what a discount has taken is gone', [{ num: 2, price: 100, money: 190 }], 10],
  [
    'a large offer leaves the other goods theirs',
    [
      { num: 1, price: 100, money: 50 },
      { num: 1, price: 100, money: 100 },
    ],
    10,
  ],
  ['goods that come back bring nothing', [{ num: -1, price: 100, money: -100 }], 0],
  ['without a list price it is what they cost', [{ num: 1, price: 0, money: 200 }], 20],
  ['never a part of a cent more', [{ num: 1, price: 99.99, money: 99.99 }], 9.99],
])('of goods that may be a tenth cheaper can be let off: %s', (_reason, goods, left) => {
  expect(discountLeft(goods, 0.9, 2)).toBe(left);
});
