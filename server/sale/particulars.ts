import { linesOf } from '../bill/billLines';
import { seenBill } from '../bill/billList';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';

type Particulars = Fields<'id' | 'ver' | 'hashKey' | 'consent' | 'compId' | 'ownerIds' | 'rem'>;

/** What only its own customer could pay with. */
const hisOwn = ({ storedPaid, giftPaid, usedScore, form, verified }: Bill) =>
  [storedPaid, giftPaid, usedScore, verified].some(amount) || form.couponKeys?.length;

/** The form of a saved sale that stays as it was sold, but for whose it is, who made it, and its remark. */
export function withParticulars(given: Particulars, session: Session) {
  const { id, ver, hashKey, consent, compId, ownerIds, rem } = given;
  const sale = seenBill('sale', id, session) as Bill;
  if (sale.compId !== Number(compId) && hisOwn(sale)) {
    refuse('该单用了原客户的余额、积分或优惠券，不能改客户');
  }
  const [ownerId] = String(ownerIds).split(',');
  const { form, ...head } = sale;
  return {
    ...form,
    consent,
    isPend: 0,
    details: linesOf(sale.id),
    main: { ...head, id: sale.id, ver, hashKey, compId, ownerId, ownerIds, rem },
  };
}
