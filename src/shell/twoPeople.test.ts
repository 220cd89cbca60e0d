/*
 * Checks that two people who edit the same record at the same time don't undo each other's work.
 * Each opener builds a store of its own, loads it and wraps it as an Editor, so that one test can
 * drive very different forms alike. That test opens two editors, makes a different change in each,
 * saves them one after the other and opens a third to see what was kept. The shop is opened once
 * for all rows, and the spy on alerts is shared, which is why each row clears it at its end.
 */
import '../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { ConfigStore } from '../ai/marketing/ConfigStore';
import { OperationRuleStore } from '../ai/operations/OperationRuleStore';
import { PayMode, PayType } from '../bill/StoredPayRules';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { stores } from '../core/stores';
import { CustomerApiSvc } from '../customer/CustomerApiSvc';
import { VipEditStore } from '../customer/levels/VipEditStore';
import { VipRuleStore } from '../customer/levels/VipRuleStore';
import { VIPCardStore } from '../customer/memberCard/VIPCardStore';
import { CustomCrowdStore } from '../customer/operations/CustomCrowdStore';
import { PartyPageMode } from '../customer/PartyPageMode';
import { SupplierPageConfig } from '../customer/page/SupplierPageConfig';
import { CellType, RuleLimitType } from '../customer/points/ScoreRuleTypes';
import { ScoreSDeductionEditStore } from '../customer/points/ScoreSDeductionEditStore';
import { ScoreStore } from '../customer/points/ScoreStore';
import { RechargeRuleEditStore } from '../customer/rechargeRule/RechargeRuleEditStore';
import { RoundType } from '../customer/rechargeRule/RechargeType';
import { StoredPayRuleStore } from '../customer/rechargeRule/StoredPayRuleStore';
import { MatAutoDisableStore } from '../settings/goods/MatAutoDisableStore';
import { StaticCodePayConfigStore } from '../settings/payNotice/StaticCodePayConfigStore';
import { MonthlyGoalStore } from '../settings/performance/MonthlyGoalStore';
import { SellerReportStore } from '../settings/sellerReport/SellerReportStore';
import { CouponUsageSettingsStore, LimitType } from '../settings/selling/CouponUsageSettingsStore';
import { ReturnDeadlineStore } from '../settings/selling/ReturnDeadlineStore';
import { SmartTagSettingStore } from '../statistics/tags/SmartTagSettingStore';

/**
 * What the test needs of a form. The first editor uses changes[0] and the second changes[1]; shown
 * gives the two values in that same order, to be compared with the expected pair.
 */
interface Editor {
  save(): Promise<unknown>;
  /** What the first one and the second one change. */
  changes: [() => void, () => void];
  shown(): unknown;
  /** Whether its page would ask before it closes; some save each change at once. */
  asks?(): boolean;
}

/**
 * Replaced by a mock, so no popup opens and the calls can be counted.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  await openTestShop();
  stores.vipStore = new VipRuleStore();
});

async function goals(): Promise<Editor> {
  const store = new MonthlyGoalStore(105, 11, 2031);
  await store.load();
  // Handed over without a wrapper, so it is called on the Editor and not on the store: it must not
  // depend on its caller for `this`.
  return {
    save: store.save,
    changes: [() => store.setGoal(3, '100'), () => store.setGoal(5, '200')],
    // setGoal counts months from 1 and the array from 0, so goal 3 is read at index 2 and goal 5
    // at index 4. The texts '100' and '200' are expected back as numbers.
    shown: () => [store.months[2], store.months[4]],
    asks: () => store.hasChanges,
  };
}

/**
 * The crowd is created by the first opening and reused by the later ones. With a new crowd for
 * each opening, the two editors would never touch the same record.
 */
let crowdId: number;
async function crowd(): Promise<Editor> {
  const criteria = [{ code: 'score', var: { min: '1', max: '9' } }];
  crowdId ??= ask('vx-mdm-saveCustomerOperationsRule', { name: '老客', criteria }).val;
  const store = new CustomCrowdStore(crowdId);
  await store.load();
  // The condition must come from this store's own list, because change is given the object itself.
  const score = store.conditions.find(({ code }) => code === 'score');
  if (!score) throw new Error('no such condition');
  return {
    save: () => store.save(),
    changes: [() => store.setName('新客'), () => store.change(score, 'max', '50')],
    shown: () => [store.name, String(score.var.max)],
    asks: () => store.hasChanges,
  };
}

