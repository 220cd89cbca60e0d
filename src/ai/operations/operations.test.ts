import '../../core/saving/watchChanges';
import { beforeEach, expect, test, vi } from 'vitest';
import type { NamedSku } from '../../../server/core/forms/form';
import { insert, records } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { messageApi } from '../../message/messageApi';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import { NetClient } from '../../net/NetClient';
import type { ReplenishRow } from '../../statistics/tags/SuggestedPurchase';
import { ReplenishmentType } from '../../statistics/tags/smartTagRule';
import { MoveGoodsSuggestStore } from './MoveGoodsSuggestStore';
import { OAMarketGoodsStore } from './OAMarketGoodsStore';
import { OperationRuleStore } from './OperationRuleStore';
import { OperationsSvc } from './OperationsSvc';
import { ReplenishmentSpuOrBackSpuStore } from './ReplenishmentSpuOrBackSpuStore';
import { SuggestionFeedStore } from './SuggestionFeedStore';
import { SuggestionHeadsStore } from './SuggestionHeadsStore';
import { SuggestionHead, suggestionKinds } from './suggestionKinds';
import { UnreadSuggestionsStore } from './UnreadSuggestionsStore';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const newest = <K extends Kind>(kind: K, count: number) => records(kind, {}, SESSION).slice(-count);

const stockOf = ({ tenantSpuId, colorId, sizeId }: NamedSku): number => {
  const key = [tenantSpuId, colorId, sizeId].join('_');
  return ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: [tenantSpuId] })[key]?.stockNum ?? 0;
};

async function suggested(type: 'backSpu' | 'replenishmentSpu') {
  const store = new ReplenishmentSpuOrBackSpuStore(type);
  await store.reload();
  return store;
}

beforeEach(async () => {
  await openTestShop();
});

test('one order for each supplier, in the numbers that the fields show, and then it isn’t proposed', async () => {
  const store = await suggested('replenishmentSpu');
  const { purchase } = store;
  const [first, second, third] = store.dataSource.filter(({ suppId }) => suppId);
  const suppliers = records('sc_org_supp', { flag: 1 }, SESSION);
  const others = suppliers.filter(({ id }) => id !== first.suppId);
  purchase.updatePurchaseAmount(first, 7);
  for (const [index, row] of [second, third].entries()) {
    purchase.toggle(row);
    purchase.changeSupplier(row, { id: others[index].id, name: others[index].name });
  }
  purchase.updatePurchaseAmount(second, 50);
  purchase.updatePurchaseAmount(second, 0);
  expect(purchase.numOf(second)).toBe(second.replenishNum);

  store.setSearchToken('no such goods');
  await store.reload();
  await purchase.savePurchaseOrder();
  expect(purchase.bills.map((bill) => t(purchase.titleOf(bill)))).toEqual(['采购单', '采购订单']);
  const orders = newest('purchaseOrder', 3);
  expect(orders.map(({ compId, totalNum }) => [compId, totalNum])).toEqual([
    [first.suppId, 7],
    [others[0].id, second.replenishNum],
    [others[1].id, third.replenishNum],
  ]);
  purchase.finish();
  expect([purchase.ticked.size, purchase.numOf(first)]).toEqual([0, first.replenishNum]);
  const after = await suggested('replenishmentSpu');
  const isFirst = (row: ReplenishRow) =>
    purchase.ticked.keyOf(row) === purchase.ticked.keyOf(first);
  expect(after.dataSource.some(isFirst)).toBe(false);
});

test('an empty list says where the bound is set, as long as the rule goes by it', async () => {
  const store = new ReplenishmentSpuOrBackSpuStore('replenishmentSpu');
  const rule = await OperationsSvc.strategy('replenishmentSpu');
  const strategy = vi.spyOn(OperationsSvc, 'strategy');
  const says = async (type: ReplenishmentType) => {
    strategy.mockResolvedValueOnce({ ...rule, replenishmentRule: { type } });
    await store.loadRule();
    return store.emptyText;
  };
  const nothing = '暂时没有需要补货的货品';
  expect(await says(ReplenishmentType.ByPlannedSales)).toBe(nothing);
  expect(await says(ReplenishmentType.BySkuWarning)).toBe(
    `${nothing}\n库存预警的“下限”在“编辑货品”里设置`,
  );
  strategy.mockRestore();
});

