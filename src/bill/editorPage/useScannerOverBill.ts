import { endEditing } from '../../components/form/endEditing';
import { useScannedCodes } from '../../devices/useScannedCodes';
import type { FilledBill } from './takePickedGoods';

/** Who scans on a page over a bill goes on with the next piece: it gets there, and what is typed here stays. */
export function useScannerOverBill({ entryPages }: Pick<FilledBill, 'entryPages'>) {
  async function read(code: string) {
    // Three are typed, and one more of them is scanned: these are four.
    await endEditing().catch(() => undefined);
    entryPages.readCode?.(code);
  }
  useScannedCodes(entryPages.readCode && read);
}
