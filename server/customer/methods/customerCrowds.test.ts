/*
 * Exercises customer crowds end to end: who falls into them, how custom ones are saved and
 * refused, and what coupons and text messages sent to them cost. One test shop is opened before
 * the tests and filled with customers whose names tell their last sale, and requests then go
 * through logged-in users while OWNER reads and writes records directly. The tests share that shop
 * and build on each other in order: the coupon 满减券, the signature, the greeting and the message
 * balance left by one test are used by later ones. A test that is moved or run alone can therefore
 * fail.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { Features } from '../../../src/core/rights/Features';
import { doAtOnce } from '../../core/background/daily';
import { playServices } from '../../core/outside';
import { saveParam } from '../../core/params';
import type { Form } from '../../core/people/session';
import { changeSmsBalance } from '../../core/people/smsBalance';
import { run, transaction } from '../../core/records/db';
import { annotate, dateText, insert, records, update } from '../../core/records/record';
import { issueCoupons } from '../../marketing/grantCoupons';
import { smsPage } from '../../pages/smsPages';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { saveSmsConfig, sendSms, smsConfig } from '../crowdMessages';

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const DAY_MS = 86_400_000;
/**
 * A negative number gives a day to come: daysAgo(-5) is five days from now. Callers cut the text
 * at 5 to get month and day for a birthday, so the year has to stay first with four digits.
 */
const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

let boss: ReturnType<typeof logIn>;
const ids = new Map<string, number>();
/**
 * Counted up by sell, so that no two sales added here share a bill number.
 */
let lastBill = 900_000;

/** What reports know of a sale. */
function sell(custId: number, days: number, money = 100) {
  lastBill += 1;
  // Fills the last twelve columns of the table with zeros. The insert names no columns, so a
  // column added to sold means changing this number.
  const others = Array(12).fill(0).join();
  run(
    `INSERT INTO sold VALUES(1, ?, ?, 11, 10, ?, '101', ?, 0, 1, ${others})`,
    daysAgo(days),
    lastBill,
    custId,
    money,
  );
}

/**
 * Adds a customer and one sale for each entry in sales, which are days before today. The fields
 * come last and so win over the defaults, as flag 0 does for 停用. The id is kept under the name for
 * later tests.
 */
function add(userName: string, sales: number[], fields: Form = {}) {
  const since = { createdDate: `${daysAgo(400)} 10:00:00` };
  const customer = { userName, mobile: '', rank: 0, ...since, ...fields };
  const { id } = insert('sc_user_cust', customer, OWNER);
  ids.set(userName, id);
  for (const days of sales) sell(id, days);
}

playServices('sms');
beforeAll(() => {
  openTestShop();
  boss = logIn();
  // Customers the shop was opened with are taken out of sight, so that the lists below can be
  // compared with exact names.
  for (const { id } of records('sc_user_cust', {}, OWNER)) {
    update('sc_user_cust', id, { flag: -1 }, OWNER);
  }
  add('没买过', [], { mobile: '13700000001' });
  // The numbers sit on both sides of the limits: 30 and 31 days part active from inactive, 90 and
  // 91 part inactive from churn.
  add('首购30', [30]);
  add('复购30', [31, 30]);
  add('隔31', [31], { mobile: '13700000002' });
  add('隔90', [200, 90]);
  add('隔91', [91]);
  // Back after a long gap: with sales 200 and 2 days ago this customer is active today but was in
  // churn a week ago. The birthday falls seven days from now.
  add('刚回来', [200, 2], { birthday: `1990-${daysAgo(-7).slice(5)}` });
  // Would be inactive by the sale 31 days ago, and is expected in no list because the flag is 0.
  add('停用', [31], { flag: 0 });
});
afterAll(closeTestShop);

/**
 * The birthday list has a differently built address; the other keys just get CustList appended.
 */
