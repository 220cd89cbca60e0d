import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { endEditing } from '../components/form/endEditing';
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
      const key = SmartScannerSvc.addObserver(async (code) => {
        // Three are typed, and one more of them is scanned: these are four.
        await endEditing().catch(() => undefined);
        return latest.current?.(code);
      }, pageKey);
      return () => SmartScannerSvc.removeObserver(key);
    }, [isWaiting, pageKey]),
  );
}
