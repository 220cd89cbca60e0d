import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { insert, update } from '../../../server/core/records/record';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { LoginRecord } from '../../net/LoginRecord';
import type { LoadedBill } from '../editor/LoadedBill';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { ask, openTestShop } from '../testShop';
import { billActions } from './billActions';
import { SaleBillDetailsStore } from './SaleBillDetailsStore';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

const HERE = 11;
const THERE = 12;

vi.spyOn(Toast, 'loading').mockReturnValue();
vi.spyOn(Toast, 'dismiss').mockImplementation((callback) => callback?.());

let store: SaleEditorStore;
let coat: GoodsItem;

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

async function workIn(shopId: number) {
  const { unitId } = stores.commonStore;
  const user = ask('vx-mdm-rofa-change-unit', { unitId, shopId }) as LoginRecord;
  await stores.userStore.saveUser(user);
  await stores.accountsStore.refresh();
}

const stocks = () =>
  [HERE, THERE].map((shop) => total('stock', shop, coat.spuID, coat.colorID, coat.sizeID));

async function pay() {
  await store.preparePayment();
  const { account } = store.accounts.items[0];
  const { data } = await store.save();
  return { id: Number(data.val), account: account.id };
}

beforeAll(async () => {
  store = await openTestShop();
  const [first] = (await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 })).filter(
    (goods) => !goods.special,
  );
  update('dres_style', first.spuID, { stdprice1: 149, priceBySku: 0 }, session());
  await DbSyncSvc.execTasks(['dres_style'], true);
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  coat = goods.find(({ key }) => key === first.key) as GoodsItem;
});

test('a coat that somebody without a name bought in one shop comes back in the other, for what it cost', async () => {
  store.reset();
  await store.addDetailItem(GoodsItem.copy(coat), 1);
  const sale = await pay();
  expect(store.totalMoney).toBe(149);

  await workIn(THERE);
  insert(
    'activity',
    {
      actType: 9,
      spuRange: 3,
      spuList: [{ spuId: coat.spuID, execVal: { execType: 1, execNum: 7 } }],
      shopIds: '-1',
      startDate: '2020-01-01 00:00:00',
      endDate: '2099-12-31 23:59:59',
    },
    session(),
  );
  const details = new SaleBillDetailsStore(sale.id);
  await details.load();
  const navigate = vi.fn();
  const takeBack = async () => {
    await billActions(details, { navigate } as never).refund();
    const [page, { data }] = navigate.mock.lastCall as [string, { data: LoadedBill }];
    expect(page).toBe('SaleBillEditor');
    store.reset();
    await store.promotions.load('timeLimit');
    await store.loadEditor(null, 'add', data);
    await store.promotions.match();
    expect([store.isReturn, store.totalMoney]).toEqual([true, 149]);
    return pay();
  };
  const [here, there] = stocks();
  const drawer = total('account', sale.account);
  const back = await takeBack();
  expect(stocks()).toEqual([here, there + 1]);
  expect(total('account', sale.account)).toBe(drawer);
  expect(ask('vx-rofa-getBillFull', { id: back.id })).toMatchObject({
    main: { shopId: THERE, totalMoney: -149 },
    payways: [{ accountId: back.account, money: -149 }],
  });

  // Another till still has the sale on its screen.
  await expect(takeBack()).rejects.toThrow();
  expect(stocks()).toEqual([here, there + 1]);
  await details.load();
  expect(details.footerOptions).not.toContain('refund');
});
