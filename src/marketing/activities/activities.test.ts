import '../../core/saving/watchChanges';
import dayjs from 'dayjs';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { update } from '../../../server/core/records/record';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { refuseWhileEditedBeside, registerUnsavedPage } from '../../duo/DuoContextDraft';
import { navigationRef } from '../../navigation/navigationRef';
import { NetClient } from '../../net/NetClient';
import { TLDiscountActEditStore } from '../discounts/TLDiscountActEditStore';
import { ActivityApi, SpuRange } from './ActivityApi';
import type { ActivityEditStore, ActivityOpening } from './ActivityEditStore';
import { ActivityListStore } from './ActivityListStore';
import { type ActivityKind, activityKinds, isOurs } from './activityKinds';
import type { ActivityRule } from './activityRule';
import { BuyXFreeYActEditStore } from './BuyXFreeYActEditStore';
import { CommonActEditStore } from './CommonActEditStore';
import { CountLimitActEditStore } from './CountLimitActEditStore';
import { FullReductionEditStore } from './FullReductionEditStore';
import { PlanGoodsListStore } from './PlanGoodsListStore';

type Store = new (opening?: ActivityOpening) => ActivityEditStore;

let sale: Awaited<ReturnType<typeof openTestShop>>;
let goods: GoodsItem[];

beforeAll(async () => {
  sale = await openTestShop();
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  goods = [...new Map(found.map((item) => [item.spuID, item])).values()];
  // The promotion of the demonstration shop has some of the goods.
  for (const { id } of ask('vx-act-timeLimitDiscountAct-list', { groupFlag: 1 }).rows) {
    await ActivityApi.end({ jsonParam: { id } });
  }
});
beforeEach(endAll);

async function listed(kind: ActivityKind = activityKinds.fullReduction) {
  const list = new ActivityListStore(kind);
  await list.reload();
  return list.dataSource;
}

async function endAll() {
  for (const kind of Object.values(activityKinds)) {
    for (const { id } of await listed(kind)) await ActivityApi.end({ jsonParam: { id } });
  }
}

function fill(store: ActivityEditStore, steps: string[][], type: Partial<ActivityRule> = {}) {
  store.setName('开业活动');
  store.setDay('startDate', new Date());
  store.setDay('endDate', dayjs().add(3, 'day').toDate());
  store.setSpuRange(SpuRange.all);
  store.setRuleType({ isLadder: false, ...type });
  for (const [index, [num, value]] of steps.entries()) {
    if (index) store.addStep();
    store.ruleItems[index].type('num', num);
    store.ruleItems[index].type('value', value);
  }
}

/** What a sale of pieces at these prices costs. */
async function due(prices: number[]) {
  sale.reset();
  await sale.promotions.load('fullReduction');
  await sale.promotions.load('countLimit');
  await sale.promotions.load('buyXFreeY');
  await sale.promotions.load('common');
  for (const [index, price] of prices.entries()) {
    await sale.addDetailItem(GoodsItem.copy(goods[index], { price1: price }), 1);
  }
  await sale.promotions.match();
  return sale.totalMoney;
}

const ladder = { isLadder: true };

test('an activity that was being made when the application ended is there again, with its goods', async () => {
  const first = new CountLimitActEditStore();
  expect(await first.draft.open()).toBe(false);
  fill(first, [['3', '100']]);
  const chosen = goods.slice(0, 2).map(({ spuID, name }) => ({ tenantSpuId: spuID, name }));
  first.chooseGoods(chosen);
  first.draft.close(false);
  const again = new CountLimitActEditStore();
  expect(await again.draft.open()).toBe(true);
  expect(again.spus).toEqual(first.spus);
  await again.commit();
  expect(await listed(activityKinds.countPrice)).toMatchObject([{ actName: '开业活动' }]);
});

