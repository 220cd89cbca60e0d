// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { BillType } from '../../bill/BillType';
import type { LoadedBill } from '../../bill/editor/LoadedBill';
import { GoodsAddStore } from '../../bill/goodsPicker/GoodsAddStore';
import { type ColorSizeItem, loadColorSizes } from '../../bill/grid/ColorSizeItem';
import { GroupGoodsSelectionStore } from '../../bill/grid/GroupGoodsSelectionStore';
import { settleDirectly } from '../../bill/paying/settle/settleDirectly';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { CheckApi } from './CheckApi';
import { CheckBillEditorStore } from './CheckBillEditorStore';
import { CheckEditorSession } from './CheckEditorSession';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';
import type { CheckScope } from './checkPlans';
import { incompleteLines } from './incompleteLines';
import { editableCheck, openCheckEditor } from './openCheckEditor';

const EVERYTHING: CheckScope = { suppIds: [], classIds: [], brandIds: [], seasonIds: [] };

let store: CheckBillEditorStore;
let goods: GoodsItem[];

beforeAll(async () => {
  await openTestShop();
  await setParameters({ inv_check_allownegative: '0' });
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 5 });
});

beforeEach(async () => {
  store = new CheckBillEditorStore();
  stores.checkEditorStore = store;
  const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  store.openPlan({ id, billNo, scope: EVERYTHING });
  await store.loadEditor(null);
});

const stockOf = ({ spuID, colorID, sizeID }: GoodsItem) =>
  total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
const process = () => ask('vx-rofa-dealCheckPlan', { id: store.planId });
const save = () => settleDirectly({ store, billType: store.billType, onSaved: () => undefined });

test('what is counted becomes the stock, none found included', async () => {
  const [shirt, other] = goods;
  const planId = store.planId as number;
  await store.addDetailItem(shirt, 7);
  store.stashDetailItem(other);
  const [picked] = store.unConfirmDetailsItems;
  runInAction(() => {
    picked.num = 0;
  });
  await store.commitGoodsItems();
  await store.loadStock();
  const saved = await save();
  expect(saved?.data).toMatchObject({ totalNum: 7, billStatus: '有盈亏' });
  expect(store.details.size).toBe(0);
  ask('vx-rofa-dealCheckPlan', { id: planId });
  expect([stockOf(shirt), stockOf(other)]).toEqual([7, 0]);
  store.openPlan({ id: planId, billNo: '', scope: EVERYTHING });
  await store.loadCheckedBill();
  expect(store.checkedBillSpuDetails).toHaveLength(2);
  expect([store.countedOf(shirt.key), store.countedOf(other.key)]).toEqual([7, 0]);
});

test.each([
  ['is added', false, 11],
  ['takes its place where somebody says so', true, 6],
])('what is counted of a style once more %s', async (_case, corrects, total) => {
  const [shirt, other] = goods;
  await store.addDetailItem(shirt, 5);
  await store.addDetailItem(other, 2);
  for (const line of store.detailItems) line.rem = '二楼';
  const grid = new GroupGoodsSelectionStore(store.newStyle(shirt), store);
  await grid.load();
  grid.toggleColorItem(grid.colors.find(({ ID }) => ID === shirt.colorID) as ColorSizeItem);
  const size = grid.sizes.find(({ ID }) => ID === shirt.sizeID);
  await grid.updateDetailItems(6, size);
  if (corrects) grid.correctLines();
  await grid.commit();
  expect(store.detailItems.map(({ num }) => num).sort()).toEqual([total, 2].sort());
  expect(store.detailItems.map(({ rem }) => rem)).toEqual(['二楼', '二楼']);
});

test('what is scanned beside the fields that correct a count is counted, too', async () => {
  const [shirt] = goods;
  const { colors, sizes } = await loadColorSizes(shirt);
  const [first, second] = sizes.map(({ ID: sizeID }) =>
    GoodsItem.copy(shirt, { colorID: colors[0].ID, sizeID }),
  );
  await store.addDetailItem(first, 5);
  const grid = new GroupGoodsSelectionStore(store.newStyle(shirt), store);
  await grid.load();
  grid.addObs();
  grid.correctLines();
  grid.toggleColorItem(grid.colors[0]);
  await grid.updateDetailItems(4, grid.sizes[0]);
  for (const scanned of [first, second, second]) await store.addDetailItem(scanned);
  await grid.commit();
  grid.removeObs();
  expect(store.detailItems.map(({ num }) => num)).toEqual([5, 2]);
});

test('the first count after a start knows whether there can be less than none', () => {
  expect(store.enableNegativeGoods).toBe(false);
});

