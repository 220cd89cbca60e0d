// @vitest-environment jsdom
import { vi } from 'vitest';
import { doAtOnce } from '../../server/core/background/daily';
import { dateText } from '../../server/core/records/record';
import { ActivityType } from '../marketing/activities/activityRule';
import {
  buyPass,
  buyPlus,
  comeWithPass,
  giveCoupon,
  givePoints,
  memberFigures,
  newCoupon,
  offer,
  openMembership,
  recharge,
  rewardFriends,
} from './membership';
import { openStories, paid, type Till } from './openTill';

const tell = openStories(openMembership, memberFigures);

const DAY_MS = 86_400_000;
const COSTS: Record<string, number> = { shirt: 50, trousers: 100, coat: 200, belt: 25 };

/** All that follows from money for these pieces. Ben gets 5 % of it. */
function bought(money: number, sold: Record<string, number> = {}) {
  const cost = Object.entries(sold).reduce((sum, [goods, num]) => sum + COSTS[goods] * num, 0);
  const gift = money / 20;
  return { ...paid(money, sold), profit: money - cost, points: money, 'Ben’s gift money': gift };
}

type Right = Parameters<typeof tell>[2];
type Said = Parameters<typeof tell>[3];
type Day = (till: Till) => unknown;

/** Somebody works at the till who may do all of it. Before, Anna may have got so many points. */
const at =
  (deeds: Day, score = 0) =>
  async (till: Till) => {
    await till.logIn('owner');
    if (score) givePoints(till, score);
    await deeds(till);
  };

/** What Anna does, and what is other then. */
const anna = (name: string, deeds: Day, right: Right, said?: Said) =>
  tell(`Anna ${name}`, at(deeds), right, said);
const silver = (name: string, deeds: Day, right: Right, said?: Said) =>
  tell(`Anna is Silver, and ${name}`, at(deeds, 1000), right, said);

async function scanFor(till: Till, goods: string[]) {
  await till.name('Anna');
  for (const one of goods) await till.scan(one);
}

async function buy(till: Till, ...goods: string[]) {
  await scanFor(till, goods);
  return Number(await till.pay());
}

async function buyWithCoupon(till: Till, ...goods: string[]) {
  await scanFor(till, goods);
  await till.chooseCoupon();
  return Number(await till.pay());
}

/** What she has done before doesn't count. */
async function before(till: Till, deeds: Day, days = 0) {
  await deeds(till);
  till.leave();
  vi.setSystemTime(Date.now() + days * DAY_MS);
  if (days) await till.logIn('owner');
  till.begin();
}

// --- Levels

anna(
  'buys two coats and trousers, and next day, as Silver, a shirt',
  async (till) => {
    await buy(till, 'coat', 'coat', 'trousers');
    till.nextDay();
    await buy(till, 'shirt');
  },
  { ...bought(1090, { coat: 2, trousers: 1, shirt: 1 }), level: 1 },
);

anna(
  'buys two coats and trousers, brings all back next day, and buys a shirt',
  async (till) => {
    const sale = await buy(till, 'coat', 'coat', 'trousers');
    till.nextDay();
    await till.refund(sale);
    await buy(till, 'shirt');
  },
  bought(100, { shirt: 1 }),
);

silver(
  'is named when her coat is on the bill',
  async (till) => {
    await till.scan('coat');
    await till.name('Anna');
    await till.pay();
  },
  bought(360, { coat: 1 }),
  { asked: 1 },
);

silver(
  'buys a shirt that is a special offer',
  async (till) => {
    const { shirt: id } = till.shop.goods;
    till.ask('vx-dres-saveGoods', { id, spuCommonDto: { special: 1 } });
    await till.synchronise();
    await buy(till, 'shirt');
  },
  bought(100, { shirt: 1 }),
);

silver(
  'pays 10 of a coat with her 1,000 points, and buys a shirt',
  async (till) => {
    await scanFor(till, ['coat']);
    await till.pay({ points: 1000 });
    await buy(till, 'shirt');
  },
  { ...bought(440, { coat: 1, shirt: 1 }), points: 440 - 1000 },
);