test('several pieces for a price are read by an id beside the form, a full reduction by one in it', async () => {
  const post = vi.spyOn(NetClient, 'post');
  for (const [kind, Editor] of [
    ['countPrice', CountLimitActEditStore],
    ['fullReduction', FullReductionEditStore],
  ] as const) {
    const store = new Editor();
    fill(store, [['100', '10']]);
    await store.commit();
    const [{ id }] = await listed(activityKinds[kind]);
    expect(await activityKinds[kind].load(id)).toMatchObject({ id, spuRange: SpuRange.all });
    const form = kind === 'countPrice' ? { id } : { jsonParam: { id, incSpus: 1 } };
    expect(post.mock.lastCall?.[1]).toEqual({ apiKey: 'vx-act-getById', ...form });
    await endAll();
  }
  post.mockRestore();
});

test.each<[string, Store, Partial<ActivityRule>, string[][], number[], number]>([
  [
    '满额阶梯',
    FullReductionEditStore,
    ladder,
    [
      ['200', '30'],
      ['400', '80'],
    ],
    [320, 100],
    340,
  ],
  ['每满减', FullReductionEditStore, {}, [['100', '10']], [250], 230],
  [
    '打折',
    FullReductionEditStore,
    { ...ladder, perform: 'discount' },
    [['200', '8.5']],
    [200],
    170,
  ],
  ['3件240', CountLimitActEditStore, {}, [['3', '240']], [100, 90, 80], 240],
  [
    '任选阶梯',
    CountLimitActEditStore,
    ladder,
    [
      ['2', '150'],
      ['3', '200.5'],
    ],
    [100, 90, 80],
    200.5,
  ],
  ['买2送1', BuyXFreeYActEditStore, {}, [['2', '1']], [100, 90, 80], 190],
  [
    '买送阶梯',
    BuyXFreeYActEditStore,
    ladder,
    [
      ['1', '1'],
      ['3', '2'],
    ],
    [100, 90],
    100,
  ],
  ['第2件5折', CommonActEditStore, {}, [['2', '5']], [100, 90, 80], 225],
  [
    '第N件阶梯',
    CommonActEditStore,
    ladder,
    [
      ['2', '8'],
      ['3', '5'],
    ],
    [100, 90, 80],
    212,
  ],
])(
  '%s: as typed, at the till, and opened again',
  async (_name, Store, type, steps, prices, money) => {
    const store = new Store();
    fill(store, steps, type);
    await store.commit();
    expect(await due(prices)).toBe(money);

    const [{ id }] = await listed(store.kind);
    const again = new Store({ actId: id, type: 'query' });
    expect([again.canEdit, again.isChangeable]).toEqual([false, false]);
    await again.edit();
    expect(again.rule).toEqual(store.rule);
    expect(again.hasChanges).toBe(false);
    again.setName('改名');
    await again.commit();
    expect(await due(prices)).toBe(money);
    expect(await listed(store.kind)).toHaveLength(1);
  },
);

/** One repeated rule, steps, and what three pieces of 100 cost by the one and the other. */
test.each<[string, Store, string[], string[][], number, number]>([
  [
    'full reduction',
    FullReductionEditStore,
    ['100', '10'],
    [
      ['200', '20'],
      ['300', '50'],
    ],
    270,
    250,
  ],
  [
    'pieces for a price',
    CountLimitActEditStore,
    ['3', '240'],
    [
      ['2', '150'],
      ['3', '200'],
    ],
    240,
    200,
  ],
  ['free pieces', BuyXFreeYActEditStore, ['2', '1'], [['1', '2']], 200, 100],
  [
    'cheaper pieces',
    CommonActEditStore,
    ['2', '5'],
    [
      ['2', '8'],
      ['3', '5'],
    ],
    250,
    230,
  ],
])(
  'a %s changes from one repeated rule to steps and back, and the till with it',
  async (_name, Store, rule, steps, repeated, stepped) => {
    const first = new Store();
    fill(first, [rule]);
    await first.commit();
    for (const [isLadder, money] of [
      [false, repeated],
      [true, stepped],
      [false, repeated],
    ] as const) {
      const [{ id }] = await listed(first.kind);
      const store = new Store({ actId: id, type: 'query' });
      await store.edit();
      fill(store, isLadder ? steps : [rule], { isLadder });
      await store.commit();
      const again = new Store({ actId: id, type: 'query' });
      await again.loadDetails();
      expect([again.rule, await due([100, 100, 100])]).toEqual([store.rule, money]);
    }
  },
);

