// @vitest-environment jsdom
import { expect, vi } from 'vitest';
import { doAtOnce } from '../../server/core/background/daily';
import { changeSmsBalance } from '../../server/core/people/smsBalance';
import { dateText, records } from '../../server/core/records/record';
import { saveSmsConfig } from '../../server/customer/crowdMessages';
import { memberCardAddress } from '../../server/customer/memberCards';
import { smsPage } from '../../server/pages/smsPages';
import { newPhone } from '../../server/pages/testPhone';
import { logIn } from '../../server/testShop';
import { stopping } from '../bill/refund/withConsent';
import { CustomerApiSvc } from '../customer/CustomerApiSvc';
import {
  ANNAS_NUMBER,
  annaOf,
  giveCoupon,
  givePoints,
  memberFigures,
  newCoupon,
  openMembership,
  recharge,
  SESSION,
  shareCoupon,
} from './membership';
import { openStories, paid, type Till } from './openTill';

/**
 * Each story gives a name, deeds and the changes expected in the figures. What `openMembership`
 * sets up is there before the deeds begin, so outcomes name only what the deeds change.
 */
const tell = openStories(openMembership, memberFigures);

const DAY_MS = 86_400_000;
/**
 * Costs for one piece. Goods sold in a story need an entry here, or the profit that `bought` works
 * out is NaN.
 */
const COSTS: Record<string, number> = { shirt: 50, coat: 200 };
const NEW_NUMBER = '13711114444';
/**
 * A function, so that the address is made when a story asks for it and not while the file loads.
 */
const CARD = () => memberCardAddress(11);

/** All that follows from Anna's money for these pieces. */
function bought(money: number, sold: Record<string, number> = {}) {
  // A coat bought for 350 gives a cost of 200, a profit of 150, 350 points, and 350 / 20 = 17.5 of
  // gift money for Ben. Without goods the sum stays 0.
  const cost = Object.entries(sold).reduce((sum, [goods, num]) => sum + COSTS[goods] * num, 0);
  const gift = money / 20;
  return { ...paid(money, sold), profit: money - cost, points: money, 'Ben’s gift money': gift };
}

/** The same of somebody new, whom nobody has brought. */
function boughtByNew(money: number, sold: Record<string, number>) {
  // Anna's points and Ben's gift money are taken out, since neither of them may change here. The
  // same points appear under the new number instead, together with one more customer.
  const { points, 'Ben’s gift money': _gift, ...others } = bought(money, sold);
  return { ...others, customers: 1, 'points of 137****4444': points };
}

/**
 * Taken from the signature of `tell`, so outcomes are checked against what it accepts.
 */
type Right = Parameters<typeof tell>[2];
type Day = (till: Till) => unknown;

/**
 * Logs the owner in before the deeds, so a story can use the till at once. Deeds may be
 * synchronous or not, as their result is awaited.
 */
const anna = (name: string, deeds: Day, right: Right) =>
  tell(
    `Anna ${name}`,
    async (till) => {
      await till.logIn('owner');
      await deeds(till);
    },
    right,
  );

/**
 * Returns the id of the bill as a number, which stories pass on to `receiptOf` or `refund`.
 */
async function buy(till: Till, goods: string, customer = 'Anna') {
  await till.name(customer);
  await till.scan(goods);
  return Number(await till.pay());
}

/**
 * The expectation stops the story at the till if no coupon can be chosen, instead of leaving a
 * wrong sum to be found at the end. A coat of 400 then costs 350.
 */
async function buyWithCoupon(till: Till, customer = 'Anna') {
  await till.name(customer);
  await till.scan('coat');
  expect(await till.chooseCoupon()).toBe(true);
  return Number(await till.pay());
}

/** Who has only left a number is known to the till by that. */
function meet(till: Till, mobile: string) {
  // The number must have been left on a phone before, or there is no record to take the id from
  // and this line throws.
  const [{ id }] = records('sc_user_cust', { mobile, flag: 1 }, SESSION);
  // The number itself serves as the customer's name from now on, so `till.name` can be called with
  // it. The till has to synchronise afterwards, and callers must await that before they name the
  // customer.
  till.shop.customers[mobile] = id;
  return till.synchronise();
}

const annasPage = (till: Till) => newPhone(annaOf(till.shop)).open(CARD());
/** Letters and figures of the paper, which is a picture on the page. */
const textOf = (page: string) => page.replace(/<[^>]+>/g, '');
/**
 * What the code contains is an address, which stories open on a phone as if it had been scanned.
 */
