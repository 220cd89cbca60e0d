/*
 * Drives the stores of customer crowds and of coupon giving against a test shop, and checks the
 * outcome there through direct calls of the server's methods. A test usually opens the list of
 * crowds, hands one of them to a detail store, and gives that to the store that issues coupons.
 * The shop is opened once for all tests, so coupons, records and parameters that one leaves behind
 * are met by those after it. Two pure helpers, for the pieces of a rule and the length of
 * messages, are checked from tables.
 */
import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../../../server/core/outside';
import { annotate, records } from '../../../server/core/records/record';
import { ask, openTestShop, setParameters } from '../../bill/testShop';
import { DateUtl } from '../../core/numbers/DateUtl';
import { CouponApi } from '../../marketing/coupons/CouponApi';
import { CommonSelectCouponsStore } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import { CustomCrowdStore } from './CustomCrowdStore';
import { CustomerOpeDetailStore } from './CustomerOpeDetailStore';
import { CustomerGroupType, CustomerOperationsStore } from './CustomerOperationsStore';
import { CustomerType } from './crowdKinds';
import { IssueCouponsStore } from './IssueCouponsStore';
import { rulePieces } from './rulePieces';
import { smsCount } from './smsCount';

playServices('sms');
beforeAll(() => openTestShop());
// Takes a replaced grantCoupons back, so that a lost answer can't reach into the next test.
afterEach(() => vi.restoreAllMocks());

const { CustomerGroupTypeForCustom, CustomerGroupTypeForRecommend } = CustomerGroupType;

// Order comes from the sentence, not from the values: "to" is given first, yet 31 stands before
// 90. Splitting at a leading or final place yields empty strings, which are dropped. "{b}" has no
// value and stays as plain text.
test.each([
  [
    'the order of its text',
    '{from}到{to}天前',
    { to: 90, from: 31 },
    ['[31]', '到', '[90]', '天前'],
  ],
  ['a value at the end', '积分{range}', { range: '不少于2' }, ['积分', '[不少于2]']],
  ['a place without value', '{a}和{b}', { a: 1 }, ['[1]', '和', '{b}']],
])('a rule is cut in %s', (_reason, content, values, expected) => {
  const pieces = rulePieces({ content, var: values as Record<string, string | number> });
  expect(
    pieces.map(({ itemContent, isVar }) => (isVar ? `[${itemContent}]` : itemContent)),
  ).toEqual(expected);
});

// 70 letters fit into one message, but 60 with a signature of 10 take two, so a signature costs
// more than its own letters. Two messages hold 136 letters, 68 apiece, and one letter more needs a
// third.
test.each([
  [60, 10, 2],
  [70, 0, 1],
  [71, 0, 2],
  [136, 0, 2],
  [137, 0, 3],
])('%i letters with a signature of %i are %i messages', (content, sign, count) => {
  expect(smsCount('字'.repeat(content), '名'.repeat(sign))).toBe(count);
});

async function openHome(type: CustomerGroupType) {
  const home = new CustomerOperationsStore();
  home.setGroupType(type);
  await home.loadData();
  return home;
}

test('each crowd’s number is that of its list', async () => {
  const home = await openHome(CustomerGroupTypeForRecommend);
  // As many as SYSTEM_CROWDS in crowdKinds has, so a kind added there changes this number.
  expect(home.crowds).toHaveLength(7);
  for (const crowd of home.crowds) {
    const detail = new CustomerOpeDetailStore(crowd);
    await detail.reload();
    // The type stands on both sides merely to name the crowd when its numbers differ.
    expect([crowd.type, detail.customerNumber]).toEqual([crowd.type, crowd.number]);
  }
});

test('a late answer about one kind of crowds leaves the other as it is', async () => {
  const home = new CustomerOperationsStore();
  home.setGroupType(CustomerGroupTypeForCustom);
  // Not awaited, so the kind changes while this answer is still under way.
  const isLate = home.loadData();
  home.setGroupType(CustomerGroupTypeForRecommend);
  await home.loadData();
  // Both answers must be in before the check, or a late one could still overwrite the list
  // unnoticed.
  await isLate;
  expect(home.crowds.map(({ type }) => type)).toContain(CustomerType.CustomerTypeForChurn);
});

