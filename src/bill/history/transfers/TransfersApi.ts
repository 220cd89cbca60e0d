/*
 * Ties the requests about transfers and requisitions to named server operations and the types of
 * their answers. Transfers within one business and those in a chain have separate operations, so a
 * store must keep to the family of its bills.
 */
import { operation, type Rows } from '../../../net/operation';
import { withChainGoods } from './chainGoods';
import type { ChainTransfer, Demand, Transfer } from './ShopBill';

const loadInChain = operation<ChainTransfer>('vx-inv-chain-move-bill-detail');

/** Goods on their way between shops, within one business and in a chain. */
export const TransfersApi = {
  syncBills: operation<Rows<Transfer>>('vx-inv-move-bill-list'),
  syncBillDetails: operation<Transfer>('vx-inv-move-out-bill-getBeanById'),
  cancellationBill: operation('vx-inv-move-out-bill-cancel'),
  cancellationInBill: operation('vx-inv-move-prein-bill-cancel'),
  transfersIn: operation('vx-inv-move-in-bill-receive'),
  rollBack: operation('vx-inv-move-in-bill-cancel'),
  syncChainBills: operation<Rows<ChainTransfer>>('vx-inv-chain-move-bill-list'),
  // Resolves to what withChainGoods makes of the bill, already taken out of data. With
  // syncBillDetails the caller has to unwrap data itself.
  syncChainBillDetails: async (id: number | string) =>
    withChainGoods((await loadInChain({ id })).data),
  chainTransfersIn: operation('vx-inv-chain-move-bill-confirm'),
  chainRollBack: operation('vx-inv-chain-move-bill-revoke'),
  cancelChainBill: operation('vx-inv-chain-move-bill-cancel'),
  syncRequisitions: operation<Rows<Demand>>('vx-inv-chain-move-ask-bill-list'),
};
