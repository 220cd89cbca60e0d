import { push } from '../core/background/push';
import { moveLinks } from '../core/people/customerLinks';
import { refuse, type Session } from '../core/people/session';
import { value } from '../core/records/db';
import { get, type Rec, records, update } from '../core/records/record';
import { phoneName } from '../marketing/claimant';
import { COUPON_STATE } from '../marketing/promotions';
import { cardsOf, passCard } from './takeCard';

/** Whether a customer has neither bills nor money nor points: `id` is what SQL finds him by. */
export const HAS_NOTHING = (id: string) =>
  `(NOT EXISTS (SELECT 1 FROM rec bill INDEXED BY rec_by_party
      WHERE bill.kind IN ('sale', 'order', 'recharge', 'timesCard', 'svipBill')
      AND json_extract(bill.data, '$.compId') = ${id})
    AND NOT EXISTS (SELECT 1 FROM total
      WHERE what IN ('balance', 'stored', 'gift', 'score') AND a = ${id} AND num <> 0))`;

export const hasNothing = (custId: number) => value(`SELECT ${HAS_NOTHING('?1')}`, custId) === 1;

/** Who has taken something on his phone, and whom nobody in the shop has named: he may be a regular. */
export const isOnlyOnPhone = ({ id, flag, userName, mobile }: Rec<'sc_user_cust'>) =>
  flag === 1 && userName === phoneName(String(mobile)) && hasNothing(id);

/** What somebody has taken on his phone is a known customer's from now on, and his phone shows that one. */
export function joinPhone(
  phone: Rec<'sc_user_cust'>,
  known: Rec<'sc_user_cust'>,
  session: Session,
) {
  if (!hasNothing(phone.id)) refuse('该会员卡用户已有单据或余额，不能关联其他客户');
  const { taken } = cardsOf(phone, session);
  if (Number(phone.vipId) && !Number(known.vipId)) passCard(phone, known, session);
  else if (taken) update('cardVisitor', taken.id, { flag: -1 }, session);
  const held = { custId: phone.id, flag: Object.values(COUPON_STATE).join() };
  for (const { id } of records('custCoupon', held, session))
    update('custCoupon', id, { custId: known.id }, session);
  update('sc_user_cust', phone.id, { flag: -1, mobile: '' }, session);
  moveLinks('sc_user_cust', phone.id, known.id);
  const { unitId } = session;
  push({ type: 'KZMessageSyncTableData', body: { val: 'sc_user_cust' } }, { unitId });
  return get('sc_user_cust', known.id, session);
}
