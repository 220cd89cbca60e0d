import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { find, records } from '../core/records/record';
import { asUnit } from './chainPartners';
import { DISTRIBUTION } from './distribution';
import { upstreamsOf } from './upstreams';

/** By the kind of the upstream: the tag of its bills, and of those that it has changed. */
const TAGS = {
  chain: ['chainPurDist', 'chainPurDist'],
  link: ['chainLinkDistBill', 'chainLinkEditDistBill'],
} as const;

/** Where the goods are already, if the shop has taken the bill in. */
function purchaseOf(billId: number, shop: Session) {
  const [done] = records('receiptDone', { billId, flag: 1 }, shop);
  return find('purchase', done?.purBillId, shop);
}

/** Whoever takes goods in hears what the head office or a linked wholesaler has sent, changed or withdrawn. */
export function tellOfDelivery(sale: Bill, session: Session, isWithdrawn = false) {
  const customer = find('sc_user_cust', sale.compId, session);
  // What the shop itself has sent back is no news there.
  if (!customer?.buyerShopId || sale.srcType === BillRecordType.WrReturn) return;
  const { buyerUnitId, buyerShopId: shopId } = customer;
  const shop = asUnit(buyerUnitId, shopId, session);
  const upstream = upstreamsOf(shop).find(({ upUnitId }) => upUnitId === session.unitId);
  if (!upstream) return;
  const isChanged = sale.ver > 1;
  const about = `${upstream.name}：${sale.totalNum}件`;
  const purchase = isWithdrawn && purchaseOf(sale.id, shop);
  const title = isWithdrawn ? '配货单已撤回' : isChanged ? '配货单已修改' : '新的配货单';
  const message = {
    title,
    content: purchase ? `${about}，已入库，请核对采购单${purchase.billNo}` : about,
    tagOne: TAGS[upstream.type][isWithdrawn || isChanged ? 1 : 0],
    body: { billId: sale.id, ...(purchase && { flag: DISTRIBUTION.takenIn }) },
  };
  tellPeople([Features.purchase.chainSaleGoods], message, shop);
}
