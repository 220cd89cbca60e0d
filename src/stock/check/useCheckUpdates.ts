import { useEffect, useRef } from 'react';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { asyncTaskNotifier } from '../../message/asyncTaskNotifier';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';

/** Reloads a page when plans or their bills change, on this device or another. */
export function useCheckUpdates(reload: () => Promise<unknown>) {
  const latest = useRef(reload);
  latest.current = reload;
  useEffect(() => {
    const follow = () => latest.current().catch(() => undefined);
    EventBus.on(EventTypes.SYNC_CHECK_PLAN_LIST, follow);
    const pushed = pushMessageCenter.addObserver(follow, KZMessageType.KZMessageCheckPlanUpdate);
    // Each page removes its own listener: the list beneath goes on listening.
    const stops = ['execCheckP', 'cancCheckP'].map((task) => asyncTaskNotifier.on(task, follow));
    return () => {
      EventBus.off(EventTypes.SYNC_CHECK_PLAN_LIST, follow);
      pushMessageCenter.removeObserver(pushed);
      for (const stop of stops) stop();
    };
  }, []);
}