async function levels(): Promise<Editor> {
  // Each editor gets its own rule store; with a shared one, the second would see the first one's
  // work without asking the server.
  const store = new VipEditStore(new VipRuleStore());
  await store.loadRule();
  const [first, second] = store.list;
  return {
    save: () => store.save(),
    changes: [
      () => store.change(first, { discount: '99' }),
      () => store.change(second, { custRankName: '银卡贵宾' }),
    ],
    // Read through the list again and not from `first` and `second`, so a row that was replaced by
    // a change shows its new values.
    shown: () => [store.list[0].discount, store.list[1].custRankName],
    asks: () => store.isDirty,
  };
}

async function rechargeRule(): Promise<Editor> {
  const store = new RechargeRuleEditStore();
  await store.setup();
  return {
    save: () => store.saveRule(),
    changes: [() => store.setRoundType(RoundType.ROUND_UP), () => store.setScore(0, '7')],
    shown: () => [store.roundType, store.ruleItems[0].score],
    asks: () => store.isTouched,
  };
}

async function supplier(): Promise<Editor> {
  // A page of one row: the openings take the first supplier listed, and so edit the same one.
  const page = { wrapper: true, pageSize: 1, pageNo: 1, includeBalance: true };
  const { data } = await CustomerApiSvc.fetchSupplierList({ ...page, jsonParam: {} });
  const store = new SupplierPageConfig(PartyPageMode.edit, data.rows?.[0]);
  const [remark, telephone] = ['remark', 'telephone'].map((key) => store.getItemForKey(key));
  if (!remark || !telephone) throw new Error('no such row');
  return {
    save: () => store.save(),
    changes: [() => store.type(remark, '周五送货'), () => store.type(telephone, '13911112222')],
    shown: () => [remark.value, telephone.value],
    asks: () => store.hasChanges,
  };
}

/** The form of a setting, from its store: how it is loaded and saved, what is changed and shown. */
const setting =
  <Store extends { hasChanges?: boolean; isTouched?: boolean }>(
    make: () => Store & { load(): Promise<unknown> },
    save: (store: Store) => Promise<unknown>,
    changes: [(store: Store) => void, (store: Store) => void],
    shown: (store: Store) => unknown,
  ) =>
  async (): Promise<Editor> => {
    // Made anew at each opening, so two editors share no store of this kind.
    const store = make();
    await store.load();
    const [one, other] = changes;
    return {
      save: () => save(store),
      changes: [() => one(store), () => other(store)],
      shown: () => shown(store),
      // Only a missing hasChanges falls through to isTouched; a plain false is kept. A store with
      // neither would answer false and fail the test's check after the first change.
      asks: () => Boolean(store.hasChanges ?? store.isTouched),
    };
  };

const smartTags = setting(
  () => new SmartTagSettingStore(),
  (store) => store.save(),
  [(store) => store.change({ hotRate: 33 }), (store) => store.change({ planDays: 21 })],
  ({ rule }) => [rule.hotRate, rule.planDays],
);

const operationDays = setting(
  () => new OperationRuleStore('backSpu'),
  (store) => store.save(),
  [
    (store) => store.change({ salesWarningDays: 44 }),
    (store) => store.change({ actPreSetDays: 5 }),
  ],
  ({ rule }) => [rule.salesWarningDays, rule.actPreSetDays],
);

const autoStop = setting(
  () => new MatAutoDisableStore(),
  (store) => store.save(),
  [
    (store) => {
      // Both people switch the rule on, so the two saves agree in that and differ only in the
      // number of days.
      store.setEnabled(true);
      store.setDays('bySaleDaysCount', '15');
    },
    (store) => {
      // The same switch as in the first change, followed by the other limit. The days '15' and
      // '12' are typed as texts and expected as the numbers 15 and 12.
      store.setEnabled(true);
      store.setDays('byStorageDiffDaysCount', '12');
    },
  ],
  (store) => [store.bySaleDaysCount, store.byStorageDiffDaysCount],
);

const payNotice = setting(
  () => new StaticCodePayConfigStore(),
  (store) => store.submit(),
  [(store) => store.setMinutes(30), (store) => store.setPayFlowQry(true)],
  (store) => [store.payFlowQryPreMinutes, store.payFlowQry],
);

const storedPay = setting(
  () => new StoredPayRuleStore(),
  (store) => store.save(),
  [
    (store) => store.change({ payMode: PayMode.SeparatePay }),
    (store) => store.change({ giftPayMode: PayType.ByFixedAmount, giftPayValue: '30' }),
  ],
  ({ rule }) => [rule?.payMode, rule?.giftPayValue],
);

/**
 * The expected pair is true and 1: toggling the first position must add its id to a list that was
 * empty before.
 */
const sellerReport = setting(
  () => new SellerReportStore(),
  (store) => store.save(),
  [(store) => store.setOn(true), (store) => store.toggle(store.positions[0].id)],
  (store) => [store.isOn, store.roleIds.length],
);

