import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { SaleFormPayWay } from '../saleForm';
import type { PaidBill } from './cancelQuestion';

const STORED: readonly number[] = Object.values(BillCustomPayModelType);

/**
 * Whether a phone is still to pay all that a sale's customer has no money for with the shop. What it didn't pay
 * before he left with the goods is a debt.
 */
export function isToBePaid(payways: readonly Pick<SaleFormPayWay, 'typeId' | 'payFlag'>[] = []) {
  const ways = payways.filter(({ typeId }) => !STORED.includes(Number(typeId)));
  return ways.length > 0 && ways.every(({ payFlag }) => Number(payFlag) === 0);
}

/** Whoever has made a sale takes it back as long as nothing was paid of it. */
export const isOwnUnpaid = ({ createdBy, payways }: PaidBill & { createdBy?: number }) =>
  createdBy === stores.commonStore.userId && isToBePaid(payways);

export const mayCancelBill = (right: string, bill: PaidBill & { createdBy?: number }) =>
  PermissionSvc.hasPermission(right) || isOwnUnpaid(bill);