silver(
  'has another size for a belt that only points had paid',
  async (till) => {
    givePoints(till, 4000);
    await before(till, async () => {
      await scanFor(till, ['belt']);
      await till.pay({ points: 4000 });
    });
    await till.name('Anna');
    await till.takeBack('belt');
    await till.scan('belt', { size: 'L' });
    await till.pay();
  },
  {},
);

anna(
  'takes trousers for a shirt that a coupon had made cheaper, and has the coupon again',
  async (till) => {
    giveCoupon(till, { groupValueLimit: 0, execDto: { execType: 5, execNum: 10 } });
    await before(till, () => buyWithCoupon(till, 'shirt'));
    await till.name('Anna');
    await till.takeBack('shirt');
    await till.scan('trousers');
    await till.pay();
  },
  { ...bought(110, { shirt: -1, trousers: 1 }), coupons: 1 },
);

// --- Paid in advance

anna('buys Plus', buyPlus, { drawer: 100, points: 100, 'Anna’s gift money': 20 });

anna(
  'buys Plus, and that is cancelled next day',
  async (till) => {
    const id = await buyPlus(till);
    till.nextDay();
    till.ask('vx-rofa-svipBill-cancel', { id, reclaimBenefits: true });
  },
  {},
);

anna(
  'bought Plus 13 months ago, and buys a coat',
  async (till) => {
    await before(till, buyPlus, 396);
    await buy(till, 'coat');
  },
  bought(400, { coat: 1 }),
);

anna('buys a pass', buyPass, { drawer: 100, visits: 10 });

anna(
  'has a pass, comes with it twice, and looks at her page',
  async (till) => {
    await before(till, buyPass);
    await comeWithPass(till);
    await comeWithPass(till);
  },
  { visits: -2, sales: 20, performance: 20, profit: 20 },
);

anna('recharges 1,000', (till) => recharge(till, 1000), {
  drawer: 1000,
  balance: 1000,
  'Anna’s balance': 1000,
  'Anna’s gift money': 100,
});

anna(
  'brings a coat back with its receipt, for which her money had paid, and takes a shirt',
  async (till) => {
    await before(till, () => recharge(till, 1000));
    await scanFor(till, ['coat']);
    const sale = Number(await till.pay({ isOwn: true }));
    till.begin();
    await till.exchange(sale);
    await till.scan('shirt');
    await till.pay();
  },
  // It is her own again.
  {
    ...bought(-300, { coat: -1, shirt: 1 }),
    drawer: 0,
    performance: 0,
    balance: 300,
    'Anna’s balance': 300,
  },
  { asked: 1 },
);

anna(
  'has recharged 1,000, and spends all of it on two coats, trousers and a shirt',
  async (till) => {
    await before(till, () => recharge(till, 1000));
    await scanFor(till, ['coat', 'coat', 'trousers', 'shirt']);
    await till.pay({ isOwn: true });
  },
  {
    ...bought(1000, { coat: 2, trousers: 1, shirt: 1 }),
    drawer: 0,
    sales: 1100,
    profit: 550,
    performance: 0,
    level: 1,
    balance: -1000,
    'Anna’s balance': -1000,
    'Anna’s gift money': -100,
  },
);

// --- Points

/** Points count double, for a week or on her birthday. */
function doublePoints(till: Till, isBirthday = false) {
  const days = { startDate: dateText(), endDate: dateText(new Date(Date.now() + 7 * DAY_MS)) };
  till.ask('vx-score-multiPoints-save', { actName: 'Double', ruleValue: 2, ...days });
  if (!isBirthday) return;
  const birthday = { kind: 'birthday', scoreTimes: 2, effectDayType: '1', flag: 1 };
  till.ask('vx-score-autoMultiPoints-save', birthday);
  tellBirthday(till, 0);
}

/** She says that her birthday is in so many days. */
function tellBirthday(till: Till, days: number) {
  const { Anna: id } = till.shop.customers;
  const day = dateText(new Date(Date.now() + days * DAY_MS)).slice(5);
  till.ask('vx-mdm-saveCustomer', { id, userName: 'Anna', birthday: `1990-${day}` });
}

for (const isBirthday of [false, true])
  anna(
    `buys a shirt in a week of double points${isBirthday ? ', on her birthday, which doubles them, too' : ''}`,
    async (till) => {
      doublePoints(till, isBirthday);
      await buy(till, 'shirt');
    },
    { ...bought(100, { shirt: 1 }), points: 200 },
  );