const LISTS: Record<string, string> = { birthday: 'birthday-custList' };
const listOf = (key: string, form: Form = {}) =>
  boss.ask(`vx-rofa-customerOperations-${LISTS[key] ?? `${key}CustList`}`, {}, form);
/**
 * Sorted, as the order of the rows is not what these tests are about.
 */
const names = ({ rows }: Form) => rows.map(({ userName }: Form) => userName).sort();

test.each([
  ['potential', ['没买过']],
  ['newTrade', ['首购30']],
  ['active', ['刚回来', '复购30']],
  ['inactive', ['隔31', '隔90']],
  ['churn', ['隔91']],
  ['birthday', ['刚回来']],
  ['couponExpiring', []],
])('the crowd %s holds %j, and its number is that of its list', (key, expected) => {
  const found = listOf(key);
  expect(names(found)).toEqual([...expected].sort());
  // The numbers come from a handler of their own, so this catches a count and a list that no
  // longer agree on who belongs.
  const numbers = boss.ask('vx-mdm-fetchCustomerOperationsForNums');
  expect([numbers[key], found.total]).toEqual([expected.length, expected.length]);
});

test('converted are those who were in the crowd a week ago and have bought since', () => {
  // 刚回来 was 193 days without a sale a week ago and bought 2 days ago, which makes the one
  // conversion. 隔91, now alone in the crowd, has no mobile number.
  expect(listOf('churn').sum).toEqual({ recentConvertNum: 1, hasMobileNum: 0 });
  // Nobody inactive a week ago has bought since, and of 隔31 and 隔90 the first has a number.
  expect(listOf('inactive').sum).toEqual({ recentConvertNum: 0, hasMobileNum: 1 });
});

test('a filter narrows the crowd, and an export has all pages of it', () => {
  // The search also fits 隔91, who must stay out because a filter works within the crowd.
  expect(names(listOf('inactive', { searchToken: '隔9' }))).toEqual(['隔90']);
  expect(names(listOf('inactive', { staffIds: 103 }))).toEqual([]);
  // The page asked for here has to be overruled by the export, which starts at page one without a
  // page size.
  const { val } = listOf('inactive', {
    pageNo: 2,
    pageSize: 1,
    expKind: 'expExcel',
    wrapper: true,
  });
  expect(val).toMatch(/\/file\/.+\.xlsx$/);
  // With no coupons given yet the crowd is empty, and an export of nothing is refused instead of
  // writing an empty file.
  const none = boss.post('vx-rofa-customerOperations-couponExpiringCustList', {}, { expKind: 'x' });
  expect(none.msg).toBe('没有可导出的客户');
});

/**
 * Goes through post, which hands back the refusal's msg where ask would throw. What is in form
 * wins, so a test can give an id to change a crowd, or another name.
 */
const saveCrowd = (criteria: Form[], form: Form = {}) =>
  boss.post('vx-mdm-saveCustomerOperationsRule', { name: '两个条件', criteria, ...form });

