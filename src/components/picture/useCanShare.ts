import { useEffect, useState } from 'react';
import { shareSheet } from '../../platform/shareSheet';

/** Whether this device hands things to other applications: most browsers on a desk don't. */
export function useCanShare() {
  const [canShare, setCanShare] = useState(false);
  useEffect(() => {
    shareSheet.isAvailable().then(setCanShare, () => undefined);
  }, []);
  return canShare;
}
