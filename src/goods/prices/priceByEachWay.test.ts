import { afterEach, beforeAll, expect, test } from 'vitest';
import type { Session } from '../../../server/core/people/session';
import { find, records, update } from '../../../server/core/records/record';
import { labelTexts } from '../../../server/print/labels';
import { takeInGoods } from '../../../server/purchase/supplierGoods';
import { salePriceType } from '../../bill/editor/salePriceType';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DictSvc } from '../../db/DictSvc';
import { DictType } from '../../db/DictType';
import { GoodsSvc } from '../../db/GoodsSvc';
import { HomeFiguresStore } from '../../home/HomeFiguresStore';
import { LanguageType } from '../../print/LanguageType';
import { ShopManageStore } from '../../staff/shops/ShopManageStore';
import { GoodsEditStore } from '../editor/GoodsEditStore';
import { MultiPriceEditStore } from '../editor/pricesBySku/MultiPriceEditStore';
import { SerGoodsEditStore } from '../services/SerGoodsEditStore';

const SESSION: Session = {
  unitId: 1,
  shopId: 11,
  userId: 101,
  id: '',
  isBoss: true,
  origin: '',
};
const MEMBERS = 2;
const sku = { colorId: 0, sizeId: 0 };

beforeAll(async () => {
  await openTestShop();
  stores.shopManageStore = new ShopManageStore();
  stores.homeFigures = new HomeFiguresStore();
  await stores.commonStore.getNoSizeColorItem();
  const [color, size] = await Promise.all([DictSvc.getItems('color'), DictSvc.getItems('size')]);
  const isReal = ({ props }: { props?: string }) => !props;
  sku.colorId = Number(color.find(isReal)?.codeValue);
  sku.sizeId = Number(size.find(isReal)?.codeValue);
});
afterEach(() => setParameters({ default_stdprice: '1', sales_special_stdprice: '' }));

let number = 0;

/** They cost 100 for everybody and 95 for members, as the demonstration shop has it. */
function goods(fields: object = {}) {
  number += 1;
  const code = `WAY-${number}`;
  const common = {
    code,
    name: code,
    purPrice: 100,
    stdprice1: 100,
    colorIds: `${sku.colorId}`,
    sizeIds: `${sku.sizeId}`,
  };
  const { val } = ask('vx-dres-saveGoods', { spuCommonDto: { ...common, ...fields } });
  return val as number;
}

const batch =
  (typeid: number, stdprice1: number) =>
  (id: number): unknown =>
    ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', {
      spuRange: { tenantSpuIds: String(id) },
      typeid,
      stdprice1,
    });

const delivered =
  (fields: object) =>
  (id: number): unknown => {
    const { code, name } = find('dres_style', id, SESSION) as { code: string; name: string };
    const style = {
      spuOrigId: 900 + id,
      providerStyleCode: code,
      providerStyleName: name,
      num: 1,
      money: 100,
      colorSizeDetails: [{ ...sku, num: 1, price: 100 }],
      stdprice1: 200,
      ...fields,
    };
    return takeInGoods([style], { suppId: 0, hashKey: `way ${id}` }, SESSION);
  };

/** Each makes the retail price of goods 200, and says nothing of the others. */
const WAYS: [string, (id: number) => unknown, fields?: object][] = [
  [
    'the goods editor',
    async (goodsId) => {
      const store = new GoodsEditStore({ type: 'edit', goodsId });
      await store.load();
      store.changeProperty('stdprice1', 200);
      store.prices.commonCalPrice('stdprice1', 200);
      await store.saving.save();
    },
  ],
  [
    'the prices by colour and size',
    async (goodsId) => {
      const store = new GoodsEditStore({ type: 'edit', goodsId });
      await store.load();
      const { colors, sizes, stashPrices } = store;
      const grid = new MultiPriceEditStore({
        editable: true,
        colors,
        sizes,
        prices: new Map(stashPrices),
        pricesFrom: store.prices.pricesFrom,
        onPriceChange: () => {},
      });
      grid.updatePrice(200, { priceItem: grid.priceItems[1] });
      await grid.settled;
      stashPrices.replace(grid.takeAll());
      await store.saving.save();
    },
    { priceBySku: 1 },
  ],
  [
    'the service editor',
    async (id) => {
      const store = new SerGoodsEditStore(id);
      await store.load();
      store.set('stdprice1', '200');
      await store.save();
    },
    { servFlag: 1 },
  ],
  ['one price for many', batch(0, 200)],
  ['so much more for many', batch(1, 100)],
  ['a factor for many', batch(2, 2)],
  ['a profit rate for many', batch(3, 0.5)],
  ['one price for many by colour and size', batch(0, 200), { priceBySku: 1 }],
  [
    'the rule of the retail price',
    (id) => {
      const [type] = records('sc_dict', { typeId: DictType.priceType, codeValue: 1 }, SESSION);
      const rule = { isShow: 1, autoCountSalesPrice: 1, srcPriceType: 0, discount: 2 };
      update('sc_dict', type.id, { props: JSON.stringify(rule) }, SESSION);
      batch(4, 1)(id);
      update('sc_dict', type.id, { props: type.props }, SESSION);
    },
  ],
  [
    'a delivery of goods that the shop has',
    (id) => delivered({ isStrictMatch: 1, localTenantSpuId: id })(id),
  ],
  [
    'a delivery whose page has all prices',
    (id) => delivered({ isStrictMatch: 1, localTenantSpuId: id, stdprice2: 95 })(id),
  ],
  ['a delivery that covers goods', delivered({ coverFlag: 1 })],
  [
    'a delivery of goods by colour and size',
    (id) => delivered({ isStrictMatch: 1, localTenantSpuId: id })(id),
    { priceBySku: 1 },
  ],
  [
    'a delivery that covers goods by colour and size',
    delivered({ coverFlag: 1 }),
    { priceBySku: 1 },
  ],
];

