import { minus } from '../../core/numbers/DecimalMath';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';

/** What a changed bill had left open when it was saved; below 0 its customer had paid too much, which is nobody else's. */
export function openThen({ originData, customer, isOrder }: CoreBillEditorStore): number {
  const { main, payways = [] } = originData ?? {};
  const paid = payways.filter(({ payFlag }) => Number(payFlag) === 1);
  // The deposit of an order is among its own ways to pay.
  const deposit = isOrder ? 0 : Number(main?.prepaid) || 0;
  const money = paid.map((way) => Number(way.money) || 0);
  const open = minus(Number(main?.totalMoney) || 0, deposit, ...money);
  const isHis = Number(main?.compId) === Number(customer?.id ?? 0);
  return isHis ? open : Math.max(0, open);
}
