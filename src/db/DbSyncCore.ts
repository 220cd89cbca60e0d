import { againLater } from '../core/loading/loadAgain';
import { i18n, t } from '../core/texts/i18n';
import { listed } from '../core/texts/punctuation';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { cancelled } from '../net/cancelled';
import { crashUploadInterceptor } from '../net/crashUploadInterceptor';
import { isCancel } from '../net/isCancel';
import { crashReport } from '../platform/crashReport';
import { DbSvc } from './DbSvc';
import { dbFilePath } from './dbFilePath';
import { clearTable, isComplete, syncTable } from './syncTable';
import { type TableType, tableTypes } from './tableTypes';

interface Caller {
  resolve(count: number): void;
  reject(error: unknown): void;
}

/** The one run that serves every call made while another run of its type is under way. */
interface FollowUp {
  clear: boolean;
  callers: Caller[];
}

const executing = new Set<TableType>();
const followUps = new Map<TableType, FollowUp>();
const lastWork = new Map<TableType, Promise<unknown>>();

/** Tables whose last run failed. */
const behind = new Set<TableType>();
const catchUp = () => Promise.all([...behind].map((type) => syncDataWithType(type)));

/** Runs and clears of one table never overlap. */
function inTurn<Result>(type: TableType, work: () => Promise<Result>) {
  const result = (lastWork.get(type) ?? Promise.resolve()).then(work);
  lastWork.set(
    type,
    result.catch(() => undefined),
  );
  return result;
}

async function run(type: TableType, clear: boolean) {
  executing.add(type);
  try {
    const count = await inTurn(type, () => syncTable(type, clear));
    behind.delete(type);
    return count;
  } catch (error) {
    if (!isCancel(error)) {
      behind.add(type);
      againLater(catchUp, error);
    }
    throw error;
  } finally {
    executing.delete(type);
    startFollowUp(type);
  }
}

function startFollowUp(type: TableType) {
  const followUp = followUps.get(type);
  if (!followUp) return;
  followUps.delete(type);
  AppLogger.log(LogTypeEnum.DataBaseLog, `-->sync from queue: ${type}`);
  run(type, followUp.clear).then(
    (count) => {
      for (const caller of followUp.callers) caller.resolve(count);
    },
    (error) => {
      for (const caller of followUp.callers) caller.reject(error);
    },
  );
}

async function syncDataWithType(type: string, clear = false): Promise<number> {
  if (!isTableType(type)) return 0;
  if (!executing.has(type)) return run(type, clear);
  return new Promise((resolve, reject) => {
    const followUp = followUps.get(type) ?? { clear: false, callers: [] };
    followUp.clear ||= clear;
    followUp.callers.push({ resolve, reject });
    followUps.set(type, followUp);
  });
}

const isTableType = (type: string): type is TableType => tableTypes.includes(type as TableType);

/** Does the work for each type at the same time; what failed is named in one error. */
async function forEachType(
  types: readonly string[],
  work: (type: string) => Promise<unknown>,
  onError: (type: string, error: Error) => void,
  advice: string,
) {
  const results = await Promise.allSettled(types.map(work));
  const failed = types.flatMap((type, index) => {
    const result = results[index];
    return result.status === 'rejected' ? [{ type, error: result.reason }] : [];
  });
  if (!failed.length) return;
  if (failed.every(({ error }) => isCancel(error))) throw failed[0].error;
  for (const { type, error } of failed) onError(type, error);
  const names = listed(failed.map(({ type }) => i18n.t(`table_${type}`)));
  throw new Error(`${failed.length === tableTypes.length ? t('table_all') : names}${advice}`);
}

function report(error: Error, fingerprint: string) {
  if (!crashUploadInterceptor({}, error)) return;
  crashReport.captureException(error, { fingerprint: [fingerprint], tags: { type: 'database' } });
}

/** Brings the local tables up to date, one run a table at a time. */
export const DbSyncCore = {
  tableTypes,
  dbFilePath,
  syncDataWithType,

  async configureDB() {
    try {
      await DbSvc.getInstance().init();
    } catch (error) {
      report(error as Error, 'database-connect-error');
      throw error;
    }
  },

  /** True while the goods have never been synchronised into this file. */
  async isWholeSync() {
    const tables = await Promise.all([isComplete('dres_style'), isComplete('dres_style_detail')]);
    return !tables.every(Boolean);
  },

  /** The last run of the table failed: whoever needs its rows should have them brought first. */
  isBehind(type: string) {
    return isTableType(type) && behind.has(type);
  },

  syncData() {
    return DbSyncCore.syncDataWithTypes(tableTypes);
  },

  syncDataWithTypes(types: readonly string[], clear = false) {
    return forEachType(
      types,
      (type) => syncDataWithType(type, clear),
      (type, error) => AppLogger.log(LogTypeEnum.CrashLog, `${type} error: ${error.message}`),
      t('syncFailedAdvice'),
    );
  },

  async clearDataWithType(type: string) {
    if (isTableType(type)) await inTurn(type, () => clearTable(type));
  },

  clearData() {
    return forEachType(
      tableTypes,
      DbSyncCore.clearDataWithType,
      (type, error) => {
        AppLogger.log(LogTypeEnum.CrashLog, `-->clear ${type} error: ${error.message}`);
        report(error, 'database-clear-error');
      },
      t('clearFailedAdvice'),
    );
  },

  /** Drops the runs that wait for another one; their callers hear that they were cancelled. */
  clearSyncQueues() {
    for (const { callers } of followUps.values()) {
      for (const caller of callers) caller.reject(cancelled());
    }
    followUps.clear();
    behind.clear();
  },
};

DbSvc.getInstance().refill = () => DbSyncCore.syncData();