async function tillPrice(id: number) {
  await DbSyncSvc.execTasks(['dres_style', 'dres_style_detail'], true);
  const { code } = find('dres_style', id, SESSION) as { code: string };
  const [item] = await GoodsSvc.fetchGoodsItemsWithParams({
    filterStr: code,
    limit: 1,
    filterServGoods: false,
  });
  const type = salePriceType(item, stores.commonStore.sellingPriceType);
  return Number(item.skuItem?.[`stdprice${type as 1}`] ?? item[`price${type as 1}`]);
}

function labelPrice(id: number) {
  const fields = { price: { print: 1 as const, prefix: '' } };
  const line = { ...sku, tenantSpuId: id, num: 1 };
  const size = { width: 40, high: 30, fields };
  const [text] = labelTexts([line], size, LanguageType.ZH, SESSION);
  return Number(/￥([\d.]+)/.exec(text)?.[1]);
}

test.each(WAYS)('a retail price changed by %s', async (_way, change, fields) => {
  const id = goods(fields);
  expect(find('dres_style', id, SESSION)).toMatchObject({ stdprice1: 100, stdprice2: 95 });
  await change(id);
  expect(find('dres_style', id, SESSION)).toMatchObject({ stdprice1: 200, stdprice2: 190 });
  expect([await tillPrice(id), labelPrice(id)]).toEqual([200, 200]);
  await setParameters({ default_stdprice: String(MEMBERS) });
  expect([await tillPrice(id), labelPrice(id)]).toEqual([190, 190]);
});

async function editSupplier(goodsId: number, suppId: number) {
  const store = new GoodsEditStore({ type: 'edit', goodsId });
  await store.load();
  store.prices.addPriceChangeObs();
  store.changeProperty('orgSuppId', suppId);
  await store.prices.settled();
  await store.saving.save();
  store.prices.removePriceChangeObs();
}

const SUPPLIER_WAYS: [string, (id: number, suppId: number) => unknown, object?][] = [
  ['the goods editor', editSupplier],
  ['the goods editor by colour and size', editSupplier, { priceBySku: 1 }],
  ['a change of many goods', changeSupplier],
  ['a change of many goods by colour and size', changeSupplier, { priceBySku: 1 }],
];

function changeSupplier(id: number, val: number) {
  const spuRange = { tenantSpuIds: String(id) };
  ask('vx-dres-branchSpu-updatePropByWhere', { spuRange, propName: 'suppId', val });
}

test.each(SUPPLIER_WAYS)(
  'prices by the supplier follow another one: %s',
  async (_way, change, fields) => {
    const id = goods(fields);
    const ratios = { stdprice1: 3, stdprice2: 2, priceIntegerMethod: 'round' };
    const { val: suppId } = ask('vx-mdm-saveSupplier', { name: `供应商${id}` });
    update('sc_org_supp', suppId, { calcPriceConfig: JSON.stringify(ratios) }, SESSION);
    await setParameters({ init_price_from_supp_purprice: '1' });
    await change(id, suppId);
    await setParameters({ init_price_from_supp_purprice: '0' });
    expect(find('dres_style', id, SESSION)).toMatchObject({
      suppId,
      stdprice1: 300,
      stdprice2: 200,
    });
    expect(await tillPrice(id)).toBe(300);
  },
);

test('a label says what the till takes for goods on special offer, or without a price of the usual type', async () => {
  await setParameters({ sales_special_stdprice: String(MEMBERS) });
  const special = goods({ special: 1 });
  expect([await tillPrice(special), labelPrice(special)]).toEqual([95, 95]);
  await setParameters({ default_stdprice: '3' });
  const plain = goods();
  expect([await tillPrice(plain), labelPrice(plain)]).toEqual([100, 100]);
});
