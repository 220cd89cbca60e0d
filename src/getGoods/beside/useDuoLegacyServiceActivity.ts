import { useMemo } from 'react';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ServiceActivity } from './createServiceMenu';

/** Whether the page still stands where it was first seen, and is in use. */
export function useDuoLegacyServiceActivity(): ServiceActivity {
  const activity = useDuoNewbieActivity();
  return useMemo(() => {
    let wasThere = false;
    function valid() {
      const isThere = activity.valid();
      wasThere ||= isThere;
      return isThere;
    }
    return {
      valid,
      canInteract: () => valid() && activity.canMeasure(),
      terminal: () => !valid() && wasThere,
      subscribe: activity.subscribe,
    };
  }, [activity]);
}
