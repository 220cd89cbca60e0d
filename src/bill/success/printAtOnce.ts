import { PrintManager } from '../../print/PrintManager';
import type { BillType } from '../BillType';

/** What was just saved comes on paper by itself, where the user has it so. */
export async function printAtOnce(billType: BillType, print: () => unknown) {
  const isWanted = await PrintManager.shared()
    .autoPrint(billType)
    .catch(() => false);
  if (isWanted) print();
}
