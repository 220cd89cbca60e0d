// @vitest-environment jsdom

import { expect, test, vi } from 'vitest';
import type { Form, Session } from '../../server/core/people/session';
import { update } from '../../server/core/records/record';
import { findLogin } from '../../server/login/accounts';
import { head, order, recharge, sell } from '../../server/stories/deeds';
import { figures } from '../../server/stories/figures';
import { addGoods, minuteLater, planShop, shop } from '../../server/stories/openStory';
import { as, ask, HERE, THERE } from '../../server/stories/people';
import { expectChanges, type Outcome } from '../../server/stories/story';
import { testCoupon } from '../../server/testCoupon';
import { Features } from '../core/rights/Features';
import { Device, type Who } from './Device';
import { codeOf } from './openTill';

/**
 * Plays stories in which several devices work on one shop at the same time, lose the line or are
 * switched off, and checks that nothing is sold, paid or entered twice. Each story opens a fresh
 * shop, starts one device per person, lets them act, and compares the server's figures before and
 * after. Then it counts what the devices told their users, and waits until every device that is on
 * line knows what the server knows. Changes through ask reach the server past the devices, as if
 * made elsewhere, so a story waits with hears or ready where a device has to know of them first.
 * The prices here are also the base for the expected profit, with half of each as cost.
 */
const PRICES: Record<string, number> = { coat: 400, dress: 200, shirt: 100, scarf: 60 };
const [SMALL, LARGE] = [8, 9];
const SAVE = 'vx-rofa-saveBill';
const CHANGES_PRICES = Features.sale.modifyPrice;
/** What follows from the others, or belongs to another page. */
const ignored = /^(points|level|performance|taken|left|worth|cost of)/;

/** Goods whose code can be scanned. */
const label = (name: string) =>
  ask('vx-dres-saveGoods', {
    id: shop.goods[name],
    spuCommonDto: { code: name },
    spuBarcodes: [
      { colorId: 1, sizeId: SMALL, barcode: codeOf(name, 'S') },
      { colorId: 1, sizeId: LARGE, barcode: codeOf(name, 'L') },
    ],
  });

/**
 * Goods need their codes before a till can scan them. This labels what the shop starts with; goods
 * added later, like the scarf, have to be labelled on their own.
 */
const open = planShop({
  prepare() {
    for (const name of Object.keys(shop.goods)) label(name);
  },
});

/** What money and goods come to that were sold for it, today. */
function paid(money: number, goods: Record<string, number> = {}) {
  // Cost is half the list price, whatever was really paid. For paid(80, { shirt: 1 }) that is 50,
  // so the profit is 30.
  const cost = Object.entries(goods).reduce(
    (sum, [name, num]) => sum + (PRICES[name] * num) / 2,
    0,
  );
  const pieces = Object.entries(goods).map(([name, num]) => `stock of ${name} ${-num}`);
  const trade = [`sales ${money}`, `profit ${money - cost}`];
  // The result is one line of figures. For paid(100, { shirt: 1 }) it reads: drawer 100, sales
  // 100, profit 50, sales today 100, profit today 50, stock of shirt -1. The replace touches the
  // first space only, which is the one between the figure's name and its amount.
  return [
    `drawer ${money}`,
    ...trade,
    ...trade.map((part) => part.replace(' ', ' today ')),
    ...pieces,
  ].join(', ');
}

type Told = 'never' | 'perhaps' | 'once' | 'more';
/**
 * Least and most number of messages, both included, summed over all devices of a story. Use
 * perhaps where it depends on timing whether a device notices something before its user does.
 */
const TIMES: Record<Told, [number, number]> = {
  never: [0, 0],
  perhaps: [0, 1],
  once: [1, 1],
  more: [1, 3],
};

/** Goods, customers and today's sales, as the owner sees them. */
function known() {
  // Turns rows into a record from name to number. A missing value becomes 0, and of two rows with
  // the same name the later one wins, so doubles don't show here; read counts those.
  const byName = (rows: Form[], name: string, num: string) =>
    Object.fromEntries(rows.map((row) => [row[name], Number(row[num] ?? 0)]));
  return {
    goods: byName(ask('vx-dres-spu-list', { flag: 1, pageSize: 0 }).rows, 'name', 'stdprice1'),
    customers: byName(ask('vx-mdm-user-cust-list', { pageSize: 0 }).rows, 'userName', 'discount'),
  };
}

/** Within ten seconds the device knows what the others have changed. */
const hears = (device: Device) =>
  expect.poll(() => device.till.copy(), { timeout: 10_000 }).toEqual(known());