test('a custom crowd of two ranges finds exactly its customers, also after it was changed', () => {
  // Both conditions must hold. Two sales or more have 复购30, 隔90 and 刚回来; the last sale of 刚回来 was
  // 2 days ago, below 30, which leaves two. An empty max means no upper end.
  const { data } = saveCrowd([
    { code: 'saleNum', var: { min: 2, max: '' } },
    { code: 'lastSaleDays', var: { min: '30', max: '90' } },
  ]);
  const list = () => boss.ask('vx-rofa-customerOperations-listCustByRule', {}, { id: data.val });
  expect(names(list())).toEqual(['复购30', '隔90'].sort());
  expect(list().rule[0]).toEqual({ content: '消费次数{range}', var: { range: '不少于2次' } });
  const { criteria, name } = boss.ask('vx-mdm-getCustomerOperationsRule', {}, { id: data.val });
  // The answer has all criteria on offer, with the chosen ones marked. Their ranges come back as
  // numbers, though 30 and 90 were sent as text.
  const chosen = criteria.filter(({ selected }: Form) => selected);
  expect(chosen.map((one: Form) => [one.name, one.var])).toEqual([
    ['消费次数', { min: 2, max: '' }],
    ['距上次消费', { min: 30, max: 90 }],
  ]);
  // Saved under the same id, so the crowd is replaced and not added. Max 0 is a real limit, unlike
  // an empty one, and customers without a sale count as having spent 0.
  saveCrowd([{ code: 'totalMoney', var: { min: '', max: 0 } }], { id: data.val, name });
  expect(names(list())).toEqual(['没买过']);
  const { rows } = boss.ask('vx-mdm-fetchCustomerOperationsRuleList', {}, { pageSize: 20 });
  expect(rows[0]).toMatchObject({ id: data.val, name, criteriaNum: 1, custNum: 1 });
  boss.ask('vx-mdm-deleteCustomerOperationsRuleItem', { id: data.val });
  const left = boss.ask('vx-mdm-fetchCustomerOperationsRuleList', {}, { pageSize: 20 }).rows;
  expect(left.map(({ id }: Form) => id)).not.toContain(data.val);
});

test('without points nobody is chosen by them, but for crowds that were', () => {
  const { data } = saveCrowd([{ code: 'score', var: { min: 1, max: '' } }]);
  // Tells whether points are among the criteria offered: for a new crowd with an empty id, or for
  // a saved one.
  const offered = (id: number | string) =>
    boss
      .ask('vx-mdm-getCustomerOperationsRule', {}, { id })
      .criteria.map(({ code }: Form) => code)
      .includes('score');
  expect(offered('')).toBe(true);
  saveParam('shop', OWNER.shopId, 'usescore', '0', OWNER);
  // With points switched off a new crowd can't use them, but the saved one must still show its
  // condition, or editing it would silently lose it.
  expect([offered(''), offered(data.val)]).toEqual([false, true]);
  // Switched on again, since later tests use the same shop.
  saveParam('shop', OWNER.shopId, 'usescore', '1', OWNER);
});

test.each([
  ['nothing chosen', [], '请至少选择一个条件'],
  ['an empty range', [{ code: 'score', var: { min: '', max: '' } }], '请输入积分的范围'],
  [
    'a range upside down',
    [{ code: 'age', var: { min: 30, max: 20 } }],
    '年龄的最小值不能大于最大值',
  ],
  ['half a sale', [{ code: 'saleNum', var: { min: 1.5, max: '' } }], '消费次数的范围不正确'],
  ['a negative age', [{ code: 'age', var: { min: -3, max: '' } }], '年龄的范围不正确'],
])('a crowd with %s is refused', (_reason, criteria, message) => {
  expect(saveCrowd(criteria).msg).toBe(message);
});

test('who reads English is told in English what is wrong with a range', () => {
  const said = [
    { min: 30, max: 20 },
    { min: '', max: '' },
    { min: -3, max: '' },
  ].map((range) => {
    // The name is short enough to pass, because it is checked before the range and would otherwise
    // be what is refused.
    const criteria = [{ code: 'age', var: range }];
    const form = { name: 'Thirty', criteria };
    return boss.post('vx-mdm-saveCustomerOperationsRule', form, { language: 'en' }).msg;
  });
  // Looks for Chinese characters in the answer, so a message without a translation shows up here.
  for (const text of said) expect(text).not.toMatch(/[\u4e00-\u9fff]/);
});

/** A crowd that everybody is in who bought anything. */
const allCustomers = () => saveCrowd([{ code: 'saleNum', var: { min: 1, max: '' } }]).data.val;

const couponsWith = (coupId: number, custId: number) =>
  records('custCoupon', { custId, coupId }, OWNER).length;
const couponsOf = (custId: number) => records('custCoupon', { custId, flag: 1 }, OWNER).length;

