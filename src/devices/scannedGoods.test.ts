// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { DbSyncCore } from '../db/DbSyncCore';
import { scannedGoods } from './scannedGoods';

test('goods are found that are scanned before the shop’s data have come to the device', async () => {
  await openTestShop();
  const [{ barcode }] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  await DbSyncCore.clearData();
  expect(await scannedGoods.find(barcode)).toMatchObject({
    barcode,
    colorName: expect.any(String),
  });
  expect(await scannedGoods.find('unknown')).toBeUndefined();
});