test.each([
  ['what is sold while other goods are counted isn’t too much afterwards', 10, false],
  ['what somebody writes off meanwhile isn’t missing once more', 8, true],
])('%s', async (_reason, counted, isCorrected) => {
  const [shirt] = goods;
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const pieces = (commitNum: number) => [{ tenantSpuId, colorId, sizeId, commitNum }];
  ask('vx-dres-adjustInv', { billDetails: pieces(10) });
  await store.addDetailItem(shirt, counted);
  await store.loadStock();
  if (isCorrected) ask('vx-dres-adjustInv', { billDetails: pieces(8) });
  else ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails: pieces(2) });
  await store.renewStock(isCorrected ? tenantSpuId : undefined);
  expect(store.differenceOf(store.detailItems[0])).toBe(0);
  await save();
  process();
  expect(stockOf(shirt)).toBe(8);
});

/** Counts goods on the page of their style. Gives how that ends. */
async function typeCount(shirt: GoodsItem, num: number) {
  const grid = new GroupGoodsSelectionStore(store.newStyle(shirt), store);
  grid.addObs();
  await grid.load();
  grid.toggleColorItem(grid.colors.find(({ ID }) => ID === shirt.colorID) as ColorSizeItem);
  const size = grid.sizes.find(({ ID }) => ID === shirt.sizeID);
  await grid.updateDetailItems(num, size);
  return async () => {
    await grid.commit();
    grid.removeObs();
  };
}

/** The same in the list of all colours and sizes. */
async function pickCount(shirt: GoodsItem, num: number) {
  const picker = new GoodsAddStore(BillType.CHECK, { goodsSelectionMode: 'SKU' }, store);
  await picker.open();
  await vi.waitFor(() => expect(picker.stockOf(shirt)).toBeDefined());
  await picker.toggle(shirt);
  await picker.changeNum(shirt, num);
  return () => picker.commit();
}

test.each([
  ['sold while its style is typed isn’t too much', typeCount, 10, false],
  ['sold while goods are picked isn’t too much', pickCount, 10, false],
  ['written off while its style is typed isn’t missing', typeCount, 8, true],
  ['written off while goods are picked isn’t missing', pickCount, 8, true],
])('what is %s afterwards', async (_reason, count, num, isCorrected) => {
  const [shirt] = goods;
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const pieces = (commitNum: number) => [{ tenantSpuId, colorId, sizeId, commitNum }];
  ask('vx-dres-adjustInv', { billDetails: pieces(10) });
  const commit = await count(shirt, num);
  if (isCorrected) ask('vx-dres-adjustInv', { billDetails: pieces(8) });
  else ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails: pieces(2) });
  const spuId = isCorrected ? tenantSpuId : undefined;
  EventBus.emit(EventTypes.REFRESH_GOODS_INV, { spuId });
  await store.renewStock(spuId);
  await commit();
  await store.loadStock();
  expect(store.differenceOf(store.detailItems[0])).toBe(0);
  await save();
  process();
  expect(stockOf(shirt)).toBe(8);
});

test.each([
  ['for a whole plan', 0, '全部盘点'],
  ['of what is at hand', 5, '部分盘点'],
])('a count %s is saved without a question', async (_reason, checkType, scope) => {
  const { val: planId } = ask('vx-rofa-saveCheckPlan', { checkType, rem: scope });
  const plan = new CheckPlanDetailStore(planId);
  await plan.reload();
  const navigate = vi.fn();
  const navigation = { navigate, isFocused: () => true, getState: () => ({ routes: [] }) };
  openCheckEditor(navigation as never, plan);
  store.openPlan(navigate.mock.lastCall?.[1].plan);
  await store.addDetailItem(goods[3], 2);
  const editor = new CheckEditorSession(navigation as never, { key: 'a', params: {} } as never);
  const open = vi.spyOn(editor, 'openPayment').mockResolvedValue();
  const questions = vi.spyOn(AppAlert, 'alert');
  await editor.save();
  expect(open).toHaveBeenCalledOnce();
  expect(questions).not.toHaveBeenCalled();
  questions.mockRestore();

  const saved = await save();
  expect(saved?.data.billDesc).toBe(scope);
  const listed = (clearOutFlag: number): { planId: number }[] =>
    ask('vx-rofa-checkBill-list', { clearOutFlag }).rows;
  const isListed = [0, 1].map((flag) => listed(flag).some((bill) => bill.planId === planId));
  expect(isListed).toEqual([checkType === 5, checkType === 0]);
});

