import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { DbSyncCore } from './DbSyncCore';
import { DbSyncSvc } from './DbSyncSvc';
import { tableTypes } from './tableTypes';

const run = vi.spyOn(DbSyncCore, 'syncDataWithType');

beforeEach(() => {
  run.mockReset().mockResolvedValue(2);
  DbSyncSvc.taskPool.clear();
});
afterEach(() => {
  DbSyncSvc.stopTimer();
  vi.useRealTimers();
});

test('a table is synchronised when it waits, is forced, or all are', async () => {
  expect(await DbSyncSvc.execTask('hr_staff')).toBe(0);
  DbSyncSvc.pushTask('hr_staff');
  expect(await DbSyncSvc.execTasks(['hr_staff', 'sc_dict'])).toBe(2);
  expect(await DbSyncSvc.execTask('hr_staff')).toBe(0);
  expect(await DbSyncSvc.execTasks(['hr_staff', 'sc_dict'], true)).toBe(4);
  await LocalSettings.setLocalSettingByKey(LocalEventKeys.FORCE_SYNC, '1');
  expect(await DbSyncSvc.execTasks(['hr_staff'])).toBe(2);

  run.mockRejectedValue(new Error('gone'));
  DbSyncSvc.pushTask('sc_dict');
  expect(await DbSyncSvc.execTask('sc_dict')).toBe(0);
  expect(DbSyncSvc.taskPool.get('sc_dict')).toBe(false);
});

test('a table that changes during its run waits for another one', async () => {
  DbSyncSvc.pushTask('hr_staff');
  const running = DbSyncSvc.execTask('hr_staff');
  DbSyncSvc.pushTask('hr_staff');
  await running;
  expect(await DbSyncSvc.execTask('hr_staff')).toBe(2);
  expect(await DbSyncSvc.execTask('hr_staff')).toBe(0);
});

test.each([
  ['06:50:05', 0],
  ['07:00:00', 1],
  ['12:29:55', 1],
  ['22:50:05', 1],
  ['22:59:59', 0],
])('from %s on the timer runs %i times within nine minutes', async (time, times) => {
  vi.useFakeTimers({ now: new Date(`2026-03-05T${time}.500`) });
  vi.spyOn(Math, 'random').mockReturnValue(9 / 600);
  DbSyncSvc.startTimer(true);
  expect(DbSyncSvc.randomSec).toBe(9);
  await vi.advanceTimersByTimeAsync(540_000);
  expect(run).toHaveBeenCalledTimes(times * tableTypes.length);
});