const couponLimit = setting(
  () => new CouponUsageSettingsStore(),
  (store) => store.onSubmit(),
  [
    (store) => store.onUpdateCouponNum('3'),
    (store) => store.handleLimitTypeChange(LimitType.NumItemsLimit),
  ],
  ({ config }) => [config.couponNumPerBill, config.limitType],
);

const returnDeadline = setting(
  () => new ReturnDeadlineStore(),
  async (store) => {
    // Both editors live in one process and share commonStore, unlike two devices. The parameters
    // are copied before the save and put back after it, so the second editor can't learn of the
    // first save from memory.
    const systemParam = { ...stores.commonStore.systemParam };
    await store.save();
    // The other device has heard nothing of it.
    runInAction(() => {
      stores.commonStore.systemParam = systemParam;
    });
  },
  [(store) => store.setDays(9), (store) => store.setLevel('2')],
  (store) => [store.reminderDays, store.level],
);

const selfPortrait = setting(
  () => new ConfigStore(),
  (store) => store.submit(),
  [(store) => store.updateProps('style', '简约'), (store) => store.updateProps('tone', '亲切')],
  ({ config }) => [config.style, config.tone],
);

const switches = setting(
  () => {
    const store = new VIPCardStore();
    // The store is loaded under another name than `load`. Since the alias sits on the store
    // itself, store.load() still runs with the store as `this`.
    return Object.assign(store, { load: store.getCusVipCardParams });
  },
  (store) => store.saveVipCardParams(),
  [
    (store) => store.setParam('vipSendRechargeMsg', !store.vipSendRechargeMsg),
    (store) => store.setParam('vipSendSalesBillMsg', !store.vipSendSalesBillMsg),
  ],
  (store) => [store.vipSendRechargeMsg, store.vipSendSalesBillMsg],
);

/**
 * The spread comes first, so undefined replaces the wrapper's asks and the test skips its checks
 * for unsaved changes.
 */
const cardMessages = async (): Promise<Editor> => ({ ...(await switches()), asks: undefined });

const pointsThatPay = async (): Promise<Editor> => {
  const points = new ScoreStore();
  await points.fetchDeductionRule();
  // The editor is built on points that are already loaded, and each opening has its own
  // ScoreStore.
  const store = new ScoreSDeductionEditStore(points);
  const { ScoreDeductionLimit } = CellType;
  return {
    save: () => store.commit(),
    changes: [
      () => store.change('0', { money: 3, score: 200 }),
      () => store.change(ScoreDeductionLimit, { limit: RuleLimitType.RATE, rate: '20' }),
    ],
    shown: () => [store.rules.get('0')?.money, store.rules.get(ScoreDeductionLimit)?.rate],
    asks: () => store.changed,
  };
};

test.each([
  ['the rule for tags', smartTags, [33, 21]],
  ['the days of suggestions', operationDays, [44, 5]],
  ['after how many days goods stop', autoStop, [15, 12]],
  ['who hears of payments', payNotice, [30, true]],
  ['how stored money pays', storedPay, [PayMode.SeparatePay, 30]],
  ['how points pay', pointsThatPay, [3, 20]],
  ['who gets the sellers’ report', sellerReport, [true, 1]],
  ['how many coupons pay', couponLimit, [3, LimitType.NumItemsLimit]],
  ['the deadline for returns', returnDeadline, [9, '2']],
  ['what the shop says of itself', selfPortrait, ['简约', '亲切']],
  ['what a card’s holder is told', cardMessages, [true, true]],
  ['the goals of a year', goals, [100, 200]],
  ['a crowd', crowd, ['新客', '50']],
  ['the levels of membership', levels, ['99', '银卡贵宾']],
  ['the rule of gifts', rechargeRule, [RoundType.ROUND_UP, '7']],
  ['a supplier', supplier, ['周五送货', '13911112222']],
])('two people change %s at once, and both changes stay', async (_name, open, expected) => {
  // Both are open before either changes anything, so the second one still holds the old values
  // when it saves.
  const [first, second] = [await open(), await open()];
  first.changes[0]();
  second.changes[1]();
  // An editor with unsaved work has to say so. It is asked before the first save, as saving clears
  // the mark.
  if (first.asks) expect(first.asks()).toBe(true);
  await first.save();
  await second.save();
  // After both saves neither page may still ask before it closes, the first one included.
  for (const { asks } of [first, second]) if (asks) expect(asks()).toBe(false);
  // A third opening reads what was really kept. For the tags the first sets hotRate to 33 and the
  // second planDays to 21; if the second save sent back all it had loaded, the old hotRate would
  // return instead of [33, 21].
  expect((await open()).shown()).toEqual(expected);
  // The two saves together may show exactly one alert.
  expect(alert).toHaveBeenCalledOnce();
  alert.mockClear();
});
