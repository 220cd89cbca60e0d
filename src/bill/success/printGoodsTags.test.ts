import { beforeAll, expect, test, vi } from 'vitest';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { ask, openTestShop } from '../testShop';
import { printGoodsTags } from './printGoodsTags';
import type { SuccessPage } from './SuccessPage';

beforeAll(() => openTestShop());

test('labels for ordered goods are as many as their pieces', async () => {
  const { tenantSpuId, colorId, sizeId } = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows[0];
  const [{ id: compId }] = ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  const line = { tenantSpuId, colorId, sizeId, num: 3, price: 10, realPrice: 10, money: 30 };
  const main = { hashKey: 'order', compId, totalMoney: 30 };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 0 } };
  const { val } = ask('vx-rofa-savePurchaseOrder', form);
  const navigate = vi.fn();
  const params = { type: BillType.PURCHASE, subtype: BillSubType.PURCHASE_ORDER, data: { val } };
  await printGoodsTags({ navigation: { navigate }, route: { params } } as unknown as SuccessPage);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('PrintBarcodeScreen', {
    SPUID: String(tenantSpuId),
    details: { [[tenantSpuId, colorId, sizeId].join('_')]: 3 },
  });
});
