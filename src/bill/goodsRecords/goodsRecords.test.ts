import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { upstreamsOf } from '../../../server/chain/upstreams';
import { rows } from '../../../server/core/records/db';
import { annotate, records } from '../../../server/core/records/record';
import { demoLogins } from '../../../server/demo/seed';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { i18n, updateLanguage } from '../../core/texts/i18n';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import type { LoginRecord } from '../../net/LoginRecord';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { ApplyGoodsEditStore } from '../../stock/requisition/ApplyGoodsEditStore';
import { ask, openTestShop, setParameters } from '../testShop';
import { PurchaseGoodBuyRecordsStore } from './PurchaseGoodBuyRecordsStore';
import { SaleGoodBuyRecordsStore } from './SaleGoodBuyRecordsStore';
import { CHAIN, STORE, StrideShopStockStore } from './StrideShopStockStore';
import { showOtherStock } from './showOtherStock';

interface Deal {
  compId: number;
  tenantSpuId: number;
  bills: number;
}

const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** Whoever dealt most often in one style. */
const bestDeal = (kind: string) =>
  rows<Deal>(
    `SELECT compId, tenantSpuId, count(DISTINCT bill) bills FROM line
     WHERE kind = ? AND compId > 0 AND flag = 1 AND unitId = 1 GROUP BY compId, tenantSpuId
     ORDER BY bills DESC LIMIT 1`,
    kind,
  )[0];

const logIn = async (index: number) => {
  const { account: mobile, password } = demoLogins[index];
  const user = ask('vx-mdm-rofa-loginByPassword', { mobile, password }) as LoginRecord;
  await stores.userStore.saveUser(user);
};

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  await stores.shopManageStore.loadAllShops();
});

beforeEach(async () => {
  vi.restoreAllMocks();
  await logIn(0);
  await setParameters({ sales_discount_mode: '0' });
});

test('a customer’s earlier bills of a style are listed by day with their lines', async () => {
  const { compId, tenantSpuId, bills } = bestDeal('sale');
  for (const { id } of records('sale', { compId }, owner)) {
    annotate('sale', id, { ownerIds: '101,102' }, owner);
  }
  const store = new SaleGoodBuyRecordsStore();
  store.setCompId(compId);
  store.setGoodItem({ tenantSpuId, name: '' });
  await store.loadShopList();
  await store.reload();
  expect(store.dataSource).toHaveLength(bills);
  expect(store.currentShopItem?.name).toBe('全部门店');
  // The owner has another business, where nobody bought these goods.
  expect(store.shopList.map(({ name }) => name)).not.toContain('解放街店');
  const listed = store.sections.flatMap(({ data }) => data);
  expect(new Set(listed.map(({ proDate }) => proDate)).size).toBe(store.sections.length);

  const [record] = listed;
  const texts = store.getTextItems(record);
  expect(texts.slice(0, 3)).toEqual([
    `单价:${record.price}`,
    `数量:${record.totalNum}`,
    `折扣:${record.mainDiscount}`,
  ]);
  expect(texts[3]).toMatch(/^门店:.+/);
  expect(texts[5]).toMatch(/:李木子,陈静$/);
  const language = i18n.locale;
  await updateLanguage('es');
  const spanish = store.getTextItems({ ...record, price: 99.5, mainDiscount: '82.5%' });
  await updateLanguage(language);
  expect([spanish[0], spanish[2]].map((text) => text.split(': ')[1])).toEqual(['99,5', '82,5%']);
  runInAction(() => {
    stores.commonStore.discountMode = '2';
  });
  expect(store.getTextItems(record)[2]).toBe('折扣:');

  await store.updateItem(record, true);
  expect(record.details.reduce((sum, { num }) => sum + num, 0)).toBe(record.totalNum);
  const [line] = record.details;
  const { num, realPrice, money, vxCaption } = line;
  expect(vxCaption?.colorId).toBeTruthy();
  expect(store.getSkuPriceDesc(line)).toBe(`${num}${vxCaption?.unit}*${realPrice}元=${money}元`);

  store.selectedShop(999);
  await store.reload();
  expect(store.dataSource).toEqual([]);
});

test('the records of another style never mix with the former ones', async () => {
  const { compId, tenantSpuId } = bestDeal('sale');
  const store = new SaleGoodBuyRecordsStore();
  store.setCompId(compId);
  store.setGoodItem({ tenantSpuId, name: '' });
  let answer = (_reply: { data: object }) => {};
  vi.spyOn(GoodsApi, 'fetchGoodBuyRecords').mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const former = store.reload();
  store.setGoodItem({ tenantSpuId: -1, name: '' });
  await store.reload();
  answer({ data: { rows: [{ id: 1, totalNum: 3 }] } });
  await former;
  expect(store.dataSource).toEqual([]);
});

