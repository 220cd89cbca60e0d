/*
 * Runs the two stores against a test shop that answers the requests, from the checks on a single
 * field to what a save does to customers' ranks. The shop is opened once, so changes that one test
 * saves are still there in the next, and the order of the tests matters. Most tests begin with
 * edit, which loads a fresh editor as the settings screen does, and then read the shop again to
 * see what arrived. Failures are staged by swapping a function of VipRuleApi for a while.
 */
import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { type EditorLevel, VipEditStore } from './VipEditStore';
import { VipRuleApi } from './VipRuleApi';
import { VipRuleStore } from './VipRuleStore';

const alert = vi.spyOn(AppAlert, 'alert');

beforeAll(async () => {
  await openTestShop();
  stores.vipStore = new VipRuleStore();
});

// void keeps the mock from being returned: Vitest would take a function returned by beforeEach for
// a cleanup and call it. The empty return value keeps real alerts from opening.
beforeEach(() => void alert.mockReset().mockReturnValue());

/**
 * Asks the shop each time, so ranks that changed through a save or through points are seen.
 */
async function customers() {
  const form = { wrapper: true, pageNo: 1, pageSize: 0, jsonParam: {} };
  const { data } = await CustomerApiSvc.fetchCustomerList(form);
  return data.rows ?? [];
}

async function edit(onSaved?: () => void) {
  const store = new VipEditStore(stores.vipStore, onSaved);
  await store.loadRule();
  return store;
}

/**
 * Fields for a new level, of which each case below spoils one. The name and the discount of 70 %
 * pass the checks as they are.
 */
const level = (fields: Partial<EditorLevel>) => ({
  custRankName: '钻石',
  scoreValueClause: '90000',
  discount: '70',
  ...fields,
});

// A blank name counts as empty, and a name with blanks around it still meets its double. The last
// case fails on order alone: 20000 is a valid number, but not above the points of the level
// before.
test.each([
  [{ custRankName: ' ' }, 'pleaseInputVipCusName'],
  [{ scoreValueClause: '' }, 'vipLevelScoreRequiredTip'],
  [{ discount: '' }, 'vipLevelDiscountRequiredTip'],
  [{ custRankName: ' 普通会员 ' }, 'vipLevelNameDuplicateTip'],
  [{ scoreValueClause: '-1' }, 'vipLevelScoreInvalidTip'],
  [{ discount: '0' }, 'vipLevelDiscountInvalidTip'],
  [{ discount: '100.5' }, 'vipLevelDiscountInvalidTip'],
  [{ scoreValueClause: '20000' }, 'vipLevelScoreIncreasingTip'],
] as const)(
  'a new level with %o isn’t saved, and the first reason is told',
  async (fields, key) => {
    const store = await edit();
    store.addLevel();
    store.change(store.list[store.list.length - 1], level(fields));
    expect(store.handleListData()).toBeUndefined();
    expect(alert).toHaveBeenCalledWith(t(key));
  },
);

test('what comes and goes again, and blanks around a name, are no change', async () => {
  const store = await edit();
  expect([store.isDirty, store.list[0].isDefault]).toEqual([false, true]);
  store.addLevel();
  expect(store.isDirty).toBe(true);
  // The level was new, so it isn't remembered as deleted and the snapshot is the old one again.
  store.removeLevel(store.list[store.list.length - 1]);
  // The added blank is trimmed in the snapshot, so it makes no difference.
  store.change(store.list[1], { custRankName: `${store.list[1].custRankName} ` });
  expect(store.isDirty).toBe(false);
  // The default level stays in the list even if the store is asked directly.
  store.removeLevel(store.list[0]);
  expect(store.list[0].isDefault).toBe(true);
});

test('new levels hold for everybody at once, exactly as they were typed', async () => {
  // Without decimals in its prices the shop still has 88.5 %.
  stores.commonStore.priceScale = 0;
  const onSaved = vi.fn();
  const store = await edit(onSaved);
  // Takes away the last of five levels, which is why four discounts and a count of '4' are
  // expected below.
  store.removeLevel(store.list[4]);
  store.change(store.list[1], { scoreValueClause: '1', discount: '88.5' });
  const members = store.hasMemberDeletedLevels;
  // Answers a question by pressing its last button, which lets the save go on.
  alert.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  await store.save();
  // The question comes only if the removed level had members; nothing else in a successful save
  // may open an alert.
  expect(alert.mock.calls.length).toBe(members.length ? 1 : 0);
  expect(onSaved).toHaveBeenCalledOnce();
  expect(store.isDirty).toBe(false);
  expect(stores.commonStore.businessParams.custRank_count).toBe('4');

  await stores.vipStore.loadVipRules();
  const { list = [], recombineData } = stores.vipStore;
  // The typed '88.5' arrives as 0.885, neither rounded to 0.89 nor kept in percent.
  expect(list.map(({ discount }) => discount)).toEqual([1, 0.885, 0.94, 0.91]);
  expect(recombineData[1].item.slice(1, 3)).toEqual([
    `${t('score')} ${t('reach')} 1`,
    `${t('discount')} 88.5%`,
  ]);
  const rows = await customers();
  expect(list.reduce((sum, { custNum = 0 }) => sum + custNum, 0)).toBe(
    rows.filter(({ flag }) => flag === 1).length,
  );
  // The rank is the place of the highest level reached: whoever has the points for three levels is
  // at rank 2. Nobody falls below 0, even with points for none.
  for (const { rank, score } of rows) {
    const reached = list.filter(
      ({ scoreValueClause }) => Number(score) >= Number(scoreValueClause),
    );
    expect(rank).toBe(reached.length ? reached.length - 1 : 0);
  }
});

