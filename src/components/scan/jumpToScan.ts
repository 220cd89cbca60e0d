import { navigationRef } from '../../navigation/navigationRef';
import { DefaultScanAdaptor } from './ScanAdaptor';
import { ScanSvc } from './ScanSvc';

interface ScanRequest {
  params?: {
    /** Gets each code; `done(true)` goes on scanning, `done(false)` closes the scanner. */
    didReceivedData?: (code: string, done: (keepScanning: boolean) => void) => void;
  };
}

/** Opens the camera for a screen that only wants a code back. */
export async function jumpToScan({ params = {} }: ScanRequest): Promise<void> {
  const adaptor = new DefaultScanAdaptor('all');
  adaptor.setResultCb((code) => {
    const { didReceivedData } = params;
    if (!didReceivedData) return false;
    return new Promise((resolve) => {
      didReceivedData(code, (keepScanning) => {
        // Whoever has left the scanner meanwhile would lose the page that he is on.
        const isInFront = navigationRef.getCurrentRouteParams().adaptor === adaptor;
        if (!keepScanning && isInFront) navigationRef.pop();
        resolve(keepScanning);
      });
    });
  });
  await ScanSvc.shared().scan(adaptor);
}
