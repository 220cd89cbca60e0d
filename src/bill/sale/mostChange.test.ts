import { expect, test } from 'vitest';
import { loadRoleParams } from '../../core/parameters/parameterLoaders';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { discountFault } from '../../customer/discountFault';
import { openTestShopAs } from '../testShop';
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