test('levels changed again after a lost answer are saved as they are now', async () => {
  const { saveVipRules } = VipRuleApi;
  const store = await edit();
  store.change(store.list[1], { discount: '96' });
  // Plays a lost answer: the shop really saves the levels, but the caller gets an error. The real
  // function is put back first, so only this one call fails.
  VipRuleApi.saveVipRules = async (form) => {
    VipRuleApi.saveVipRules = saveVipRules;
    await saveVipRules(form);
    throw new Error('没有网络');
  };
  await store.save();
  // The editor can't know that the shop has the levels already, so the edits still count as
  // unsaved.
  expect(store.isDirty).toBe(true);
  store.change(store.list[1], { discount: '95' });
  await store.save();
  // One alert for the lost answer and none for the second save, which has to go through although
  // the shop's levels changed in between.
  expect(alert).toHaveBeenCalledOnce();
  await stores.vipStore.loadVipRules();
  expect(stores.vipStore.getVipInfo()?.[1].discount).toBe(0.95);
});

test('points lead up to the next level, and losing them leads nowhere down', async () => {
  const [{ id }] = (await customers()).filter(({ rank }) => rank === 0);
  const change = (score: number) => ask('vx-mdm-saveScoreChange', { traderId: id, score });
  const rankNow = async () => (await customers()).find((one) => one.id === id)?.rank;
  // The two changes add up to 100 points more than before. The customer climbs to rank 2 with the
  // first and keeps it after the second.
  change(3000);
  expect(await rankNow()).toBe(2);
  change(-2900);
  expect(await rankNow()).toBe(2);
});

test('without the levels as they are now, nothing can be added that would replace them', async () => {
  const { getVipRules } = VipRuleApi;
  VipRuleApi.getVipRules = () => Promise.reject(new Error('没有网络'));
  // Gets a store of its own that has never loaded, as the shared one already holds levels.
  const store = new VipEditStore(new VipRuleStore());
  await expect(store.loadRule()).rejects.toThrow('没有网络');
  VipRuleApi.getVipRules = getVipRules;
  // Nothing is added, and the untouched editor isn't dirty, so there is nothing to save that could
  // replace the shop's levels.
  expect([store.addLevel(), store.list.length, store.isDirty]).toEqual([false, 0, false]);
  await store.loadRule();
  expect(store.addLevel()).toBe(true);
});

test('an answer for the former shop fills nothing, and a refusal is told once', async () => {
  const { getVipRules } = VipRuleApi;
  const store = new VipRuleStore();
  VipRuleApi.getVipRules = () => Promise.reject(new Error('没有网络'));
  // The first read returns an empty list at once and starts the load that is refused.
  expect(store.vipRules).toEqual([]);
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
  // Reads once more after the refusal. The turn that follows gives a second request the chance to
  // start, and the alert count shows that none was told.
  expect(store.vipRules).toEqual([]);
  await Promise.resolve();
  expect(alert).toHaveBeenCalledOnce();

  VipRuleApi.getVipRules = getVipRules;
  const load = store.loadVipRules();
  const { user } = stores.userStore;
  runInAction(() => {
    // The user goes while the request is still under way, so its answer belongs to a session that
    // is over.
    stores.userStore.user = null;
  });
  await load;
  runInAction(() => {
    stores.userStore.user = user;
  });
  // Still undefined and not an empty list: the late answer wasn't taken in at all.
  expect(store.getVipInfo()).toBeUndefined();
});

test('a new name, an end or a place further up takes nobody’s level away', async () => {
  const { list = [] } = stores.vipStore;
  const [id, other] = (await customers()).filter(({ rank }) => rank === 0).map((one) => one.id);
  const rankOf = async (custId: unknown) =>
    (await customers()).find((one) => one.id === custId)?.rank;
  const give = (custId: unknown, rank: number) =>
    ask('vx-mdm-batchUpdateCustProp', { ids: [custId], props: { rank } });
  give(id, 3);
  give(other, 2);
  const [coupon] = ask('vx-rofa-fetchListForSeller', { pageSize: 1 }).rows;
  const coupons = (num: number) => [{ id: coupon.id, num }];
  // The number of coupons equals the rank it is planned for, so it can be followed when places
  // move. The key -2 is no place in the list.
  const execs = { '-2': coupons(1), 2: coupons(2), 3: coupons(3) };
  ask('vx-rofa-saveMemberDayCouponPlan', { triggerTime: 1, execs });
  const before = list.length;

  let store = await edit();
  store.change(store.list[3], { custRankName: '黑金' });
  await store.save();
  // A new name alone moves nobody.
  expect([await rankOf(id), await rankOf(other)]).toEqual([3, 2]);

  store = await edit();
  // Removes the level at place 2. The renamed one moves from 3 to 2 and its customer with it; the
  // customer of the removed level goes down to 1.
  store.removeLevel(store.list[2]);
  alert.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  await store.save();
  await stores.vipStore.loadVipRules();
  expect(stores.vipStore.list).toHaveLength(before - 1);
  expect(stores.vipStore.list?.[2].custRankName).toBe('黑金');
  expect([await rankOf(id), await rankOf(other)]).toEqual([2, 1]);
  const plan = ask('vx-rofa-getMemberDayCouponPlan', {}).execs as Record<string, { num: number }[]>;
  const given = Object.entries(plan).map(([place, [{ num }]]) => [Number(place), num]);
  // The plan moves along with the places: the 3 coupons of former place 3 are now at 2, those of
  // the removed level are gone, and the entry at -2 is untouched.
  expect(Object.fromEntries(given)).toEqual({ '-2': 1, 2: 3 });
});
