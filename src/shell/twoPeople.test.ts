import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { stores } from '../core/stores';
import { CustomerApiSvc } from '../customer/CustomerApiSvc';
import { DwxxSubType } from '../customer/DwxxSubType';
import { VipEditStore } from '../customer/levels/VipEditStore';
import { VipRuleStore } from '../customer/levels/VipRuleStore';
import { CustomCrowdStore } from '../customer/operations/CustomCrowdStore';
import { SupplierPageConfig } from '../customer/page/SupplierPageConfig';
import { RechargeRuleEditStore } from '../customer/rechargeRule/RechargeRuleEditStore';
import { RoundType } from '../customer/rechargeRule/RechargeType';
import { MonthlyGoalStore } from '../settings/performance/MonthlyGoalStore';

interface Editor {
  save(): Promise<unknown>;
  /** What the first one and the second one change. */
  changes: [() => void, () => void];
  shown(): unknown;
}

const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  await openTestShop();
  stores.vipStore = new VipRuleStore();
});

async function goals(): Promise<Editor> {
  const store = new MonthlyGoalStore(105, 11, 2031);
  await store.load();
  return {
    save: store.save,
    changes: [() => store.setGoal(3, '100'), () => store.setGoal(5, '200')],
    shown: () => [store.months[2], store.months[4]],
  };
}

let crowdId: number;
async function crowd(): Promise<Editor> {
  const criteria = [{ code: 'score', var: { min: '1', max: '9' } }];
  crowdId ??= ask('vx-mdm-saveCustomerOperationsRule', { name: '老客', criteria }).val;
  const store = new CustomCrowdStore(crowdId);
  await store.load();
  const score = store.conditions.find(({ code }) => code === 'score');
  if (!score) throw new Error('no such condition');
  return {
    save: () => store.save(),
    changes: [() => store.setName('新客'), () => store.change(score, 'max', '50')],
    shown: () => [store.name, String(score.var.max)],
  };
}

async function levels(): Promise<Editor> {
  const store = new VipEditStore(new VipRuleStore());
  await store.loadRule();
  const [first, second] = store.list;
  return {
    save: () => store.save(),
    changes: [
      () => store.change(first, { discount: '99' }),
      () => store.change(second, { custRankName: '银卡贵宾' }),
    ],
    shown: () => [store.list[0].discount, store.list[1].custRankName],
  };
}

async function rechargeRule(): Promise<Editor> {
  const store = new RechargeRuleEditStore();
  await store.setup();
  return {
    save: () => store.saveRule(),
    changes: [() => store.setRoundType(RoundType.ROUND_UP), () => store.setScore(0, '7')],
    shown: () => [store.roundType, store.ruleItems[0].score],
  };
}

async function supplier(): Promise<Editor> {
  const page = { wrapper: true, pageSize: 1, pageNo: 1, includeBalance: true };
  const { data } = await CustomerApiSvc.fetchSupplierList({ ...page, jsonParam: {} });
  const store = new SupplierPageConfig(DwxxSubType.edit, data.rows?.[0]);
  const [remark, telephone] = ['remark', 'telephone'].map((key) => store.getItemForKey(key));
  if (!remark || !telephone) throw new Error('no such row');
  return {
    save: () => store.save(),
    changes: [() => store.type(remark, '周五送货'), () => store.type(telephone, '13911112222')],
    shown: () => [remark.value, telephone.value],
  };
}

test.each([
  ['the goals of a year', goals, [100, 200]],
  ['a crowd', crowd, ['新客', '50']],
  ['the levels of membership', levels, ['99', '银卡贵宾']],
  ['the rule of gifts', rechargeRule, [RoundType.ROUND_UP, '7']],
  ['a supplier', supplier, ['周五送货', '13911112222']],
])('two people change %s at once, and both changes stay', async (_name, open, expected) => {
  const [first, second] = [await open(), await open()];
  first.changes[0]();
  second.changes[1]();
  await first.save();
  await second.save();
  expect((await open()).shown()).toEqual(expected);
  expect(alert).toHaveBeenCalledOnce();
  alert.mockClear();
});