/** All figures, with how much there is of what can be there twice. */
function read() {
  // A customer, goods or a waiting bill that was saved twice would leave the money figures as they
  // are. Counting the rows makes it visible.
  const lists = { customers: 'vx-mdm-user-cust-list', goods: 'vx-dres-spu-list' };
  const counts = Object.entries(lists).map(([name, method]) => {
    return [name, ask(method, { flag: 1, pageSize: 0 }).rows.length];
  });
  const waiting = ask('vx-trade-pendBill-findPendSimpleBill', { pageSize: 0 }).rows.length;
  return { ...figures(), ...Object.fromEntries(counts), waiting };
}

type Deeds = (...devices: Device[]) => Promise<unknown>;

/**
 * Builds the body of a test. The order inside matters: the figures are read before any device
 * starts, and the messages are gathered before the wait at the end, so that what a device says
 * while catching up doesn't count.
 */
function tell(people: Who[], deeds: Deeds, right: Outcome, told: Told) {
  return async () => {
    open();
    const before = read();
    // The keys are the names of the ways to pay, cash and bank card, as the till shows them. Each
    // leads to the shop's account for it.
    const accounts = { 现金: shop.accounts.drawer, 银行卡: shop.accounts.card };
    const devices: Device[] = [];
    // Started one after the other, so the devices reach the deeds in the order of the people named
    // in the story.
    for (const who of people) devices.push(await Device.start({ ...shop, accounts }, who));
    try {
      await deeds(...devices);
      const said = devices.flatMap((device) => device.told);
      expectChanges(before, right, { ignored }, read());
      const [least, most] = TIMES[told];
      expect(said.length, said.join('\n')).toBeGreaterThanOrEqual(least);
      expect(said.length, said.join('\n')).toBeLessThanOrEqual(most);
      // A device that is cut off can't catch up, so it is left out here. A story that wants its
      // till checked has to reconnect it before it ends.
      for (const device of devices.filter(({ isOff }) => !isOff)) {
        await hears(device);
        // Some positions don't see the day's sales. For the others the till's own sum has to equal
        // the server's.
        if (device.seesSales) expect(await device.till.salesToday()).toBe(figures()['sales today']);
      }
    } finally {
      // Runs after a failure as well, so that no device goes on working into the next story.
      for (const device of devices) device.end();
    }
  };
}

type Story = [name: string, people: Who[], deeds: Deeds, right: Outcome, told?: Told];
/**
 * Messages have to be announced: without a fifth entry a story fails as soon as any device says
 * something.
 */
const story = (...[name, people, deeds, right, told = 'never']: Story) =>
  test(name, tell(people, deeds, right, told));

const price = (name: string, stdprice1: number) =>
  ask('vx-dres-saveGoods', { id: shop.goods[name], spuCommonDto: { stdprice1 } });

/**
 * The label comes second, since it needs the id that the shop gets for the scarf when it is added.
 */
const addScarf = () => {
  addGoods('scarf', PRICES.scarf);
  label('scarf');
};

/** Twenty came, and one is sold. */
const NEW_SCARF = 'goods 1, stock of scarf 19';

/** A customer's file is changed on the phone. */
const changeAnna = (fields: Form) =>
  ask('vx-mdm-saveCustomer', { userCust: { id: shop.customers.Anna, ...fields } });

/**
 * Makes a coupon worth 50, and then gives one piece of it to Anna, which takes the id from the
 * first step.
 */
function giveCoupon() {
  const { val: id } = ask('vx-rofa-saveCoup', testCoupon(50));
  ask('vx-rofa-grantCoupsV2', [{ custId: shop.customers.Anna, couponId: id, num: 1 }]);
  minuteLater();
}

/** Whether cashiers may change prices. */
function letCashiersChangePrices(isAllowed: boolean) {
  // The role is found through Tom, a cashier. Number takes the role ids for a single id, so Tom
  // must have exactly one role.
  const role = ask('vx-om-role-getWithPrivs', { id: Number(as('Tom').record.roleIds) });
  // The right is taken out first and then added if wanted. So the list that is saved holds it once
  // at most, even when cashiers are allowed twice in a row.
  const others = role.funcs.filter(({ id }: Form) => id !== CHANGES_PRICES);
  const funcs = isAllowed ? [...others, { id: CHANGES_PRICES }] : others;
  ask('vx-om-role-saveWithPrivs', { id: role.id, funcs });
}

/** Ten shirts come from Lee, who isn't paid yet. */
function buyOnCredit() {
  const piece = { tenantSpuId: shop.goods.shirt, colorId: 1, sizeId: SMALL };
  // The sums have to agree: 10 × 50 = 500 here, and the same 500 as the total of the bill. The
  // empty list of payways leaves all of it as a debt to Lee.
  const details = [{ ...piece, num: 10, price: 50, realPrice: 50, money: 500 }];
  const main = { ...head(), compId: shop.suppliers.Lee, totalMoney: 500 };
  ask('vx-rofa-savePurchaseBill', { isPend: 0, fin: {}, details, payways: [], actIds: [-1], main });
}

