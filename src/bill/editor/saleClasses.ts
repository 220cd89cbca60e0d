import type { Json } from '../../core/Json';
import { BillCustomPayModelType } from '../BillCustomPayModelType';

const GIFT = 2;

const CLASSES: Record<number, string> = {
  [BillCustomPayModelType.balancePay]: 'balance',
  [BillCustomPayModelType.storedGiftPay]: 'gift',
};

/** Whether goods are sold, returned or both; gifts don't count. */
export function saleScene(lines: readonly Json[] = []) {
  const paid = lines.filter(({ typeId, isGift }) => Number(typeId) !== GIFT && !isGift);
  const isSale = paid.some(({ num }) => Number(num) > 0);
  const isReturn = paid.some(({ num }) => Number(num) < 0);
  if (isSale && isReturn) return 'mixed';
  if (isSale) return 'sale';
  return isReturn ? 'return' : 'unknown';
}

/** From where the money of a sale comes, and whether from more than one place. */
export function salePayment(payways: readonly Json[] = []) {
  const used = payways.filter(({ money }) => Number(money));
  const kinds = new Set(used.map(({ typeId }) => CLASSES[typeId] ?? 'account'));
  const [kind = 'unpaid', ...others] = kinds;
  return {
    kind: others.length ? 'mixed' : kind,
    combination: used.length > 1 ? 'combination' : 'single',
  };
}
