import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { get, records, update } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DictType } from '../../db/DictType';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ProviderQuery } from '../../db/ProviderQuery';
import { goodsDefaults } from '../../goods/editor/goodsDefaults';
import { ask, openTestShop, openTestShopAs, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';
import { onCheckCustomerEnableHandler } from './screen/chooseCustomer';

let sale: SaleEditorStore;
let shirt: GoodsItem;

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};
const priceType = (codeValue: number) =>
  records('sc_dict', { typeId: DictType.priceType, codeValue }, session())[0];

beforeAll(async () => {
  sale = await openTestShop();
  await setParameters({ enable_multiple_stdprice: '1', sales_discount_mode: '1' });
  const [goods] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  shirt = GoodsItem.copy(goods, { price1: 100, price2: 40, price3: 70, special: 0 });
});

async function priceFor(customerType: number) {
  sale.reset();
  await sale.buyer.choose({ id: 0, name: '' });
  const customer = { id: 7, name: '王芳', priceType: customerType, discount: 1 };
  runInAction(() => {
    sale.customer = customer as never;
  });
  runInAction(() => {
    sale.goodsPriceType = sale.buyer.terms.priceType;
  });
  await sale.addDetailItem(shirt);
  return sale.detailItems[0].price;
}

test('who had a price that was stopped pays what others pay, and goods without a retail price the usual one', async () => {
  expect(await priceFor(2)).toBe(40);
  ask('vx-config-disable-dict', { id: priceType(2).id });
  await stores.priceTypeStore.getPriceItems();
  expect(await priceFor(2)).toBe(100);
  ask('vx-config-enable-dict', { id: priceType(2).id });
  await stores.priceTypeStore.getPriceItems();

  // A sale that waited, or whose price the cashier chose himself.
  runInAction(() => {
    sale.goodsPriceType = 2;
  });
  ask('vx-config-disable-dict', { id: priceType(2).id });
  await stores.priceTypeStore.getPriceItems();
  expect([sale.getPrice(shirt), sale.billPriceType.value]).toEqual([100, 1]);
  ask('vx-config-enable-dict', { id: priceType(2).id });
  await stores.priceTypeStore.getPriceItems();

  await setParameters({ default_stdprice: '3' });
  shirt = GoodsItem.copy(shirt, { price1: 0, price2: 0 });
  expect(await priceFor(2)).toBe(70);
  await setParameters({ default_stdprice: '1' });
});

test.each([
  ['the usual price of a shop', 3, { default_stdprice: '3' }, '默认价格类型'],
  ['the price of transfers', 2, { movesumprice: '2' }, '调拨价格'],
  ['the price of special offers', 2, { sales_special_stdprice: '2' }, '特价货品价格'],
  ['the retail price', 1, { default_stdprice: '3' }, '没有其他价格的货品'],
])('%s can’t be stopped', async (_name, type, parameters, refusal) => {
  for (const { id } of records('shop', {}, session())) {
    for (const [code, value] of Object.entries(parameters)) {
      saveParam('shop', id, code, value, session());
    }
  }
  expect(() => ask('vx-config-disable-dict', { id: priceType(type).id })).toThrow(refusal);
});

test('the price from which the mall’s prices follow can’t be stopped, and none that is stopped becomes it', () => {
  const ofMall = { mallPriceTypeId: 4, mallPriceTypeName: '会员价', localPriceTypeId: 4 };
  ask('vx-config-enable-dict', { id: priceType(4).id });
  const { val: id } = ask('vx-mallPriceMap-save', { ...ofMall, hashKey: 'ofMall' });
  const stop = () => ask('vx-config-disable-dict', { id: priceType(4).id });
  expect(stop).toThrow('商城价格');
  ask('vx-mallPriceMap-disable', { id });
  stop();
  expect(() => ask('vx-mallPriceMap-enable', { id })).toThrow('已停用');
});

test('the unit that quantities have by themselves stays, and none that is stopped becomes it', () => {
  const units = records('sc_dict', { typeId: DictType.unit, flag: 1 }, session());
  const usual = units.find(({ props }) => props?.includes('"isDef":"1"')) as (typeof units)[number];
  const other = units.find(({ id }) => id !== usual.id) as (typeof units)[number];
  const save = ({ id, typeId, codeName }: typeof usual, isDef: string) =>
    ask('vx-config-save-dict', { id, typeId, codeName, flag: 0, props: JSON.stringify({ isDef }) });
  expect(() => ask('vx-config-disable-dict', { id: usual.id })).toThrow('默认单位');
  expect(() => save(usual, '1')).toThrow('默认单位');
  expect(() => save(other, '1')).toThrow('默认单位');
  save(other, '0');
  expect(get('sc_dict', other.id, session()).flag).toBe(0);
});

test('new goods begin with what the last ones had, as it is called now and while it is in use', async () => {
  await DbSyncSvc.execTask('sc_org_supp', true);
  const [supplier] = await ProviderQuery.getProviderItems();
  await goodsDefaults.setReuseSwitches({ orgSuppId: true });
  await goodsDefaults.rememberLast({ orgSuppId: { name: '旧名', codeValue: supplier.id } });
  expect((await goodsDefaults.load()).orgSuppId?.name).toBe(supplier.name);
  update('sc_org_supp', supplier.id, { flag: 0 }, session());
  await DbSyncSvc.execTask('sc_org_supp', true);
  expect((await goodsDefaults.load()).orgSuppId).toBeUndefined();
  update('sc_org_supp', supplier.id, { flag: 1 }, session());
});

test('a colour that was taken off goods while it was on order comes back with its pieces', () => {
  const { colorIds, id } = get('dres_style', shirt.spuID, session());
  const [kept, ordered] = String(colorIds).split(',');
  update('dres_style', id, { colorIds: kept }, session());
  const sizeId = Number(String(get('dres_style', id, session()).sizeIds).split(',')[0]);
  const [{ id: compId }] = records('sc_org_supp', { flag: 1 }, session());
  const line = { tenantSpuId: id, colorId: Number(ordered), sizeId, num: 3, price: 10 };
  ask('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: { compId, totalMoney: 30, totalNum: 3, hashKey: 'ordered' },
    details: [{ ...line, realPrice: 10, money: 30 }],
    payways: [],
    fin: { balance: -30 },
  });
  expect(String(get('dres_style', id, session()).colorIds).split(',')).toContain(ordered);
});

async function switchPriceType(codeValue: number, flag: 0 | 1) {
  update('sc_dict', priceType(codeValue).id, { flag }, session());
  await stores.priceTypeStore.getPriceItems();
}

test('who may sell at the retail price only has customers whose own one was stopped', async () => {
  await openTestShopAs('13800000005');
  await switchPriceType(2, 1);
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  expect(await onCheckCustomerEnableHandler({ priceType: 2 })).toBe(false);
  await switchPriceType(2, 0);
  expect(await onCheckCustomerEnableHandler({ priceType: 2 })).toBe(true);
  expect(alert).toHaveBeenCalledOnce();
});
