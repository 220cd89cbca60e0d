import { useEffect } from 'react';
import { stores } from '../../core/stores';

/** Whoever comes back from an application may take online payments by now. */
export function useFreshPayState() {
  useEffect(
    () => () => {
      stores.commonStore.onlinePay.load().catch(() => undefined);
    },
    [],
  );
}