test('a crowd of the shop is defined, changed and deleted', async () => {
  const crowd = new CustomCrowdStore();
  await crowd.load();
  const find = (store: CustomCrowdStore, code: string) => {
    const condition = store.conditions.find((one) => one.code === code);
    if (!condition) throw new Error(code);
    return condition;
  };
  const sales = find(crowd, 'saleNum');
  crowd.setName('常客');
  crowd.toggle(sales);
  // A fraction, a negative number, a letter and a number of seven digits are refused, which leaves
  // the field empty.
  for (const text of ['1.5', '-1', 'x', '1234567']) crowd.change(sales, 'min', text);
  expect(sales.var.min).toBe('');
  crowd.change(sales, 'min', '1');
  await crowd.save();
  expect(crowd.hasChanges).toBe(false);

  const home = await openHome(CustomerGroupTypeForCustom);
  const item = home.crowds.find(({ title }) => title === '常客');
  if (!item) throw new Error('not listed');
  expect(item.detail).toBe('满足条件：1');
  const detail = new CustomerOpeDetailStore(item);
  await detail.reload();
  expect(detail.customerNumber).toBe(item.number);

  // A second store reads the rule back from the server, so this shows what was saved and not what
  // the first one still holds.
  const again = new CustomCrowdStore(item.id);
  await again.load();
  expect([again.hasChanges, find(again, 'saleNum').selected]).toEqual([false, true]);
  // The lower end is 1 from the first save, so 0 as the upper end makes an empty range. The
  // refused save leaves the store usable, and 99 goes through.
  again.change(find(again, 'saleNum'), 'max', '0');
  await expect(again.save()).rejects.toThrow('最小值不能大于最大值');
  again.change(find(again, 'saleNum'), 'max', '99');
  await again.save();

  await home.deleteCustomerOperationsRuleItem(Number(item.id));
  expect(home.crowds.map(({ title }) => title)).not.toContain('常客');
});

/** Chooses a coupon that nobody was given today. */
async function chooseNew(title: string, num: number) {
  const terms = { title, groupValueLimit: 0, execDto: { execType: 5, execNum: 20 } };
  const validity = { effectPeriodType: 1, receiveEffectPeriod: 30, receiveEffectPeriodUnit: 2 };
  const form = { ...terms, ...validity, bizType: 0, spuRange: 1, sendType: 1, shopIds: [-1] };
  // A fresh coupon keeps the question about coupons already received today out of the first
  // sending.
  ask('vx-rofa-saveCoup', form);
  const picker = new CommonSelectCouponsStore();
  await picker.reload();
  const coupon = picker.dataSource.find((one) => one.title === title);
  if (!coupon) throw new Error('not listed');
  picker.setNum(coupon, num);
  return picker.choice;
}

