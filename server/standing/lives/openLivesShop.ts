/*
 * Opens the shop of the stories and sends its promotions through the ask of one till, so a life
 * starts with these rules in force.
 */
import { openStoryShop } from '../stories/storyShop';

/** The shop of the stories, which gives cash back for any money, and something for recharges, too. */
export function openLivesShop(securityCode: string) {
  const shop = openStoryShop(securityCode);
  const [{ ask }] = Object.values(shop.tills);
  // The checks in faults.ts count on a tenth coming back, so this value and CASH_BACK there change
  // together.
  const anyMoney = { execType: 31, execOther: [{ num: 0.01, value: 10 }] };
  ask('vx-act-billedCashPlan-save', { execVal: anyMoney, roundMode: -1 });
  const execVal = { execType: 32, execOther: [{ num: 400, value: 88, score: 100 }] };
  ask('vx-act-recharge-addAndStopOther', { execVal, roundMode: '4' });
  const rules = [{ treshold: 400, coupons: [{ id: shop.coupon, num: 1 }] }];
  ask('vx-rofa-rechargeCoupsPlan-save', { rules });
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
    key,
    flag: key !== 'referral',
    giftMoneyFlag: true,
    giftMoney: 5,
  }));
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
  return shop;
}
