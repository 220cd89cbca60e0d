import { useEffect } from 'react';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';

/** Whoever comes back from an application may take online payments by now. */
export function useFreshPayState() {
  useEffect(
    () => () => {
      loadInBackground(() => stores.commonStore.onlinePay.load());
    },
    [],
  );
}
