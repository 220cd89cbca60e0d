import { SAVE_TIMEOUT_MS, type SaveReply } from '../../bill/editor/BillApiSvc';
import { operation, type Rows } from '../../net/operation';
import type { CheckedStyle } from './CheckPlanPLStore';
import type { CheckBill, CheckPlan, LoadedCheck } from './checkPlans';

interface CheckedSku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num?: number;
  /** It was counted before today. */
  isEarlier?: number;
}

/** The server's operations on stock checks. */
export const CheckApi = {
  saveCheckBill: operation<SaveReply>('vx-rofa-saveCheckBill', { timeout: SAVE_TIMEOUT_MS }),
  saveCheckPlan: operation<{ val: number; billNo: string }>('vx-rofa-saveCheckPlan'),
  fetchCheckPlanList: operation<Rows<CheckPlan>>('vx-rofa-fetchCheckPlanList'),
  cancellationCheckPlan: operation('vx-rofa-cancellationCheckPlan'),
  dealCheckPlan: operation('vx-rofa-dealCheckPlan', { timeout: SAVE_TIMEOUT_MS }),
  rollBackCheckPlan: operation('vx-rofa-rollBackCheckPlan', { timeout: SAVE_TIMEOUT_MS }),
  copyCheckPlan: operation<{ val: number }>('vx-rofa-copyCheckPlan'),
  fetchCheckPlanDetail: operation<Rows<CheckBill> & { main: CheckPlan }>(
    'vx-rofa-fetchCheckPlanDetail',
  ),
  deleteCheckBill: operation('vx-rofa-deleteCheckBill'),
  fetchCheckBillDetail: operation<LoadedCheck>('vx-rofa-fetchCheckBillDetail'),
  fetchCheckBills: operation<Rows<CheckBill>>('vx-rofa-checkBill-list'),
  /** The colours and sizes that the saved bills of a plan have counted, and lately those of others. */
  loadCheckedSkus: operation<Rows<CheckedSku> & { others?: CheckedSku[] }>(
    'vx-rofa-loadCheckedSkus',
  ),
  fetchCheckPlanPL: operation<Rows<CheckedStyle>>('vx-rofa-fetchCheckPlanPL'),
  fetchUnCheckGoods: operation<Rows<CheckedStyle>>('vx-rofa-fetchUnCheckGoods'),
  exportBillForSkuListByPlanId: operation<{ val: string }>('vx-rofa-exportBillForSkuListByPlanId', {
    timeout: SAVE_TIMEOUT_MS,
  }),
};
