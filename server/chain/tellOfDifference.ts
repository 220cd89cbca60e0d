/*
 * Compares a saved purchase with the supplier's bill that it came from, and sends the supplier a
 * message when the money of the two differs. The bill is read through salesToBuyer in the shop's
 * session; the customer's name is read, and the message sent, in a session of the seller. Returns
 * and purchases without a partner bill end it early.
 */
import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import { differingGoods } from '../bill/differingGoods';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { find } from '../core/records/record';
import { skuTitle } from '../goods/styles';
import { asUnit } from './chainPartners';
import { besidePurchase } from './countedLines';
import { salesToBuyer, type TheirLine, type WholesaleBill } from './wholesale';

type Figures = Pick<Bill, 'totalNum' | 'due'>;

/** Another sum, and not only since one of them rounds it. */
function differs(one: Figures, other: Figures) {
  // With equal pieces, the money must differ by 1 or more: 100.40 against 100 is the same, 101
  // against 100 is not. With other pieces, more than CENT is enough. Other pieces for the same
  // money are no difference.
  const money = Math.abs(sum([one.due, -other.due]));
  return one.totalNum === other.totalNum ? money >= 1 : money > CENT;
}

const titleOf = ({ dresCode, vxCaption }: TheirLine) =>
  [dresCode, vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' ');

/** Which goods came otherwise than he says, by his names for them. */
function differenceOf(purchase: Bill, bill: WholesaleBill, session: Session) {
  const sent = bill.lines();
  // Lines without goods of the shop's own drop out. The supplier's title is preferred, so that
  // both lists name the same goods alike.
  const came = besidePurchase(sent, sent, purchase.id, session).flatMap(({ now, own }) =>
    own ? { title: now ? titleOf(now) : skuTitle(own, session), num: own.num } : [],
  );
  return differingGoods(
    sent.map((line) => ({ title: titleOf(line), num: line.num })),
    came,
  );
}

/** A supplier whose bill says otherwise than the shop has counted, or agreed with him, hears of it and can correct it. */
export function tellOfDifference(purchase: Bill, session: Session, old?: Bill) {
  const { partnerBillId, srcType, totalNum } = purchase;
  if (!partnerBillId || srcType === BillRecordType.WrReturn) return;
  const [bill] = salesToBuyer({ billId: partnerBillId }, session);
  if (!bill || !differs(purchase, { totalNum: bill.totalNum, due: bill.goodsMoney })) return;
  // A purchase saved again at the same sum as before sends no second message.
  if (old && !differs(purchase, old)) return;
  const seller = asUnit(bill.seller.unitId, bill.seller.shopId, session);
  const { userName } = find('sc_user_cust', bill.buyerId, seller) ?? {};
  const goods = differenceOf(purchase, bill, session);
  const message = {
    title: '客户入库与单据不符',
    content: goods
      ? `${userName}：单据${bill.billNo}发货${bill.totalNum}件，入库${totalNum}件（${goods}）`
      : `${userName}：单据${bill.billNo}的金额不同`,
    tagOne: 'chainLinkReturn',
    body: { billId: bill.id },
  };
  tellPeople([Features.sale.query], message, seller);
}