test('purchase prices are only for those who may see them', async () => {
  const { compId, tenantSpuId } = bestDeal('purchase');
  const store = new PurchaseGoodBuyRecordsStore();
  store.setCompId(compId);
  store.setGoodItem({ tenantSpuId, name: '' });
  await store.reload();
  const [record] = store.dataSource;
  await store.updateItem(record, true);
  const [line] = record.details;
  const shown = () => [store.getTextItems(record)[0], store.getSkuPriceDesc(line)].join(' ');
  expect(shown()).toContain(`单价:${record.price} `);
  expect(shown()).toContain('*');
  expect(store.getTextItems(record)[3]).toMatch(/^供应商:.+/);

  await logIn(2);
  runInAction(() => {
    stores.commonStore.generals = [{ colAlias: Generals.purprice, mode: 0 }];
  });
  expect(shown()).toBe(`单价: ${line.num}${line.vxCaption?.unit}`);
});

test('the stock of other shops is shown by shop to those who may see it', async () => {
  const [style] = await GoodsSvc.fetchSPUGoodsItemsWithParams({ limit: 1 });
  const [item] = await GoodsSvc.fetchGoodsItemsWithID(style.spuID);
  const store = new StrideShopStockStore();
  const load = async (goodsItem: GoodsItem) => {
    store.setGoodsItem(goodsItem);
    await store.reload();
    return store.shops.reduce((sum, { stockNum }) => sum + stockNum, 0);
  };
  const stockOf = (where: string, ...values: number[]) =>
    rows<{ num: number }>(
      `SELECT sum(num) num FROM stock WHERE tenantSpuId = ? ${where}`,
      ...values,
    )[0].num;
  const { spuID, colorID = 0, sizeID } = item;
  expect(await load(style)).toBe(stockOf('', spuID));
  const [ofSize] = rows<{ num: number }>(
    'SELECT num FROM stock WHERE shopId = ? AND tenantSpuId = ? AND colorId = ? AND sizeId = ?',
    store.shops[0].id,
    spuID,
    colorID,
    Number(sizeID),
  );
  expect(store.shops[0].sizes?.split('、')).toContain(
    `${item.colorName} ${item.sizeName} ${ofSize.num}`,
  );
  expect(await load(item)).toBe(stockOf('AND colorId = ? AND sizeId = ?', spuID, colorID, sizeID));
  expect(store.shops[0].id).toBe(stores.commonStore.shopId);
  // Who asks another shop for goods reads what that one has.
  const request = new ApplyGoodsEditStore();
  const [, sender] = store.shops;
  request.setShop(sender);
  expect((await request.stockOfStyles([spuID]))[item.key]?.stockNum ?? 0).toBe(sender.stockNum);
  expect(store.shops).toHaveLength(stores.shopManageStore.allShops.length);
  expect([store.tabs.map(({ key }) => key), store.activeItemIndex]).toEqual([[STORE], 0]);
  const { shopId, roleParams } = stores.commonStore;
  // Who sells without knowing this shop's stock doesn't find it here either.
  stores.commonStore.roleParams = { [RoleParamKeys.ENABLE_HIDE_BILL_STORAGE]: '1' };
  await load(item);
  expect(store.shops.map(({ id }) => id)).not.toContain(shopId);
  stores.commonStore.roleParams = roleParams;

  await setParameters({ show_chain_stock: '1' });
  const [{ upUnitId, chainOrgId }] = upstreamsOf(owner, 'chain');
  const office = { ...owner, unitId: upUnitId, shopId: chainOrgId };
  const [{ id: chainSpuId }] = records('dres_style', { flag: 1, servFlag: 0 }, office);
  await logIn(2);
  await expect(
    GoodsApi.fetchStockSheet({ jsonParam: { tenantSpuId: spuID, shopId: 0 } }),
  ).rejects.toThrow('暂无该权限');
  expect(await StrideShopStockStore.hasStockOf(item)).toBe(false);
  const told = vi.spyOn(Toast, 'show');
  await showOtherStock(item, () => undefined);
  expect(told).toHaveBeenCalledWith('您不能查看其他门店的库存，请找老板');
  told.mockClear();
  annotate('dres_style', spuID, { chainSpuId }, owner);
  expect(await StrideShopStockStore.hasStockOf(item)).toBe(true);
  store.setGoodsItem(new GoodsItem({ ...style }));
  expect(store.activeItemIndex).toBe(-1);
  await store.reload().catch(() => undefined);
  expect([store.tabs.map(({ key }) => key), store.activeItemIndex]).toEqual([[CHAIN], 0]);
  const [{ num }] = rows<{ num: number }>(
    'SELECT sum(max(num, 0)) num FROM stock WHERE shopId = ? AND tenantSpuId = ?',
    chainOrgId,
    chainSpuId,
  );
  expect(store.shops).toMatchObject([{ id: chainOrgId, stockNum: num }]);

  // What can't be asked isn't none.
  vi.spyOn(GoodsApi, 'checkWhetherChainSpu').mockRejectedValue(new Error('没有网络'));
  const toast = vi.spyOn(Toast, 'show');
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const open = vi.fn();
  await showOtherStock(item, open);
  expect([open, toast, alert].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 1]);
  await expect(store.reload()).rejects.toThrow('没有网络');
});