tell(
  'Anna pays 5 of a coat with 500 points',
  at(async (till) => {
    await scanFor(till, ['coat']);
    await till.pay({ points: 500 });
  }, 500),
  { ...bought(395, { coat: 1 }), points: 395 - 500 },
);

anna(
  'buys a coat, and a shirt 13 months later; points last for a year',
  async (till) => {
    const val = JSON.stringify({ flag: 1, months: 12 });
    const year = { code: 'score_auto_expire_config', val, domainKind: 'business', ownerId: 1 };
    till.ask('vx-config-saveSystemParam', { ownerKind: '7', data: [year] });
    await buy(till, 'coat');
    vi.setSystemTime(Date.now() + 396 * DAY_MS);
    doAtOnce('scoreExpire');
    await till.logIn('owner');
    await buy(till, 'shirt');
  },
  { ...bought(500, { coat: 1, shirt: 1 }), points: 100 },
);

// --- Coupons

anna(
  'has a coupon, and buys a coat with it',
  async (till) => {
    giveCoupon(till);
    await buyWithCoupon(till, 'coat');
  },
  { ...bought(350, { coat: 1 }), coupons: -1 },
);

anna(
  'has a coupon, buys a coat with it, and brings that back next day',
  async (till) => {
    giveCoupon(till);
    const sale = await buyWithCoupon(till, 'coat');
    till.nextDay();
    await till.refund(sale);
  },
  {},
);

anna(
  'has a coupon, is let off 20 of a coat, and pays 15 for its way; the sale is voided by mistake, and made again',
  async (till) => {
    giveCoupon(till);
    await scanFor(till, ['coat']);
    await till.chooseCoupon();
    await till.makeAgain(Number(await till.pay({ off: 20, postage: 15 })));
    await till.pay();
  },
  { ...bought(345, { coat: 1 }), coupons: -1 },
);

anna(
  'has a coupon of 20 for shirts, and buys a coat and a shirt',
  async (till) => {
    const shirts = { spuRange: 3, spuList: [{ spuId: till.shop.goods.shirt }] };
    giveCoupon(till, { groupValueLimit: 0, execDto: { execType: 5, execNum: 20 }, ...shirts });
    await buyWithCoupon(till, 'coat', 'shirt');
  },
  { ...bought(480, { coat: 1, shirt: 1 }), coupons: -1 },
);

anna(
  'buys a coat, which brings a coupon, and next day another one with that',
  async (till) => {
    const rules = [{ treshold: 400, coupons: [{ id: newCoupon(), num: 1 }] }];
    till.ask('vx-rofa-billedCoupsPlan-save', { rules });
    await till.logIn('owner');
    await buy(till, 'coat');
    till.nextDay();
    await buyWithCoupon(till, 'coat');
  },
  bought(750, { coat: 2 }),
);

anna(
  'buys a coat, which brings a coupon, and says her name a minute after she has paid',
  async (till) => {
    const rules = [{ treshold: 400, coupons: [{ id: newCoupon(), num: 1 }] }];
    till.ask('vx-rofa-billedCoupsPlan-save', { rules });
    await till.logIn('owner');
    await till.correct(await till.sell('coat'));
    await till.name('Anna');
    await till.pay();
  },
  { ...bought(400, { coat: 1 }), coupons: 1 },
);

anna(
  'is new, which brings a coupon for next time, and buys a coat next day',
  async (till) => {
    till.ask('vx-rofa-saveNewUserCouponPlan', { execs: [{ id: newCoupon(), num: 1 }] });
    const form = { userName: 'Cleo', mobile: '13711113333' };
    till.shop.customers.Cleo = till.ask('vx-mdm-saveCustomer', form).val;
    await till.synchronise();
    till.nextDay();
    till.begin();
    await till.name('Cleo');
    await till.scan('coat');
    await till.chooseCoupon();
    await till.pay();
  },
  {
    ...bought(350, { coat: 1 }),
    'Ben’s gift money': 0,
    points: 0,
    'points of Cleo': 350,
    'coupons of Cleo': -1,
  },
);