test.each([
  ['was wrong then', '改正当时的数字', 3],
  ['is that of now', '刚才重新数过', 4],
])(
  'a piece was sold since 40 were counted for 4: the new number %s',
  async (_case, answer, left) => {
    const shirt = goods[4];
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
    ask('vx-dres-adjustInv', {
      billDetails: [{ tenantSpuId, colorId, sizeId, commitNum: 4 }],
    });
    const { planId } = store;
    await store.addDetailItem(shirt, 40);
    await save();
    const [{ id }] = ask('vx-rofa-checkBill-list', { planId }).rows;
    ask('vx-rofa-dealCheckPlan', { id: planId });
    const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 1 }];
    ask('vx-rofa-saveTransfersBill', { otherShopId: 12, billDetails });
    ask('vx-rofa-rollBackCheckPlan', { id: planId });

    await store.loadEditor(editableCheck(ask('vx-rofa-fetchCheckBillDetail', { id })), 'edit');
    runInAction(() => {
      store.detailItems[0].num = 4;
    });
    const navigation = { isFocused: () => true, getState: () => ({ routes: [] }) };
    const editor = new CheckEditorSession(navigation as never, { key: 'a', params: {} } as never);
    vi.spyOn(editor, 'openPayment').mockResolvedValue();
    const alert = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
      buttons?.find(({ text }) => text === answer)?.onPress?.();
    });
    await editor.save();
    await editor.save();
    expect(alert).toHaveBeenCalledOnce();
    alert.mockRestore();
    await save();
    ask('vx-rofa-dealCheckPlan', { id: planId });
    expect(stockOf(shirt)).toBe(left);
  },
);

test('a plan isn’t processed with counts that nobody saw', async () => {
  const [shirt] = goods;
  const planId = store.planId as number;
  const before = stockOf(shirt);
  const plan = new CheckPlanDetailStore(planId);
  await plan.reload();
  await store.addDetailItem(shirt, before + 4);
  await store.loadStock();
  await save();
  await expect(plan.deal(plan.seen, '')).rejects.toThrow('最新内容');
  expect([stockOf(shirt), plan.dataSource.length]).toEqual([before, 1]);
  await plan.deal(plan.seen, '');
  expect(stockOf(shirt)).toBe(before + 4);
});

