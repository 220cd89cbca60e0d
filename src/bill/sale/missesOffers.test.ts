import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { insert } from '../../../server/core/records/record';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { openTestShop, removeAll } from '../testShop';
import { missesOffers } from './missesOffers';
import type { SaleEditorStore } from './SaleEditorStore';

let order: SaleEditorStore;

beforeAll(async () => {
  order = await openTestShop();
  runInAction(() => {
    order.isOrder = true;
  });
});

const from = (num: number) => ({
  actType: 8,
  spuRange: 1,
  ruleType: 2,
  execVal: { execType: 22, execOther: [{ num, value: 30 }] },
});

test.each([
  { offer: '满300减30', act: () => from(300), isMissed: true },
  { offer: '满3000减30', act: () => from(3000), isMissed: false },
  {
    offer: '限时8折',
    act: (spuId: number) => ({
      actType: 9,
      spuRange: 3,
      spuList: [{ spuId, execVal: { execType: 1, execNum: 8 } }],
    }),
    isMissed: true,
  },
])(
  'an order over 380 says that $offer doesn’t hold for it: $isMissed',
  async ({ act, isMissed }) => {
    const { unitId, shopId, userId } = stores.commonStore;
    const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
    removeAll('activity');
    const [dress] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
    const dates = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
    insert('activity', { shopIds: '-1', ...dates, ...act(dress.tenantSpuId) }, session);
    order.reset();
    await order.addDetailItem(dress);
    order.detailItems[0].agreePrice(380);
    expect(await missesOffers(order)).toBe(isMissed);
  },
);
