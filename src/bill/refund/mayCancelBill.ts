import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { PaidBill } from './cancelQuestion';

const NOT_PAID: readonly number[] = [0, -1];

/** Whoever has made a sale takes it back as long as nothing was paid of it. */
export const isOwnUnpaid = ({ createdBy, payways = [] }: PaidBill & { createdBy?: number }) =>
  createdBy === stores.commonStore.userId &&
  payways.length > 0 &&
  payways.every(({ payFlag }) => NOT_PAID.includes(Number(payFlag)));

export const mayCancelBill = (right: string, bill: PaidBill & { createdBy?: number }) =>
  PermissionSvc.hasPermission(right) || isOwnUnpaid(bill);
