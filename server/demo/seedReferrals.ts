/*
 * Links six recent buyers to two referrers and rewards their purchases under changing terms. The
 * setting is rewritten between the sales, because rewardTerms is asked anew for each one, and so
 * the order of the loop decides which reward is immediate and which is delayed. At the end the
 * rewards are switched off.
 */
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { annotate, insert, records, update } from '../core/records/record';
import { REFERRAL_SETTINGS, rewardSale, rewardTerms } from '../marketing/referralRewards';

const off = { flag: false, couponFlag: false, scoreFlag: false, giftMoneyFlag: false, coupon: [] };
const share = (delayDays: number) => ({
  roundMode: '4',
  rewards: ['referral', 'consume', 'recharge'].map((key) => ({
    ...off,
    key,
    score: 0,
    giftMoney: 0,
    delayDays,
    threshold: '',
    ...(key === 'consume' && { flag: true, giftMoneyFlag: true, giftMoney: 5 }),
  })),
});

const SALES_EACH = 3;

/** Two customers who brought others: of their rewards one came, one is to come, and one never will. */
export function seedReferrals(session: Session) {
  const setting = insert('setting', { code: REFERRAL_SETTINGS, value: share(0) }, session);
  const bills = records('sale', { flag: 1, shopId: session.shopId }, session).slice(-300) as Bill[];
  // A later bill replaces an earlier one of the same buyer, so each buyer counts once, with the
  // last matching bill.
  const byBuyer = new Map(
    bills
      .filter((bill) => bill.compId && !bill.relBillId && bill.payMoney > 200)
      .map((bill) => [bill.compId, bill]),
  );
  const sales = [...byBuyer.values()].slice(-2 * SALES_EACH);
  // Buyers in the map are left out, so nobody is both referrer and referred here.
  const referrers = records('sc_user_cust', { flag: 1 }, session)
    .filter(({ id }) => !byBuyer.has(id))
    .slice(0, 2);
  if (sales.length < 2 * SALES_EACH || referrers.length < 2) return;
  // Sales alternate between the two referrers. Sales 0 and 1 are rewarded without delay, 2 to 5
  // after seven days, and 4 and 5 are then rewarded again with 0 paid, so each referrer has one of
  // each kind.
  for (const [index, sale] of sales.entries()) {
    const referrerId = referrers[index % 2].id;
    // The referrer has to be on the customer before the terms are looked up by that customer's id.
    annotate('sc_user_cust', sale.compId, { referrerId, referredDate: sale.proDate }, session);
    // The first two get theirs at once.
    if (index === 2) update('setting', setting.id, { value: share(7) }, session);
    const { payMoney: paid } = sale;
    rewardSale(sale, { paid, rule: rewardTerms(sale.compId, session) }, session);
    if (index >= 4) rewardSale(sale, { paid: 0 }, session);
  }
  const value = share(7);
  // Only the flags go off. The amounts and the delay stay in the setting.
  const rewards = value.rewards.map((reward) => ({ ...reward, flag: false }));
  update('setting', setting.id, { value: { ...value, rewards } }, session);
}
