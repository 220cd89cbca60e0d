/*
 * Turns a purchase bill into a link for visitors: the caller's two viewing rights are stored with
 * the bill's id in a record, whose random token goes into the address.
 */
import { randomUUID } from 'node:crypto';
import { Generals } from '../../src/core/rights/Generals';
import { seenBill } from '../bill/billList';
import { maySee } from '../core/people/rights';
import type { Handler } from '../core/people/session';
import { insert, records } from '../core/records/record';
import { say } from '../core/texts/say';
import { visitorAddress } from '../core/visitorAddress';

/** The address of a page with the bill. It tells what its sender may see, and can't be guessed. */
export const sharePurchase: Handler = ({ id }, session) => {
  const bill = seenBill('purchase', id, session);
  const showsMoney = maySee(Generals.purprice, session) ? 1 : 0;
  const showsSupplier = maySee(Generals.provider, session) ? 1 : 0;
  const fields = { billId: bill.id, showsMoney, showsSupplier };
  // The search includes both flags, so equal rights on one bill reuse its token, while a sender
  // with other rights gets another link.
  const { token } =
    records('sharedPurchase', fields, session)[0] ??
    insert('sharedPurchase', { ...fields, token: randomUUID() }, session);
  return {
    url: visitorAddress(session, `/web/purchase?token=${token}`),
    title: say(`采购单 ${bill.billNo}`),
  };
};