test('who gets no answer to a step reads that it was taken, and isn’t led to the one back', async () => {
  const [shirt] = goods;
  await store.addDetailItem(shirt, 8);
  const plan = new CheckPlanDetailStore(store.planId as number);
  await save();
  await plan.reload();
  const deal = CheckApi.dealCheckPlan;
  vi.spyOn(CheckApi, 'dealCheckPlan').mockImplementationOnce(async (form) => {
    await deal(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  const renewLists = vi.fn();
  EventBus.on(EventTypes.SYNC_CHECK_PLAN_LIST, renewLists);
  await expect(plan.deal(plan.seen, '')).rejects.toThrow(/^上次提交的内容已保存成功/);
  expect(stockOf(shirt)).toBe(8);
  expect(renewLists).toHaveBeenCalledOnce();
});

test('who gets no answer to a step that somebody took back at once reads that, and can take it again', async () => {
  const [shirt] = goods;
  const before = stockOf(shirt);
  await store.addDetailItem(shirt, before + 3);
  const id = store.planId as number;
  await save();
  const plan = new CheckPlanDetailStore(id);
  await plan.reload();
  const deal = CheckApi.dealCheckPlan;
  vi.spyOn(CheckApi, 'dealCheckPlan').mockImplementationOnce(async (form) => {
    await deal(form);
    const other = new CheckPlanDetailStore(id);
    await other.reload();
    const { ver } = other.checkBasicInfo;
    ask('vx-rofa-rollBackCheckPlan', { id, ver, hashKey: 'taken back' });
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(plan.deal(plan.seen, '')).rejects.toThrow('已被作废、撤销或停用');
  expect(stockOf(shirt)).toBe(before);
  await plan.reload();
  await plan.deal(plan.seen, '');
  expect(stockOf(shirt)).toBe(before + 3);
});

test('without the answer to its save a bill is counted once', async () => {
  const [, , shirt] = goods;
  await store.addDetailItem(shirt, 4);
  const send = CheckApi.saveCheckBill;
  vi.spyOn(CheckApi, 'saveCheckBill').mockImplementationOnce(async (form) => {
    await send(form);
    throw new KZError(NetErrorType.TimeOut, '超时');
  });
  await expect(store.save()).rejects.toThrow();
  // Whoever starts the application again and counts something finds it.
  const { planId } = store;
  const begin = async () => (await new CheckBillEditorStore().beginQuickCheck()).val;
  expect(await begin()).toBe(planId);
  expect((await save())?.data.billNo).toMatch(/^PC/);
  expect(await begin()).not.toBe(planId);
  process();
  expect(stockOf(shirt)).toBe(4);
});

test('a draft comes back with its plan, an edited bill with the stock of its day', async () => {
  const [shirt] = goods;
  await store.addDetailItem(shirt, 3);
  await store.cacheFormData();
  const restarted = new CheckBillEditorStore();
  restarted.openPlan({ id: 1, billNo: '', scope: EVERYTHING });
  expect(await restarted.loadFormCacheData()).toBeUndefined();
  restarted.openPlan({ id: store.planId as number, billNo: '', scope: EVERYTHING });
  await restarted.loadDraft((await restarted.loadFormCacheData()) as LoadedBill);
  expect(restarted.detailItems).toMatchObject([{ num: 3, goodsItem: { key: shirt.key } }]);

  const before = stockOf(shirt);
  const { val: id } = (await store.save()).data;
  ask('vx-dres-adjustInv', {
    billDetails: [
      { tenantSpuId: shirt.spuID, colorId: shirt.colorID, sizeId: shirt.sizeID, commitNum: 50 },
    ],
  });
  store.reset();
  await store.loadEditor(editableCheck(ask('vx-rofa-fetchCheckBillDetail', { id })), 'edit');
  await store.loadStock();
  const [line] = store.detailItems;
  expect(store.stockOf(line)).toBe(before);
  runInAction(() => {
    line.num = 49;
  });
  expect(store.differenceOf(line)).toBe(-1);
});

test('what is sold while a count lies in a draft isn’t missing from it', async () => {
  const [shirt] = goods;
  const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
  const adjust = (commitNum: number) =>
    ask('vx-dres-adjustInv', { billDetails: [{ tenantSpuId, colorId, sizeId, commitNum }] });
  adjust(10);
  await store.addDetailItem(shirt, 9);
  await store.loadStock();
  await store.cacheFormData();
  const sold = { tenantSpuId, colorId, sizeId, num: 4, price: 1, realPrice: 1, money: 4 };
  const [{ id: accountId }] = stores.accountsStore.availableAccounts;
  ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'meanwhile', totalMoney: 4 },
    details: [sold],
    payways: [{ typeId: 1, accountId, money: 4, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  const restarted = new CheckBillEditorStore();
  restarted.openPlan({ id: store.planId as number, billNo: '', scope: EVERYTHING });
  await restarted.loadDraft((await restarted.loadFormCacheData()) as LoadedBill);
  await restarted.loadStock();
  await restarted.save();
  process();
  expect(stockOf(shirt)).toBe(5);
});

test('a count whose plan was processed meanwhile goes into a new one', async () => {
  const [shirt] = goods;
  const ended = store.planId;
  await store.addDetailItem(shirt, 6);
  process();
  await expect(store.save()).rejects.toThrow('已处理');
  await store.keepDraft();

  // The application ends here, and he begins a new count.
  const restarted = new CheckBillEditorStore();
  restarted.openPlan({ id: 1, billNo: '', scope: { ...EVERYTHING, brandIds: ['3'] } });
  expect(await restarted.loadDrafts()).toEqual([]);
  const { val: next } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  restarted.openPlan({ id: next, billNo: '', scope: EVERYTHING });
  const [{ question, formCacheData }] = await restarted.loadDrafts();
  expect(question).toMatch(/盘点计划PD\d+已处理，您在其中还有未保存的盘点（1行）/);
  await restarted.loadDraft(formCacheData as never);
  expect(restarted.formData()).toMatchObject({ planId: next, details: [{ num: 6 }] });

  await store.goOnAsNew();
  expect(store.planId).not.toBe(ended);
  expect((await save())?.data.totalNum).toBe(6);
});

test('a scanned piece is on the bill before its stock is known, and stays without it', async () => {
  const [shirt] = goods;
  const read = vi.spyOn(GoodsApi, 'fetchGoodsInventory').mockRejectedValue(new Error('offline'));
  await store.asyncAddDetailItem(shirt);
  await store.loadStock();
  read.mockRestore();
  const [line] = store.detailItems;
  expect([line.num, store.stockOf(line)]).toEqual([1, undefined]);
  await store.loadStock();
  expect(store.stockOf(line)).toBe(stockOf(shirt));
});

test.each<[string, Partial<CheckScope>, Partial<GoodsItem>, boolean]>([
  ['no list takes everything', {}, {}, true],
  ['its supplier is listed', { suppIds: ['7'] }, { suppId: 7 }, true],
  ['goods without a supplier', { suppIds: ['7'] }, { suppId: 0 }, false],
  ['those without one are listed', { suppIds: ['0'] }, { suppId: undefined }, true],
  ['another brand', { brandIds: ['3'] }, { brandId: 4 }, false],
  ['another season', { seasonIds: ['3'] }, { seasonId: 4 }, false],
  ['one list of two fits', { classIds: ['1'], brandIds: ['3'] }, { classId: 1, brandId: 4 }, false],
])('%s', async (_reason, scope, fields, isTaken) => {
  store.openPlan({ id: 1, billNo: '', scope: { ...EVERYTHING, ...scope } });
  const add = async () => store.addDetailItem(GoodsItem.copy(goods[0], fields));
  if (isTaken) await add();
  else await expect(add()).rejects.toThrow('不在盘点计划内');
  expect(store.details.size).toBe(isTaken ? 1 : 0);
});

const A = { spuCode: 'A', colorId: 1, sizeId: 1 };
const B = { spuCode: 'B', colorId: 1, sizeId: 0 };
const ADVICE = '缺失\n1.请前往[系统维护->重新加载全部数据]\n2.移除对应款号后重新添加';

test.each([
  ['complete lines', [A, A], 'SKU', true, ''],
  ['lines by their rows', [A, B, A, B], 'SKU', true, `第2行款号B、第4行款号B颜色尺码${ADVICE}`],
  ['two lines of a style by its row', [A, B, A, B], 'SPU', true, `第2行款号B颜色尺码${ADVICE}`],
  ['outside the clothing trade there is no size', [A, B], 'SKU', false, ''],
  ['but a specification', [{ ...B, colorId: 0 }], 'SKU', false, `第1行款号B规格${ADVICE}`],
] as const)('refused are %s', (_reason, lines, mode, isClothesIndustry, message) => {
  expect(incompleteLines([...lines], { mode, isClothesIndustry })).toBe(message);
});

test.each([
  ['others, which lie elsewhere', true, 9],
  ['the same, counted anew', false, 5],
])('goods that were counted today are counted again: %s', async (_case, areOthers, left) => {
  const [shirt] = goods;
  const process = () => ask('vx-rofa-dealCheckPlan', { id: store.planId });
  await store.addDetailItem(shirt, 4);
  await store.loadStock();
  await save();
  process();
  const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  store.openPlan({ id, billNo, scope: EVERYTHING });
  await store.addDetailItem(shirt, 5);
  await store.loadStock();
  const found = await store.findCountedElsewhere();
  expect(found.map(([, num]) => num)).toEqual([4]);
  store.countElsewhere(found, areOthers);
  expect(await store.findCountedElsewhere()).toEqual([]);
  await save();
  process();
  expect(stockOf(shirt)).toBe(left);
});

test('a piece that turns up the morning after a count comes to the others; who finds all of them isn’t asked', async () => {
  const [found, whole] = goods.slice(2);
  const countBoth = async (...nums: number[]) => {
    await store.addDetailItem(found, nums[0]);
    await store.addDetailItem(whole, nums[1]);
    await store.loadStock();
    store.countElsewhere(await store.findCountedElsewhere(), true);
    const { planId: id } = store;
    await save();
    ask('vx-rofa-dealCheckPlan', { id });
  };
  await countBoth(4, 4);
  const before = [found, whole].map(stockOf);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  try {
    const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
    store.openPlan({ id, billNo, scope: EVERYTHING });
    await countBoth(1, before[1]);
  } finally {
    vi.useRealTimers();
  }
  expect([found, whole].map(stockOf)).toEqual([before[0] + 1, before[1]]);
});

test('who counts a delivery that came after the last count has the pieces of then besides', async () => {
  const [shirt] = goods;
  const count = async (num: number, areOthers: boolean) => {
    const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
    store.openPlan({ id, billNo, scope: EVERYTHING });
    await store.addDetailItem(shirt, num);
    await store.loadStock();
    store.countElsewhere(await store.findCountedElsewhere(), areOthers);
    await save();
    ask('vx-rofa-dealCheckPlan', { id });
  };
  await count(4, false);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
  try {
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = shirt;
    const line = { tenantSpuId, colorId, sizeId, num: 20, price: 0, realPrice: 0, money: 0 };
    const { val: compId } = ask('vx-mdm-saveSupplier', { org: { name: '送货' } });
    const main = { hashKey: 'delivery', shopId: stores.commonStore.shopId, compId, totalMoney: 0 };
    ask('vx-rofa-savePurchaseBill', { isPend: 0, main, details: [line], payways: [], fin: {} });
    await count(19, true);
  } finally {
    vi.useRealTimers();
  }
  expect(stockOf(shirt)).toBe(4 + 19);
});