test('a new full reduction begins with steps, for chosen goods as for all', () => {
  const spus = [{ tenantSpuId: goods[0].spuID, name: goods[0].name }];
  const opened = [{}, { spus }].map((opening) => new FullReductionEditStore(opening));
  expect(opened.map(({ isLadder, spuRange }) => [isLadder, spuRange])).toEqual([
    [true, SpuRange.all],
    [true, SpuRange.part],
  ]);
});

test('an offer for all goods hears which of them another one has', async () => {
  const rival = new CountLimitActEditStore();
  fill(rival, [['2', '50']]);
  const [{ spuID, name }] = goods;
  rival.chooseGoods([{ tenantSpuId: spuID, name }]);
  await rival.commit();
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  await store.findConflicts();
  expect(store.clash).toBe('currentTimeGoodsHasConflict');
  expect(await store.namesInTheWay()).toEqual([`货品：${name}`, `营销活动：${rival.actName}`]);
});

test('an offer that begins with days hears of another one at once, and of all that it lacks', async () => {
  const first = new FullReductionEditStore();
  fill(first, [['100', '10']]);
  await first.commit();
  const days = { startDate: new Date(), endDate: dayjs().add(1, 'day').toDate() };
  const store = new FullReductionEditStore({ actDateRange: days });
  const hear = vi.fn();
  const stop = store.watchConflicts(hear, hear);
  await vi.waitFor(() => expect(hear).toHaveBeenCalledWith());
  stop();
  const empty = new CountLimitActEditStore();
  await expect(empty.commit()).rejects.toThrow();
  const missing = ['actName', 'startDate', 'endDate', 'goods'];
  expect([empty.showsMissing, Object.keys(empty.missing)]).toEqual([true, missing]);
});

test('a search for other offers that is answered after the save finds this one, and nobody hears of it', async () => {
  const store = new CountLimitActEditStore();
  fill(store, [['2', '50']]);
  const { spuID, name } = goods[goods.length - 1];
  store.chooseGoods([{ tenantSpuId: spuID, name }]);
  let answer: (found: never) => void = () => undefined;
  const late = new Promise<never>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(ActivityApi, 'fetchActConflictSpu').mockReturnValueOnce(late);
  const hear = vi.fn();
  const stop = store.watchConflicts(hear, hear);
  await store.commit();
  answer({ data: { rows: [Number(spuID)] } } as never);
  await new Promise(setImmediate);
  stop();
  expect(hear).not.toHaveBeenCalled();
});

test('a lost answer leaves one activity, also when its rule changes meanwhile', async () => {
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  const { save } = activityKinds.fullReduction;
  vi.spyOn(activityKinds.fullReduction, 'save').mockImplementationOnce(async (form) => {
    await save(form);
    throw new Error('网络异常');
  });
  await expect(store.commit()).rejects.toThrow('网络异常');
  expect(store.hasChanges).toBe(true);
  store.ruleItems[0].type('value', '20');
  await store.commit();
  expect([await due([100]), (await listed()).length]).toEqual([80, 1]);
});