const receiptOf = (till: Till, billId: number): string =>
  till.ask('vx-config-loadElectronQRCode', { billId }).qrCode;

const OFF_20 = { execType: 5, execNum: 20 };
/** Also for who has no card of the shop. */
const FOR_ALL = {
  ownerKind: '7',
  data: [{ code: 'rofa_coupon_owner_mode', val: '1', domainKind: 'business', ownerId: 1 }],
};

/** One that each customer can take once. */
const claimable = (more = {}) =>
  newCoupon({ sendType: 2, totalQuantity: 100, getLimit: 1, ...more });

// --- Coupons

anna(
  'gets a link to a coupon, takes it, and buys a coat with it',
  async (till) => {
    // The coupon is taken and spent within the story, which adds up to no change, so the outcome
    // names no coupons. One from `giveCoupon` counts as hers beforehand, and spending it shows as
    // -1.
    const { link } = shareCoupon(claimable());
    newPhone().prove(link, ANNAS_NUMBER);
    await buyWithCoupon(till);
  },
  bought(350, { coat: 1 }),
);

anna(
  'chooses her coupon for a coat, and only then shows her card',
  async (till) => {
    giveCoupon(till);
    till.begin();
    await till.name('Anna');
    await till.scan('coat');
    await till.chooseCoupon();
    // She is named a second time when the coupon is already on the bill. The choice has to survive
    // this, or she would pay 400 and not 350.
    await till.name('Anna');
    await till.pay();
  },
  { ...bought(350, { coat: 1 }), coupons: -1 },
);

anna(
  'is new, takes the coupon of the sticker, and buys a coat with it next day',
  async (till) => {
    // Lets somebody without a card take the coupon from the sticker; it has to be saved before the
    // phone proves its number.
    till.ask('vx-config-saveSystemParam', FOR_ALL);
    const { sticker } = shareCoupon(claimable());
    newPhone().prove(sticker, NEW_NUMBER);
    till.nextDay();
    // Only possible after the phone has proved the number, since that is what creates the record
    // looked up here.
    await meet(till, NEW_NUMBER);
    await buyWithCoupon(till, NEW_NUMBER);
  },
  boughtByNew(350, { coat: 1 }),
);

anna(
  'takes the same coupon from its link and from the sticker',
  (till) => {
    const { link, sticker } = shareCoupon(claimable());
    newPhone().prove(link, ANNAS_NUMBER);
    // The second attempt is on another day and by another way, yet the limit of one for each
    // customer still holds, and she ends with one coupon.
    till.nextDay();
    newPhone().prove(sticker, ANNAS_NUMBER);
  },
  { coupons: 1 },
);

anna(
  'stands at the till with a coat on the bill, sees the sticker there, and takes its coupon',
  async (till) => {
    const { sticker } = shareCoupon(claimable());
    await till.name('Anna');
    await till.scan('coat');
    // The coupon comes into being when Anna is already on the bill, so what the till learned of
    // her when she was named does not include it.
    newPhone().prove(sticker, ANNAS_NUMBER);
    // The cashier goes to the payment, and back to the coupons.
    (await till.openPayment())?.close();
    expect(await till.chooseCoupon()).toBe(true);
    await till.pay();
  },
  bought(350, { coat: 1 }),
);

anna(
  'takes a coupon of 20 for shirts, and looks at her page',
  (till) => {
    // Spread last into the coupon, so that it holds for the shirt alone. Her page has to say that
    // it is limited to some goods.
    const shirts = { spuRange: 3, spuList: [{ spuId: till.shop.goods.shirt }] };
    const { link } = shareCoupon(claimable({ groupValueLimit: 0, execDto: OFF_20, ...shirts }));
    newPhone().prove(link, ANNAS_NUMBER);
    expect(annasPage(till)).toContain('限部分货品');
  },
  { coupons: 1 },
);

anna(
  'takes a coupon, of which no more are given out next day, and buys a coat with it',
  async (till) => {
    const id = claimable();
    newPhone().prove(shareCoupon(id).link, ANNAS_NUMBER);
    till.nextDay();
    // Disabling stops further giving out only. The coupon she took the day before still brings the
    // coat down to 350.
    till.ask('vx-rofa-coupon-disable', { ids: String(id) });
    await buyWithCoupon(till);
  },
  bought(350, { coat: 1 }),
);

