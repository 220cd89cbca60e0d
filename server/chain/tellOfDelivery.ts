import { Features } from '../../src/core/rights/Features';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { find, type Rec, records } from '../core/records/record';
import { quoted } from '../core/texts/say';
import { followCustomers } from '../purchase/meantFor';
import { asUnit } from './chainPartners';
import { DISTRIBUTION } from './distribution';
import { followsCount } from './followsCount';
import { upstreamsOf } from './upstreams';

type Step = 'made' | 'changed' | 'withdrawn';

const DELIVERY = { made: '新的配货单', changed: '配货单已修改', withdrawn: '配货单已撤回' };
const RETURN = { made: '客户退货', changed: '客户退货单已修改', withdrawn: '客户退货单已撤回' };

/** By the kind of the upstream: the tag of its bills, and of those that it has changed. */
const TAGS = {
  chain: ['chainPurDist', 'chainPurDist'],
  link: ['chainLinkDistBill', 'chainLinkEditDistBill'],
} as const;

/** Where the goods are already, if the shop has taken the bill in. */
const purchaseOf = (billId: number, shop: Session) =>
  records('receiptDone', { billId }, shop)
    .map(({ purBillId }) => find('purchase', purBillId, shop))
    .find((purchase) => purchase?.flag === 1 && purchase.shopId === shop.shopId);

/** A customer gives goods back, or changes his mind: he writes that into the seller's books himself. */
function tellOfReturn(
  { id: billId, totalNum }: Bill,
  { userName }: Rec<'sc_user_cust'>,
  step: Step,
  session: Session,
) {
  const content = `${userName}：${Math.abs(totalNum)}件`;
  const message = { title: RETURN[step], content, tagOne: 'chainLinkReturn', body: { billId } };
  tellPeople([Features.sale.query], message, session);
}

/** Whoever takes goods in hears what the head office or a linked wholesaler has sent, changed or withdrawn. */
export function tellOfDelivery(sale: Bill, session: Session, step: Step) {
  const customer = find('sc_user_cust', sale.compId, session);
  if (!customer?.buyerShopId) return;
  if (session.isByBuyer) return tellOfReturn(sale, customer, step, session);
  const { buyerUnitId, buyerShopId: shopId } = customer;
  const shop = asUnit(buyerUnitId, shopId, session);
  const upstream = upstreamsOf(shop).find(({ upUnitId }) => upUnitId === session.unitId);
  if (!upstream) return;
  const about = `${quoted(upstream.name)}：${sale.totalNum}件`;
  const isDone = step === 'changed' && followsCount(sale.id, shop);
  const purchase = step === 'withdrawn' && purchaseOf(sale.id, shop);
  const message = {
    title: DELIVERY[step],
    content: purchase ? `${about}，已入库，请核对采购单${purchase.billNo}` : about,
    tagOne: TAGS[upstream.type][step === 'made' ? 0 : 1],
    body: {
      billId: sale.id,
      shopId,
      ...(purchase && { purBillId: purchase.id }),
      ...((purchase || isDone) && { flag: DISTRIBUTION.takenIn }),
    },
  };
  tellPeople([Features.purchase.chainSaleGoods], message, shop);
}

/** A bill goes to another customer: who has taken it in is to give it up. */
export function moveDelivery(old: Bill, sale: Bill, session: Session) {
  followCustomers(sale.id);
  tellOfDelivery(old, session, 'withdrawn');
  tellOfDelivery(sale, session, 'made');
}
