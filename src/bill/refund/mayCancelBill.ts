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

interface MadeBill extends PaidBill {
  createdBy?: number;
  isSold?: boolean;
}

/** Whoever has made a sale takes it back as long as it never counted as sold. */
export const isOwnUnpaid = ({ createdBy, isSold, payways }: MadeBill) =>
  createdBy === stores.commonStore.userId && !isSold && isToBePaid(payways);

export const mayCancelBill = (right: string, bill: MadeBill) =>
  PermissionSvc.hasPermission(right) || isOwnUnpaid(bill);
