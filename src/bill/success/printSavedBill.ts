import { BillPrintSvc } from '../../print/BillPrintSvc';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { SuccessPage } from './SuccessPage';
import { trackSavedSale } from './trackSavedSale';

/** What the printer settings call this kind of bill. */
export const printKind = ({ route }: SuccessPage) =>
  route.params.isOrder ? BillType.ORDER : route.params.type;

export function printSavedBill(page: SuccessPage, mode: 'manual' | 'auto' = 'manual') {
  const { type, subtype, data } = page.route.params;
  if (type === BillType.CHECK) return;
  trackSavedSale(page, 'apply', 'print', mode);
  BillPrintSvc.printBill(
    { billType: printKind(page), printType: 'bill', id: data.val, billSubType: subtype },
    // Labels for boxes are a choice, and nobody is asked for a paper that comes by itself.
    mode === 'manual' && billKind(type).isSold,
  );
}
