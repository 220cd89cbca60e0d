// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { GoodsSvc } from '../../db/GoodsSvc';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { PurchaseOrderDetailsScreen } from './PurchaseOrderDetailsScreen';

beforeAll(async () => {
  measurePages();
  await openTestShop();
});

test('an open order follows what others do with it, and a closed one awaits nothing', async () => {
  const [{ spuID, colorID, sizeID, suppId }] = await GoodsSvc.fetchGoodsItemsWithParams({
    limit: 1,
    getBarcode: true,
  });
  const line = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID, num: 3, price: 30 };
  const id = ask('vx-rofa-savePurchaseOrder', {
    isPend: 0,
    main: { hashKey: 'order', compId: suppId, totalMoney: 90 },
    details: [{ ...line, realPrice: 30, money: 90 }],
    payways: [],
    fin: { balance: 0 },
  }).val;
  const pages = await renderPages({ List: null, PurchaseOrderDetailsScreen });
  act(() => pages.current?.navigate('PurchaseOrderDetailsScreen', { key: id }));
  await screen.findByText('未入库 3');
  ask('vx-rofa-purchaseOrderDone', { id });
  const bizType = KZMessageType.KZMessageQuilloIndexUpdate;
  pushMessageCenter.handleMessage({ msgBean: { bizType } });
  expect(await screen.findByText('未入库 0')).toBeTruthy();
});
