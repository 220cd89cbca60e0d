import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import type { WholesaleBill } from '../chain/wholesale';
import { tellPeople } from '../core/background/tellPeople';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { get } from '../core/records/record';
import { paidBefore } from './paidBefore';

const { payingMoney } = Features.provider;

const TAGS = { purchase: 'supplierPaidBefore', purchaseOrder: 'supplierPaidOrder' };

/**
 * Whoever takes goods in says how they are paid if he sees what they cost; a deposit is for who may pay suppliers. Nobody
 * else is asked about what the supplier has noted as paid.
 */
export function isPaymentUnasked(kind: keyof typeof TAGS, bill: WholesaleBill, session: Session) {
  const isAsked =
    maySee(Generals.purprice, session) && (kind === 'purchase' || may(payingMoney, session));
  return !isAsked && paidBefore(bill, session, true).paidMoney > 0;
}

/** It stays owed until somebody says that it was paid who may pay suppliers. */
export function tellOfPayment(kind: keyof typeof TAGS, billId: number, session: Session) {
  const { billNo } = get(kind, billId, session);
  const message = {
    title: '供应商记为已付款',
    content: `单据${billNo}在本店仍记为欠款，如已付款，请登记向供应商的付款`,
    tagOne: TAGS[kind],
    body: { billId },
  };
  tellPeople([payingMoney], message, session);
}