const setParameter = (code: string, val: string) =>
  ask('vx-config-saveSystemParam', {
    ownerKind: '9',
    data: [{ code, val, domainKind: 'business', ownerId: HERE }],
  });

/**
 * Tries again until the condition holds, for up to ten seconds. The condition may be a promise, as
 * it is awaited each time.
 */
const ready = (isReady: () => unknown) =>
  vi.waitFor(async () => expect(await isReady()).toBeTruthy(), { timeout: 10_000 });

// --- Changed here, used there

story(
  'the phone makes shirts cheaper, and a till sells one',
  ['manager'],
  async (device) => {
    price('shirt', 80);
    await hears(device);
    await device.till.sell('shirt');
  },
  paid(80, { shirt: 1 }),
);

// The shirt was scanned at 100, but the price at the time of paying counts. The till has to say
// once that the sum on its bill has changed.
story(
  'the same while a shirt is on a till’s bill',
  ['manager'],
  async (device) => {
    await device.till.scan('shirt');
    price('shirt', 80);
    await hears(device);
    await device.till.pay();
  },
  paid(80, { shirt: 1 }),
  'once',
);

story(
  'a scarf is entered on the phone, and sold at a till',
  ['manager'],
  async (device) => {
    addScarf();
    await hears(device);
    await device.till.sell('scarf');
  },
  `${paid(60, { scarf: 1 })}, ${NEW_SCARF}`,
);

