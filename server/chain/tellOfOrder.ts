import { Features } from '../../src/core/rights/Features';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { find, get, records } from '../core/records/record';
import { quoted } from '../core/texts/say';
import { followCustomers } from '../purchase/meantFor';
import { asUnit } from './chainPartners';

/** Nothing more comes of an order: the shop that has noted it as its own hears of it. */
export function tellOfEndedOrder(order: Bill, session: Session) {
  const unitId = find('sc_user_cust', order.compId, session)?.buyerUnitId;
  if (!unitId) return;
  const buyer = asUnit(unitId, 0, session);
  for (const { purBillId } of records('receiptDone', { billId: order.id, flag: 1 }, buyer)) {
    const own = find('purchaseOrder', purBillId, buyer);
    if (own?.flag !== 1) continue;
    const { name } = get('unit', session.unitId, session);
    const message = {
      title: order.flag === 1 ? '供应商已完成订单' : '供应商已作废订单',
      content: `${quoted(name)}：采购订单${own.billNo}`,
      tagOne: 'chainLinkOrderEnded',
      body: { billId: own.id },
    };
    tellPeople([Features.purchase.query], message, { ...buyer, shopId: own.shopId });
  }
}

/** An order goes to another customer: for whoever had it, it is cancelled. */
export function moveOrder(old: Bill, session: Session) {
  tellOfEndedOrder({ ...old, flag: 0 }, session);
  followCustomers(old.id);
}
