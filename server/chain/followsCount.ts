/*
 * Books the shop's receipt of a distributed bill without a further step if the changed bill agrees
 * with the shop's count in pieces, prices and total; otherwise it books nothing and returns false.
 */
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { find } from '../core/records/record';
import { bookReceipt } from '../purchase/receipts';
import { countedLines } from './countedLines';
import { distributionsOf } from './distribution';

/** Whoever corrects his bill to what the shop has counted already leaves it nothing to do. */
export function followsCount(billId: number, shop: Session) {
  const [found] = distributionsOf(undefined, shop, billId);
  const purchase = found?.isChanged && (find('purchase', found.done?.purBillId, shop) as Bill);
  if (!purchase) return false;
  const isOpen = countedLines(found, shop).some(
    ({ own, line }) => own?.num !== line?.num || own?.realPrice !== line?.realPrice,
  );
  // A difference of up to CENT between the two totals still passes.
  if (isOpen || Math.abs(sum([purchase.due, -found.bill.goodsMoney])) > CENT) return false;
  bookReceipt(found.bill, purchase.id, shop, found.done?.newStyles);
  return true;
}