anna(
  'says that her birthday is in four days; its coupons come five days before the month',
  async (till) => {
    const id = newCoupon({ effectPeriodType: 3, receiveEffectPeriodUnit: 1 });
    const plan = { triggerTime: '5', eventPeriodUnit: 1, execs: [{ id, num: 1 }] };
    till.ask('vx-rofa-saveBirthdayCouponPlan', plan);
    tellBirthday(till, 4);
    await buyWithCoupon(till, 'coat');
  },
  bought(350, { coat: 1 }),
);

// --- Offers

/** Another size for one that she has. */
async function exchange(till: Till, goods: string) {
  await till.name('Anna');
  await till.takeBack(goods);
  await till.scan(goods, { size: 'L' });
  await till.pay();
}

const off50 = { steps: [{ num: '400', value: '50' }], isLadder: true };

anna(
  'buys a shirt for 80; next day, in the same week, it is too small',
  async (till) => {
    till.discount('shirt', 20);
    await buy(till, 'shirt');
    till.nextDay();
    await exchange(till, 'shirt');
  },
  bought(80, { shirt: 1 }),
);

anna(
  'buys a coat and a shirt, 50 off from 400; next day the shirt comes back',
  async (till) => {
    offer(till, ActivityType.fullReduction, off50);
    await buy(till, 'coat', 'shirt');
    till.nextDay();
    await till.name('Anna');
    await till.takeBack('shirt');
    await till.pay();
  },
  bought(360, { coat: 1 }),
);

anna(
  'buys three shirts; each second one costs half',
  async (till) => {
    offer(till, ActivityType.nthPiece, { steps: [{ num: '2', value: '5' }] });
    await buy(till, 'shirt', 'shirt', 'shirt');
  },
  bought(250, { shirt: 3 }),
);

anna(
  'buys two shirts, of which one is free; next day one comes back',
  async (till) => {
    offer(till, ActivityType.buyXFreeY, { steps: [{ num: '1', value: '1' }] });
    await buy(till, 'shirt', 'shirt');
    till.nextDay();
    await till.name('Anna');
    await till.takeBack('shirt');
    await till.pay();
  },
  bought(50, { shirt: 1 }),
);

anna(
  'buys a coat, and gets a belt as a gift',
  async (till) => {
    await scanFor(till, ['coat']);
    await till.giveAway('belt');
    await till.pay();
  },
  bought(400, { coat: 1, belt: 1 }),
);

// --- Two at the same time

for (const [percent, price] of [
  [30, 70],
  [5, 90],
])
  silver(
    `buys a shirt; they are ${percent} % off`,
    async (till) => {
      till.discount('shirt', percent);
      await buy(till, 'shirt');
    },
    bought(price, { shirt: 1 }),
  );

silver(
  'buys trousers; 50 off from 400',
  async (till) => {
    offer(till, ActivityType.fullReduction, off50);
    await buy(till, 'trousers');
  },
  bought(180, { trousers: 1 }),
);

anna(
  'has Plus, and buys a coat; 50 off from 400',
  async (till) => {
    offer(till, ActivityType.fullReduction, off50);
    await before(till, buyPlus);
    await buy(till, 'coat');
  },
  bought(320, { coat: 1 }),
);

silver(
  'buys three shirts; three cost 280',
  async (till) => {
    offer(till, ActivityType.countPrice, { steps: [{ num: '3', value: '280' }] });
    await buy(till, 'shirt', 'shirt', 'shirt');
  },
  bought(270, { shirt: 3 }),
);

anna(
  'has a coupon of 10 for anything, and buys a coat with it; 50 off from 400',
  async (till) => {
    offer(till, ActivityType.fullReduction, off50);
    giveCoupon(till, { groupValueLimit: 0, execDto: { execType: 5, execNum: 10 } });
    await buyWithCoupon(till, 'coat');
  },
  { ...bought(340, { coat: 1 }), coupons: -1 },
);

anna(
  'buys a coat; Ben gets his 5 % after a week, and that has gone',
  async (till) => {
    rewardFriends(7);
    await buy(till, 'coat');
    vi.setSystemTime(Date.now() + 8 * DAY_MS);
    doAtOnce('referralRewards');
  },
  bought(400, { coat: 1 }),
);