anna(
  'bought a coat last week; who has bought once gets a coupon and a message, and she buys another coat',
  async (till) => {
    await buy(till, 'coat');
    // The till is left before the clock jumps a week and begun again afterwards. The figures count
    // from that new beginning, so the first coat is not part of the outcome.
    till.leave();
    vi.setSystemTime(Date.now() + 7 * DAY_MS);
    till.begin();
    openMessages();
    till.ask('vx-mdm-sendCouponsFromCustOperation', {
      rows: [{ couponId: newCoupon(), num: 1 }],
      customerTypeCode: 'newTrade',
      templateId: records('smsTemplate', { catId: 110 }, SESSION)[0].id,
    });
    await buyWithCoupon(till);
  },
  { ...bought(350, { coat: 1 }), messages: 1 },
);

// --- Goods

const linkTo = (till: Till, goods: string): string =>
  till.ask('vx-dres-getShareId', { tenantSpuId: till.shop.goods[goods] }).shareUrl;

anna(
  'gets a link to a shirt that costs 80 this week, and buys it',
  async (till) => {
    till.discount('shirt', 20);
    // The word boundary keeps ¥800 from matching, while ¥80 and ¥80.00 both do.
    expect(newPhone().open(linkTo(till, 'shirt'))).toMatch(/¥80\b/);
    await buy(till, 'shirt');
  },
  bought(80, { shirt: 1 }),
);

anna(
  'gets a link to a shirt, which costs 90 from next day on, and buys it then',
  async (till) => {
    // The link is made while the shirt still costs 100. That it shows 90 later proves that the
    // page reads the price when it is opened.
    const link = linkTo(till, 'shirt');
    till.nextDay();
    await till.markDown('shirt', 90);
    expect(newPhone().open(link)).toMatch(/¥90\b/);
    await buy(till, 'shirt');
  },
  bought(90, { shirt: 1 }),
);

// --- Receipts

anna(
  'has a coupon, buys a coat with it, and opens the receipt',
  async (till) => {
    giveCoupon(till);
    const sale = await buyWithCoupon(till);
    // The markup is removed first, because tags between the characters could keep the sum from
    // being found.
    expect(textOf(newPhone().open(receiptOf(till, sale)))).toContain('350');
  },
  { ...bought(350, { coat: 1 }), coupons: -1 },
);

anna(
  'buys a coat, keeps her receipts on her phone, and buys a shirt next day',
  async (till) => {
    const receipt = receiptOf(till, await buy(till, 'coat'));
    const phone = newPhone();
    phone.prove(receipt, ANNAS_NUMBER);
    till.nextDay();
    await buy(till, 'shirt');
    // The phone has proved its number once and needs no address now. The pattern also fixes the
    // order: the shirt of today stands above the coat of yesterday, with anything between, line
    // breaks included.
    expect(textOf(phone.open())).toMatch(/¥100\.00[\s\S]*¥400\.00/);
  },
  bought(500, { coat: 1, shirt: 1 }),
);

anna(
  'buys a coat, brings it back next day, and opens her receipts',
  async (till) => {
    const sale = await buy(till, 'coat');
    const phone = newPhone();
    phone.prove(receiptOf(till, sale), ANNAS_NUMBER);
    till.nextDay();
    await till.refund(sale);
    // The return stands above the sale. The empty outcome says that it undoes everything,
    // including the points and Ben's gift money.
    expect(textOf(phone.open())).toMatch(/-¥400\.00[\s\S]*¥400\.00/);
  },
  {},
);

anna(
  'takes a coat on credit, and opens the receipt',
  async (till) => {
    await till.name('Anna');
    await till.scan('coat');
    // Nothing is paid, so the whole 400 goes to Anna's balance as a debt. Sales, profit and points
    // count as usual, but the drawer and Ben's gift money do not change.
    const sale = Number(await till.pay({ money: 0 }));
    expect(textOf(newPhone().open(receiptOf(till, sale)))).toMatch(/(欠|未付|待付)[\s\S]*400/);
    expect(textOf(annasPage(till))).toMatch(/欠款¥400\.00/);
  },
  {
    sales: 400,
    profit: 200,
    performance: 400,
    points: 400,
    'coat in stock': -1,
    balance: -400,
    'Anna’s balance': -400,
  },
);

// --- Her card

