import { useEffect } from 'react';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openEditorOf } from '../editor/BillEditorSession';

/** On a phone the goods lie over their bill, which hears no scanner meanwhile: its codes are handed on. */
export function useScannerOverBill(editStore: object, navigation: ScreenProps['navigation']) {
  const { isInner } = useDuoDisplay();

  useEffect(() => {
    if (isInner) return;
    let key: symbol | undefined;
    const stop = () => {
      if (key) SmartScannerSvc.removeObserver(key);
      key = undefined;
    };
    const start = () => {
      const editor = openEditorOf(editStore);
      if (editor && !key) key = SmartScannerSvc.addObserver(editor.scannerSvc.read);
    };
    if (navigation.isFocused()) start();
    const cleanups = [
      navigation.addListener('focus', start),
      navigation.addListener('blur', stop),
      stop,
    ];
    return () => {
      for (const cleanup of cleanups) cleanup();
    };
  }, [editStore, navigation, isInner]);
}
