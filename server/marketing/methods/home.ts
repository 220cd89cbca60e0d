import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { may } from '../../core/people/rights';
import type { Session } from '../../core/people/session';
import { smsBalance } from '../../core/people/smsBalance';
import { rows, value } from '../../core/records/db';
import { count, dateText, records } from '../../core/records/record';
import { HAS_RANK } from '../../customer/runningRanks';
import { ticketRows } from '../../purchase/receipts';
import { COUPON_KIND_STATE, isInState } from '../couponKinds';
import { HELD_STATE } from '../heldCoupons';
import { COUPON_STATE } from '../promotions';

const usableCoupons = ({ unitId }: Session) =>
  value(
    `SELECT count(*) FROM rec INDEXED BY rec_of_coupons WHERE kind = 'custCoupon' AND unitId = ?
       AND flag = ${COUPON_STATE.usable} AND ${HELD_STATE} = ${COUPON_STATE.usable}`,
    unitId,
    dateText(),
  );

const sentToday = (session: Session) =>
  records('smsChange', { createdDateGte: dateText() }, session)
    .map(({ num }) => Math.max(0, -num))
    .reduce((sum, num) => sum + num, 0);

/** Who pays for being a member, and who is one for nothing. */
function members({ unitId }: Session) {
  const [found] = rows<{ free: number; paying: number }>(
    `SELECT ifnull(sum(isMember AND NOT pays), 0) free, ifnull(sum(pays), 0) paying FROM (
       SELECT ifnull(json_extract(data, '$.vipFlag'), 0) <> 0 isMember, id IN (${HAS_RANK}) pays
       FROM rec WHERE kind = 'sc_user_cust' AND unitId = ? AND flag = 1)`,
    unitId,
    dateText(),
    unitId,
  );
  return { freeVipCustNum: found.free, svipCustNum: found.paying };
}

/** What came of the shop's marketing today. There is no online mall here. */
const figures: HandlerOf<'vx-rofa-market-home'> = (_form, session) => ({
  omc: { todayVisitorsNum: 0, todayOrderNum: 0, waitDeliveryNum: 0 },
  coupon: {
    ingNum: count('coupon', {}, session, {
      conditions: () => [isInState(COUPON_KIND_STATE.inForce)],
    }),
    unUseNum: usableCoupons(session) ?? 0,
  },
  ...(may(Features.appMarket.sms, session) && {
    sms: { todaySend: sentToday(session), balance: smsBalance(session) },
  }),
  ...(may(Features.purchase.query, session) && {
    serviceAccount: {
      puringTicketNum: ticketRows({ doneFlag: 0, ignoreTicketAlbum: 1 }, session).length,
      subscribed: count('receiptSupp', { flag: 1 }, session),
    },
  }),
  ...(may(Features.customer.query, session) && { vip: members(session) }),
});

export default {
  'vx-rofa-market-home': figures,
  'vx-rofa-market-getShowBossPersonaData': () => ({ visible: false }),
  // The member mall is a mini program of the maker's.
  'vx-amkt-getIntegralAddress': () => ({}),
} satisfies Handlers;