anna(
  'is Silver, shows the code on her phone at the till, and buys a coat',
  async (till) => {
    givePoints(till, 1000);
    // If the page shows no code, this gives an empty one and no exception, and the story fails
    // later at the till. At 1000 points she pays 10 % less: 360 for the coat.
    const [, code = ''] = /<code>(\d+)</.exec(annasPage(till)) ?? [];
    await till.showCard(code);
    await till.scan('coat');
    await till.pay();
  },
  bought(360, { coat: 1 }),
);

anna(
  'has 500 points, a coupon and a new number, and takes her card on the new phone',
  (till) => {
    givePoints(till, 500);
    giveCoupon(till);
    // Opened before the number changes, so that this phone belongs to the old one. Afterwards the
    // card must follow the new number and no longer be shown here.
    const former = newPhone(annaOf(till.shop));
    const { Anna: custId } = till.shop.customers;
    till.ask('vx-mdm-saveCustomer', { id: custId, userName: 'Anna', mobile: NEW_NUMBER });
    expect(newPhone().prove(CARD(), NEW_NUMBER)).toContain('<bdi>500</bdi>');
    expect(former.open(CARD())).not.toContain('<bdi>500</bdi>');
  },
  {},
);

anna(
  'is new, takes the card from the sticker, which brings a coupon for next time, and buys a coat next day',
  async (till) => {
    // The plan has to exist before the phone takes the card, as the coupon comes with that. It is
    // spent the next day, so the outcome names no coupons.
    till.ask('vx-rofa-saveNewUserCouponPlan', { execs: [{ id: newCoupon(), num: 1 }] });
    newPhone().prove(CARD(), NEW_NUMBER);
    till.nextDay();
    await meet(till, NEW_NUMBER);
    await buyWithCoupon(till, NEW_NUMBER);
  },
  boughtByNew(350, { coat: 1 }),
);

/** Somebody whom the shop knows by name, with her points, takes the card on her phone. */
async function doraTakesCard(till: Till) {
  const { customers } = till.shop;
  customers.Dora = till.ask('vx-mdm-saveCustomer', { userName: 'Dora' }).val;
  // The points are given before `till.begin()`, which makes them part of the starting figures.
  // That is why the stories that use this can expect no change at all.
  till.ask('vx-mdm-saveScoreChange', { traderId: customers.Dora, score: 500 });
  await till.synchronise();
  till.begin();
  const phone = newPhone();
  // The number is not on Dora's record yet, so this card and the customer known by name are still
  // separate until `noteNumber` joins them.
  phone.prove(CARD(), NEW_NUMBER);
  return phone;
}

async function noteNumber(till: Till) {
  const custId = till.shop.customers.Dora;
  await stopping(CustomerApiSvc.updateMobile)({ custId, mobile: NEW_NUMBER });
  // Checks that the till asked exactly one question, and empties the list at the same time, so
  // that this question is not left over for later checks.
  expect(till.asked.splice(0)).toHaveLength(1);
}

anna(
  'is known by her name alone, has 500 points, takes the card on her phone, and gives her number at the till',
  async (till) => {
    const phone = await doraTakesCard(till);
    await noteNumber(till);
    expect(phone.open()).toContain('<bdi>500</bdi>');
  },
  {},
);

anna(
  'does so only while she buys a second shirt with that card, and brings both back next day',
  async (till) => {
    const phone = await doraTakesCard(till);
    const [, code = ''] = /<code>(\d+)</.exec(phone.open()) ?? [];
    // The card was taken on the phone, so the till has to fetch it before the code can be shown
    // there.
    await till.synchronise();
    await till.showCard(code);
    await till.scan('shirt');
    await till.pay();
    // With the next one on the bill she is recognised.
    await till.showCard(code);
    await till.scan('shirt');
    // The number is noted while a bill for the new card is open. Payment must still go through,
    // and the points of both shirts must reach Dora: 500 + 100 + 100 = 700.
    await noteNumber(till);
    await till.pay();
    expect(phone.open()).toContain('<bdi>700</bdi>');
    till.nextDay();
    await till.synchronise();
    await till.name('Dora');
    // Both shirts come back under her name, though the first was bought before the two were
    // joined. This takes off 200 points and leaves the 500 she began with.
    await till.takeBack('shirt', { num: 2 });
    await till.pay();
    expect(phone.open()).toContain('<bdi>500</bdi>');
  },
  {},
);

// --- Messages

/** The shop has messages left, and thanks for each purchase. */
function openMessages(isThankful = false) {
  saveSmsConfig({ sign: 'Shop' }, SESSION);
  changeSmsBalance(500, '充值', SESSION);
  const thanks = { rofa_vip_send_recharge_msg: '1', rofa_vip_send_sales_bill_msg: '1' };
  // Thanks are switched on only on request, so that other stories count just the message they are
  // about.
  if (isThankful) logIn().ask('vx-amkt-saveVipCardParams', thanks);
}