test('coupons for a crowd arrive once each, though the answer was lost', () => {
  // Valid from today until five days from now, which is what puts its holders into the crowd of
  // expiring coupons further down.
  const life = { effectPeriodType: 0, effectiveDate: daysAgo(0), expiresDate: daysAgo(-5) };
  const couponId = insert('coupon', { title: '满减券', ...life }, OWNER).id;
  const [{ id: templateId }] = boss.ask('vx-mdm-getSmsTenantTemplateList', {}, { catId: 110 }).rows;
  const balance = () => boss.ask('vx-mdm-getSmsBalance').availableBal;
  const before = balance();
  const rows = [{ couponId, num: 2 }];
  const form = { rows, customerTypeCode: 'inactive', ruleId: '', templateId, hashKey: 'crowd 1' };
  const send = () => boss.ask('vx-mdm-sendCouponsFromCustOperation', form);
  // Both requests carry the same hashKey. The second gets the first answer, 2 customers, and gives
  // nothing: each keeps 2 coupons and not 4.
  expect([send(), send()]).toEqual([{ val: 2 }, { val: 2 }]);
  expect(couponsOf(ids.get('隔31') as number)).toBe(2);
  expect(couponsOf(ids.get('隔91') as number)).toBe(0);
  // One of the two has a number.
  expect(before - balance()).toBe(1);
  expect(names(listOf('couponExpiring'))).toEqual(['隔31', '隔90'].sort());
  // The clerk lacks the rights for this. Another hashKey keeps the request from passing for a
  // repeat of the one already answered.
  const clerk = logIn('13800000003');
  expect(clerk.post('vx-mdm-sendCouponsFromCustOperation', { ...form, hashKey: '2' }).code).toBe(
    -1,
  );
});

test('messages that aren’t covered bring no coupons either', () => {
  const { id } = records('smsAccount', {}, OWNER)[0];
  // Stays at 0 after this test; the next one counts on it when it buys 500 and expects exactly
  // 500.
  update('smsAccount', id, { balance: 0 }, OWNER);
  const [{ id: templateId }] = boss.ask('vx-mdm-getSmsTenantTemplateList').rows;
  const [{ id: couponId }] = records('coupon', { title: '满减券' }, OWNER).reverse();
  const rows = [{ couponId, num: 1 }];
  const form = { rows, customerTypeCode: 'potential', templateId };
  expect(boss.post('vx-mdm-sendCouponsFromCustOperation', form).msg).toMatch('短信余额不足');
  // The handler issues the coupons before it sends the messages, so the refusal for lack of credit
  // has to take them back.
  expect(couponsOf(ids.get('没买过') as number)).toBe(0);
});

test('the pages of the text messages settle signature, template, credit and greeting', async () => {
  const mktToken = boss.ask('vx-amkt-getToken').val;
  // Without a form the page is just shown; with one it acts on what was sent.
  const open = (page: string, sent?: Form) =>
    smsPage(new URL(`http://a/web/amkt/sms/page?page=${page}&mktToken=${mktToken}`), sent);
  expect(await open('/base/index', { sign: '木子</script>' })).toContain('saveSmsConfig');
  expect(boss.ask('vx-mdm-checkSmsSetting')).toEqual({ smsSign: '木子</script>' });
  const chosen = await open('/template/index', { content: '新到</script>亚麻' });
  expect(chosen).toContain('smsModel');
  // The one closing tag is the page's own. If the tag in the content were written out as it is,
  // the browser would end the script there.
  expect(chosen.match(/<\/script>/g)).toHaveLength(1);
  await open('/recharge/rechargeIndex', { count: '500' });
  expect(boss.ask('vx-mdm-getSmsBalance').availableBal).toBe(500);
  expect(boss.ask('vx-amkt-ifOpenBirthMsg').val).toBe(false);
  await open('/send/sendBirthday', { isOn: '1', greeting: '生日快乐' });
  expect(boss.ask('vx-amkt-ifOpenBirthMsg').val).toBe(true);

  // Takes the token at once and sends the form later, so that something can happen to the session
  // in between.
  const signBy = (person: typeof boss) => {
    const token = person.ask('vx-amkt-getToken').val;
    return () =>
      smsPage(new URL(`http://a/web/amkt/sms/page?page=/base/index&mktToken=${token}`), {
        sign: '实习生',
      });
  };
  expect(await signBy(logIn('13800000005'))()).toContain('权限');
  const manager = logIn('13800000002');
  const signLater = signBy(manager);
  manager.ask('vx-mdm-user-logout');
  // The token was issued while the manager was logged in, yet it must not outlive the session.
  expect(await signLater()).toContain('过期');
});

