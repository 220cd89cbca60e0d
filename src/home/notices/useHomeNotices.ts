import { useEffect } from 'react';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { interactions } from '../../platform/interactions';

/** Loads what the home page shows by itself once the page stands. */
export function useHomeNotices(navigation: ScreenProps['navigation']) {
  useEffect(() => {
    let isThere = true;
    let stop = () => {};
    const cancel = interactions.after(async () => {
      const { watchHomeNotices } = await import('./watchHomeNotices');
      // Nothing opens while the first goods come onto the device.
      await stores.startBusiness();
      if (isThere) stop = watchHomeNotices(navigation);
    });
    return () => {
      isThere = false;
      cancel();
      stop();
    };
  }, [navigation]);
}
