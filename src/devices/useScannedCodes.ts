import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { SmartScannerSvc } from './SmartScannerSvc';

/** A page's turn to get what scanners read: as long as it is in use, and not while it is leaving. */
export function useScannedCodes(onCode?: (code: string) => unknown) {
  const latest = useRef(onCode);
  latest.current = onCode;
  const isWaiting = Boolean(onCode);
  const { key: pageKey } = useRoute();
  useFocusEffect(
    useCallback(() => {
      if (!isWaiting) return;
      const key = SmartScannerSvc.addObserver((code) => latest.current?.(code), pageKey);
      return () => SmartScannerSvc.removeObserver(key);
    }, [isWaiting, pageKey]),
  );
}