test('two people change an activity, and neither types anew', async () => {
  const first = new FullReductionEditStore();
  fill(first, [['100', '10']]);
  await first.commit();
  const [{ id }] = await listed();
  const open = async () => {
    const store = new FullReductionEditStore({ actId: id, type: 'update' });
    await store.loadDetails();
    return store;
  };
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  const [own, colleague] = [await open(), await open()];
  colleague.ruleItems[0].type('value', '20');
  await colleague.commit();
  own.setName('周末活动');
  await own.commit();
  const now = await open();
  expect([now.actName, now.rule.steps[0].value]).toEqual(['周末活动', '20']);
  expect(alert).toHaveBeenCalledWith('提示', expect.stringContaining('活动规则'));
  // What is typed while the page is renewed stays, too.
  const renewed = now.loadDetails();
  now.setName('年末活动');
  await renewed;
  expect(now.actName).toBe('年末活动');
});

test('a full reduction is for all goods only once the last of its own is taken out', () => {
  const store = new FullReductionEditStore();
  const { exceptSpecial, part, all } = SpuRange;
  store.setSpuRange(exceptSpecial);
  store.chooseGoods([]);
  expect(store.spuRange).toBe(exceptSpecial);
  store.takeAllMatching({ flag: 1 });
  store.chooseGoods([]);
  expect([store.spuRange, store.spuRangeParam]).toEqual([part, { flag: 1 }]);
  store.chooseGoods([{ tenantSpuId: goods[0].spuID, name: '' }]);
  store.chooseGoods([]);
  expect(store.spuRange).toBe(all);
});

test('filter, list and range end each other; goods are added to a running offer', async () => {
  const store = new BuyXFreeYActEditStore();
  fill(store, [['1', '1']]);
  store.takeAllMatching({ flag: 1, tenantSpuIds: goods[0].spuID });
  expect(store.formData().jsonParam).toMatchObject({ spuRange: SpuRange.part });
  store.setSpuRange(SpuRange.all);
  expect(store.formData()).not.toHaveProperty('spuRangeParam');
  // Who ticks none in the picker leaves it to all of them.
  store.chooseGoods([]);
  expect(store.formData().jsonParam).toMatchObject({ spuRange: SpuRange.all });
  store.takeAllMatching({ flag: 1, tenantSpuIds: goods[0].spuID });
  await store.commit();
  const [{ id }] = await listed(store.kind);

  const running = new BuyXFreeYActEditStore({ actId: id, type: 'query' });
  await running.loadDetails();
  expect([running.spus.length, running.takesGoods]).toEqual([1, true]);
  const picked = goods.slice(0, 2).map(({ spuID, name }) => ({ tenantSpuId: spuID, name }));
  vi.spyOn(activityKinds.buyXFreeY, 'save').mockRejectedValueOnce(new Error('拒绝'));
  await expect(running.addGoods(picked)).rejects.toThrow('拒绝');
  expect(running.spus).toHaveLength(1);
  await running.addGoods(picked);
  const shown = new PlanGoodsListStore([], id);
  await shown.reload();
  expect(shown.dataSource).toHaveLength(2);

  const other = new CountLimitActEditStore();
  fill(other, [['2', '50']]);
  other.chooseGoods(picked);
  await other.findConflicts();
  expect(other.clash).toBe('currentTimeGoodsHasConflictTip');
  await expect(other.commit()).rejects.toThrow('冲突');
  other.removeConflictingGoods();
  expect(other.spus).toEqual([]);
});

test('the Nth piece keeps the rule of either type while they are switched', () => {
  const store = new CommonActEditStore();
  fill(store, [['2', '5']]);
  const single = store.rule;
  store.setRuleType({ isLadder: true });
  expect(store.isRuleEmpty).toBe(true);
  store.ruleItems[0].type('num', '3');
  store.setRuleType({ isLadder: false });
  expect(store.rule).toEqual(single);
  store.setRuleType({ isLadder: true });
  expect(store.ruleItems[0].num).toBe('3');
});

