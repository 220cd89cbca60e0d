/*
 * Checks the customer and supplier lists together with the requests that change what they show:
 * saves, batches, joining a shop, addresses and discounts. `beforeAll` sets up five customers
 * whose ids are kept in `ids`, and the tests run in order on this shared data. Several tests count
 * on exactly these five, so those before them remove their extra customers and switch parameters
 * back. The last test opens a different shop in place of this one, so tests that need the five
 * have to come before it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { callAs } from '../../call';
import { saveParam } from '../../core/params';
import type { Form } from '../../core/people/session';
import { rows } from '../../core/records/db';
import { dateText, insert, records, update } from '../../core/records/record';
import { nextBirthday } from '../../points/birthdays';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { balanceOf } from '../customerConditions';

const CLERK = '13800000003';
const SECOND_SHOP = '13800000004';
const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const DAY_MS = 86_400_000;
const daysFromNow = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));

let shop: ReturnType<typeof logIn>;
const ids = new Map<string, number>();

/**
 * Derives the number from the size of `ids`: the first customer's ends in 1000, the second's in
 * 1001. A name used twice wouldn't enlarge the map, and the next customer would get a number
 * already given out. `fields` comes last, so a test can set its own number or an empty one.
 */
const add = (userName: string, fields: Form = {}) => {
  const userCust = { userName, mobile: `1370000${String(1000 + ids.size)}`, ...fields };
  const { val } = shop.ask('vx-mdm-saveCustomer', { userCust, address: {} });
  ids.set(userName, val);
  return val as number;
};

beforeAll(() => {
  openTestShop();
  shop = logIn();
  // Hides the customers that the test shop brings along, so that lists and sums hold only those
  // added below.
  for (const { id } of records('sc_user_cust', {}, OWNER)) {
    update('sc_user_cust', id, { flag: -1 }, OWNER);
  }
  add('欠款', { balance: -120 });
  const member = add('会员', { vipFlag: 1, initScore: 20, staffIds: '103' });
  update('sc_user_cust', member, { labelIds: '7,8' }, OWNER);
  // Refers to the member by id, so the member has to be added first.
  add('存款', { balance: 50, referrerId: ids.get('会员') });
  // Three days from now, in the year 1990: `slice(5)` keeps month and day of the date text.
  add('生日', { birthday: `1990-${daysFromNow(3).slice(5)}` });
  add('老客');
});
afterAll(closeTestShop);

/**
 * The form is spread after the defaults, so a condition can ask for another order or for stopped
 * customers with `flag: 0`.
 */
const list = (form: Form) =>
  shop.ask('vx-mdm-user-cust-list', { flag: 1, orderBy: 'id', ...form }, { pageSize: 0 });
const names = (form: Form) => list(form).rows.map(({ userName }: Form) => userName);

// The flags differ: `debtFlag: 0` filters nothing, while `vipFlag: 0` leaves out members.
// `staffIds: 0` finds those with no staff. Customers who never bought are found by `lastDateNull`,
// not by `unConsumeDaysGte`. Ordered by balance, -120 comes first and 50 last, and the three with
// 0 between them stand newest first.
test.each<[condition: Form, found: string[]]>([
  [{ debtFlag: 1 }, ['欠款']],
  [{ debtFlag: 0 }, ['欠款', '会员', '存款', '生日', '老客']],
  [{ vipFlag: 1 }, ['会员']],
  [{ vipFlag: 0 }, ['欠款', '存款', '生日', '老客']],
  [{ staffIds: '102,103' }, ['会员']],
  [{ staffIds: 0 }, ['欠款', '存款', '生日', '老客']],
  [{ customerLabel: '8' }, ['会员']],
  [{ nextBirthdayGte: daysFromNow(1), nextBirthdayLte: daysFromNow(5) }, ['生日']],
  [{ nextBirthdayGte: daysFromNow(4), nextBirthdayLte: daysFromNow(9) }, []],
  [{ nextBirthdayLte: daysFromNow(5) }, ['生日']],
  [{ lastDateNull: 1, vipFlag: 1 }, ['会员']],
  [{ unConsumeDaysGte: 180 }, []],
  [{ orderBy: 'balance' }, ['欠款', '老客', '生日', '会员', '存款']],
  [{ orderBy: 'score', orderByDesc: true, vipFlag: 1 }, ['会员']],
  [{ searchToken: '存', debtFlag: 1 }, []],
])('customers with %j', (condition, found) => {
  expect(names(condition)).toEqual(found);
});

