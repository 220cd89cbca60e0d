import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/Features';
import type { Bill } from '../core/billKinds';
import { peopleWith } from '../core/people';
import { find, insert } from '../core/record';
import type { Session } from '../core/session';
import { asUnit } from './chainPartners';
import { upstreamsOf } from './upstreams';

/** By the kind of the upstream: the tag of its bills, and of those that it has changed. */
const TAGS = {
  chain: ['chainPurDist', 'chainPurDist'],
  link: ['chainLinkDistBill', 'chainLinkEditDistBill'],
} as const;

/** Whoever takes goods in hears what the head office or a linked wholesaler has sent or changed. */
export function tellOfDelivery(sale: Bill, session: Session) {
  const customer = find('sc_user_cust', sale.compId, session);
  // What the shop itself has sent back is no news there.
  if (!customer?.buyerShopId || sale.srcType === BillRecordType.WrReturn) return;
  const { buyerUnitId, buyerShopId: shopId } = customer;
  const shop = asUnit(buyerUnitId, shopId, session);
  const upstream = upstreamsOf(shop).find(({ upUnitId }) => upUnitId === session.unitId);
  if (!upstream) return;
  const isChanged = sale.ver > 1;
  const message = {
    title: isChanged ? '配货单已修改' : '新的配货单',
    content: `${upstream.name}：${sale.totalNum}件`,
    tagOne: TAGS[upstream.type][isChanged ? 1 : 0],
    ...{ readFlag: 0, createdBy: 0, body: { billId: sale.id } },
  };
  for (const { userId } of peopleWith([Features.purchase.chainSaleGoods], shopId, shop)) {
    insert('message', { ...message, userId }, shop);
  }
}
