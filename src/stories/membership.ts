import { randomUUID } from 'node:crypto';
import type { Form } from '../../server/core/people/session';
import { rows } from '../../server/core/records/db';
import { insert, records, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { memberCardAddress } from '../../server/customer/memberCards';
import { issueCoupons } from '../../server/marketing/grantCoupons';
import { newPhone } from '../../server/pages/testPhone';
import { figures } from '../../server/stories/figures';
import { setPeople } from '../../server/stories/people';
import { testCoupon } from '../../server/testCoupon';
import { logIn } from '../../server/testShop';
import { SVIPOpenStore } from '../customer/paidRanks/SVIPOpenStore';
import type { CustomerPayStore } from '../customer/pay/CustomerPayStore';
import { RechargeStore } from '../customer/pay/RechargeStore';
import { settlePayment } from '../customer/pay/settlePayment';
import { TimesCardOpenStore } from '../customer/timesCards/TimesCardOpenStore';
import { timesCardApi } from '../customer/timesCards/timesCardApi';
import { UseTimesCardStore } from '../customer/timesCards/UseTimesCardStore';
import {
  type ActivityRule,
  type ActivityType,
  ruleRecord,
} from '../marketing/activities/activityRule';
import type { Shop, Till } from './openTill';
import { cardOnPhone } from './phone';

export const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
export const ANNAS_NUMBER = '13711112222';
const LEVELS = ['普通', 'Silver', 'Gold'];

/** What the demonstration shop gives its customers. */
const FORMER: Kind[] = [
  'activity',
  'multiPoints',
  'autoMultiPoints',
  'cashBackRule',
  'couponPlan',
  'rechargeRule',
  'offeredCard',
  'svip',
];

const ask = (method: string, form: Form = {}): Form => logIn().ask(method, form);
export const annaOf = ({ customers }: Shop) =>
  records('sc_user_cust', { id: customers.Anna }, SESSION)[0];

/** 50 off from 400 on, for 30 days, unless it says otherwise. */
export const newCoupon = (more: Form = {}): number =>
  ask(
    'vx-rofa-saveCoup',
    testCoupon(50, { groupValueLimit: 400, receiveEffectPeriod: 30, ...more }),
  ).val;

/** Who has brought a friend gets 5 % of what the friend buys, after so many days. */
export function rewardFriends(delayDays = 0) {
  const rewards = ['referral', 'consume', 'recharge'].map((key) => {
    return { key, flag: key === 'consume', giftMoneyFlag: true, giftMoney: 5, delayDays };
  });
  ask('vx-rofa-referral-rewardConfig-save', { roundMode: '-1', rewards });
}

/** The usual terms for members. Anna has the card on her phone, and Ben has brought her. */
export function openMembership(shop: Shop) {
  for (const kind of FORMER)
    for (const { id } of records(kind, {}, SESSION)) update(kind, id, { flag: -1 }, SESSION);
  const known = ask('vx-mdm-cust-rule-get').rows;
  ask('vx-mdm-cust-rule-save', {
    list: LEVELS.map((custRankName, at) => {
      const terms = { scoreValueClause: [0, 1000, 3000][at], discount: [1, 0.9, 0.8][at] };
      return { id: known[at]?.id, custRankName, ...terms };
    }),
  });
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 21, money: 1, score: 1 });
  ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind: 22, money: 1, score: 100 });
  const steps = { execType: 32, execOther: [{ num: 1000, value: 100, score: 0 }] };
  ask('vx-act-recharge-addAndStopOther', { execVal: steps, roundMode: '-1' });
  rewardFriends();
  const { Anna, Ben } = shop.customers;
  const own = { discount: 0, mobile: ANNAS_NUMBER, referrerId: Ben };
  update('sc_user_cust', Anna, own, SESSION);
  newPhone().prove(memberCardAddress(11), ANNAS_NUMBER);
}

const OF_MEMBERS = /^(profit|points|level|coupons|balance)(?!.* (today|there))/;

