/*
 * Holds the deeds and questions with which stories about customers are told, and the figures by
 * which they are judged. Deeds go through the server's own requests, mostly as the owner, and look
 * customers up by name in shop.customers, so somebody must be entered there before a deed can name
 * them. goOnTo carries the shop through the days, on which greetings and birthday coupons depend.
 * careFigures ends a story by reading the figures and comparing the views of each customer with
 * one another.
 */
import { expect } from 'vitest';
import { saveParam } from '../../server/core/params';
import type { Form } from '../../server/core/people/session';
import { rows } from '../../server/core/records/db';
import { dateText, records } from '../../server/core/records/record';
import { saveSmsConfig } from '../../server/customer/crowdMessages';
import { memberCardAddress } from '../../server/customer/memberCards';
import { newPhone } from '../../server/pages/testPhone';
import { act, head, payways, sumOf } from '../../server/stories/deeds';
import { figures } from '../../server/stories/figures';
import { daysLater, shop } from '../../server/stories/openStory';
import { as, ask, HERE, THERE } from '../../server/stories/people';
import { testCoupon } from '../../server/testCoupon';

/**
 * For calls that go straight to the server's functions and need to be told who acts; requests
 * through act and ask don't take it. For the other shop, spread it and replace shopId, as greet
 * does.
 */
export const owner = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };

/**
 * The two share their first seven digits and differ in the last four, so a search by the last four
 * tells them apart.
 */
export const ANNAS = '13711112222';
export const ANOTHER = '13711113333';

/** Up to this day everybody looks into the application each morning, and each day brings what it brings by itself. */
export function goOnTo(day: string) {
  // Dates written year first compare correctly as text. A day already reached ends the loop at
  // once. Going one day at a time matters: from 1 October to 28 December are 88 mornings, and a
  // single jump would leave out what is due on those between.
  while (dateText() < day) {
    daysLater(1);
    for (const { post } of shop.people.values()) post('vx-mdm-getSmsBalance');
  }
}

// --- Who somebody is ------------------------------------------------------------------------------

/** What is changed of a customer; the rest stays. */
export const note = (name: string, fields: Form, shopId = HERE) =>
  act(
    'the owner',
    'vx-mdm-saveCustomer',
    { id: shop.customers[name], userName: name, ...fields },
    shopId,
  );

export function add(name: string, fields: Form = {}, shopId = HERE) {
  const form = { userName: name, ...fields };
  // Keeps the new id under this name, by which the other deeds find the customer. If saving
  // throws, nothing is entered.
  shop.customers[name] = act('the owner', 'vx-mdm-saveCustomer', form, shopId).val;
}

export const stop = (name: string, shopId = HERE) =>
  act('the owner', 'vx-mdm-user-cust-disable', { id: shop.customers[name] }, shopId);

export const bringBackCustomer = (name: string, shopId = HERE) =>
  act('the owner', 'vx-mdm-user-cust-enable', { id: shop.customers[name] }, shopId);

/** Whom the list of customers shows. */
export const listed = (form: Form = {}, shopId = HERE): string[] =>
  as('the owner', shopId)
    .ask('vx-mdm-user-cust-list', { flag: 1, pageSize: 0, ...form })
    .rows.map(({ userName }: Form) => userName)
    .sort();

export const fileOf = (name: string, shopId = HERE): Form =>
  as('the owner', shopId).ask('vx-mdm-user-cust-getFullDtoById', { id: shop.customers[name] });

/** From now on each shop has customers of its own. */
export const keepCustomersApart = () =>
  saveParam('unit', 1, 'client_search_diffby_shop', '1', owner);

/** The other shop has this customer, too. */
export const takeOver = (name: string, shopId = THERE) =>
  act('the owner', 'vx-mdm-syncCustToCurrShop', { id: shop.customers[name] }, shopId);

// --- Her phone ------------------------------------------------------------------------------------

/** Takes the card of a shop on a new phone. */
export function takeCardOnPhone(mobile: string, shopId = HERE) {
  // A new phone at each call, so two cards for one number are two separate devices. The phone is
  // returned so that its card can be looked at again after later deeds.
  const phone = newPhone();
  phone.prove(memberCardAddress(shopId), mobile);
  return phone;
}

// --- What she pays for in advance -----------------------------------------------------------------

export function buyPlus(to = 'Anna') {
  const rank = { name: 'Plus', price: 100, effectiveMonths: 1, benefits: { discount: 0.9 } };
  // Plus is created at the first purchase and found by its name at the next, so buying twice
  // extends the same rank.
  const [known] = records('svip', { name: 'Plus' }, owner);
  const svipId = known?.id ?? ask('vx-rofa-svip-save', rank).val;
  const main = { ...head(), compId: shop.customers[to], svipId, price: 100, money: 100 };
  return act('the owner', 'vx-rofa-svipBill-saveBill', { main, payways: payways({ cash: 100 }) })
    .val as number;
}

/** Three hems. */
export function buyPass(to = 'Anna') {
  // The pass needs a service to be used on, and takes the first one there is; a shop without any
  // would fail at service.id.
  const [service] = records('dres_style', { servFlag: 1, flag: '-1,0,1' }, owner);
  const card = { title: 'Hems', price: 100, times: 3, servGoods: { id: service.id } };
  // Each call makes an offer of its own. The id of what was sold differs from it: comeWithPass
  // needs id, and ending the sale needs offered.
  const offered = ask('vx-rofa-timesCard-save', card).val;
  const main = { ...head(), compId: shop.customers[to] };
  const details = [{ timesCardId: offered, price: 100 }];
  const form = { main, details, payways: payways({ cash: 100 }) };
  const { val: id } = act('the owner', 'vx-rofa-timesCardRecharge-saveBill', form);
  return { id, offered };
}

