import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { AppStorage } from '../../core/AppStorage';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import {
  type AlertRules,
  canAlertByType,
  setAlertTimesByType,
  setDelayWithType,
} from './alertRules';

const BIRTHDAYS = 101;
const DAY_MS = 24 * 60 * 60_000;

beforeAll(() => openTestShop());

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 4, 14) });
  for (const key of ['actionSettingKey', 'delaySettingKey']) await AppStorage.remove({ key });
});

afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.AUTO_REMIND, '1');
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.REMIND_HOURS, [0, 23]);
});

const later = (days: number) => vi.setSystemTime(Date.now() + days * DAY_MS);

/** How often it may be shown in a row, as far as five times. */
async function showings(rules: AlertRules) {
  let shown = 0;
  while (shown < 5 && (await canAlertByType(BIRTHDAYS, 1, rules))) {
    await setAlertTimesByType(1, rules);
    shown += 1;
  }
  return shown;
}

test.each<[string, AlertRules, number, number]>([
  ['once a day', { alertType: 1, dayNum: 1 }, 1, 1],
  ['three times in all', { alertType: 2, totalNum: 3 }, 3, 0],
  ['always', { alertType: 3 }, 5, 5],
  ['once, where nothing is said', {}, 1, 0],
])('a reminder opens %s', async (_how, rules, today, tomorrow) => {
  expect(await showings(rules)).toBe(today);
  later(1);
  expect(await showings(rules)).toBe(tomorrow);
});

test('a count is kept as long as its message holds', async () => {
  await setAlertTimesByType(1, {}, '2026-05-05 23:59:59');
  await setAlertTimesByType(2);
  const counted = async () => Object.keys(await AppStorage.load({ key: 'actionSettingKey' }));
  later(1);
  await setAlertTimesByType(3);
  expect(await counted()).toEqual(['1', '2', '3']);
  later(1);
  await setAlertTimesByType(3);
  expect(await counted()).toEqual(['2', '3']);
});

test('what was put off stays away for a week, unless it has to be told', async () => {
  const rules: AlertRules = { alertType: 1, dayNum: 9 };
  await setDelayWithType(BIRTHDAYS);
  expect(await canAlertByType(BIRTHDAYS, 1, rules)).toBe(false);
  expect(await canAlertByType(BIRTHDAYS, 1, { ...rules, forceAlert: true })).toBe(true);
  later(7);
  expect(await canAlertByType(BIRTHDAYS, 1, rules)).toBe(true);
  await setDelayWithType(BIRTHDAYS);
  // The clock was a month ahead.
  later(-30);
  expect(await canAlertByType(BIRTHDAYS, 1, rules)).toBe(true);
});

test.each([
  ['at every hour', '1', [0, 23], true],
  ['until 14:59', '1', [9, 14], true],
  ['from 15 o’clock on', '1', [15, 23], false],
  ['never', '0', [0, 23], false],
])('reminders %s, at two in the afternoon', async (_when, isOn, hours, opens) => {
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.AUTO_REMIND, isOn);
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.REMIND_HOURS, hours);
  expect(await canAlertByType(BIRTHDAYS, 1, { alertType: 3 })).toBe(opens);
});

test('only who can do something about it is reminded', async () => {
  vi.spyOn(stores.userStore, 'isBoss').mockReturnValue(false);
  const pCodes = `${Features.appMarket.sms},${Features.customer.query}`;
  stores.commonStore.features = [{ id: Features.customer.query }];
  expect(await canAlertByType(BIRTHDAYS, 1, { alertType: 3, pCodes })).toBe(false);
  stores.commonStore.features = pCodes.split(',').map((id) => ({ id }));
  expect(await canAlertByType(BIRTHDAYS, 1, { alertType: 3, pCodes })).toBe(true);
});
