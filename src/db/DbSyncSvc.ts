import { shopNow } from '../core/numbers/DateUtl';
import { LocalEventKeys, LocalSettings } from '../core/parameters/LocalSettings';
import { AppLogger } from '../core/usage/AppLogger';
import { DbSyncCore } from './DbSyncCore';
import { tableTypes } from './tableTypes';

const WINDOW_SECONDS = 600;

/** Which tables wait for a synchronisation, and the timer that runs them all during the day. */
class DbSyncService {
  readonly taskPool = new Map<string, boolean>();
  readonly maxSyncInterval = WINDOW_SECONDS;
  /** The second of each window at which the timer runs, so that not all shops ask at once. */
  randomSec = 0;
  timer?: ReturnType<typeof setInterval>;
  private marks = new Map<string, number>();

  pushTask(type: string, now = false) {
    this.taskPool.set(type, true);
    this.marks.set(type, (this.marks.get(type) ?? 0) + 1);
    if (now) this.execTask(type);
  }

  pushAllTask() {
    for (const type of tableTypes) this.pushTask(type);
  }

  clearTask(type: string) {
    this.taskPool.set(type, false);
  }

  /** Gives the number of changed rows; 0 when the table didn't wait for a run or the run fails. */
  async execTask(type: string, force = false): Promise<number> {
    if (!force && !this.taskPool.get(type) && !DbSyncCore.isBehind(type)) return 0;
    const mark = this.marks.get(type);
    const count = await DbSyncCore.syncDataWithType(type).catch(() => 0);
    // What was marked meanwhile may have changed behind the run.
    if (this.marks.get(type) === mark) this.clearTask(type);
    return count;
  }

  async execTasks(types: readonly string[], force = false): Promise<number> {
    const isForced =
      force || LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.FORCE_SYNC) === '1';
    const counts = await Promise.all(types.map((type) => this.execTask(type, isForced)));
    return counts.reduce((sum, count) => sum + count, 0);
  }

  startTimer(reset = false) {
    this.stopTimer();
    if (reset) this.taskPool.clear();
    this.randomSec = Math.floor(Math.random() * WINDOW_SECONDS);
    AppLogger.logDefault(`<-----开始数据定时同步服务，定时秒数${this.randomSec}-${WINDOW_SECONDS}`);
    this.timer = setInterval(() => this.tick(), 1000);
  }

  stopTimer() {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private tick() {
    const hour = shopNow().getHours();
    if (hour === 23 || hour < 7) return;
    const seconds = Math.ceil(Date.now() / 1000);
    if (seconds % WINDOW_SECONDS !== this.randomSec) return;
    AppLogger.logDefault(`<-----定时同步数据，${seconds}-${this.randomSec}-${WINDOW_SECONDS}`);
    for (const type of tableTypes) this.execTask(type, true);
  }
}

export const DbSyncSvc = new DbSyncService();