test('the sums are those of everybody whom the list finds', () => {
  // Money held and money owed are summed apart: 50 and 120, not -70.
  expect(list({}).sum).toMatchObject({ balance: 50, arrears: 120, score: 20, count: 5 });
  expect(list({ vipFlag: 1 }).sum).toMatchObject({ balance: 0, arrears: 0, score: 20, count: 1 });
});

// The customer who owes 420 has paid a deposit of 100, so his row shows -320. He still comes
// before the one with -324, because the order goes by the 420, and the arrears are 420 + 324 =
// 744.
test('a deposit pays no debt in the order and the sums of the list either', () => {
  const debtors = [add('欠420有订金', { balance: -420 }), add('欠324', { balance: -324 })];
  const [{ id: accountId }] = shop.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const [sku] = shop.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const goods = { tenantSpuId, colorId, sizeId, num: 1, price: 300, realPrice: 300, money: 300 };
  const order = { hashKey: 'deposit', shopId: 11, compId: debtors[0], proDate: dateText() };
  const { val: id } = shop.ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    main: { ...order, totalMoney: 300 },
    details: [goods],
    payways: [{ typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  const { rows: found, sum } = list({ ids: debtors.join(), orderBy: 'balance' });
  expect(found).toMatchObject([
    { userName: '欠420有订金', balance: -320, orderRestMoney: 100 },
    { userName: '欠324', balance: -324, orderRestMoney: 0 },
  ]);
  expect(sum).toMatchObject({ balance: 0, arrears: 744 });
  // Cancels the order and hides both debtors, as the tests that follow expect the first five
  // customers only.
  shop.ask('vx-rofa-orderCancellation', { id });
  for (const debtor of debtors) update('sc_user_cust', debtor, { flag: -1 }, OWNER);
});

// Reads SQLite's query plan for the balance expression. Both lookups of orders have to go through
// an index; a full scan would be repeated for each customer in the list. The expected text
// contains the aliases and index names, so renaming either in the query means changing it here.
test('a list looks up the orders of each customer, and doesn’t read those of all others', () => {
  const balance = balanceOf('sc_user_cust', OWNER);
  const steps = rows(`EXPLAIN QUERY PLAN SELECT ${balance} FROM rec`).map(({ detail }) => detail);
  expect(steps.join()).toContain('waiting USING INDEX rec_by_party (kind=? AND <expr>=?)');
  expect(steps.join()).toContain('delivery USING INDEX rec_by_origin (<expr>=?)');
});

test('a batch changes exactly those who are listed, and back', () => {
  const queryParam = { flag: 1, vipFlag: 0, searchToken: '' };
  const before = names(queryParam);
  const stop = 'vx-mdm-user-cust-disableBatch';
  const { code, msg: consent } = shop.post(stop, { queryParam });
  // The first request changes nothing and answers with a question naming the two customers whose
  // balance isn't 0. The member isn't among those selected.
  expect([code, consent]).toEqual([NEEDS_CONSENT, '欠款、存款还有未结清的款项或余额\n是否继续？']);
  expect(names(queryParam)).toEqual(before);
  // Sending the question's text back as `consent` carries the batch out.
  shop.ask(stop, { queryParam, consent });
  expect(names({})).toEqual(['会员']);
  expect(names({ flag: 0 })).toEqual(before);
  // What they owe is still owed.
  expect(list({}).sum).toMatchObject({ balance: 0, arrears: 120, stoppedArrears: 120, count: 1 });
  // Selects by `flag: 0`, which by now matches exactly the four stopped above.
  shop.ask('vx-mdm-user-cust-enableBatch', { queryParam: { flag: 0 } });
  expect(names({})).toHaveLength(5);
});

test('whoever has paid in a shop stays its customer when shops get customers of their own', () => {
  const there = { ...OWNER, shopId: 12 };
  const apart = (val: string) => saveParam('unit', 1, 'client_search_diffby_shop', val, OWNER);
  const compId = add('两店客');
  const [{ id: accountId }] = callAs(there, 'vx-fin-acct-list-by-tenantReal', { shopId: 12 }).data
    .rows;
  const payway = { typeId: 1, accountId, money: 100, payFlag: 1, tallyType: 1 };
  const main = {
    hashKey: 'there',
    shopId: 12,
    compId,
    rechargeMoney: 100,
    proDate: daysFromNow(0),
  };
  const form = { isPend: '0', main, payways: [payway] };
  expect(callAs(there, 'vx-mdm-payForRechargeMoney', form).code).toBe(0);
  // Switched on only after the payment: the customer was added in shop 11 and paid in shop 12
  // while customers were still shared, and both shops must go on finding him.
  apart('1');
  const found = [OWNER, there].map((session) =>
    callAs(session, 'vx-mdm-user-cust-list', { id: compId }).data.rows.map(
      ({ balance }: Form) => balance,
    ),
  );
  // The switch and the customer are put back before the expectation, so a failure here doesn't
  // upset the tests that follow.
  apart('0');
  update('sc_user_cust', compId, { flag: -1 }, OWNER);
  expect(found).toEqual([[100], [100]]);
});

test('where shops keep their customers apart, one is joined and stays with the other', () => {
  const save = (val: string) =>
    shop.ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.unit,
      data: [{ ownerId: 1, code: 'client_search_diffby_shop', val }],
    });
  save('1');
  const second = logIn(SECOND_SHOP);
  const own = () => second.ask('vx-mdm-user-cust-list', { flag: 1 }).rows;
  expect(own()).toEqual([]);
  // This is the number that `add` gave to the first customer, the one in debt.
  const mobile = '13700001000';
  const check = { checkType: 2, checkToken: mobile };
  const stranger = { id: ids.get('欠款') };
  // The second shop can neither stop nor change a customer it doesn't have, even when it sends the
  // right id.
  expect(second.post('vx-mdm-user-cust-disable', stranger).code).toBeLessThan(0);
  const change = { userCust: { ...stranger, discount: 0.1 } };
  expect(second.post('vx-mdm-saveCustomer', change).code).toBeLessThan(0);
  const traderId = stranger.id;
  // Acts as the boss in shop 12, so that the refusals come from the shop and not from a missing
  // right.
  const manage = (method: string, form: Form) =>
    callAs({ ...OWNER, shopId: 12 }, method, { ...form, hashKey: method });
  for (const [method, form] of [
    ['vx-score-scoreAcctFlow-listByFlowCust', { traderId }],
    ['vx-mdm-saveScoreChange', { traderId, score: 5 }],
    ['vx-mdm-searchCustomerBalanceNoteList', { compId: traderId }],
  ] as const) {
    // The second argument names the method in the failure message, as the loop would otherwise
    // hide which one failed.
    expect(manage(method, form).msg, method).toBe('本门店没有此资料');
  }
  const answer = second.ask('vx-mdm-userCust-checkUq', check);
  // A number taken in another shop is reported along with the customer's id and the offer to join
  // him. When `curId` is that same customer, his own number doesn't count as taken.
  expect(answer).toMatchObject({ flag: 1, allowJoin: 1, custId: ids.get('欠款') });
  expect(shop.ask('vx-mdm-userCust-checkUq', { ...check, curId: ids.get('欠款') }).flag).toBe(0);
  second.ask('vx-mdm-syncCustToCurrShop', { id: answer.custId });
  expect(own().map(({ userName }: Form) => userName)).toEqual(['欠款']);
  expect(names({})).toContain('欠款');
  // Once joined, the request refused above is answered; the list is empty because this customer
  // has no score entries.
  expect(second.ask('vx-score-scoreAcctFlow-listByFlowCust', { traderId }).rows).toEqual([]);
  save('0');
});

