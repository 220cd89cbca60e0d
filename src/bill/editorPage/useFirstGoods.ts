import { when } from 'mobx';
import { useEffect } from 'react';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import type { TaskStepKey } from '../../components/guide/newbie/newbieTaskSteps';

/** Steps of a first job that are done once goods are on the bill, however they came there. */
export function useFirstGoods(bill: { totalNum: number }, ...steps: TaskStepKey[]) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page has its own steps
  useEffect(
    () =>
      when(
        () => bill.totalNum !== 0,
        () => void NewbieTaskManager.shared().report(...steps),
      ),
    [bill],
  );
}
