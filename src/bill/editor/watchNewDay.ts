import { reaction } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { BillEditorStore } from './BillEditorStore';

const LOOK_MS = 60_000;

/**
 * A bill is of the day on which its first goods come, not of that on which its page was opened. An empty
 * one shows the new day by itself.
 */
export function watchNewDay(store: BillEditorStore, changeDate: (date: string) => void) {
  function follow() {
    const today = DateUtl.dateStr();
    const isChosen = store.type === 'edit' || store.date !== store.proposedDate;
    if (store.date === today || isChosen) return;
    store.proposedDate = today;
    changeDate(today);
  }
  const timer = setInterval(() => store.hasContent || follow(), LOOK_MS);
  const stop = reaction(
    () => store.hasContent,
    (hasContent) => hasContent && follow(),
  );
  return () => {
    clearInterval(timer);
    stop();
  };
}