test.each([
  ['loses the right to write', Features.appMarket.sms, '权限'],
  ['loses the right to see crowds', Features.customer.operations, '权限'],
  ['logs out', undefined, '过期'],
])('whoever %s while the receivers are read writes to nobody', async (_what, lost, reason) => {
  const manager = logIn('13800000002');
  const mktToken = manager.ask('vx-amkt-getToken').val;
  const address = `http://a/web/amkt/sms/page?page=/send/sendSMS&mktToken=${mktToken}`;
  // The number of messages agreed to is well above the need, so the price can't be the reason for
  // the refusal.
  const message = { crowd: 'inactive', content: '新到', num: '50', hashKey: `lost ${lost}` };
  const before = boss.ask('vx-mdm-getSmsBalance').availableBal;
  // Not awaited: the right is taken away, or the session ended, while the page is still at work.
  // It has to look at both again before it pays.
  const sending = smsPage(new URL(address), message);
  const [role] = records('role', { code: 'manager' }, OWNER);
  const funcs = role.funcs.filter(({ id }: Form) => id !== lost);
  if (lost) update('role', role.id, { funcs }, OWNER);
  else manager.ask('vx-mdm-user-logout');
  const answer = await sending;
  // Gives the role its rights back, as the next case logs in as the same manager.
  update('role', role.id, { funcs: role.funcs }, OWNER);
  expect(answer).toContain(reason);
  expect(boss.ask('vx-mdm-getSmsBalance').availableBal).toBe(before);
});

test('a message to a crowd goes out once, after its price was seen', async () => {
  const mktToken = boss.ask('vx-amkt-getToken').val;
  const address = `http://a/web/amkt/sms/page?page=/send/sendSMS&mktToken=${mktToken}`;
  const open = (sent?: Form) => smsPage(new URL(address), sent);
  const balance = () => boss.ask('vx-mdm-getSmsBalance').availableBal;
  // Until now neither active customer had a number; with these two the price is 2 messages.
  for (const [index, name] of ['刚回来', '复购30'].entries()) {
    annotate('sc_user_cust', ids.get(name) as number, { mobile: `1390000100${index}` }, OWNER);
  }
  expect(await open()).toContain('<option value="active">');

  const before = balance();
  const message = { crowd: 'active', content: '新到<b>亚麻' };
  // Without num the page answers with the price and sends nothing, hence the unchanged balance
  // below.
  const seen = await open(message);
  expect(seen).toContain('发给2位客户，共2条短信');
  expect(balance()).toBe(before);
  // The page with the price carries the key in its form, so sending that form twice is known as
  // one order.
  const [, hashKey] = /name="hashKey" value="(.+?)"/.exec(seen) ?? [];
  // A page that is loaded anew sends its form again.
  for (const _time of [1, 2]) {
    expect(await open({ ...message, num: 2, hashKey })).toContain('已发送给2位客户');
  }
  // Agreed to 1 message where 2 are needed now: the page names the new price and takes nothing.
  // The balance below is therefore down by 2, from the first order alone.
  const cheaper = { ...message, num: 1, hashKey: 'one of them was added since' };
  expect(await open(cheaper)).toContain('现在需要2条短信');
  expect(balance()).toBe(before - 2);
  expect(await open()).toContain('新到&#60;b&#62;亚麻');

  // With the signature 70 letters, as browsers send them: one message for each.
  const { sign } = smsConfig(OWNER);
  // Brackets around the signature, the line break and 衣 make up the other 4 of 70. The signature
  // saved above has 11 letters, so 55 are filled in: 13 + 55 + 1 + 1 = 70. If the break counted as
  // two letters, it would be 71 and take two messages each.
  const lines = `${'新'.repeat(66 - Number(sign?.length))}\r\n`;
  expect(await open({ crowd: 'active', content: `${lines}衣` })).toContain('共2条短信');
  // Another shop of the same unit, whose messages must not appear on this shop's page.
  const other = { ...OWNER, shopId: 12 };
  saveSmsConfig({ sign: '分店' }, other);
  sendSms({ custIds: [Number(ids.get('刚回来'))], content: '分店的消息' }, '群发短信', other);
  expect(await open()).not.toContain('分店的消息');
});

