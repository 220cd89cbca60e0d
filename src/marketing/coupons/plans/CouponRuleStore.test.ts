/*
 * Runs the stores of coupon rules against a local server, from entering a rule to what a sale
 * would then give. The tests share one shop and build on each other: plans saved by the first are
 * loaded by later ones, so their order matters. Stores that share one ConsumerToSendCouponsStore
 * act like pages opened one after another in the app. Refused, delayed and lost answers are
 * arranged per operation and apply once.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { testControl } from '../../../../server/core/testControl';
import { testCoupon } from '../../../../server/testCoupon';
import { localAdapter } from '../../../../server/testShop';
import { ask, openTestShop, removeAll } from '../../../bill/testShop';
import { AppAlert } from '../../../components/popup/AppAlert';
import { stores } from '../../../core/stores';
import { NetClient } from '../../../net/NetClient';
import { ConsumeRatioStore } from './ConsumeRatioStore';
import { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { PlannedCoupon } from './CouponPlan';
import { LevelCouponsStore } from './LevelCouponsStore';

beforeAll(async () => {
  await openTestShop();
  // The first test expects a share without an id, so plans that the shop brings along have to go
  // first.
  removeAll('couponPlan');
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
});

/**
 * Saves a coupon and reads it back by its id, so that the rule holds it as the server knows it;
 * how many are given is added afterwards.
 */
function makeCoupon(num: number): PlannedCoupon {
  const { val: id } = ask(
    'vx-rofa-saveCoup',
    testCoupon(20, { title: '券', groupValueLimit: 100 }),
  );
  return { ...ask('vx-rofa-getByIdForSeller', { id }), num };
}

/**
 * Asks the server directly, past the stores, so it proves what was really saved and is in force.
 */
const promised = (money: number) =>
  ask('vx-rofa-billedCoupsPlan-apply', { money }).rows.map(
    ({ title, num }: { title: string; num: number }) => [title, num],
  );

test('a share of sales acts at once, and ends the levels; their tags say so', async () => {
  const plans = new ConsumerToSendCouponsStore();
  const levels = new LevelCouponsStore(true, plans);
  await levels.load();
  // With no plan saved yet, the list still holds one level to fill in.
  const [{ key }] = levels.ruleList;
  levels.setThreshold(key, '200');
  levels.setCoupons(key, [makeCoupon(2)]);
  await levels.save();
  expect([plans.ruleStatus(1), plans.ruleStatus(2)]).toEqual(['生效中', '未设置']);
  expect(promised(250)).toEqual([['券', 2]]);

  // Uses the same plans as the levels, so opening the share replaces the plan that was open, as
  // moving to another page would.
  const share = new ConsumeRatioStore(plans);
  await share.load();
  expect(share).toMatchObject({ id: undefined, percent: '', roundMode: '4' });
  expect(share.findFault()).toBe('请输入赠送比例');
  share.setPercent('5');
  share.setRoundMode('1');
  share.chooseShops(true);
  await share.save();
  expect([plans.ruleStatus(1), plans.ruleStatus(2)]).toEqual(['已停用', '生效中']);
  // 5 % of 250 is 12.5, and with roundMode 1 the customer gets one coupon worth 12. The two
  // coupons of the level at 200 are no longer given.
  expect(promised(250)).toEqual([['无门槛减12', 1]]);
  // The save doesn't wait for the common store to renew its plans, so the value turns true
  // somewhat later and has to be polled.
  await expect.poll(() => stores.commonStore.hasConsumeRatioCouponRule).toBe(true);
  await share.load();
  expect(share).toMatchObject({ percent: '5', roundMode: '1', flag: 1 });
  expect(plans.applicableAll).toBe(true);

  // The share held for all shops. Opening the levels must reset that, or their next save would
  // carry it along.
  await levels.load();
  expect([levels.flag, plans.applicableAll, levels.ruleList.length]).toEqual([0, false, 1]);
  expect(await levels.toggle()).toBe(true);
  expect([plans.ruleStatus(1), plans.ruleStatus(2)]).toEqual(['生效中', '已停用']);
  // The page stays, and offers the opposite.
  expect([levels.flag, await levels.toggle(), levels.flag]).toEqual([1, false, 0]);
  // Starting the levels had stopped the share, and now they are stopped too, so nothing is left to
  // give.
  expect(promised(250)).toEqual([]);
});

test('who goes on with a rule that he started changes his own, and isn’t asked whose counts', async () => {
  const levels = new LevelCouponsStore(true, new ConsumerToSendCouponsStore());
  await levels.load();
  // Replaced by a function that does nothing, so that a question would be counted and not wait for
  // an answer.
  const question = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  // The second round saves without loading in between, so the store still holds the ver it read at
  // first. It passes because each save makes the form just sent the state that the next one starts
  // from.
  for (const amount of ['230', '240']) {
    levels.setThreshold(levels.ruleList[0].key, amount);
    await levels.save();
    await levels.toggle();
  }
  expect(question).not.toHaveBeenCalled();
  await levels.load();
  expect(levels.ruleList).toMatchObject([{ treshold: '240' }]);
});