// The belt's scan finds nothing and brings the one message, and the shirt is sold alone. With the
// belt its 20 pieces leave the figures too.
story(
  'belts are taken out of the list, and a till scans a shirt and a belt',
  ['cashier'],
  async (device) => {
    ask('vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: String(shop.goods.belt) } });
    await hears(device);
    await device.till.scan('shirt');
    await device.till.scan('belt');
    await device.till.pay();
  },
  `${paid(100, { shirt: 1 })}, goods -1, stock of belt -20`,
  'once',
);

story(
  'a till writes Dora down, and she buys a shirt at the other one',
  ['manager', 'cashier'],
  async (first, second) => {
    const page = await first.till.openCustomer();
    page.beginWith('Dora');
    const { id } = await page.save();
    await hears(second);
    // Gives the second till's helper Dora's id, by which sell finds her. That the till itself
    // knows her comes from hears, one line before.
    second.till.shop.customers.Dora = id;
    await second.till.sell('shirt', 'Dora');
  },
  `${paid(100, { shirt: 1 })}, customers 1`,
);

story(
  'Anna gets 10 % off while her coat is on the bill',
  ['manager'],
  async (device) => {
    await device.till.name('Anna');
    await device.till.scan('coat');
    // The coat is on the bill at 400 before the discount arrives, and 0.9 of it are due: 360. The
    // till may do this silently or mention it.
    changeAnna({ discount: 0.9 });
    await hears(device);
    await device.till.pay();
  },
  paid(360, { coat: 1 }),
  'perhaps',
);

story(
  'Anna gets a coupon when her coat is to be paid',
  ['manager'],
  async ({ till }) => {
    await till.name('Anna');
    await till.scan('coat');
    giveCoupon();
    // The payment hears of it, and the cashier goes back for it.
    (await till.openPayment())?.close();
    // The coupon didn't exist when the bill was begun. The payment that was opened and closed
    // before has made the till aware of it, so it can be taken now: 400 − 50 = 350.
    await till.takeCoupon();
    await till.pay();
  },
  paid(350, { coat: 1 }),
);

story(
  'the phone changes Anna’s number, and a till her remark',
  ['owner', 'manager'],
  async (phone, { till }) => {
    // Both pages are open before either is saved, so the second one still holds the old number.
    // Saving it must not write that back.
    const pages = [await phone.till.openCustomer('Anna'), await till.openCustomer('Anna')];
    pages[0].setField({ key: 'mobile' }, '13700000001', '13700000001');
    pages[1].setField({ key: 'rem' }, 'No wool', 'No wool');
    await pages[0].save();
    // The second save may need another press, as the file has changed under it. The check below
    // wants both changes in the end.
    await till.press(() => pages[1].save(), 2);
    const { userCust } = ask('vx-mdm-user-cust-getFullDtoById', { id: shop.customers.Anna });
    expect([userCust.mobile, userCust.rem]).toEqual(['13700000001', 'No wool']);
  },
  '',
  'perhaps',
);

story(
  'a week with shirts for 80 begins while one is on the bill',
  ['manager'],
  async ({ till }) => {
    await till.scan('shirt');
    // Until then the till has its sum from the server.
    await ready(() => till.store.promotions.calculated);
    // The discount begins after the till has its sum of 100, so paying has to notice that the sum
    // is out of date: 20% off leaves 80.
    till.discount('shirt', 20);
    await till.pay();
  },
  paid(80, { shirt: 1 }),
  'perhaps',
);

story(
  'cashiers may change prices from now on',
  ['cashier'],
  async (device) => {
    letCashiersChangePrices(true);
    await ready(() => device.may(CHANGES_PRICES));
    await device.till.scan('coat');
    await device.till.price('coat', 350);
    await device.till.pay();
  },
  paid(350, { coat: 1 }),
);

story(
  'cashiers may no longer change prices, and one tries it',
  ['cashier'],
  async (device) => {
    // The right is given first, and the till has to know it. Otherwise the wait for its loss below
    // would be over at once and prove nothing.
    letCashiersChangePrices(true);
    await ready(() => device.may(CHANGES_PRICES));
    letCashiersChangePrices(false);
    await ready(() => !device.may(CHANGES_PRICES));
    await device.till.scan('coat');
    // The refusal is the one message, and the coat is sold at its list price.
    await device.till.price('coat', 350);
    await device.till.pay();
  },
  paid(400, { coat: 1 }),
  'once',
);

// --- Wanted by two

story(
  'the last coat is on the bill at both tills, in a shop that sells nothing that it hasn’t',
  ['manager', 'cashier'],
  async (first, second) => {
    setParameter('invinout_checknum', '1');
    // Nine of the ten coats go before the contest, paid by card, which keeps them apart from the
    // coat in the drawer figure. In total ten are sold: 3600 + 400 = 4000, less a cost of 10 ×
    // 200.
    sell({ goods: { coat: 9 }, pay: { card: 3600 } });
    // Both tills may scan the last coat; the check comes on paying. The second till has to know
    // the setting by then.
    await ready(() => second.parameter('invinout_checknum') === '1');
    await first.till.scan('coat');
    await second.till.scan('coat');
    await first.till.pay();
    await second.till.pay();
  },
  'drawer 400, card 3600, sales 4000, profit 2000, stock of coat -10',
  'once',
);

story(
  'a coat is put aside, and taken up at the other till',
  ['manager', 'cashier'],
  async (first, second) => {
    await first.till.scan('coat');
    await first.till.putAside();
    await second.till.takeUp();
    await second.till.pay();
  },
  paid(400, { coat: 1 }),
);

story(
  'a coat that was put aside is taken up at both tills, and paid at both',
  ['manager', 'cashier'],
  async (first, second) => {
    await first.till.scan('coat');
    await first.till.putAside();
    // Both tills get hold of the same waiting bill before either is paid. The second payment has
    // to fail with a message instead of selling the coat again.
    await first.till.takeUpBill(await first.till.openPending());
    await second.till.takeUpBill(await second.till.openPending());
    await first.till.pay();
    await second.till.press(() => second.till.pay());
  },
  paid(400, { coat: 1 }),
  'once',
);

story(
  'Anna has 500 with the shop; a coat and a dress are paid from it at two tills',
  ['manager', 'cashier'],
  async (first, second) => {
    recharge({ cash: 500 });
    await first.till.name('Anna');
    await first.till.scan('coat');
    await second.till.name('Anna');
    await second.till.scan('dress');
    // Both pages are opened while the purse still holds 500, so each till believes that it can pay
    // its bill in full.
    const pages = [await first.till.openPurse(), await second.till.openPurse()];
    await first.till.confirm(pages[0]);
    // After the coat 100 are left for a dress of 200. The page is opened anew if needed, and the
    // missing 100 are paid in cash: the drawer gets 500 + 100 = 600, and the purse ends empty.
    await second.till.confirm(pages[1], () => second.till.openPurse());
  },
  'drawer 600, sales 600, profit 300, stock of coat -1, stock of dress -1',
  'perhaps',
);

story(
  'Anna’s only coupon is on two bills, with a coat each',
  ['manager', 'cashier'],
  async (first, second) => {
    giveCoupon();
    for (const { till } of [first, second]) {
      await till.name('Anna');
      await till.scan('coat');
      await till.takeCoupon();
    }
    // Makes sure that the second till has really counted the coupon before the first one uses it
    // up. Without this wait the clash might not happen.
    await expect.poll(() => second.till.store.totalMoney).toBe(350);
    await first.till.pay();
    const openPayment = () => second.till.openPayment();
    // The coupon is gone by now, so after one message the page is opened again and the full price
    // is due: 350 + 400 = 750.
    await second.till.confirm(await openPayment(), openPayment);
  },
  paid(750, { coat: 2 }),
  'once',
);

story(
  'Anna pays her 400, and the phone’s page still shows them',
  ['owner', 'cashier'],
  async (phone, { till }) => {
    sell({ goods: { coat: 1 }, pay: {} });
    // The phone's page is filled in before the till collects, so it offers a debt that is settled
    // when it is confirmed. The second 400 must not come in.
    const shown = await phone.till.openMoney('CollectionStore', 'Anna', 400);
    await till.confirmMoney(await till.openMoney('CollectionStore', 'Anna', 400));
    await phone.till.press(() => phone.till.confirmMoney(shown));
  },
  paid(400, { coat: 1 }),
  'once',
);

story(
  'the owner pays Lee on her phone, and the manager at the till',
  ['owner', 'manager'],
  async (phone, { till }) => {
    buyOnCredit();
    // The manager's page is opened first and confirmed last. By then Lee has his 500, and paying
    // again would take the drawer to −1000.
    const shown = await till.openMoney('SupplierPaymentStore', 'Lee', 500);
    await phone.till.confirmMoney(await phone.till.openMoney('SupplierPaymentStore', 'Lee', 500));
    await till.press(() => till.confirmMoney(shown));
  },
  'drawer -500, purchases 500, stock of shirt 10',
  'once',
);

story(
  'an ordered coat is handed out at both tills',
  ['manager', 'cashier'],
  async (first, second) => {
    // The 100 paid in advance belong to the sale. With the remaining 300, taken at one till, the
    // figures show one coat for 400.
    const { id } = order({ goods: { coat: 1 }, pay: { cash: 100 } });
    const pages = [await first.till.openOrder(id), await second.till.openOrder(id)];
    await first.till.confirm(pages[0]);
    await second.till.confirm(pages[1]);
  },
  paid(400, { coat: 1 }),
  'once',
);

story(
  'three shirts come from the other shop, and two people take them in',
  ['manager', 'owner'],
  async (first, second) => {
    const billDetails = [
      { tenantSpuId: shop.goods.shirt, colorId: 1, sizeId: SMALL, commitNum: 3 },
    ];
    const form = { shopId: THERE, otherShopId: HERE, billDetails };
    // The other shop sends the goods, so this is asked on its behalf. Its stock falls by 3, and
    // here the 3 may arrive just once, whoever confirms first.
    as('the owner', THERE).ask('vx-rofa-saveTransfersBill', form);
    const lists = [await first.till.openTransfers(), await second.till.openTransfers()];
    await first.till.takeIn(lists[0]);
    await second.till.press(() => second.till.takeIn(lists[1]));
  },
  'stock of shirt 3, stock of shirt there -3',
  'once',
);

story(
  'of two sold shirts one is taken off the sale, while somebody else gives it a remark',
  ['manager', 'owner'],
  async (first, second) => {
    const { id } = sell({ goods: { shirt: 2 }, to: '' });
    await first.till.correct(id);
    // Both have the sale with two shirts on the screen. The remark is saved last, from a bill that
    // still shows the second shirt.
    await second.till.correct(id);
    await first.till.setNum('shirt', 1);
    await first.till.pay();
    second.till.remark('No wool');
    const openPayment = () => second.till.openPayment();
    // The reopened payment has to build on the corrected sale: one shirt stays sold, and the
    // remark is there as well.
    await second.till.confirm(await openPayment(), openPayment);
    expect(ask('vx-rofa-getBillFull', { id }).main.rem).toBe('No wool');
  },
  paid(100, { shirt: 1 }),
  'once',
);

story(
  'one cancels a sale, another one takes its coat back',
  ['manager', 'owner'],
  async (first, second) => {
    const { id } = sell({ goods: { coat: 1 }, to: '' });
    // Both pages are prepared while the sale still stands. After the cancellation the refund has
    // to be turned down, or the 400 would leave the drawer twice.
    const bill = await first.till.openCancel(id);
    const refund = await second.till.openRefund(id);
    await first.till.confirmCancel(bill);
    first.till.begin();
    await second.till.press(() => second.till.confirmRefund(refund));
  },
  '',
  'once',
);

story(
  'one coat comes back on the page of its sale, at both tills',
  ['manager', 'owner'],
  async (first, second) => {
    const { id } = sell({ goods: { coat: 1 }, to: '' });
    // Each page still shows a coat that can come back. One refund brings the figures to where they
    // began; a second would leave one coat too many in stock.
    const refunds = [await first.till.openRefund(id), await second.till.openRefund(id)];
    await first.till.confirmRefund(refunds[0]);
    await second.till.press(() => second.till.confirmRefund(refunds[1]));
  },
  '',
  'once',
);

story(
  'Anna leaves 500 at one till, and takes a coat from it at the other one',
  ['manager', 'cashier'],
  async (first, second) => {
    // The second till isn't given time to hear of the money. It has to find the 500 when it opens
    // the purse, and 100 remain after the coat.
    await first.till.confirmMoney(await first.till.openMoney('RechargeStore', 'Anna', 500));
    await second.till.name('Anna');
    await second.till.scan('coat');
    await second.till.confirm(await second.till.openPurse());
  },
  'drawer 500, balance 100, sales 400, profit 200, stock of coat -1',
);

story(
  'Dora is written down with her number at both tills',
  ['manager', 'cashier'],
  async (first, second) => {
    const pages = [await first.till.openCustomer(), await second.till.openCustomer()];
    for (const page of pages) {
      page.setField({ key: 'userName' }, 'Dora', 'Dora');
      // The shared number is what shows that the two are one person, so the second save has to be
      // answered with a message and not with another customer.
      page.setField({ key: 'mobile' }, '13700000002', '13700000002');
    }
    await first.till.press(() => pages[0].save());
    await second.till.press(() => pages[1].save());
  },
  'customers 1',
  'once',
);

story(
  'a coat is put aside, its answer gets lost, and the button is pressed again',
  ['cashier'],
  async (device) => {
    await device.till.scan('coat');
    // The server has stored the bill, but the till doesn't know it. The second press must end in
    // the same waiting bill, which is why the count of waiting bills is checked.
    device.loseOnce(SAVE, 'answerLost');
    await device.till.suspend();
    await device.till.suspend();
  },
  'waiting 1',
  'more',
);

story(
  'a shirt that was put aside costs 80 by now, and is taken up at the other till',
  ['manager', 'cashier'],
  async (first, second) => {
    await first.till.scan('shirt');
    await first.till.putAside();
    price('shirt', 80);
    await hears(second);
    await second.till.takeUp();
    // Either price is accepted here, that of the day or that at which the bill was put aside. What
    // matters is that sum, profit and drawer agree with each other.
    await second.till.pay();
  },
  [paid(80, { shirt: 1 }), paid(100, { shirt: 1 })],
  'perhaps',
);

story(
  'the phone makes a shirt cheaper, and a till gives it a remark',
  ['owner', 'manager'],
  async (phone, { till }) => {
    const pages = [await phone.till.openGoods('shirt'), await till.openGoods('shirt')];
    pages[0].setProperty('stdprice1', 80);
    pages[1].setProperty('rem', 'No wool');
    await phone.till.press(() => pages[0].saving.save());
    // The till's page was opened with the old price. Its save may take two presses, and must bring
    // the remark without undoing the 80.
    await till.press(() => pages[1].saving.save(), 2);
    const now = await till.openGoods('shirt');
    // The page is opened afresh, so the values come from what was saved. Comparing them as text
    // makes it irrelevant whether the price is a number.
    const saved = ['stdprice1', 'rem'].map((key) => now.getPropertyFormValue(key as 'rem'));
    expect(saved.map(String)).toEqual(['80', 'No wool']);
  },
  '',
  'perhaps',
);

// --- A stocktake

const plan = () => ask('vx-rofa-saveCheckPlan', { checkType: 5, shopId: HERE }) as Plan;
interface Plan {
  val: number;
  billNo: string;
}

/**
 * Enters the number on the device without saving it; saveCount does that. The stories put sales or
 * a restart between the two.
 */
async function count({ till }: Device, { val: id, billNo }: Plan, num: number) {
  await till.openCount({ id, billNo });
  await till.countGoods('shirt', num);
}

story(
  'ten shirts are counted while a till sells one',
  ['manager', 'cashier'],
  async (first, second) => {
    const open = plan();
    await count(first, open, 10);
    // The ten were counted before this sale. Processing has to allow for it: the stock falls by
    // the shirt sold, and isn't set back to ten.
    await second.till.sell('shirt');
    await first.till.saveCount();
    await first.till.processCount(open.val);
  },
  paid(100, { shirt: 1 }),
);

story(
  'nine of ten are counted in the morning, two are sold at noon, and in the evening the count is processed',
  ['manager', 'cashier'],
  async (first, second) => {
    const open = plan();
    await count(first, open, 9);
    await first.till.saveCount();
    await second.till.scan('shirt', { num: 2 });
    await second.till.pay();
    // One shirt was missing in the morning and two were sold after the count, so 10 − 1 − 2 = 7
    // remain. That is why the expected stock is changed from −2 to −3, while the money stays that
    // of two shirts.
    await first.till.processCount(open.val);
  },
  paid(200, { shirt: 2 }).replace('shirt -2', 'shirt -3'),
);

story(
  'one counts four in the shop, another one six in the stockroom',
  ['manager', 'owner'],
  async (first, second) => {
    const open = plan();
    await count(first, open, 4);
    await count(second, open, 6);
    await first.till.saveCount();
    await second.till.saveCount();
    // The two counts belong to one plan and add up: 4 + 6 = 10, as it should be. If one replaced
    // the other, shirts would seem to be missing.
    await first.till.processCount(open.val);
  },
  '',
  'perhaps',
);

// --- The line, and the battery

story(
  'the line breaks when a coat is paid, and the button is pressed again',
  ['cashier'],
  async (device) => {
    // Here the request itself is lost, so the server knows nothing and the second press has to
    // make the sale. With answerLost, further down, it has already been made.
    device.loseOnce(SAVE, 'lost');
    await device.till.sell('coat');
  },
  paid(400, { coat: 1 }),
  'more',
);

story(
  'the line breaks when a coat is paid; it is paid at the other till, and the first bill given up',
  ['manager', 'cashier'],
  async (first, second) => {
    await first.till.scan('coat');
    // Answers the till's question after the failure with Cancel, so that it doesn't try again by
    // itself.
    first.till.answers = ['取消'];
    const page = await first.till.openPayment();
    first.cutOff();
    await page?.onPayingConfirm();
    await second.till.sell('coat');
    // The line returns before the bill is given up. The unpaid attempt must not reach the server
    // now, as the coat has been sold at the other till.
    first.reconnect();
    page?.close();
    first.till.leave();
  },
  paid(400, { coat: 1 }),
  'more',
);

story(
  'a till has no line over night; a scarf comes, and shirts cost 80. It sells both',
  ['cashier'],
  async (device) => {
    device.cutOff();
    device.till.nextDay();
    addScarf();
    price('shirt', 80);
    device.reconnect();
    await hears(device);
    // The shirt is sold at its new 80 and the scarf at 60, which makes 140. The cost remains half
    // of the list prices, 50 + 30.
    await device.till.scan('shirt');
    await device.till.sell('scarf');
  },
  `${paid(140, { shirt: 1, scarf: 1 })}, ${NEW_SCARF}`,
);

story(
  'a till sleeps for three days; shirts cost 80 by now',
  ['cashier'],
  async (device) => {
    // The price changes during the sleep, so the till has to catch up when it wakes up.
    await device.sleep(3, () => price('shirt', 80));
    await hears(device);
    await device.till.sell('shirt');
  },
  paid(80, { shirt: 1 }),
);

story(
  'the same, and cashiers may no longer change prices',
  ['cashier'],
  async (device) => {
    letCashiersChangePrices(true);
    await ready(() => device.may(CHANGES_PRICES));
    // The right disappears while the till sleeps. Having known it before, the till must not go on
    // allowing it from memory.
    await device.sleep(3, () => letCashiersChangePrices(false));
    await ready(() => !device.may(CHANGES_PRICES));
    await device.till.scan('coat');
    await device.till.price('coat', 350);
    await device.till.pay();
  },
  paid(400, { coat: 1 }),
  'once',
);

// The server has it, but its answer gets lost, and the button is pressed again.

story(
  'a sale whose answer gets lost',
  ['cashier'],
  async (device) => {
    // The sale is stored, and the till tries again because it heard nothing. One coat and 400 in
    // the drawer show that the repetition was recognised.
    device.loseOnce(SAVE, 'answerLost');
    await device.till.sell('coat');
  },
  paid(400, { coat: 1 }),
  'more',
);

story(
  'a correction whose answer gets lost',
  ['manager'],
  async (device) => {
    const { id } = sell({ goods: { shirt: 2 }, to: '' });
    await device.till.correct(id);
    await device.till.setNum('shirt', 1);
    device.loseOnce(SAVE, 'answerLost');
    // Repeating the correction has to lead to the same state, one shirt sold, and not take off
    // another one.
    await device.till.pay();
  },
  paid(100, { shirt: 1 }),
  'more',
);

story(
  'a return whose answer gets lost',
  ['manager'],
  async (device) => {
    const { id } = sell({ goods: { coat: 1 }, to: '' });
    const refund = await device.till.openRefund(id);
    device.loseOnce(SAVE, 'answerLost');
    // Two presses for one return. If the second counted, another 400 would be paid out.
    await device.till.press(() => device.till.confirmRefund(refund), 2);
  },
  '',
  'more',
);

// The two go to the server by different methods, so each row names the one whose answer gets lost.
// Anna owes nothing here, so the collected 100 end up on her balance like a recharge.
for (const [what, kind, method, right] of [
  ['a recharge', 'RechargeStore', 'vx-mdm-payForRechargeMoney', 'drawer 100, balance 100'],
  ['a debt', 'CollectionStore', SAVE, 'drawer 100, balance 100'],
] as const) {
  story(
    `${what} whose answer gets lost`,
    ['manager'],
    async (device) => {
      const page = await device.till.openMoney(kind, 'Anna', 100);
      device.loseOnce(method, 'answerLost');
      await device.till.press(() => device.till.confirmMoney(page), 2);
    },
    right,
    'more',
  );
}

story(
  'a new customer whose answer gets lost',
  ['manager'],
  async (device) => {
    const page = await device.till.openCustomer();
    page.beginWith('Dora');
    device.loseOnce('vx-mdm-saveCustomer', 'answerLost');
    // There is no number here by which the server could tell that it is the same person, and the
    // second press must still not make a second Dora.
    await device.till.press(() => page.save(), 2);
  },
  'customers 1',
  'more',
);

story(
  'new goods whose answer gets lost',
  ['manager'],
  async (device) => {
    const page = await device.till.newGoods('scarf', 60);
    device.loseOnce('vx-dres-saveGoods', 'answerLost');
    await device.till.press(() => page.saving.save(), 2);
  },
  'goods 1',
  'more',
);

story(
  'the battery is flat with a coat on the bill, and the till is opened again',
  ['cashier'],
  async (device) => {
    await device.till.scan('coat');
    // The bill hasn't been sent anywhere, so the till must have kept the coat itself for goOn to
    // bring it back.
    await device.restart();
    await device.till.goOn();
    await device.till.pay();
  },
  paid(400, { coat: 1 }),
);

story(
  'the battery is flat just when a coat has been paid',
  ['cashier'],
  async (device) => {
    await device.till.scan('coat');
    const page = await device.till.openPayment();
    device.loseOnce(SAVE, 'answerLost');
    device.till.answers = ['取消'];
    // The server has the sale, but the till is cancelled before it learns that. Going on and
    // paying after the restart has to end in this one sale, not in a second.
    await page?.onPayingConfirm();
    await device.restart();
    await device.till.goOn();
    await device.till.pay();
  },
  paid(400, { coat: 1 }),
  'perhaps',
);

story(
  'the battery is flat after nine shirts were counted',
  ['manager'],
  async (device) => {
    const open = plan();
    await count(device, open, 9);
    await device.restart();
    await device.till.openCount({ id: open.val, billNo: open.billNo });
    // The nine were entered but not saved before the restart, so they can only come from what the
    // device has kept.
    expect(device.till.counted).toBe(9);
    await device.till.saveCount();
    await device.till.processCount(open.val);
  },
  'stock of shirt -1',
);

// --- Who is logged in, and what time it is

story(
  'the manager leaves a coat on the bill; a cashier logs in, and sells a shirt; he comes back',
  ['manager'],
  async (device) => {
    await device.till.scan('coat');
    await device.change('cashier');
    await device.till.sell('shirt');
    await device.change('manager');
    // The manager's coat was kept apart while the cashier sold her shirt. Both end up in the
    // figures, 400 + 100, and neither on the other's bill.
    await device.till.goOn();
    await device.till.pay();
  },
  paid(500, { coat: 1, shirt: 1 }),
);

story(
  'an account for one device is used on the phone; a coat was on its bill at the till',
  ['cashier'],
  async (device) => {
    const { id } = findLogin('13800000003');
    // Limits the account to one session, so the login on the phone below ends the one at the till.
    update('login', id, { sessionLimit: 1 }, { ...(as('Tom').record as Session), unitId: 0 });
    await device.till.scan('coat');
    const phone = await Device.start(device.shop, 'cashier');
    // This device isn't among those that tell started, so the story has to end it itself.
    phone.end();
    // The till has to say once that it was logged out. Logging in again before that would mix up
    // the two sessions.
    await vi.waitFor(() => expect(device.told).toHaveLength(1));
    await device.change('cashier');
    await device.till.goOn();
    await device.till.pay();
  },
  paid(400, { coat: 1 }),
  'once',
);

story(
  'a cashier no longer works here, and her till is still on',
  ['cashier'],
  async (device) => {
    await device.till.scan('coat');
    ask('vx-mdm-saveStaff', { id: 103, flag: 0 });
    await device.till.press(() => device.till.pay());
    // The till can't log in any more, so it could never catch up with the server. Cut off, it is
    // left out of the check at the end.
    device.cutOff();
  },
  '',
  'more',
);

story(
  'a coat is scanned at 23:58, and paid at 0:03',
  ['cashier'],
  async ({ till }) => {
    // Months count from 0, so this is the 10th of March. The five minutes to the next time cross
    // midnight with the coat on the bill, and the sale must still go through.
    vi.setSystemTime(new Date(2027, 2, 10, 23, 58));
    await till.scan('coat');
    vi.setSystemTime(new Date(2027, 2, 11, 0, 3));
    await till.pay();
  },
  'drawer 400, sales 400, profit 200, stock of coat -1',
  'perhaps',
);

story(
  'a till’s clock is a day ahead',
  ['cashier'],
  async (device) => {
    device.hoursAhead = 24;
    await device.till.sell('coat');
    // The clock is put right before the end, when the till's sales of today are compared with the
    // server's. The sale itself has to count for the server's day, though the till believed it was
    // tomorrow.
    device.hoursAhead = 0;
  },
  paid(400, { coat: 1 }),
);