test('a shop that this device does not know stays in the activity', async () => {
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  await store.commit();
  const [{ id }] = await listed();
  const { commonStore } = stores;
  const known = commonStore.shops;
  runInAction(() => {
    commonStore.shops = [];
  });
  try {
    const again = new FullReductionEditStore({ actId: id, type: 'query' });
    await again.edit();
    expect(again.formData().jsonParam).toMatchObject({ shopIds: String(commonStore.shopId) });
  } finally {
    runInAction(() => {
      commonStore.shops = known;
    });
  }
});

test('a copy has no days and becomes an activity of its own', async () => {
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  await store.commit();
  const [{ id }] = await listed();
  await ActivityApi.end({ jsonParam: { id } });
  const over = new FullReductionEditStore({ actId: id, type: 'query' });
  await over.loadDetails();
  expect(over.isChangeable).toBe(false);
  const copy = new FullReductionEditStore({ actId: id, type: 'create' });
  expect(await copy.loadDetails()).toEqual({ showCopyTips: false });
  expect([copy.actName, copy.startDate, copy.check()]).toEqual([
    '开业活动',
    '',
    'pleaseSelectStartDate',
  ]);
  fill(copy, [['100', '30']]);
  await copy.commit();
  expect(await due([100])).toBe(70);
});

test('a copy leaves out goods that were deleted, and says so', async () => {
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  const [kept, gone] = goods.slice(-2);
  store.chooseGoods([kept, gone].map(({ spuID, name }) => ({ tenantSpuId: spuID, name })));
  await store.commit();
  const [{ id }] = await listed();
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  update('dres_style', gone.spuID, { flag: -1 }, session);
  await DbSyncSvc.execTasks(['dres_style'], true);
  const copy = new FullReductionEditStore({ actId: id, type: 'create' });
  expect(await copy.loadDetails()).toEqual({ showCopyTips: true });
  expect(copy.spus.map(({ spuId }) => spuId)).toEqual([kept.spuID]);
});

test('a wrong entry stays with what is wrong, until somebody types it anew', () => {
  const store = new CountLimitActEditStore();
  fill(store, [['2.5', '90']]);
  const [item] = store.ruleItems;
  store.checkStep(item, 'num');
  store.retypeStep(item, 'value');
  expect([item.num, item.value, item.faults.num]).toEqual(['2.5', '90', 'piecesMustBeWhole']);
  store.retypeStep(item, 'num');
  expect([item.num, item.faults.num]).toEqual(['', 'piecesMustBeWhole']);
  store.typeStep(item, 'num', '2');
  expect(item.faults.num).toBeUndefined();
});

test.each<[string, Store, Partial<ActivityRule>, string[][], string[]]>([
  [
    'whole amounts',
    FullReductionEditStore,
    ladder,
    [['01', '1.5']],
    ['amountMustBeWhole', 'amountMustBeWhole'],
  ],
  [
    'more than it gives',
    FullReductionEditStore,
    ladder,
    [['100', '100']],
    ['amountCantLessThanPreAmount', 'preAmountCantBiggerThanReach'],
  ],
  [
    'steps rise',
    CountLimitActEditStore,
    ladder,
    [
      ['2', '90'],
      ['2', '80'],
    ],
    ['numMustSmallerNext', 'amountMustSmallerNext', 'numMustBiggerLast', 'amountMustBiggerLast'],
  ],
  [
    'discounts fall',
    CommonActEditStore,
    ladder,
    [
      ['2', '5'],
      ['3', '8'],
    ],
    ['', 'discountMustBiggerNext', '', 'discountMustSmallerLast'],
  ],
  [
    'an empty neighbour',
    BuyXFreeYActEditStore,
    ladder,
    [
      ['2', '1'],
      ['', ''],
    ],
    ['', '', 'numCantBeNull', 'numCantBeNull'],
  ],
])('a rule says what is wrong: %s', (_name, Store, type, steps, faults) => {
  const store = new Store();
  fill(store, steps, type);
  expect(store.check()).toBe('pleaseInputRule');
  const found = store.ruleItems.flatMap(({ faults: own }) => [own.num ?? '', own.value ?? '']);
  expect(found).toEqual(faults);
});

