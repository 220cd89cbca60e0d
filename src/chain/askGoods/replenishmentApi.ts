import type { Rows } from '../../net/operation';
import { operation } from '../../net/operation';

/** A colour and size of the upstream's goods of which the shop should have more. */
export interface Proposal {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  colorName: string;
  sizeName: string;
  code: string;
  name: string;
  docId?: string;
  proposalNum: number;
  /** What the shop has. */
  stockNum: number;
  /** Asked for, ordered or on its way. */
  comingNum?: number;
}

/** A proposal of an earlier day, as the server keeps it. */
export interface ReplenishRecord extends Proposal {
  id: number;
  suppId: number;
  bizDate: string;
  planDays: number;
  /** 2: it became a request. */
  turnChainAskBill: number;
}

export const replenishmentApi = {
  proposals: operation<Rows<Proposal>>('vx-rofa-chain-spu-listReplenishmentProposal'),
  rule: operation<{ planDays: number }>('vx-rofa-chain-askRule-get'),
  saveRule: operation('vx-rofa-chain-askRule-save'),
  records: operation<Rows<ReplenishRecord>>('vx-rofa-chain-replen-list'),
  invalidate: operation('vx-rofa-chain-replen-invalidBatch'),
};
