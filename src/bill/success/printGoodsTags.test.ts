import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../testShop';
import { printGoodsTags } from './printGoodsTags';
import type { SuccessPage } from './SuccessPage';

beforeAll(async () => {
  await openTestShop();
});

test('the goods of a saved transfer get as many labels as there are pieces', async () => {
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 3, price: 40, money: 120 }];
  const { val } = ask('vx-rofa-saveTransfersBill', { shopId: 11, otherShopId: 12, billDetails });
  const navigate = vi.fn();
  const page = {
    navigation: { navigate },
    route: { params: { type: 'transfers', data: { val } } },
  };
  await printGoodsTags(page as unknown as SuccessPage);
  expect(navigate).toHaveBeenCalledWith('PrintBarcodeScreen', {
    SPUID: String(tenantSpuId),
    details: { [`${tenantSpuId}_${colorId}_${sizeId}`]: 3 },
  });
});