test('a message to thousands leaves the tills their turn, and two presses at once pay once', async () => {
  const before = boss.ask('vx-mdm-getSmsBalance').availableBal;
  const mktToken = boss.ask('vx-amkt-getToken').val;
  const address = `http://a/web/amkt/sms/page?page=/send/sendSMS&mktToken=${mktToken}`;
  // The last 50 repeat the first 50 numbers, so 2200 customers have 2150 numbers between them.
  const mobiles = Array.from({ length: 2200 }, (_, index) => `1391${1_000_000 + (index % 2150)}`);
  const added = transaction(() =>
    mobiles.map((mobile) => insert('sc_user_cust', { userName: mobile, mobile }, OWNER).id),
  );
  changeSmsBalance(5000, '充值', OWNER);
  const message = { content: '新到', num: '5000', hashKey: 'to all' };
  // Both start before either is done, so the second can't find a finished answer and has to wait
  // for the first.
  const sending = Promise.all([1, 2].map(() => smsPage(new URL(address), message)));
  const balances: number[] = [];
  // Plays the till: it reads the balance whenever the event loop gives it a turn. The first
  // reading still shows the full balance, so a turn came before the messages were paid.
  const till = setInterval(() => balances.push(boss.ask('vx-mdm-getSmsBalance').availableBal));
  const [first, second] = await sending;
  clearInterval(till);
  const [, count] = /已发送给(\d+)位/.exec(first) ?? [];
  // Two with one number get one message.
  expect(Number(count)).toBeGreaterThanOrEqual(2150);
  // The shop's other customers with numbers add a few to the 2150, but had the doubles been
  // counted, it would be 2200 or more.
  expect(Number(count)).toBeLessThan(2200);
  expect(second).toBe(first);
  expect(balances[0]).toBe(before + 5000);
  expect(boss.ask('vx-mdm-getSmsBalance').availableBal).toBe(before + 5000 - Number(count));
  // Taken out again, or they would turn up in the crowds of the tests that follow.
  transaction(() => {
    for (const id of added) annotate('sc_user_cust', id, { flag: -1 }, OWNER);
  });
});

test('birthdays are greeted on the day, and each coupon that ends is mentioned once', () => {
  // Turning this on is refused without a signature; an earlier test saved one, and the greeting
  // with it.
  boss.ask('vx-mdm-saveCouponsRemindSetting', { flag: 1 });
  expect(boss.ask('vx-mdm-getCouponsRemindSetting').flag).toBe(1);
  const custId = ids.get('没买过') as number;
  annotate('sc_user_cust', custId, { birthday: `1990-${daysAgo(0).slice(5)}` }, OWNER);
  const [{ id: couponId }] = records('coupon', { title: '满减券' }, OWNER).reverse();
  issueCoupons([{ couponId, custIds: [custId] }], OWNER);
  const sent = () => records('smsSent', {}, OWNER).length;
  const before = sent();
  // Only the date is made to stand still, so timers go on working.
  vi.useFakeTimers({ toFake: ['Date'] });
  try {
    doAtOnce('customerNotices');
    expect(sent()).toBe(before + 2);
    vi.setSystemTime(Date.now() + DAY_MS);
    doAtOnce('customerNotices');
    // A day later the birthday is over and the coupon was mentioned already, so no record is
    // added.
    expect(sent()).toBe(before + 2);
  } finally {
    vi.useRealTimers();
    // Also done when the test fails, so that later runs of the notices start with both switched
    // off.
    saveSmsConfig({ greetsBirthdays: false, remindsOfCoupons: false }, OWNER);
  }
});

