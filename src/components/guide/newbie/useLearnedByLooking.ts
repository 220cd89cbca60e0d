import { useEffect } from 'react';
import { captureSession } from '../../../core/loading/captureSession';
import { NewbieTaskManager } from './NewbieTaskManager';
import type { TaskStepKey } from './newbieTaskSteps';

/** Whoever has looked at a page has learned it. He hears so when he leaves: it would hide the page. */
export function useLearnedByLooking(step: TaskStepKey) {
  useEffect(() => {
    const isSameSession = captureSession();
    return () => {
      if (isSameSession()) NewbieTaskManager.shared().report(step);
    };
  }, [step]);
}