/**
 * Uses one visit of a pass that was bought, so a pass of three goes down to two.
 */
export const comeWithPass = (id: number) =>
  act('the owner', 'vx-rofa-timesCard-use', { id, useTimes: 1 });

// --- What the shop gives --------------------------------------------------------------------------

export const newCoupon = (more: Form = {}): number =>
  ask('vx-rofa-saveCoup', testCoupon(10, more)).val;

export const couponsOf = (name: string): number =>
  ask('vx-mdm-custValidCouponNum', { id: shop.customers[name] }).val;

/** A coupon for the month of the birthday, five days before it. */
export function giveForBirthdays() {
  // Saved first, because the plan refers to the coupon by its id.
  const id = newCoupon({ effectPeriodType: 3, receiveEffectPeriodUnit: 1 });
  const plan = { triggerTime: '5', eventPeriodUnit: 2, execs: [{ id, num: 1 }], shopIds: [-1] };
  ask('vx-rofa-saveBirthdayCouponPlan', plan);
}

export function greet() {
  // Settings are kept for each shop, so both need the switch; openCare has saved them for just
  // one.
  for (const shopId of [HERE, THERE])
    saveSmsConfig({ sign: 'Quillo', greetsBirthdays: true }, { ...owner, shopId });
}

// --- Groups ---------------------------------------------------------------------------------------

const GROUPS = ['potential', 'newTrade', 'active', 'inactive', 'churn'];

/**
 * The group is part of the request's name, so the words in GROUPS must match the requests exactly.
 */
const groupMembers = (group: string): string[] =>
  ask(`vx-rofa-customerOperations-${group}CustList`, { pageSize: 0 }).rows.map(
    ({ userName }: Form) => userName,
  );

/** In which of them somebody stands. */
export const groupsOf = (name: string) =>
  GROUPS.filter((group) => groupMembers(group).includes(name));

// --- What all pages say ---------------------------------------------------------------------------

/** Of the customer whom nobody has named yet: he is found by his number. */
export function namePhone() {
  // Takes the first customer with the number, so call it after the card is taken and before Anna
  // has the number again. If nobody has it, this line throws.
  const [{ id }] = records('sc_user_cust', { mobile: ANNAS }, owner);
  shop.customers['that phone'] = id;
}

/**
 * A message can go to several customers, and counts once for each of them.
 */
const messagesTo = (id: number) =>
  records('smsSent', {}, owner).filter(({ custIds }) => custIds.includes(id)).length;

/**
 * Adds up the visits left on all passes of a customer. A sum without grouping gives one row even
 * if there are no passes, and ifnull makes it 0, so the first row can be read without asking.
 */
const visitsOf = (id: number) =>
  rows<{ num: number }>(
    `SELECT ifnull(sum(num), 0) num FROM total WHERE what = 'uses' AND a IN
     (SELECT id FROM rec WHERE kind = 'timesCard' AND json_extract(data, '$.compId') = ?)`,
    id,
  )[0].num;

/** Lists, groups, statement and history of a customer tell the same. */
function expectOneStory({ id, userName, flag, ...row }: Form, spent: number) {
  const purse = ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: id });
  const { balance, score } = purse;
  // The name stands on both sides of each comparison, so that a failure tells whose figures
  // disagree.
  expect([userName, row.balance, row.score]).toEqual([userName, balance, score]);
  const { endMoney } = ask('vx-mdm-searchCustomerBalanceNoteList', { compId: id, pageSize: 0 });
  expect([userName, endMoney]).toEqual([userName, balance]);
  const moved = ask('vx-score-scoreAcctFlow-listByFlowCust', { traderId: id, pageSize: 0 });
  // The points on the account must equal the sum of all movements, so expiry and clearing have to
  // be booked, too, and not just set.
  expect([userName, sumOf(moved.rows, 'score')]).toEqual([userName, score]);
  const { salesTrend } = ask('vx-bi-cust-impression-combDataForSaas', { compId: id });
  expect([userName, sumOf(salesTrend, 'buyMoney')]).toEqual([userName, spent]);
  // One element of any text means exactly one group: none or two would fail. Stopped customers are
  // left out of this check.
  if (flag === 1) expect([userName, groupsOf(userName)]).toEqual([userName, [expect.any(String)]]);
}

/** What customers have beside what everybody reads. */
export function careFigures() {
  const all: Record<string, number> = figures('2026-10-01');
  // Asked without a flag, unlike listed, so that stopped customers are read as well.
  const { rows: customers, sum } = ask('vx-mdm-user-cust-list', { pageSize: 0 });
  for (const customer of customers as Form[]) {
    const { id, userName } = customer;
    // Anna's figures go without a name, which keeps the expected texts short: "spent 400" is hers,
    // "spent of Cleo 400" is Cleo's.
    const whose = userName === 'Anna' ? '' : ` of ${userName}`;
    const { totalMoney } = ask('vx-mdm-user-cust-stat', { compId: id });
    all[`spent${whose}`] = totalMoney;
    all[`visits${whose}`] = visitsOf(id);
    all[`messages${whose}`] = messagesTo(id);
    // Runs for each customer whenever the figures are read, so a story can fail here although its
    // expected text is right.
    expectOneStory(customer, totalMoney);
  }
  return { ...all, customers: sum.count };
}
