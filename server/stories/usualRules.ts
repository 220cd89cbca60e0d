import { testCoupon } from '../testCoupon';
import { shop } from './openStory';
import { ask } from './people';

/** 10 % of what is paid comes back, a coupon from 400 on; Ben gets 5 % of it, and recharges of 1,000 bring 200. */
export function setUsualRules() {
  ask('vx-mdm-saveCustomer', { id: shop.customers.Anna, userName: 'Anna', birthday: '1990-03-17' });
  const coupon = ask('vx-rofa-saveCoup', testCoupon(10)).val;
  const rules = [{ treshold: 400, coupons: [{ id: coupon, num: 1 }] }];
  ask('vx-rofa-billedCoupsPlan-save', { rules });
  const cashBack = { execType: 31, execOther: [{ num: 100, value: 10 }] };
  ask('vx-act-billedCashPlan-save', { execVal: cashBack, roundMode: -1, spuRange: 2 });
  const { id, flag } = ask('vx-act-billedCashPlan-get');
  if (flag !== 1) ask('vx-act-billedCashPlan-enable', { id });
  const rewards = ['referral', 'consume', 'recharge'].map((key) => ({
    key,
    flag: key === 'consume',
    giftMoneyFlag: true,
    giftMoney: 5,
  }));
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
  const steps = { execType: 32, execOther: [{ num: 1000, value: 200, score: 0 }] };
  ask('vx-act-recharge-addAndStopOther', { execVal: steps, roundMode: '-1' });
  const birthday = { kind: 'birthday', scoreTimes: 2, effectDayType: '0', flag: 1 };
  ask('vx-score-autoMultiPoints-save', birthday);
}
