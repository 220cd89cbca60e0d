import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { insert, update } from '../../../server/core/records/record';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { LoginRecord } from '../../net/LoginRecord';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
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

test.each<[string, Record<string, number>, number]>([
  ['all of it with what he had prepaid', { stored: 100 }, 0],
  ['a part in cash', { cash: 40, stored: 60 }, 40],
  ['a part in cash, and one with gift money', { cash: 40, gift: 60 }, 40],
])(
  'a customer’s own money is his own again, whichever shop takes the goods back: he had paid %s',
  async (name, { cash = 0, stored = 0, gift = 0 }, backInCash) => {
    await workIn(HERE);
    ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 2 });
    const compId = ask('vx-mdm-saveCustomer', { userName: name }).val;
    const way = (typeId: number, money: number) =>
      money ? [{ typeId, money, payFlag: 1, tallyType: 1 }] : [];
    const account = stores.accountsStore.availableAccounts.find((one) => one.name === '现金');
    const inCash = (money: number) =>
      way(1, money).map((one) => ({ ...one, accountId: account?.id }));
    const main = { shopId: HERE, compId, hashKey: name };
    ask('vx-mdm-payForRechargeMoney', {
      main: { ...main, hashKey: `recharge ${name}`, rechargeMoney: 500, giftsMoney: 500 },
      details: [],
      payways: inCash(500),
      fin: {},
    });
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = coat;
    const piece = { tenantSpuId, colorId, sizeId, price: 100, realPrice: 100, num: 1, money: 100 };
    const { val: id } = ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { ...main, totalMoney: 100 },
      details: [piece],
      payways: [
        ...inCash(cash),
        ...way(BillCustomPayModelType.balancePay, stored),
        ...way(BillCustomPayModelType.storedGiftPay, gift),
      ],
      fin: {},
    });

    await workIn(THERE);
    const details = new SaleBillDetailsStore(id);
    await details.load();
    const navigate = vi.fn();
    await billActions(details, { navigate } as never).refund();
    store.reset();
    await store.loadEditor(null, 'add', navigate.mock.lastCall?.[1].data);
    await store.preparePayment();
    expect([store.totalMoney, store.totalSum]).toEqual([100, backInCash]);
    await store.save();
    const party = { traderKind: 2, traderId: compId };
    const had = { balance: 500, giftBalance: 500 };
    expect(ask('vx-acct-get-balanceAndScore', party)).toMatchObject(had);
    ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { payMode: 0 });
  },
);
