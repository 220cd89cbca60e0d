import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { isGiftLine } from '../giftLine';
import type { SaleFormPayWay } from '../saleForm';

const CLASSES: Record<number, string> = {
  [BillCustomPayModelType.balancePay]: 'balance',
  [BillCustomPayModelType.storedGiftPay]: 'gift',
};

export interface TrackedLine {
  num: number | string;
  typeId?: number;
  isGift?: boolean;
}

/** Whether goods are sold, returned or both; gifts don't count. */
export function saleScene(lines: readonly TrackedLine[] = []) {
  const paid = lines.filter((line) => !isGiftLine(line) && !line.isGift);
  const isSale = paid.some(({ num }) => Number(num) > 0);
  const isReturn = paid.some(({ num }) => Number(num) < 0);
  if (isSale && isReturn) return 'mixed';
  if (isSale) return 'sale';
  return isReturn ? 'return' : 'unknown';
}

/** From where the money of a sale comes, and whether from more than one place. */
export function salePayment(payways: readonly Pick<SaleFormPayWay, 'typeId' | 'money'>[] = []) {
  const used = payways.filter(({ money }) => Number(money));
  const kinds = new Set(used.map(({ typeId }) => CLASSES[typeId] ?? 'account'));
  const [kind = 'unpaid', ...others] = kinds;
  return {
    kind: others.length ? 'mixed' : kind,
    combination: used.length > 1 ? 'combination' : 'single',
  };
}
