import { minus } from '../../core/numbers/DecimalMath';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';

/** What a changed bill had left open when it was saved, by the sign of what it cost. */
export function leftOpen({ originData, isOrder }: CoreBillEditorStore) {
  const { main, payways = [] } = originData ?? {};
  const paid = payways.filter(({ payFlag }) => Number(payFlag) === 1);
  // The deposit of an order is among its own ways to pay.
  const deposit = isOrder ? 0 : Number(main?.prepaid) || 0;
  const money = paid.map((way) => Number(way.money) || 0);
  return minus(Number(main?.totalMoney) || 0, deposit, ...money);
}

/** A changed bill is still that of its former customer. */
export const isHis = ({ originData, customer }: CoreBillEditorStore) =>
  Number(originData?.main.compId) === Number(customer?.id ?? 0);

/** What it had left open for its customer of now; below 0 that of then had paid too much, which is nobody else's. */
export function openThen(bill: CoreBillEditorStore): number {
  const open = leftOpen(bill);
  return isHis(bill) ? open : Math.max(0, open);
}
