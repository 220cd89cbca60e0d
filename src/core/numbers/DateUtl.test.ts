/*
 * Checks the date helpers in three time zones, and then the clock that follows the shop's server.
 * The table holds functions instead of results, so that each is worked out inside its test, when
 * the zone of its group is set. Tests that depend on the present moment fake Date, and real time
 * returns after each.
 */
import { afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { t } from '../texts/i18n';
import { DateUtl, followShopClock, leaveShopClock } from './DateUtl';

afterEach(() => {
  vi.useRealTimers();
});

// In New York the clocks change on 8 March and 1 November 2026; in Cairo midnight itself is skipped.
describe.each(['Asia/Shanghai', 'America/New_York', 'Africa/Cairo'])('in %s', (timeZone) => {
  // Set in a hook, because the bodies of all groups run before the first test, and the last zone
  // would then hold for all of them. The check proves that the runtime has taken the zone over.
  beforeAll(() => {
    process.env.TZ = timeZone;
    expect(Intl.DateTimeFormat().resolvedOptions().timeZone).toBe(timeZone);
  });

  // dateDiff compares days as texts and stops at the first that isn't before the end. From
  // 2024-03-04 to 2024-03-01 it tries 2024-03-05 first, which is already past the end, so the list
  // stays empty.
  test.each<[string, () => unknown, unknown]>([
    [
      'the days between two days',
      () => DateUtl.dateDiff('2024-03-01', '2024-03-04'),
      ['2024-03-02', '2024-03-03'],
    ],
    ['no day lies between neighbours', () => DateUtl.dateDiff('2024-03-01', '2024-03-02'), []],
    [
      'no day lies between a day and itself',
      () => DateUtl.dateDiff('2024-03-01', '2024-03-01'),
      [],
    ],
    ['a wrong order gives no days', () => DateUtl.dateDiff('2024-03-04', '2024-03-01'), []],
    ['an unreadable day gives no days', () => DateUtl.dateDiff('2024-03-01', 'soon'), []],
    [
      'days on which the clocks change are there once',
      () => [
        DateUtl.dateDiff('2026-03-07', '2026-03-10'),
        DateUtl.dateDiff('2026-04-23', '2026-04-26'),
        DateUtl.dateDiff('2026-10-31', '2026-11-03'),
      ],
      [
        ['2026-03-08', '2026-03-09'],
        ['2026-04-24', '2026-04-25'],
        ['2026-11-01', '2026-11-02'],
      ],
    ],
    ['a day is the local day', () => DateUtl.getWeekFromDate('2026-03-08'), t('sunday')],
    ['a text that is no date has no weekday', () => DateUtl.getWeekFromDate('soon'), ''],
    ['no date has no weekday', () => DateUtl.getWeekFromDate(''), ''],
    ['7 is Sunday', () => DateUtl.getWeek(7), t('sunday')],
    ['0 is Sunday too', () => DateUtl.getShortWeek(0), t('sundayShort')],
    ['there is no eighth day', () => DateUtl.getWeek(8), ''],
    ['a date and time keep their day', () => DateUtl.dateStr('2026-03-08 23:59:59'), '2026-03-08'],
    ['a business day has no time', () => DateUtl.ruleDateStr('2026-03-08'), '2026-03-08'],
    ['a pattern is followed', () => DateUtl.ruleDateStr('2026-03-08 14:05:00', 'HH:mm'), '14:05'],
    ['a missing date shows as nothing', () => DateUtl.dateText(undefined), ''],
    [
      'a recent time needs no year',
      () => DateUtl.monthDayTimeText('2026-03-08 14:05:59'),
      '03-08 14:05',
    ],
    ['the key of a month', () => DateUtl.formatMonth('2024-3'), '2024-03'],
    ['a leap year has 29 February', () => DateUtl.getMonthFinalDay('2024-02'), '2024-02-29'],
    ['a day without leading zeros', () => DateUtl.yearEndDate('2026-3-5'), '2026-12-31'],
  ])('%s', (_reason, result, expected) => {
    expect(result()).toEqual(expected);
  });

  test('today is read from the clock at each call', () => {
    // Half past midnight on a Sunday; months count from 0, so 2 is March. Sunday is day 0, and (0
    // + 6) % 7 goes back 6 days to Monday, 2 March. A week starting on Sunday would give the 8th
    // instead.
    vi.useFakeTimers({ now: new Date(2026, 2, 8, 0, 30), toFake: ['Date'] });
    expect(DateUtl.currentDate()).toBe('2026-03-08');
    expect(DateUtl.weekStartDate()).toBe('2026-03-02');
    expect(DateUtl.weekEndDate()).toBe('2026-03-08');
    expect(DateUtl.isCurrMonth('2026-03')).toBe(true);
    expect(DateUtl.recentDateString('26-03-08 00:10')).toBe(t('today'));
    expect(DateUtl.recentDateString('26-03-07 23:59')).toBe(t('yesterdayTitle'));
    expect(DateUtl.recentDateString('26-03-06 23:59')).toBe('03-06');
  });
});

// Each row lists the times told by successive answers, how long ago they were asked for, and what
// the clock then shows. Four minutes are under the limit of five and change nothing, and an answer
// asked for an hour ago is ignored. In the last row the second answer is 2 seconds off the
// device's clock, so the offset goes back to 0 and not to 2 seconds.
test.each<[string, told: (string | undefined)[], askedSecondsAgo: number, shown: string]>([
  ['a clock that is years behind', ['2026-12-31 19:30:00'], 1, '2026-12-31 19:30:00'],
  ['a server that tells none', [undefined], 1, '2020-01-01 08:00:00'],
  ['some minutes', ['2020-01-01 08:04:00'], 1, '2020-01-01 08:00:00'],
  ['an answer that was long under way', ['2019-12-31 23:00:00'], 3600, '2020-01-01 08:00:00'],
  [
    'a clock that is put right',
    ['2026-12-31 19:30:00', '2020-01-01 08:00:02'],
    1,
    '2020-01-01 08:00:00',
  ],
])('the shop’s time, with %s', (_case, told, askedSecondsAgo, shown) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2020, 0, 1, 8) });
  // The offset is kept in the module, so without this it would carry over into the next row, even
  // after a failure.
  onTestFinished(leaveShopClock);
  for (const time of told) followShopClock(time, Date.now() - askedSecondsAgo * 1000);
  expect(DateUtl.currentTime()).toBe(shown);
});
