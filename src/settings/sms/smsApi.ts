import { operation } from '../../net/operation';

/** The text messages that the unit sends to its customers. */
export const smsApi = {
  fetchSmsBalance: operation<{ val?: number }>('vx-mdm-getUnitSmsBalance'),
  recharge: operation<{ val: string }>('vx-mdm-branch-rechargeSmsBycrm'),
  rechargeRecord: operation<{ val: string }>('vx-mdm-getSmsBalnaceChangeLogPdf'),
};
