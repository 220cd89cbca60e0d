import { beforeAll, expect, test } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { sessionOf } from '../../../server/everyForm';
import { loadRoleParams } from '../../core/parameters/parameterLoaders';
import { RoleParamKeys } from '../../core/parameters/RoleParamKeys';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { LineChanges } from '../lineCard/LineChanges';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import { enterTestShop, loadRights, openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

const [OWNER, CLERK] = ['13800000001', '13800000003'];

/** Two sizes of one style, and another style. */
let shirt: GoodsItem;
let largeShirt: GoodsItem;
let coat: GoodsItem;

beforeAll(async () => {
  await openTestShop();
  const all = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200 });
  const goods = all.filter(({ special, priceBySku, price1 }) => !special && !priceBySku && price1);
  const sizesOf = ({ spuID }: GoodsItem) => goods.filter((one) => one.spuID === spuID);
  [shirt, largeShirt] = sizesOf(goods.find((one) => sizesOf(one).length > 1) as GoodsItem);
  coat = goods.find(({ spuID }) => spuID !== shirt.spuID) as GoodsItem;
});

async function scan(store: SaleEditorStore, item: GoodsItem) {
  await store.addDetailItem(GoodsItem.copy(item));
}

async function pick(store: SaleEditorStore, item: GoodsItem) {
  store.stashDetailItem(GoodsItem.copy(item));
  await store.commitGoodsItemsAsync();
}

async function step(store: SaleEditorStore, ...steps: number[]) {
  const changes = new LineChanges(store.detailItems[0], store);
  for (const each of steps) await changes.changeNum((num) => num + each);
}

async function changeSize(store: SaleEditorStore) {
  const editor = new BillDetailEditorStore(store.detailItems[0], store);
  await editor.changeGoods(GoodsItem.copy(largeShirt), async () => true);
  await editor.save();
}

async function exchangeAndAdd(store: SaleEditorStore) {
  await changeSize(store);
  await scan(store, shirt);
}

type Deed = (store: SaleEditorStore) => Promise<unknown>;

test.each<[string, Deed, () => [num: number, price: number][]]>([
  ['a coat', (store) => scan(store, coat), () => [[1, coat.price1]]],
  ['one more shirt', (store) => scan(store, shirt), () => [[1, shirt.price1]]],
  ['one more from the list', (store) => pick(store, shirt), () => [[1, shirt.price1]]],
  ['a larger one', (store) => pick(store, largeShirt), () => [[1, largeShirt.price1]]],
  ['larger ones instead', changeSize, () => []],
  ['larger ones instead, and one of the former', exchangeAndAdd, () => [[1, shirt.price1]]],
  ['one shirt less, and no less after all', (store) => step(store, -1, 1), () => []],
])('who may give 10% goes on with a bill on which the owner gave 20%: %s', async (...row) => {
  const [, change, added] = row;
  const owner = await enterTestShop(OWNER);
  await setParameters({ sales_print_sizehead: '1' });
  await owner.addDetailItem(GoodsItem.copy(shirt), 2);
  owner.updateDiscount(0.8);
  const { data } = await owner.suspend();
  const clerk = await enterTestShop(CLERK);
  const role = Number(stores.userStore.user?.roleIds);
  saveParam('role', role, RoleParamKeys.SALES_MIN_DISCOUNT, '0.9', sessionOf(OWNER));
  await Promise.all([loadRoleParams(), loadRights()]);
  await clerk.loadEditor(await PendingBillSvc.load(data.val), 'pending');
  await change(clerk);
  const prices = clerk.detailItems.map(({ num, realPrice }) => [num, realPrice]);
  expect(prices).toHaveLength(1 + added().length);
  expect(prices).toEqual(expect.arrayContaining([[2, shirt.price1 * 0.8], ...added()]));
  await clerk.suspend();
  await clerk.preparePayment();
  await clerk.save();
});
