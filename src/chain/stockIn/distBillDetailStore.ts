import { ChainDistBillDetailStore } from './ChainDistBillDetailStore';
import type { DistributionBill } from './DistributionBill';
import { WrDistBillDetailStore } from './WrDistBillDetailStore';

interface Shown {
  isWr: boolean;
  isWrPreview?: boolean;
}

export const distBillDetailStore = (
  bill: DistributionBill,
  { isWr, isWrPreview }: Shown,
): ChainDistBillDetailStore =>
  isWr ? new WrDistBillDetailStore(bill, isWrPreview) : new ChainDistBillDetailStore(bill);