test('a supplier starts with a balance, and an emptied address is empty', () => {
  const org = { name: '新厂', telephone: '0571-88001234', balance: 500, code: 'S01' };
  const { val: id } = shop.ask('vx-mdm-saveSupplier', { org, address: { detailAddr: '四季青' } });
  const find = () => shop.ask('vx-mdm-fetchSupplierList', { id }).rows[0];
  expect(find()).toMatchObject({ balance: 500, code: 'S01', vxCaption: { addrId: '四季青' } });
  // A field sent empty is cleared, here the address and the code, while the balance, which isn't
  // sent, stays at 500.
  shop.ask('vx-mdm-saveSupplier', { org: { id, name: '新厂', addrId: '', code: null } });
  expect(find()).toMatchObject({ balance: 500, code: null, vxCaption: { addrId: '' } });
});

test('who may not see numbers, balances or sums gets none', () => {
  const role = shop.ask('vx-om-getPositionList').rows.find(({ code }: Form) => code === 'clerk');
  const { funcs, ...position } = shop.ask('vx-om-role-getWithPrivs', { id: role.id });
  // Takes two rights from the clerk's role. Without them his rows have no number and the sum is
  // nothing but the count.
  const kept = funcs.filter(({ id }: Form) => !['405-10-30', '405-10-40'].includes(id));
  shop.ask('vx-om-role-saveWithPrivs', { ...position, funcs: kept });
  const { rows, sum } = logIn(CLERK).ask('vx-mdm-user-cust-list', { flag: 1 });
  expect(rows[0]).not.toHaveProperty('mobile');
  expect(sum).toEqual({ count: 5 });

  const [balance] = rows.filter(({ userName }: Form) => userName === '欠款');
  const change = { userCust: { id: balance.id, discount: 0.1 } };
  const withoutAdd = kept.filter(({ id }: Form) => id !== '405-10-20');
  const cols = [{ colAlias: Generals.customerBalance, mode: 0 }];
  // Loaded again after the first save, so that what is sent back is the role as it now stands.
  const own = shop.ask('vx-om-role-getWithPrivs', { id: role.id });
  shop.ask('vx-om-role-saveWithPrivs', {
    ...own,
    funcs: [...withoutAdd, { id: '405-10-40' }],
    cols,
  });
  const clerk = logIn(CLERK);
  // One right is back but the balance column is hidden, so the score joins the count while balance
  // and arrears stay out.
  expect(clerk.ask('vx-mdm-user-cust-list', { flag: 1 }).sum).toEqual({ count: 5, score: 20 });
  // The right to add was taken away too, and changing a discount is refused without it.
  expect(clerk.post('vx-mdm-saveCustomer', change).code).toBeLessThan(0);
});

