import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import { tellPeople } from '../core/background/tellPeople';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { CENT, sum } from '../core/records/amounts';
import { find } from '../core/records/record';
import { asUnit } from './chainPartners';
import { salesToBuyer } from './wholesale';

type Figures = Pick<Bill, 'totalNum' | 'due'>;

/** Another sum, and not only since one of them rounds it. */
function differs(one: Figures, other: Figures) {
  const money = Math.abs(sum([one.due, -other.due]));
  return one.totalNum === other.totalNum ? money >= 1 : money > CENT;
}

/** A supplier whose bill says otherwise than the shop has counted, or agreed with him, hears of it and can correct it. */
export function tellOfDifference(purchase: Bill, session: Session, old?: Bill) {
  const { partnerBillId, srcType, totalNum } = purchase;
  if (!partnerBillId || srcType === BillRecordType.WrReturn) return;
  const [bill] = salesToBuyer({ billId: partnerBillId }, session);
  if (!bill || !differs(purchase, { totalNum: bill.totalNum, due: bill.goodsMoney })) return;
  if (old && !differs(purchase, old)) return;
  const seller = asUnit(bill.seller.unitId, bill.seller.shopId, session);
  const { userName } = find('sc_user_cust', bill.buyerId, seller) ?? {};
  const message = {
    title: '客户入库与单据不符',
    content:
      totalNum === bill.totalNum
        ? `${userName}：单据${bill.billNo}的金额不同`
        : `${userName}：单据${bill.billNo}发货${bill.totalNum}件，入库${totalNum}件`,
    tagOne: 'chainLinkReturn',
    body: { billId: bill.id },
  };
  tellPeople([Features.sale.query], message, seller);
}
