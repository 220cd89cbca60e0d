import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { total } from '../../../server/core/records/ledger';
import { insert } from '../../../server/core/records/record';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ActivityType } from '../../marketing/activities/activityRule';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShopAs } from '../testShop';
import { BillCopyAsOptions } from './BillCopyAsOptions';
import { copyBillAs } from './copyBillAs';

let store: SaleEditorStore;
let goods: GoodsItem[];

beforeAll(async () => {
  // He sells, and may neither change prices nor give money back by himself.
  await openTestShopAs('13800000003');
  store = stores.saleEditorStore;
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 100 });
  const plain = found.filter(({ special, priceBySku }) => !special && !priceBySku);
  goods = [...new Map(plain.map((item) => [item.spuID, item])).values()];
});

const owner = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

const load = (id: number, isPend = 0) => ask('vx-rofa-getBillFull', { id, isPend });

async function pay() {
  await store.preparePayment();
  return (await store.save()).data.val as number;
}

async function begin() {
  store.reset();
  await store.promotions.load('timeLimit');
}

test.each(['0', '1'])(
  'with his receipt a customer gets what he paid, though the goods cost less now: return prices "%s"',
  async (mode) => {
    saveParam('shop', stores.commonStore.shopId, 'rofa_return_price_mode', mode, owner());
    runInAction(() => {
      stores.commonStore.minusPreferentialMoney = mode === '1';
    });
    const shirt = goods[Number(mode)];
    await begin();
    await store.addDetailItem(GoodsItem.copy(shirt), 2);
    const paid = store.totalMoney;
    const sale = await pay();
    const offer = { actName: '周年庆', actType: ActivityType.timeLimitDiscount, shopIds: '-1' };
    const spuList = [{ spuId: shirt.spuID, execVal: { execType: 1, execNum: 5 } }];
    const days = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
    insert('activity', { ...offer, ...days, flag: 1, spuRange: 3, spuList }, owner());

    await begin();
    await store.addDetailItem(GoodsItem.copy(shirt), -2);
    expect(store.totalMoney).toBeLessThan(paid);

    const navigate = vi.fn();
    await copyBillAs(BillCopyAsOptions.SALE_RETURN, load(sale) as never, { navigate } as never);
    const { data } = navigate.mock.lastCall?.[1] ?? {};
    await begin();
    await store.loadEditor(structuredClone(data), 'add');
    expect([store.isReturn, store.totalMoney]).toEqual([true, paid]);
    // It waits while another customer is served.
    const { val } = (await store.suspend()).data;
    await begin();
    await store.loadEditor(load(val as number, 1) as never, 'pending');
    const cash = stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0)?.id;
    const before = total('account', cash ?? 0);
    await pay();
    expect(total('account', cash ?? 0) - before).toBeCloseTo(-paid);
    expect(load(sale).details[0].returnNum).toBe(2);

    await begin();
    await store.loadEditor(structuredClone(data), 'add');
    // Once, and to nobody else.
    await expect(pay()).rejects.toThrow('最多可退');
    const [{ id, userName }] = await CustomerQuery.getCustomerItems();
    await store.buyer.choose({ id, name: userName });
    expect(store.formData().details[0].relBillDetId).toBeUndefined();
  },
);
