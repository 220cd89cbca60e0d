// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { demoLogins } from '../../server/demo/seed';
import { openTestShop, openTestShopAs } from '../bill/testShop';
import { stores } from '../core/stores';
import { scannedGoods } from './scannedGoods';

const RECEIPT = 'XS2701010001';

test('who can’t see other shops’ bills reads whom to ask about a receipt that isn’t this shop’s', async () => {
  await openTestShopAs(demoLogins[2].account);
  // Until the shops are loaded, a receipt gets the same answer as an unknown barcode.
  expect(scannedGoods.notFound(RECEIPT)).toContain('没有找到该条码的货品');
  await stores.shopManageStore.loadAllShops();
  expect(scannedGoods.notFound(RECEIPT)).toContain('其他门店的单据，请找老板');
  // This isn't a bill number, so it gets the plain answer even now.
  expect(scannedGoods.notFound('2000100000014')).toContain('没有找到该条码的货品');
  await openTestShop();
  await stores.shopManageStore.loadAllShops();
  // The default login isn't sent to anybody else, although all shops are loaded.
  expect(scannedGoods.notFound(RECEIPT)).toContain('没有找到该条码的货品');
});