test('coupons for whom a crowd’s list shows arrive once, although the answer was lost and the page left', async () => {
  const home = await openHome(CustomerGroupTypeForRecommend);
  // More than one customer is needed, so that the search below can leave somebody out. Despite the
  // variable's name, the first such crowd of whatever kind will do.
  const churn = home.crowds.find(({ number = 0 }) => number > 1);
  if (!churn) throw new Error('nobody to give coupons to');
  const crowd = new CustomerOpeDetailStore(churn);
  await crowd.reload();
  const [{ id: custId, userName }] = crowd.dataSource;
  // A search makes findReceivers keep the receivers by name, and without a message these are
  // served through grantCoupons, the call that gets replaced below.
  crowd.setSearchToken(userName);
  await crowd.reload();
  const choice = await chooseNew('回访券', 2);
  const held = () => ask('vx-mdm-fetchCouponsAndTimesCard', { compId: custId }).couponsNum;
  const before = held();

  // Each call builds a new store, as if the page had been left and opened again; nothing but the
  // crowd and the choice carries over.
  const open = async () => {
    const store = new IssueCouponsStore(crowd);
    await store.findReceivers();
    expect(store.fault).toBe('请选择优惠券');
    store.handleCouponsSelect(choice);
    return store;
  };
  // Kept before the spy takes its place, as the replacement would otherwise call itself.
  const { grantCoupons: send } = CouponApi;
  const loseAnswer = () =>
    vi.spyOn(CouponApi, 'grantCoupons').mockImplementationOnce(async (form) => {
      // The server has given the coupons by the time the error is thrown, so just the answer is
      // missing.
      await send(form);
      throw new Error('no answer');
    });
  loseAnswer();
  await expect((await open()).sendCouponsFromCustOperation()).rejects.toThrow('no answer');
  expect(await (await open()).sendCouponsFromCustOperation()).toBe(crowd.customerNumber);
  // Two sendings of 2 coupons add 2 and not 4, because the second repeats the same step for the
  // same crowd and day.
  expect(held() - before).toBe(2);
  // What is sent now goes out again only if that is meant.
  const repeated = await open();
  // Turns either outcome into text, so a sending that went through by mistake fails the check
  // below with its number.
  const question = await repeated
    .sendCouponsFromCustOperation()
    .then(String, ({ message }) => message);
  expect(question).toContain('今天已收到');
  // The question itself serves as the consent, and with it 2 more coupons arrive, 4 in all.
  await repeated.sendCouponsFromCustOperation(question);
  expect(held() - before).toBe(4);

  // Neither does a choice that was changed after its answer got lost.
  loseAnswer();
  const changed = await open();
  await expect(changed.sendCouponsFromCustOperation(question)).rejects.toThrow('no answer');
  // The lost sending had already brought the total to 6; giving the changed choice as well would
  // make it 9.
  changed.setNum(changed.choice[0].coupons, 3);
  await expect(changed.sendCouponsFromCustOperation(question)).rejects.toThrow('如需再发');
  expect(held() - before).toBe(6);
});

test('whom a crowd’s search finds gets coupons with a message, and nobody else does', async () => {
  const home = await openHome(CustomerGroupTypeForRecommend);
  const crowd = new CustomerOpeDetailStore(
    home.crowds.find(({ number = 0 }) => number > 1) as never,
  );
  await crowd.reload();
  const [{ userName }] = crowd.dataSource;
  crowd.setSearchToken(userName);
  const store = new IssueCouponsStore(crowd);
  store.handleCouponsSelect(await chooseNew('短信券', 1));
  // With a message, receivers by name go through sendCouponsToSome instead of grantCoupons.
  store.setNotice(true);
  await store.loadSms();
  // Finds the receivers under the search just set and reads the balance anew, so the credit noted
  // next is that right before sending.
  await store.countAgain();
  const credit = store.availableBal;
  expect(await store.sendCouponsFromCustOperation()).toBe(1);
  await store.getSmsBalance();
  // One receiver costs one message; a larger drop would mean that others were written to.
  expect(credit - store.availableBal).toBe(1);
});

