import { afterAll, expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { type ActivityRule, ActivityType } from './activityRule';
import { stepText } from './stepText';

const rule: ActivityRule = { isLadder: true, steps: [], condition: 'money', perform: 'money' };
const { commonStore } = stores;

afterAll(() => {
  stores.commonStore = commonStore;
});

test.each([
  ['CNY', '元', '满200元减30元'],
  ['USD', '美元', '满200美元减30美元'],
])('an activity speaks of the money of the shop: %s', (abbr, unit, text) => {
  stores.commonStore = Object.assign(new CommonStore(), {
    moneyUnitData: { abbr, unit, name: '', symbol: '' },
  });
  const step = { num: '200', value: '30' };
  expect(stepText(ActivityType.fullReduction, rule, step)).toBe(text);
});
