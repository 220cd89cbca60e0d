import type { SaveReply } from '../../bill/editor/BillApiSvc';
import type { Json } from '../../core/Json';
import { operation, type Rows } from '../../net/operation';

const ANSWER_TIMEOUT_MS = 30_000;

/** Goods that shops of one business ask each other for, and the answers. */
export const askBillApi = {
  commitApplyGoodsBill: operation<SaveReply>('vx-inv-askBill-saveBill'),
  loadApplyGoodsRecord: operation<Rows<Json>>('vx-inv-askBill-listBill'),
  loadApplyGoodsDetails: operation<Json>('vx-inv-askBill-getBillDetail'),
  applyGoodsToMove: operation<SaveReply>('vx-inv-move-out-bill-saveFromAskSum', {
    timeout: ANSWER_TIMEOUT_MS,
  }),
  loadApplyGoodsSummary: operation<Json>('vx-inv-askBill-sumBySkuAndShop'),
  applyGoodsToEnd: operation('vx-inv-askBill-delete'),
  convertMoveGoodsToChainTransfer: operation<SaveReply>(
    'vx-inv-chain-move-ask-bill-convertToChainMoveBill',
    { timeout: ANSWER_TIMEOUT_MS },
  ),
};