test('where coupons are for members, those of the crowd with a card get them', async () => {
  // From 0 and without an upper end, so that customers with and without a card are in the crowd.
  const criteria = [{ code: 'saleNum', var: { min: 0, max: '' } }];
  ask('vx-mdm-saveCustomerOperationsRule', { name: '所有人', criteria });
  // One of plastic counts too.
  ask('vx-amkt-createCustomer', { cardNo: '80011' });
  const home = await openHome(CustomerGroupTypeForCustom);
  const crowd = new CustomerOpeDetailStore(home.crowds[0]);
  await crowd.reload();
  // Must come before the store is made, which reads this parameter once, when it is constructed.
  await setParameters({ rofa_coupon_owner_mode: '0' });
  const store = new IssueCouponsStore(crowd);
  await store.countAgain();
  const holders = ask('vx-mdm-user-cust-list', { flag: 1, haveCard: 1 }).total;
  // The second value proves that the card really left somebody out; otherwise equal counts would
  // say little.
  expect([store.count, holders < crowd.customerNumber]).toEqual([holders, true]);
  store.handleCouponsSelect(await chooseNew('会员券', 1));
  expect(await store.sendCouponsFromCustOperation()).toBe(holders);
  // Once that is everybody, it is the whole crowd, which each server knows.
  const owner = { unitId: 1, shopId: 11, userId: 101 } as never;
  // With a card for every one of these customers, the filter drops nobody, and receivers becomes
  // undefined, which stands for the whole crowd.
  for (const { id } of records('sc_user_cust', { flag: 1 }, owner)) {
    annotate('sc_user_cust', id, { vipId: 1 }, owner);
  }
  await store.countAgain();
  expect([store.receivers, store.count]).toEqual([undefined, crowd.customerNumber]);
  // The tests below share this shop and count on coupons that need no card.
  await setParameters({ rofa_coupon_owner_mode: '1' });
});

test('the birthday crowd says whether its coupons go out by themselves', async () => {
  const [item] = (await openHome(CustomerGroupTypeForRecommend)).crowds;
  const crowd = new CustomerOpeDetailStore(item);
  const state = async () => {
    await crowd.fetchGiveCoupsPlanStatus();
    return crowd.birCouponsStateOpen;
  };
  const { id = 0 } = ask('vx-rofa-getBirthdayCouponPlan', {});
  // The shop may have a plan already, so it is switched off first to start from a known state.
  if (id) ask('vx-rofa-disableBirthdayCouponPlan', { id });
  expect(await state()).toBe(false);
  const [{ id: coupon }] = ask('vx-rofa-fetchListForSeller', { bizType: 1, flags: '0' }).rows;
  const plan = { id, triggerTime: 5, eventPeriodUnit: 1, execs: [{ id: coupon, num: 1 }] };
  ask('vx-rofa-saveBirthdayCouponPlan', plan);
  expect(await state()).toBe(true);
});

test('a message for today goes at once', async () => {
  const [item] = (await openHome(CustomerGroupTypeForRecommend)).crowds;
  const store = new IssueCouponsStore(new CustomerOpeDetailStore(item));
  const day = (shift: number) => DateUtl.dateStr(Date.now() + shift * 86_400_000);
  // Two days ahead is kept as a date, while today isn't later than today and becomes an empty one.
  store.setDate(day(2));
  expect(store.dateStr).toBe(day(2));
  store.setDate(day(0));
  expect(store.dateStr).toBe('');
});

test('a message needs text, signature and credit', async () => {
  const [item] = (await openHome(CustomerGroupTypeForRecommend)).crowds;
  const crowd = new CustomerOpeDetailStore(item);
  const store = new IssueCouponsStore(crowd);
  // Without this the receivers would still be an empty list, no mobile would count, and credit
  // could never be lacking.
  await store.findReceivers();
  // An id is enough here, as nothing is sent and fault looks just at whether something is chosen.
  store.handleCouponsSelect([{ coupons: { id: 1 } as never, num: 1 }]);
  store.setNotice(true);
  expect(store.fault).toBe('请选择短信模板');
  await store.loadSms();
  expect([store.fault, store.lacksCredit]).toEqual([undefined, false]);
  runInAction(() => {
    // One mobile more than the balance has messages: at one message or more for each, the estimate
    // exceeds it.
    crowd.hasMobileNum = store.availableBal + 1;
  });
  expect(store.lacksCredit).toBe(true);
});

test('a crowd of which the server makes no file isn’t saved as one', async () => {
  // A bare type is enough of a crowd here, since the export has to fail with a message instead of
  // passing for done.
  const store = new CustomerOpeDetailStore({ type: CustomerType.CustomerTypeForInactive } as never);
  await expect(store.exportCustomers()).rejects.toThrow('导出失败');
});
