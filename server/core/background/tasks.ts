import type { Session } from '../people/session';
import { insert, timeText } from '../records/record';
import { push } from './push';

/** What the task list calls each kind of task. */
const TITLES = {
  batchAdjustSpuPrice: '批量调价',
  batchDeleteSpu: '批量删除货品',
  batchDisableCust: '批量停用客户',
  batchDisableSpu: '批量停用货品',
  batchEnableCust: '批量启用客户',
  batchEnableSpu: '批量启用货品',
  batchUpdateCustProp: '批量修改客户',
  batchUpdateSpuProp: '批量修改货品',
  cancCheckP: '作废盘点计划',
  execCheckP: '按盘点结果更新库存',
  mallSpuSync: '货品同步到商城',
  recalcScore: '重新计算积分',
};

export type JobType = keyof typeof TITLES;

/** Whether somebody has begun it and hears of its end. */
export const isJob = (name: string): name is JobType => Object.hasOwn(TITLES, name);

export const TaskState = { running: 1, finished: 2, failed: 3 } as const;

/** A message about what its reader has begun himself. */
export const OWN_TASK = 'asyncTask';

function note(
  title: string,
  task: { jobType: string; bizType: string; fileUrl?: string },
  session: Session,
) {
  const now = timeText();
  const state = { state: TaskState.finished, progress: 100, startDate: now, endDate: now };
  const { id } = insert('task', { ...task, ...state, title }, session);
  const { jobType, fileUrl } = task;
  const message = {
    title: '任务已完成',
    content: title,
    tagOne: OWN_TASK,
    readFlag: 0,
    userId: session.userId,
    body: { id, jobType, fileUrl, name: title },
  };
  if (session.userId) insert('message', message, session);
}

/**
 * Tells the unit that a task has ended which the application doesn't wait for, such as a change of
 * many records. Here it is done at once, so the message follows the answer.
 */
export function finishTask(jobType: JobType, session: Session) {
  const { unitId } = session;
  note(TITLES[jobType], { jobType, bizType: 'BATCH' }, session);
  queueMicrotask(() => push({ type: 'KZMessageAsyncTaskFinish', body: { jobType } }, { unitId }));
}

/** A file that somebody had made of a list is his alone. */
export function noteExport(name: string, fileUrl: string, session: Session) {
  note(name, { jobType: 'export', bizType: 'EXPORT', fileUrl }, session);
}
