import type { SaveReply } from '../../bill/editor/BillApiSvc';
import { operation, type Rows } from '../../net/operation';
import type { Requisition, RequisitionSum } from './Requisition';

const ANSWER_TIMEOUT_MS = 30_000;

/** Goods that shops of one business ask each other for, and the answers. */
export const askBillApi = {
  commitApplyGoodsBill: operation<SaveReply>('vx-inv-askBill-saveBill'),
  loadApplyGoodsRecord: operation<Rows<Requisition>>('vx-inv-askBill-listBill'),
  loadApplyGoodsDetails: operation<Requisition>('vx-inv-askBill-getBillDetail'),
  applyGoodsToMove: operation<SaveReply>('vx-inv-move-out-bill-saveFromAskSum', {
    timeout: ANSWER_TIMEOUT_MS,
  }),
  loadApplyGoodsSummary: operation<RequisitionSum>('vx-inv-askBill-sumBySkuAndShop'),
  applyGoodsToEnd: operation('vx-inv-askBill-delete'),
  convertMoveGoodsToChainTransfer: operation<SaveReply>(
    'vx-inv-chain-move-ask-bill-convertToChainMoveBill',
    { timeout: ANSWER_TIMEOUT_MS },
  ),
};
