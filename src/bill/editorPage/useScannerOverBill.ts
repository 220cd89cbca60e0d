import { useScannedCodes } from '../../devices/useScannedCodes';
import type { FilledBill } from './takePickedGoods';

/** Who scans on a page over a bill goes on with the next piece: it gets there, and what is typed here stays. */
export function useScannerOverBill({ entryPages }: Pick<FilledBill, 'entryPages'>) {
  useScannedCodes(entryPages.readCode && ((code) => entryPages.readCode?.(code)));
}