test('a number that somebody may not see isn’t his to replace, whichever way he tries', () => {
  const { query, add: mayAdd } = Features.customer;
  const { id: roleId } = records('role', { code: 'clerk' }, OWNER)[0];
  // Leaves the clerk with just the rights to look customers up and to add them, and not the one to
  // see numbers.
  update('role', roleId, { funcs: [{ id: query }, { id: mayAdd }] }, OWNER);
  const clerk = logIn(CLERK);
  const [known, unknown] = [add('有号码'), add('没号码', { mobile: '' })];
  const { mobile } = list({ ids: known }).rows[0];
  const receiver = { contactName: '林晚', province: '浙江省', detailAddress: '一号' };
  const ADDRESS = 'vx-mdm-receiver-addr-save';
  // The address carries the customer's own number, so it must be hidden from the clerk there as
  // well.
  const place = { custId: known, ...receiver, contactPhone: mobile };
  const { val: placeId } = shop.ask(ADDRESS, place);
  const other = '13700008001';
  const card = { nickName: '有号码', mobile, custId: known, numberOf: known, vipId: 55, flag: 0 };
  insert('cardVisitor', card, OWNER);
  update('sc_user_cust', known, { vipId: 55 }, OWNER);
  // Each entry is another way to replace or remove the number: the customer form, the request for
  // the number alone, an empty number, the address, and unbinding the card.
  const tries: [method: string, form: Form][] = [
    ['vx-mdm-saveCustomer', { userCust: { id: known, mobile: other } }],
    ['vx-config-updateMobile', { custId: known, mobile: other }],
    ['vx-config-updateMobile', { custId: known, mobile: '' }],
    [ADDRESS, { id: placeId, contactPhone: other }],
    // It came with the card, and would go with it.
    ['vx-mdm-unbindVip', { custId: known, vipId: 55 }],
  ];
  for (const [method, form] of tries) expect(clerk.post(method, form).code).toBeLessThan(0);
  expect(list({ ids: known }).rows[0].mobile).toBe(mobile);

  // The hidden number comes back with the rest of an address, and changes nothing.
  const placeFor = ({ ask }: typeof clerk) =>
    ask('vx-mdm-receiver-addr-list', { compId: known }).rows[0];
  // The clerk sees three asterisks and the last four digits.
  expect(placeFor(clerk).contactPhone).toBe(`***${mobile.slice(-4)}`);
  // Sends the masked number back along with the new street. It has to be taken as unchanged, or
  // the asterisks would overwrite the real number.
  clerk.ask(ADDRESS, { ...placeFor(clerk), detailAddress: '二号' });
  expect(placeFor(shop)).toMatchObject({ contactPhone: mobile, detailAddress: '二号' });

  // Whoever serves him notes the first one, and corrects what he has just typed himself.
  clerk.ask('vx-config-updateMobile', { custId: unknown, mobile: other });
  expect(list({ ids: unknown }).rows[0].mobile).toBe(other);
  const hashKey = 'an answer that got lost';
  // The clerk may change the number in this address because he entered it himself; the one saved
  // through the owner's login was refused to him above.
  const { val: ownId } = clerk.ask(ADDRESS, { ...place, id: '', hashKey });
  clerk.ask(ADDRESS, { id: ownId, contactPhone: other, hashKey });
});