test('what was ticked before others ordered some of it is ordered as the list shows it now', async () => {
  const store = await suggested('replenishmentSpu');
  const row = store.dataSource.find(({ suppId, replenishNum = 0 }) => suppId && replenishNum > 1);
  if (!row) throw new Error('nothing to order');
  store.purchase.toggle(row);
  const other = await suggested('replenishmentSpu');
  other.purchase.updatePurchaseAmount(row, 1);
  await other.purchase.savePurchaseOrder();
  await store.reload();
  const [{ num }] = store.purchase.formData().jsonParam.details;
  expect(num).toBe((row.replenishNum ?? 0) - 1);
});

test.each([
  ['replenishmentSpu', 'savePurchaseOrder', 'purchaseOrder'],
  ['backSpu', 'saveReturnBill', 'purchase'],
] as const)('%s: two windows do the same once', async (type, save, kind) => {
  const [first, second] = [await suggested(type), await suggested(type)];
  const row = first.dataSource.find(({ suppId }) => suppId) as ReplenishRow;
  for (const { purchase } of [first, second]) purchase.toggle(row);
  await first.purchase[save]();
  const [bill] = newest(kind, 1);
  await expect(second.purchase[save]()).rejects.toThrow('建议已有变化');
  expect(newest(kind, 1)[0].id).toBe(bill.id);
  expect(second.purchase.ticked.size).toBe(0);
});

test('goods without a supplier are ordered once somebody has chosen one', async () => {
  const { purchase } = await suggested('replenishmentSpu');
  const row = { tenantSpuId: 1, colorId: 1, sizeId: 1, replenishNum: 2, suppId: 0 };
  purchase.toggle(row);
  expect(purchase.ticked.size).toBe(0);
  purchase.changeSupplier(row, { id: 5, name: '恒达' });
  purchase.toggle(row);
  expect(purchase.formData()).toMatchObject({
    fromIntelligentReplenishment: true,
    jsonParam: { details: [{ compId: 5, num: 2 }] },
  });
});

test('who may not see prices sends goods back for what they cost', async () => {
  await openTestShopAs('13800000009');
  const store = await suggested('backSpu');
  const [row] = store.dataSource;
  expect(row.purPrice).toBeUndefined();
  const before = stockOf(row);
  expect(() => store.purchase.updatePurchaseAmount(row, before + 1)).toThrow('超过本店库存');
  store.purchase.toggle(row);
  await store.purchase.saveReturnBill();
  expect(stockOf(row)).toBe(before - (row.returnNum as number));
  const [{ purPrice }] = records('dres_style', { id: row.tenantSpuId }, SESSION);
  const [bill] = newest('purchase', 1);
  expect(bill.totalMoney).toBe(-purPrice * (row.returnNum as number));
  expect((await suggested('backSpu')).dataSource).not.toContainEqual(row);
});

test('what rests here goes to the shop that sells it, and no more than there is', async () => {
  const store = new MoveGoodsSuggestStore();
  await store.reload();
  const [item] = store.dataSource;
  const [move] = store.moves;
  store.changeNum(move, item.stockNum + 1);
  expect(store.isTooMuch(item)).toBe(true);
  await expect(store.save()).rejects.toThrow('超过本店库存');
  store.changeNum(move, 0);
  expect([store.numOf(move), store.isTooMuch(item)]).toEqual([move.num, false]);
  const before = stockOf(item);
  await store.save();
  expect([store.ticked.size, stockOf(item)]).toEqual([0, before - move.num]);
  const [transfer] = newest('transfer', 1);
  expect([transfer.otherShopId, transfer.totalNum]).toEqual([move.shopId, move.num]);
  await store.reload();
  expect(store.dataSource.map(({ tenantSkuId }) => tenantSkuId)).not.toContain(item.tenantSkuId);
});

test('two windows send what rests here once', async () => {
  const [first, second] = [new MoveGoodsSuggestStore(), new MoveGoodsSuggestStore()];
  for (const store of [first, second]) {
    await store.reload();
    store.ticked.toggle(store.moves[0]);
  }
  const [item] = first.dataSource;
  await first.save();
  const left = stockOf(item);
  await expect(second.save()).rejects.toThrow('建议已有变化');
  expect([second.ticked.size, stockOf(item)]).toEqual([0, left]);
});

