import { beforeAll, expect, test, vi } from 'vitest';
import { records, update } from '../../../server/core/records/record';
import { PayMode, PayPriority, PayType } from '../../bill/StoredPayRules';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { RechargeActApi } from './RechargeActApi';
import { RechargeRuleEditStore } from './RechargeRuleEditStore';
import { RechargeType } from './RechargeType';
import { StoredPayRuleStore } from './StoredPayRuleStore';
import { tierFault } from './tierFault';

beforeAll(() => openTestShop());

const tiers = (...pairs: [string, string, string?][]) =>
  pairs.map(([rechargeMoney, rewardMoney, score = '']) => ({ rechargeMoney, rewardMoney, score }));

test.each([
  ['good tiers', tiers(['100', '10'], ['200', '30']), 1, 'rechargeMoney', 32, ''],
  [
    'the same amount again',
    tiers(['100', '10'], ['100', '30']),
    1,
    'rechargeMoney',
    32,
    '金额必须大于',
  ],
  [
    'above the next one',
    tiers(['300', '10'], ['200', '30']),
    0,
    'rechargeMoney',
    32,
    '金额必须小于',
  ],
  ['an empty field', tiers(['', '10']), 0, 'rechargeMoney', 32, '金额不能为空'],
  ['a leading zero', tiers(['05', '1']), 0, 'rechargeMoney', 32, '大于0的整数'],
  ['a fraction', tiers(['1.5', '1']), 0, 'rechargeMoney', 32, '大于0的整数'],
  ['a share of 100', tiers(['100', '100']), 0, 'rewardMoney', 31, '1至99'],
  ['a share of 99', tiers(['100', '99']), 0, 'rewardMoney', 31, ''],
  ['a share above the amount', tiers(['10', '20']), 0, 'rewardMoney', 31, ''],
  ['a gift above the amount', tiers(['10', '20']), 0, 'rewardMoney', 32, '不能大于充值'],
  ['points without money', tiers(['100', '', '50']), 0, 'rewardMoney', 32, ''],
] as const)('%s', (_case, all, index, field, type, fault) => {
  const found = tierFault(all, index, field, type as RechargeType);
  if (fault) expect(found).toContain(fault);
  else expect(found).toBe('');
});

test('a rule that is saved holds for the next recharge, with its fixed amounts', async () => {
  const store = new RechargeRuleEditStore();
  await expect(store.saveRule()).rejects.toThrow();
  await store.setup();
  expect(store.ruleItems.map(({ rechargeMoney }) => rechargeMoney)).toEqual(['300', '500', '1000']);
  store.removeRechargeRuleItem(0);
  expect(store.ruleTextChange('1.5', 0, 'rechargeMoney')).toMatchObject({ echoValue: '' });
  expect(store.ruleTextChange('600', 0, 'rechargeMoney')).toBeUndefined();
  store.ruleTextChange('60', 0, 'rewardMoney');
  store.updateFixedMoney(true);
  await store.saveRule();
  const gift = (rechargeMoney: number) =>
    ask('vx-mdm-applyForRechargeMoney', { main: { rechargeMoney } });
  expect([gift(500).flag, gift(600).cashMoney, gift(1000).cashMoney]).toEqual([0, 60, 120]);
  expect(stores.commonStore.systemParam.recharge_rule_fixed_money).toBe('1');
  store.updateFixedMoney(false);
  await store.saveRule();
  expect(stores.commonStore.systemParam.recharge_rule_fixed_money).toBe('0');
});

test('the first rule of a shop begins as a percentage, and says what that comes to', async () => {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId } as never;
  const own = records('rechargeRule', { flag: 1, shopId }, session);
  for (const { id } of own) update('rechargeRule', id, { flag: 0 }, session);
  const store = new RechargeRuleEditStore();
  await store.setup();
  for (const { id } of own) update('rechargeRule', id, { flag: 1 }, session);
  expect(store.rechargeType).toBe(RechargeType.Scale);
  const units = tiers(['500', ''], ['500', '50']).map((tier) => store.giftUnit(tier));
  expect(units).toEqual(['%', '%（250元）']);
});

test('a gift that is corrected after a lost answer is given as corrected', async () => {
  const store = new RechargeRuleEditStore();
  await store.setup();
  const save = RechargeActApi.addNewRule;
  vi.spyOn(RechargeActApi, 'addNewRule').mockImplementationOnce(async (params) => {
    await save(params);
    throw new Error('timeout');
  });
  const [tier] = store.ruleItems;
  store.ruleTextChange('90', 0, 'rewardMoney');
  await expect(store.saveRule()).rejects.toThrow('timeout');
  store.ruleTextChange('9', 0, 'rewardMoney');
  await store.saveRule();
  const main = { rechargeMoney: tier.rechargeMoney };
  expect(ask('vx-mdm-applyForRechargeMoney', { main }).cashMoney).toBe(9);
});

test('gift money that may not pay stays so when something else changes', async () => {
  ask('vx-fin-acct-finAcctComp-saveRechargePayMode', { giftPayMode: 0 });
  const store = new StoredPayRuleStore();
  await store.load();
  store.change({ payMode: PayMode.SeparatePay, storeValuePayMode: PayType.ByReceivableRatio });
  store.change({ storeValuePayValue: '150' });
  await expect(store.save()).rejects.toThrow('100');
  store.change({ storeValuePayValue: '50', payPriority: PayPriority.Gift });
  await store.save();
  expect(ask('vx-fin-acct-finAcctComp-getRechargePayMode', {})).toMatchObject({
    payMode: 2,
    giftPayMode: 0,
    storeValuePayMode: 2,
    payPriority: 1,
  });
});