test('two have their birthday, and one message is left: it greets one of them', () => {
  for (const custId of [ids.get('没买过'), ids.get('隔91')])
    annotate('sc_user_cust', Number(custId), { birthday: `1990-${daysAgo(0).slice(5)}` }, OWNER);
  const left = boss.ask('vx-mdm-getSmsBalance').availableBal;
  // Adding 1 - left brings the balance to exactly 1, whatever it was. After that one message it is
  // 0, and adding left restores it.
  changeSmsBalance(1 - left, '用完', OWNER);
  saveSmsConfig({ sign: '木子', greetsBirthdays: true, greeting: '生日快乐' }, OWNER);
  doAtOnce('customerNotices');
  expect(records('smsSent', {}, OWNER).at(-1)).toMatchObject({
    content: '【木子】生日快乐',
    num: 1,
  });
  expect(boss.ask('vx-mdm-getSmsBalance').availableBal).toBe(0);
  changeSmsBalance(left, '充值', OWNER);
  saveSmsConfig({ greetsBirthdays: false }, OWNER);
});

const SEND = 'vx-mdm-sendCouponsFromCustOperation';

test('a second device gives the same coupons again only where that is meant', () => {
  const couponId = insert('coupon', { title: '到店券', receiveEffectPeriod: 9 }, OWNER).id;
  const form = { rows: [{ couponId, num: 1 }], customerTypeCode: 'churn' };
  const custId = ids.get('隔91') as number;
  expect(boss.ask(SEND, form).val).toBe(1);
  const manager = logIn('13800000002');
  // Who was in another crowd this morning counts too.
  const other = { ...form, customerTypeCode: 'custom', ruleId: allCustomers() };
  const [{ msg: consent }] = [form, other].map((repeated) => {
    const asked = manager.post(SEND, repeated);
    expect(asked).toMatchObject({ code: NEEDS_CONSENT, msg: expect.stringMatching(/^1位客户/) });
    return asked;
  });
  expect(couponsWith(couponId, custId)).toBe(1);
  const again = { ...form, hashKey: 'again' };
  // The text of the question is sent back as consent, which shows that its user has seen how many
  // are concerned.
  expect(manager.ask(SEND, { ...again, consent }).val).toBe(1);
  // The answer was lost, and the second try begins from the first question.
  expect(manager.ask(SEND, again).val).toBe(1);
  expect(couponsWith(couponId, custId)).toBe(2);
});