test('a discount that follows recharges is nobody’s to set; without such a rule it is', () => {
  const id = add('有折扣');
  const give = (discount: number) =>
    shop.post('vx-mdm-saveCustomer', { userCust: { id, discount } }).code;
  expect(give(0.9)).toBe(0);
  const govern = (rule: string) =>
    saveParam('unit', OWNER.unitId, 'cust_discount_recharge_config', rule, OWNER);
  // With the rule on, 0.8 is refused both in the single form and in the batch, but sending the
  // stored 0.9 again passes.
  govern('{"control":"true"}');
  expect(give(0.8)).toBeLessThan(0);
  const batch = { ids: [id], props: { discount: 0.8 } };
  expect(shop.post('vx-mdm-batchUpdateCustProp', batch).code).toBeLessThan(0);
  // A form that sends the field as it was loaded changes nothing.
  expect(give(0.9)).toBe(0);
  expect(list({ ids: id }).rows[0].discount).toBe(0.9);
  // Clears the rule, so that discounts can be set again in later tests.
  govern('');
});

// A birthday that falls today counts as the next one, and 29 February moves to the 28th in a
// common year. With `birthMd` given, the lunar date decides: the first day of the first month is
// the lunar New Year, which falls on 17 February in 2026.
test.each([
  ['over the turn of the year', { birthday: '1990-01-02' }, '2026-12-30', '2027-01-02'],
  ['on 29 February', { birthday: '1992-02-29' }, '2027-01-10', '2027-02-28'],
  [
    'by the lunar calendar',
    { birthday: '1990-01-27', birthMd: '1990-1-1' },
    '2026-01-01',
    '2026-02-17',
  ],
  ['today', { birthday: '1990-06-01' }, '2026-06-01', '2026-06-01'],
])('the next birthday %s', (_when, birth, today, day) => {
  const person = { id: 1, flag: 1, birthMd: null, ...birth };
  expect(nextBirthday(person, today)).toBe(day);
});

test('those who haven’t bought for long are found by their last purchase', () => {
  // Replaces the shared shop by one with sales. The `shop` login belongs to the closed one, so
  // this test logs in anew.
  closeTestShop();
  openTestShop({ sales: 60 });
  const last = new Map<number, string>();
  const sold = rows<{ compId: number; proDate: string }>(
    "SELECT compId, proDate FROM line WHERE kind = 'sale' AND unitId = 1 AND num > 0 AND compId > 0 ORDER BY proDate",
  );
  // The rows come in order of date, so a later sale overwrites an earlier one and the map ends
  // with each customer's last purchase.
  for (const { compId, proDate } of sold) last.set(compId, proDate);
  // Takes the middle one of the last purchase days as the limit, so that customers can fall on
  // either side of it. Date texts in year-month-day form sort by time.
  const day = [...last.values()].sort()[Math.floor(last.size / 2)];
  const days = Math.round((Date.parse(dateText()) - Date.parse(day)) / DAY_MS);
  const found = (condition: Form) =>
    logIn()
      .ask('vx-mdm-user-cust-list', condition, { pageSize: 0 })
      .rows.map(({ id }: Form) => id);
  const before = [...last].filter(([, date]) => date <= day).map(([id]) => id);
  // Both lists are sorted the same way, so only who is found matters, not the order.
  expect(found({ unConsumeDaysGte: days }).sort()).toEqual(before.sort());
  // Those without a purchase are all customers less those in the map.
  expect(found({ lastDateNull: 1 })).toHaveLength(found({}).length - last.size);
});