/** The button is pressed twice. */
function sendToAll(till: Till) {
  // One token serves both presses, and the message is the same too. Both requests start before
  // either has finished, so the second cannot rely on the first being done.
  const { val: token } = till.ask('vx-amkt-getToken');
  const address = `http://shop.test/web/amkt/sms/page?page=/send/sendSMS&mktToken=${token}`;
  const message = { content: 'New', num: '500', hashKey: 'to all' };
  return Promise.all([1, 2].map(() => smsPage(new URL(address), message)));
}

/**
 * Gives undefined if nothing was sent, and the expectation on it then fails.
 */
const lastMessage = (): string => records('smsSent', {}, SESSION).at(-1)?.content;

anna(
  'has a coupon, and buys a coat with it; the shop thanks',
  async (till) => {
    openMessages(true);
    giveCoupon(till);
    await buyWithCoupon(till);
    // The thanks name what she paid after the coupon, not the 400 of the coat.
    expect(lastMessage()).toContain('¥350.00');
  },
  { ...bought(350, { coat: 1 }), coupons: -1, messages: 1 },
);

anna(
  'buys a shirt; next day it is too small, and she gets another size',
  async (till) => {
    openMessages(true);
    await buy(till, 'shirt');
    till.nextDay();
    await till.name('Anna');
    // Shirt against shirt leaves nothing to pay, so the outcome is that of the first purchase. The
    // single message is the one for that purchase; the exchange sends none.
    await till.takeBack('shirt');
    await till.scan('shirt', { size: 'L' });
    await till.pay();
  },
  { ...bought(100, { shirt: 1 }), messages: 1 },
);

anna(
  'recharges 1,000; the shop thanks',
  async (till) => {
    openMessages(true);
    await recharge(till, 1000);
    expect(lastMessage()).toMatch(/¥1,000\.00.*¥100\.00/);
  },
  { drawer: 1000, balance: 1000, 'Anna’s balance': 1000, 'Anna’s gift money': 100, messages: 1 },
);

anna(
  'gets the message that everybody gets, whose button was pressed twice',
  async (till) => {
    openMessages();
    const { Ben: id } = till.shop.customers;
    // Ben gets a number here so that there is a second receiver, and the outcome can show that
    // each of them gets one message despite two presses.
    till.ask('vx-mdm-saveCustomer', { id, userName: 'Ben', mobile: '13711115555' });
    await sendToAll(till);
  },
  { messages: 1, 'messages to Ben': 1 },
);

anna(
  'has her birthday in two days',
  (till) => {
    openMessages();
    saveSmsConfig({ greetsBirthdays: true }, SESSION);
    const { Anna: id } = till.shop.customers;
    // Cuts the year off: 2027-03-12 becomes 03-12, which is then put behind a year of birth.
    const day = dateText(new Date(Date.now() + 2 * DAY_MS)).slice(5);
    till.ask('vx-mdm-saveCustomer', { id, userName: 'Anna', birthday: `1990-${day}` });
    // Each round runs the daily work, moves on a day and counts what Anna has received so far. Two
    // days and one day before there is nothing, on the birthday there is one message, and the day
    // after brings no second.
    const counts = [0, 1, 2, 3].map(() => {
      doAtOnce('customerNotices');
      till.nextDay();
      return records('smsSent', {}, SESSION).filter(({ custIds }) => custIds.includes(id)).length;
    });
    expect(counts).toEqual([0, 0, 1, 1]);
  },
  { messages: 1 },
);

anna(
  'has a coupon, is reminded of it in its last week, and buys a coat with it',
  async (till) => {
    openMessages();
    saveSmsConfig({ remindsOfCoupons: true }, SESSION);
    giveCoupon(till);
    till.leave();
    // The till is left before the jump. The coupon must by then be in its last week but still
    // valid, since she buys with it after two more days.
    vi.setSystemTime(Date.now() + 25 * DAY_MS);
    // The daily work runs on two days in a row, and the single message in the outcome shows that
    // she is reminded once.
    for (const _day of [1, 2]) {
      doAtOnce('customerNotices');
      till.nextDay();
    }
    await buyWithCoupon(till);
  },
  { ...bought(350, { coat: 1 }), coupons: -1, messages: 1 },
);
