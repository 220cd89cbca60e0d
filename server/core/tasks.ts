import { push } from './push';
import type { Session } from './session';

/**
 * Tells the unit that a task has ended which the application doesn't wait for, such as a change of
 * many records. Here it is done at once, so the message follows the answer.
 */
export function finishTask(jobType: string, { unitId }: Session) {
  queueMicrotask(() => push({ type: 'KZMessageAsyncTaskFinish', body: { jobType } }, { unitId }));
}