test('names have the length of their kind and language, and keep their marks', () => {
  const [count, full] = [new CountLimitActEditStore(), new FullReductionEditStore()];
  expect([count.setName('夏'.repeat(21)), full.setName('夏'.repeat(21))]).toEqual([
    'nameLengthLimit',
    undefined,
  ]);
  for (const name of ['Buy 2 summer dresses, get 1 free', "Mother's Day: $5 off shirts & skirts"]) {
    expect(count.setName(` ${name} `)).toBeUndefined();
    expect(count.actName).toBe(name);
  }
});

test('a discount on prices runs beside a reduction of the bill, a second reduction doesn’t', async () => {
  const shopWide = new FullReductionEditStore();
  fill(shopWide, [['100', '10']]);
  await shopWide.commit();
  const discount = new TLDiscountActEditStore();
  discount.setName('限时折扣');
  discount.setDay('startDate', new Date());
  discount.setDay('endDate', new Date());
  const { spuID: spuId, name: spuName } = goods[0];
  discount.updateActRules([{ spuId, spuName, execType: 1, execNum: 80 }]);
  await discount.findConflicts();
  expect(discount.clash).toBeUndefined();
  await discount.commit();
  // Without the reduction the customer had paid 80 for one, and so he does with it.
  const cost = async (num: number) => {
    sale.reset();
    await sale.promotions.load('timeLimit');
    await sale.promotions.load('fullReduction');
    await sale.addDetailItem(GoodsItem.copy(goods[0], { price1: 100 }), num);
    await sale.promotions.match();
    return sale.totalMoney;
  };
  expect([await cost(1), await cost(2)]).toEqual([80, 150]);
  const other = new CountLimitActEditStore();
  fill(other, [['3', '99']]);
  await expect(other.commit()).rejects.toThrow('冲突');
});

test('what another shop made is read and copied here, and takes goods where it holds', async () => {
  const store = new BuyXFreeYActEditStore();
  fill(store, [['2', '1']]);
  store.chooseGoods([{ tenantSpuId: goods[0].spuID, name: goods[0].name }]);
  await store.commit();
  const seen = async () => {
    const [record] = await listed(store.kind);
    const again = new BuyXFreeYActEditStore({ actId: record.id, type: 'query' });
    await again.loadDetails();
    return [isOurs(record, store.kind), again.isChangeable, again.takesGoods];
  };
  expect(await seen()).toEqual([true, true, true]);
  const [{ id }] = await listed(store.kind);
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  update('activity', id, { shopId: 12 }, session);
  expect(await seen()).toEqual([false, false, true]);
  update('activity', id, { shopIds: '12' }, session);
  expect(await seen()).toEqual([false, false, false]);
});

test.each(Object.values(activityKinds))(
  '$editor keeps its list from ending what is edited',
  ({ editor }) => {
    const routes = ['list', 'editor'].map((key) => ({ key }));
    const root = { routes: [{ state: { routes: [{ state: { routes } }] } }] };
    navigationRef.current = { getRootState: () => root } as never;
    const toast = vi.spyOn(Toast, 'show').mockReturnValue();
    const route = { key: 'editor', name: editor };
    const end = registerUnsavedPage({ route, hasChanges: () => true });
    expect(refuseWhileEditedBeside('list')).toBe(true);
    expect(toast).toHaveBeenLastCalledWith('请先完成或取消当前活动编辑');
    end();
    navigationRef.current = null;
    toast.mockRestore();
  },
);

test('who has no right is refused by the server too', async () => {
  await openTestShopAs('13800000003');
  const store = new FullReductionEditStore();
  fill(store, [['100', '10']]);
  await expect(store.commit()).rejects.toThrow('权限');
  expect(ask('vx-act-list', { groupFlag: 1 }).rows).toEqual([]);
});
