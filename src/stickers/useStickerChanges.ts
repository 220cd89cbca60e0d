import { useEffect, useRef } from 'react';
import { EventBus } from '../core/events/EventBus';
import { PasterEventTypes } from './PasterEventTypes';

/** Lets a page follow what other pages change of a sticker, or of any. */
export function useStickerChanges(renew: () => unknown, code?: string) {
  const latest = useRef(renew);
  latest.current = renew;
  useEffect(() => {
    const follow = (changed?: { code?: string }) => {
      if (!code || !changed?.code || changed.code === code) latest.current();
    };
    return EventBus.on(PasterEventTypes.PASTER_REFRESH, follow);
  }, [code]);
}