/** What members have, and where Anna's own page tells another figure than the till. */
export function memberFigures(shop: Shop) {
  setPeople(new Map());
  const all = figures();
  const phone = newPhone(annaOf(shop));
  phone.open(memberCardAddress(11));
  const page = cardOnPhone(phone);
  const visits = rows<{ num: number }>("SELECT sum(num) num FROM total WHERE what = 'uses'");
  const { Anna, Ben } = shop.customers;
  const sent = records('smsSent', {}, SESSION).flatMap(({ custIds }) => custIds);
  const told = {
    level: page.level === LEVELS[all.level] || page.level === 'Plus' ? 0 : 1,
    points: page.points - all.points,
    coupons: page.coupons - all.coupons,
    balance: page.balance - all.balance,
    'gift money': page.gift - all['gift money'],
    visits: page.visits - Number(visits[0].num),
    'sum of points': page.listed.points - all.points,
    'sum of money': page.listed.balance - all.balance,
    'sum of gift money': page.listed.gift - all['gift money'],
  };
  return {
    customers: ask('vx-mdm-user-cust-list', { flag: 1 }).total,
    messages: sent.filter((id) => id === Anna).length,
    'messages to Ben': sent.filter((id) => id === Ben).length,
    ...Object.fromEntries(Object.entries(all).filter(([name]) => OF_MEMBERS.test(name))),
    visits: Number(visits[0].num),
    ...Object.fromEntries(
      Object.entries(told).map(([name, num]) => [`other ${name} on her page`, num]),
    ),
  };
}

// --- What the shop gives

/** For a week, on all goods or on one. */
export function offer(
  till: Till,
  actType: ActivityType,
  rule: Partial<ActivityRule>,
  goods?: string,
) {
  const fields = ruleRecord(actType, {
    isLadder: false,
    steps: [],
    condition: 'money',
    perform: 'money',
    ...rule,
  });
  const covered = goods
    ? { spuRange: 3, spuList: [{ spuId: till.shop.goods[goods] }] }
    : { spuRange: 1 };
  const days = { startDate: '2027-03-10 00:00:00', endDate: '2027-03-17 23:59:59' };
  insert(
    'activity',
    { actName: 'Offer', actType, shopIds: '-1', ...covered, ...fields, ...days },
    SESSION,
  );
}

/** She has so many points from before. */
export function givePoints(till: Till, score: number) {
  till.ask('vx-mdm-saveScoreChange', { traderId: till.shop.customers.Anna, score });
  till.begin();
}

export function giveCoupon(till: Till, more?: Form) {
  issueCoupons([{ couponId: newCoupon(more), custIds: [till.shop.customers.Anna] }], SESSION);
  till.begin();
}

/** What stands behind a link to a coupon, and on the sticker at the door. */
export function shareCoupon(couponId: number) {
  const own = logIn();
  const { id: shareId } = own.ask(
    'vx-amkt-getShareId',
    {},
    { jsonString: JSON.stringify({ couponId }) },
  );
  const [sticker] = records('touchSticker', { shopId: 11 }, SESSION);
  const func = { type: 'get_coupons', title: 'Coupons', subTitle: '', couponIds: [couponId] };
  update('touchSticker', sticker.id, { funcs: [func] }, SESSION);
  return {
    link: own.ask('vx-rofa-coupon-shareUrl', { shareId }).val as string,
    sticker: `/web/coupon?sticker=${sticker.code}`,
  };
}

// --- What she pays in advance

const annaAs = (till: Till) => ({ id: till.shop.customers.Anna, name: 'Anna' });

async function payInCash(till: Till, page: CustomerPayStore, money: number) {
  await page.load();
  const cash = page.accounts.items.find(({ account }) => account.name === '现金');
  if (!cash) throw new Error('No cash');
  page.setAmount(money, cash.account);
  await page.settled();
  const { data } = await settlePayment(page);
  till.said += money;
  return Number(data.val);
}

export async function recharge(till: Till, money: number, { name = 'Anna', gift = 0 } = {}) {
  const page = new RechargeStore({ id: till.shop.customers[name], name });
  const stops = page.setupObs();
  if (gift) page.giftMoneyChange(String(gift));
  const id = await payInCash(till, page, money);
  for (const stop of stops) stop();
  return id;
}

/** 100 for a year: 20 % off, 100 points, 20 gift money. */
export function buyPlus(till: Till) {
  const benefits = { discount: 0.8, score: 100, giftMoney: 20 };
  const rank = { name: 'Plus', price: 100, effectiveMonths: 12, benefits, hashKey: randomUUID() };
  const { val } = till.ask('vx-rofa-svip-save', rank);
  return payInCash(till, new SVIPOpenStore(val, annaAs(till)), 100);
}

/** 100 for ten hems. */
export async function buyPass(till: Till) {
  const [service] = records('dres_style', { servFlag: 1 }, SESSION);
  const card = { title: 'Hems', price: 100, times: 10, servGoods: { id: service.id } };
  till.ask('vx-rofa-timesCard-save', { hashKey: randomUUID(), ...card });
  const { data } = await timesCardApi.offered({ jsonParam: { flag: 1 } });
  return payInCash(till, new TimesCardOpenStore(annaAs(till), data.rows?.[0]), 100);
}

export async function comeWithPass(till: Till) {
  const page = new UseTimesCardStore(true);
  await page.setCustomer(annaAs(till));
  await page.load();
  await page.save();
}
