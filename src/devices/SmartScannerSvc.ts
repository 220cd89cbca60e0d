import { terminalScanner } from '../platform/terminalScanner';

type Observer = (code: string) => unknown;

const observers = new Map<symbol, Observer>();
let isListening = false;

/**
 * Leads codes from scanners to who asked for them last: the screen in front. When that one goes,
 * the one behind gets them again.
 */
export const SmartScannerSvc = {
  addObserver(callback: Observer): symbol {
    SmartScannerSvc.addPdaReceiver();
    const key = Symbol('addObserver');
    observers.set(key, callback);
    return key;
  },

  removeObserver(key: symbol) {
    observers.delete(key);
  },

  dispatch(code: string) {
    const newest = [...observers.values()].at(-1);
    newest?.(code.replace(/[\r\n|]/g, ''));
  },

  addPdaReceiver() {
    if (isListening) return;
    isListening = true;
    terminalScanner.subscribe(SmartScannerSvc.dispatch);
  },
};
