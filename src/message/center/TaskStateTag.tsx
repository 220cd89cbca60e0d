/*
 * Turns a task's state code and progress into a coloured tag.
 */
import { StatusTag } from '../../components/list/StatusTag';
import { type TextKey, t } from '../../core/texts/i18n';

/** How far a task of the server is, by its code. */
const STATES: Record<number, { text: TextKey; status: string }> = {
  1: { text: 'taskRunning', status: 'info' },
  2: { text: 'taskFinished', status: 'success' },
  3: { text: 'taskFailed', status: 'error' },
};

export function TaskStateTag({ state, progress = 0 }: { state: number; progress?: number }) {
  // A code not in the table is shown as running.
  const { text, status } = STATES[state] ?? STATES[1];
  // Only a running task shows its share: 40 adds " 40%", while 0 adds nothing.
  const share = text === 'taskRunning' && progress > 0 ? ` ${progress}%` : '';
  return <StatusTag text={t(text) + share} status={status} />;
}