test('what was not read can neither be changed nor saved as the plan that was open before', async () => {
  const plans = new ConsumerToSendCouponsStore();
  const share = new ConsumeRatioStore(plans);
  // Leaves an editable plan open, which the failing load below must not keep.
  await share.load();
  expect(plans.applicableEditable).toBe(true);
  const levels = new LevelCouponsStore(true, plans);
  testControl.set('vx-rofa-billedCoupsPlan', { refuse: '服务器忙', times: 1 });
  await expect(levels.load()).rejects.toThrow('服务器忙');
  // Opening clears the former plan before it asks, so after the refusal there is no id under which
  // the levels could be saved.
  expect([levels.id, levels.isLoaded, plans.applicableEditable]).toEqual([undefined, false, false]);
});

test('the plan of a page that was left comes too late to be saved with the next one', async () => {
  const plans = new ConsumerToSendCouponsStore();
  const [levels, share] = [new LevelCouponsStore(true, plans), new ConsumeRatioStore(plans)];
  testControl.set('vx-rofa-billedCoupsPlan', { delayMs: 300, times: 1 });
  // Not awaited, so the share is opened while the answer for the levels is still on its way.
  const late = levels.load();
  await share.load();
  // Waits until the late answer has come in; checking sooner would prove nothing.
  await late;
  expect(share.id).toBe(ask('vx-rofa-billRatioCoupPlan', {}).id);
});

test('a save whose answer got lost makes one plan, and tags that fail to follow are no failure', async () => {
  const plans = new ConsumerToSendCouponsStore();
  const store = new LevelCouponsStore(false, plans);
  await store.load();
  const [{ key }] = store.ruleList;
  store.setThreshold(key, '1000');
  store.setCoupons(key, [makeCoupon(1)]);
  // The server carries out the save and then drops the answer, so to the store it looks like a
  // failure.
  testControl.set('vx-rofa-rechargeCoupsPlan-save', { drop: 'after', times: 1 });
  await expect(store.save()).rejects.toThrow();
  expect([store.ruleList[0].treshold, store.dataHasEdit]).toEqual(['1000', true]);
  // The amount is changed before the second try, so that the result shows which of the two saves
  // counts: one level at 900, with none left at 1000.
  store.setThreshold(key, '900');
  testControl.set('vx-rofa-giveCoupsPlan', { refuse: '服务器忙', times: 1 });
  // Succeeds although fetching the states is refused, because planChanged swallows that error.
  await store.save();
  await store.load();
  expect(store.ruleList.map(({ treshold }) => treshold)).toEqual(['900']);
});

// Zeros at the end of the decimals and a lone point go, while 100 and 50 keep theirs. Further
// decimals are cut and not rounded, so 3.456 becomes 3.45, and what is no number becomes empty.
test.each([
  ['12.50', '12.5'],
  ['1.05', '1.05'],
  ['7.0', '7'],
  ['100.00', '100'],
  ['50', '50'],
  ['5.', '5'],
  ['3.456', '3.45'],
  ['1.2.3', ''],
])('a share typed as %s is %s', (typed, percent) => {
  const store = new ConsumeRatioStore(new ConsumerToSendCouponsStore());
  store.setPercent(typed);
  expect(store.percent).toBe(percent);
});

/**
 * Builds sale levels without a server. The amounts go in unchecked, so that faulty orders can be
 * set up, and a coupon with just an id and a number is enough for the checks.
 */
function levelsOf(...thresholds: string[]) {
  const store = new LevelCouponsStore(true, new ConsumerToSendCouponsStore());
  while (store.ruleList.length < thresholds.length) store.addLevel();
  for (const [index, { key }] of store.ruleList.entries()) {
    store.setThreshold(key, thresholds[index]);
    store.setCoupons(key, [{ id: 1, num: 1 } as PlannedCoupon]);
  }
  return store;
}

// Both bounds are excluded, so 100 and 300 themselves are refused. The form of the number is
// checked before its order: 5.255 and -5 are below 100 too, but are reported as badly written.
test.each([
  ['100', '金额须大于上一档'],
  ['99', '金额须大于上一档'],
  ['300', '金额须小于下一档'],
  ['5.255', '请输入数字，最多两位小数'],
  ['-5', '请输入数字，最多两位小数'],
  ['200.', undefined],
  ['200.25', undefined],
])('between 100 and 300 a level that begins at %s: %s', (text, fault) => {
  const store = levelsOf('100', '', '300');
  expect(store.thresholdFault(store.ruleList[1].key, text)).toBe(fault);
});

// The missing amount of the second level is reported before the order is. Once that level is gone,
// 50 directly follows 100 and is refused; 150 mends it, and then the lack of coupons is the next
// thing to be found.
test('levels that a removed one leaves in falling order are not saved', () => {
  const store = levelsOf('100', '', '50');
  expect(store.findFault()).toBe('请输入消费金额');
  store.removeLevel(store.ruleList[1].key);
  expect(store.findFault()).toBe('金额须大于上一档');
  store.setThreshold(store.ruleList[1].key, '150');
  expect(store.findFault()).toBeUndefined();
  store.setCoupons(store.ruleList[1].key, []);
  expect(store.findFault()).toBe('请选择优惠券');
});