test('an offer takes what is ticked, or all that match, for as many days as the shop wants', async () => {
  const store = new OAMarketGoodsStore();
  expect(store.actDateRange).toBeUndefined();
  await Promise.all([store.loadRule(), store.reload()]);
  expect(await store.loadAllMatchedSpus()).toHaveLength(store.total);
  store.setSearchToken(String(store.dataSource[0].code));
  expect(await store.loadAllMatchedSpus()).toEqual([
    { tenantSpuId: store.dataSource[0].tenantSpuId, name: store.dataSource[0].name },
  ]);
  const { startDate, endDate } = store.actDateRange ?? {};
  expect((Date.parse(String(endDate)) - Date.parse(String(startDate))) / 86_400_000).toBe(6);
});

test('what was shown is read, and the numbers follow', async () => {
  const badge = new UnreadSuggestionsStore();
  stores.unreadSuggestions = badge;
  const feed = new SuggestionHeadsStore();
  await badge.load();
  const ofHead = (head: SuggestionHead) => feed.unread.filter(({ type }) => type === head);
  const goods = ofHead(SuggestionHead.SPU);
  const others = feed.unread.length - goods.length;
  expect(goods.length).toBe(4);
  expect(badge.count).toBe(feed.unread.length);
  const ofGoods = new SuggestionFeedStore(
    suggestionKinds.filter((kind) => /Spu$/.test(kind)).join(),
  );
  await ofGoods.reload();
  const post = vi.spyOn(NetClient, 'post');
  await ofGoods.markSeen();
  expect(post, 'one for all, and one for the new number').toHaveBeenCalledTimes(2);
  post.mockRestore();
  expect([badge.count, ofHead(SuggestionHead.SPU)]).toEqual([others, []]);

  const stopFollowing = ofGoods.follow();
  const message = { bizType: '5000', tagOne: 'moveSpu', userId: 101, readFlag: 0, title: '调货' };
  insert('message', message, SESSION);
  pushMessageCenter.handleMessage({ msgBean: { bizType: '5000' } });
  await vi.waitFor(() => expect(ofGoods.dataSource).toHaveLength(goods.length + 1));
  stopFollowing();
});

test('a server that is told of one message at a time hears of each', async () => {
  const feed = new SuggestionFeedStore(suggestionKinds.join());
  for (const title of ['补货', '退货']) {
    insert(
      'message',
      { bizType: '5000', tagOne: 'backSpu', userId: 101, readFlag: 0, title },
      SESSION,
    );
  }
  await feed.reload();
  const { updateUnreadMessageState } = messageApi;
  const markOne = vi.spyOn(messageApi, 'updateUnreadMessageState');
  markOne.mockImplementation(async (form = {}) => {
    await updateUnreadMessageState({ msgIds: 'msgIds' in form && Number(form.msgIds) });
    return { code: 0, data: undefined };
  });
  await feed.markSeen();
  markOne.mockRestore();
  await feed.reload();
  expect(feed.dataSource.filter(({ unread }) => unread)).toEqual([]);
});

test('days that can’t be are refused, and only what was changed is saved', async () => {
  const store = new OperationRuleStore('backSpu');
  await store.load();
  for (const wrong of [{ planSalesDays: 100 }, { salesWarningDays: 0 }, { actPreSetDays: 2.5 }]) {
    expect(() => store.change(wrong)).toThrow();
  }
  store.change({ salesWarningDays: 45, unsalableWarningDays: 50 });
  const saved = vi.spyOn(OperationsSvc, 'saveStrategy');
  await store.save();
  const jsonParam = { operationType: 'backSpu', salesWarningDays: 45 };
  expect(saved).toHaveBeenCalledWith({ jsonParam });
  expect(store.hasChanges).toBe(false);
  expect(stores.commonStore.businessParams.unsalable_warning_days).toBe('50');
  const again = new OperationRuleStore('marketSpu');
  await again.load();
  expect(again.rule).toMatchObject({ salesWarningDays: 45, unsalableWarningDays: 50 });
});
