import { withChainGoods } from '../../bill/history/transfers/chainGoods';
import type { Demand, ShopBill } from '../../bill/history/transfers/ShopBill';
import { operation } from '../../net/operation';
import type { Requisition } from './Requisition';

/** Demands of the own shop, and those that it is asked to fill. */
export const OWN = 1;
export const ADDRESSED = 2;

const load = operation<Demand>('vx-inv-chain-move-ask-bill-detail');

export const loadDemand = async (id: number | string, type: number, chainUnitId?: number) =>
  withChainGoods((await load({ jsonParam: { id, type, chainUnitId } })).data);

/** What is answered: a requisition, or a demand of the chain in the same form. */
export type Answered = Pick<Requisition, 'id' | 'ver' | 'shopId' | 'vxCaption' | 'billDetails'>;

export const asRequisition = ({
  details = [],
  shopName = '',
  ...demand
}: ShopBill & Partial<Demand>): Answered => ({
  ...demand,
  vxCaption: { ...demand.vxCaption, shopId: shopName },
  billDetails: details.map((line) => ({ ...line, commitNum: line.num })),
});