test('birthday coupons reach those who told theirs, and a number gets one message', () => {
  // The same number as the next one once the spaces are gone. 丙 gives no birthday and so must get
  // no birthday coupon.
  add('同号甲', [], { mobile: '137 0000 0009', birthday: '1990-05-01' });
  add('同号乙', [], { mobile: '13700000009', birthday: '1991-06-01' });
  add('同号丙', [], { mobile: '13700000010' });
  const birthday = { effectPeriodType: 3, receiveEffectPeriodUnit: 1 };
  const couponId = insert('coupon', { title: '生日券', ...birthday }, OWNER).id;
  const { id } = records('smsAccount', {}, OWNER)[0];
  // Credit for a single message: two messages for the shared number would be refused.
  update('smsAccount', id, { balance: 1 }, OWNER);
  const [{ id: templateId }] = boss.ask('vx-mdm-getSmsTenantTemplateList').rows;
  const crowd = { customerTypeCode: 'potential', searchToken: '同号' };
  const form = { ...crowd, rows: [{ couponId, num: 1 }], templateId };
  // Refused after the coupons were issued, so the next request also shows that they were taken
  // back: no consent is asked for.
  expect(boss.post(SEND, { ...form, planDate: daysAgo(1) }).msg).toMatch('发送日期已过');
  // Counts the two customers with coupons, though just one message leaves, addressed to the first
  // of them.
  expect(boss.ask(SEND, { ...form, planDate: daysAgo(-1) }).val).toBe(2);
  expect(boss.ask('vx-mdm-getSmsBalance').availableBal).toBe(0);
  const [sent] = records('smsSent', {}, OWNER).reverse();
  expect(sent).toMatchObject({ custIds: [ids.get('同号甲')], planDate: daysAgo(-1) });
});

// The limit depends on the script. Chinese names of 9 and 11 characters lie on both sides of 10,
// while 26 English letters pass and 40 don't; 14 characters of Japanese pass too.
test.each([
  ["Haven't bought for 90 days", true],
  ['Кто купил зимнее пальто', true],
  ['夏のワンピースが好きなお客様', true],
  ['冬天买过大衣的老客', true],
  ['冬天买过大衣的老客户们', false],
  ['Customers who haven’t bought for 90 days', false],
])('whether a crowd may be called %s: %s', (name, isTaken) => {
  const criteria = [{ code: 'age', var: { min: 20, max: '' } }];
  expect(saveCrowd(criteria, { name }).code === 0).toBe(isTaken);
});

test('a crowd that somebody else has deleted takes neither changes nor coupons', () => {
  const ruleId = allCustomers();
  boss.ask('vx-mdm-deleteCustomerOperationsRuleItem', { id: ruleId });
  const criteria = [{ code: 'age', var: { min: 20, max: '' } }];
  // The id of a deleted crowd must neither bring it back nor make a new one.
  expect(saveCrowd(criteria, { id: ruleId }).msg).toBe('该客群已被删除');
  const [{ id: couponId }] = records('coupon', { title: '满减券' }, OWNER).reverse();
  const form = { rows: [{ couponId, num: 1 }], customerTypeCode: 'custom', ruleId };
  expect(boss.post(SEND, form).msg).toBe('该客群已被删除');
});

test('who may not see balances has the other crowds of the shop', () => {
  const hidden = saveCrowd([{ code: 'balance', var: { min: 1, max: '' } }]).data.val;
  const shown = allCustomers();
  const [role] = records('role', { code: 'trainee' }, OWNER);
  // The trainee gets the right to crowds but none to balances, so a crowd that would give balances
  // away is left out of the list.
  const funcs = [...role.funcs, { id: Features.customer.operations }];
  update('role', role.id, { funcs }, OWNER);
  const trainee = logIn('13800000005');
  const { rows } = trainee.ask('vx-mdm-fetchCustomerOperationsRuleList', {}, { pageSize: 20 });
  const listed = rows.map((row: Form) => row.id);
  expect(listed).toContain(shown);
  expect(listed).not.toContain(hidden);
});

test('customers whom nobody looks after are found alone and beside those of others', () => {
  add('有店员', [], { staffIds: '102' });
  add('无店员', []);
  // The search keeps the crowd to the two customers added here; others without a sale have no
  // staff either.
  const found = (staffIds: string) => names(listOf('potential', { staffIds, searchToken: '店员' }));
  // A 0 stands for nobody. Beside an id it widens the choice, so both customers are found.
  expect([found('0'), found('102'), found('0,102')]).toEqual([
    ['无店员'],
    ['有店员'],
    ['无店员', '有店员'].sort(),
  ]);
});
