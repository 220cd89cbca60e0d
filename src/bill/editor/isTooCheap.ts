import type { BillDetailItem } from './BillDetailItem';
import type { BillLinesStore } from './BillLinesStore';

/**
 * Whether goods are cheaper than the user may sell them. Returned ones may be, and those that the bill
 * itself makes so cheap.
 */
export function isTooCheap(
  line: BillDetailItem,
  bill: Pick<BillLinesStore, 'minDiscount' | 'realPriceOf'>,
) {
  if (line.num <= 0 || line.roundDiscount >= bill.minDiscount) return false;
  const usual = bill.realPriceOf(line.goodsItem, line.price);
  return line.realPrice < usual && !line.isAt(usual);
}
