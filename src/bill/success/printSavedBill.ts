import { showError } from '../../components/popup/showError';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { PrintManager } from '../../print/PrintManager';
import { previewSale } from '../../print/previewSale';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { SuccessPage } from './SuccessPage';
import { trackSavedSale } from './trackSavedSale';

/** What printers call this kind of bill. They know an order to a supplier as a kind of purchase. */
export function printKind({ route }: SuccessPage) {
  const { type, isOrder } = route.params;
  return isOrder && billKind(type).isSold ? BillType.ORDER : type;
}

export async function printSavedBill(page: SuccessPage, mode: 'manual' | 'auto' = 'manual') {
  const { type, subtype, data } = page.route.params;
  const isDemand = type === BillType.TRANSFERS && data.isOrder;
  if (type === BillType.CHECK || isDemand) return;
  trackSavedSale(page, 'apply', 'print', mode);
  // Each supplier's bill has a paper of its own.
  for (const id of data.ids?.split(',').map(Number) ?? [data.val]) {
    await BillPrintSvc.printBill(
      {
        billType: printKind(page),
        printType: 'bill',
        id,
        billSubType: subtype,
        ...(data.isChain && { extParams: { isChain: true } }),
      },
      // Labels for boxes are a choice, and nobody is asked for a paper that comes by itself.
      mode === 'manual' && billKind(type).isSold,
    );
  }
}

export async function previewSavedSale(page: SuccessPage) {
  const { val: id } = page.route.params.data;
  if (!id) return;
  trackSavedSale(page, 'open', 'print_preview', 'manual');
  if (PrintManager.shared().isPrintV3) trackSavedSale(page, 'apply', 'print_preview', 'manual');
  await previewSale(id, page.store.isReturn).catch(showError);
}
