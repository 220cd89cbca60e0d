/*
 * Plays sales of times cards, paid ranks and recharges against a server that runs inside the test,
 * from the stores down to the saved records. Lost answers are staged after the server has saved,
 * to prove that a second attempt doesn't sell twice. The tests share a customer, an offered card
 * and a rank, and build on one another: the uses are taken from the card sold first, and the rank
 * is filled in row by row before it is sold. Their order therefore matters.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { records } from '../../server/core/records/record';
import { testControl } from '../../server/core/testControl';
import { localAdapter } from '../../server/testShop';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { stores } from '../core/stores';
import { NetClient } from '../net/NetClient';
import { isOnSale, ranksInState, SVIPRankState } from './paidRanks/paidRankApi';
import { SVIPOpenStore } from './paidRanks/SVIPOpenStore';
import { SVIPRankEditStore } from './paidRanks/SVIPRankEditStore';
import type { PaidParty } from './pay/CustomerPayStore';
import { RechargeStore } from './pay/RechargeStore';
import { settlePayment } from './pay/settlePayment';
import { TimesCardEditStore } from './timesCards/TimesCardEditStore';
import { TimesCardOpenStore } from './timesCards/TimesCardOpenStore';
import { type CustomerTimesCard, type TimesCard, timesCardApi } from './timesCards/timesCardApi';
import { UseTimesCardStore } from './timesCards/UseTimesCardStore';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
const customer = { id: 0, name: '' };
/**
 * Read from the server again after a test has changed its price, since later tests sell it at 100.
 */
let card: TimesCard;
/**
 * One store for all rows of the rank table and for the sale that follows it.
 */
const rank = new SVIPRankEditStore();
/**
 * Throws with the name of a missing account, so a failing test tells which one the shop lacks.
 */
const account = (name: string) => {
  const found = stores.accountsStore.availableAccounts.find((own) => own.name === name);
  if (!found) throw new Error(name);
  return found;
};

beforeAll(async () => {
  await openTestShop();
  testControl.start(true);
  // From here on the stores' requests are answered by the test's own server instead of the
  // network.
  NetClient.setRequestConfig({ adapter: localAdapter });
  // Customer and service are taken from the shop's records, so the ids are real ones for the
  // server. The customer object is filled in place because the tests refer to it.
  const [{ id, userName }] = records('sc_user_cust', { flag: 1 }, SESSION);
  Object.assign(customer, { id, name: userName });
  const [service] = records('dres_style', { servFlag: 1 }, SESSION);
  const offer = { title: '干洗卡', price: 100, times: 10, servGoods: { id: service.id } };
  ask('vx-rofa-timesCard-save', { hashKey: 'offer', ...offer });
  [card] = ask('vx-rofa-timesCard-list', { flag: 1 }).rows;
});

const held = (): CustomerTimesCard[] =>
  ask('vx-rofa-custTimesCard-list', { compId: customer.id }).rows;

test('a card is paid to the cent, by several accounts, and there once after a lost answer', async () => {
  const store = new TimesCardOpenStore();
  await store.load();
  await expect(store.submit()).rejects.toThrow('请选择客户');
  store.setParty(customer);
  await expect(store.submit()).rejects.toThrow('请选择次卡');
  store.setCard(card);
  expect(store.totalMoney).toBe(100);
  // Ten cents short of 100 is refused; 60.1 and 39.9 then make up the price.
  store.setAmount(99.9, account('现金'));
  await expect(store.submit()).rejects.toThrow('收款金额与价格不一致');
  store.setAmount(60.1, account('现金'));
  store.setAmount(39.9, account('微信'));
  // The server saves the sale and loses only the answer, once. To the shop it looks like a
  // failure.
  testControl.set('vx-rofa-timesCardRecharge-saveBill', { drop: 'after', times: 1 });
  await expect(store.submit()).rejects.toThrow();
  // Before he tries again, the customer pays another way.
  store.setAmount(60, account('现金'));
  store.setAmount(40, account('微信'));
  // The second attempt goes out with other amounts. There must still be one card, and its payment
  // must be the new 60 and 40, not the 60.1 and 39.9 saved before.
  const { data } = await store.submit();
  expect(held()).toMatchObject([{ id: data.val, remainTimes: 10, flag: 1 }]);
  const ways: { money: number }[] = ask('vx-rofa-timesCardRecharge-getFull', {
    id: data.val,
  }).payways;
  expect(ways.map(({ money }) => money)).toEqual([60, 40]);
});

test('who hands over a note above the price of a card has change', async () => {
  // A customer of his own, so this sale doesn't count among the shared customer's cards.
  const { val: id } = ask('vx-mdm-saveCustomer', { userName: '两百' });
  const store = new TimesCardOpenStore({ id, name: '两百' }, card);
  await store.load();
  store.setAmount(50, account('微信'));
  store.setAmount(200, account('现金'));
  const question = vi.spyOn(AppAlert, 'alert');
  // Presses the first button, which declines: the sale stops and the typed amounts stay as they
  // were.
  question.mockImplementation((_title, _message, buttons) => buttons?.[0]?.onPress?.());
  await expect(store.submit()).rejects.toThrow();
  expect(store.payText).toBe('现金:200,微信:50');
  // The last button accepts.
  question.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  const { data } = await store.submit();
  // 200 in cash and 50 by WeChat are 250 for a price of 100, so 150 goes back. Of the cash only
  // 200 - 150 = 50 is booked.
  expect(question.mock.lastCall?.[1]).toBe('找零：¥150.00');
  expect([data.payway, data.totalMoney]).toEqual(['现金:50,微信:50', 100]);
  question.mockRestore();
});

test('beside a part of its price that is typed, a tap on another account pays the rest of a card', async () => {
  const store = new TimesCardOpenStore(customer, card);
  await store.load();
  store.setAmount(30, account('微信'));
  // The typed 30 stays, so the account that is tapped gets 100 - 30 = 70.
  store.moveMoney(account('现金'));
  expect(store.payText).toBe('现金:70,微信:30');
  // The 70 moves on from cash to the bank card, and the typed 30 stays again.
  store.tapAmount(account('银行卡'));
  expect(store.payText).toBe('微信:30,银行卡:70');
});

// Here the page is left, so a new store has to find out about the sale when it loads.
test('who left after a lost answer to a card for cash and scan pay hears that it is sold', async () => {
  const [, { id, userName: name }] = records('sc_user_cust', { flag: 1 }, SESSION);
  const first = new TimesCardOpenStore({ id, name }, card);
  await first.load();
  first.setAmount(60, account('现金'));
  first.setAmount(40, account('扫码收款'));
  // The sale is saved without its answer reaching the store.
  testControl.set('vx-rofa-timesCardRecharge-saveBill', { drop: 'after', times: 1 });
  await expect(first.submit()).rejects.toThrow();
  await expect(new TimesCardOpenStore({ id, name }, card).load()).rejects.toThrow('已保存成功');
  const sold = ask('vx-rofa-custTimesCard-list', { compId: id }).rows;
  // There is exactly one card. It isn't paid yet, as part of its price is to come by scan pay.
  expect(sold).toMatchObject([{ isPaid: 0 }]);
});

test('another customer after a lost answer takes the card over, or buys one of his own', async () => {
  // Three customers whom the tests before have not used, so the counts begin at 0.
  const people = records('sc_user_cust', { flag: 1 }, SESSION).slice(2, 5);
  const [wrong, right, next] = people.map(({ id, userName: name }) => ({ id, name }));
  const cards = () =>
    [wrong, right, next].map(
      ({ id }) => ask('vx-rofa-custTimesCard-list', { compId: id }).rows.length,
    );
  const answer = vi.spyOn(AppAlert, 'alert');
  // Looks the button up by its text, and answers one question only.
  const choose = (text: string) =>
    answer.mockImplementationOnce((_title, _message, buttons) =>
      buttons?.find((button) => button.text === text)?.onPress?.(),
    );
  const store = new TimesCardOpenStore(wrong, card);
  await store.load();
  // Sells to whoever is set now, with the answer lost after saving. The error has to say that the
  // sale may have been saved.
  const loseAnswer = () => {
    testControl.set('vx-rofa-timesCardRecharge-saveBill', { drop: 'after', times: 1 });
    return expect(store.submit()).rejects.toThrow('可能已经保存');
  };
  await loseAnswer();
  store.setParty(right);
  // A correction moves the saved sale to the right customer: the wrong one ends with none, the
  // right one with one card.
  choose('更正');
  await store.submit();
  expect(cards()).toEqual([0, 1, 0]);
  expect(answer.mock.lastCall?.[1]).toContain(wrong.name);

  await loseAnswer();
  store.setParty(next);
  // A separate sale leaves the lost one where it is. The right customer then has two cards, one
  // from the correction and one from the lost answer, and the next has his own.
  choose('另外一笔');
  await store.submit();
  expect(cards()).toEqual([0, 2, 1]);
  answer.mockRestore();
});

test('a card whose price a colleague has changed is sold for the new one', async () => {
  const { id, userName: name } = records('sc_user_cust', { flag: 1 }, SESSION)[5];
  const store = new TimesCardOpenStore({ id, name }, card);
  await store.load();
  // Saves as a colleague would, with the version just read, so the offer in the store under test
  // becomes outdated.
  const change = (price: number) => {
    const [{ ver, ...now }] = ask('vx-rofa-timesCard-list', { id: card.id }).rows;
    ask('vx-rofa-timesCard-save', { ...now, ver, price });
  };
  change(130);
  // The first attempt is refused, but brings the new price of 130 into the store; the second sells
  // for it without anything being typed.
  await expect(store.submit()).rejects.toThrow('次卡');
  expect(store.card?.price).toBe(130);
  await store.submit();
  expect(ask('vx-rofa-custTimesCard-list', { compId: id }).rows).toMatchObject([{ price: 130 }]);
  // Puts the price back and reads the card anew for the tests that follow.
  change(100);
  [card] = ask('vx-rofa-timesCard-list', { flag: 1 }).rows;
});

test('each account has a line in the sale of a card, scan pay first', async () => {
  const store = new TimesCardOpenStore(customer, card);
  await store.load();
  // Refusing the call lets the test look at the form that was sent, without a card being sold.
  const sell = vi.spyOn(timesCardApi, 'sell').mockRejectedValue(new Error('seen'));
  await expect(store.submit()).rejects.toThrow('seen');
  const [[form]] = sell.mock.calls;
  const { payways } = (form as { jsonParam: { payways: object[] } }).jsonParam;
  // Accounts that take no money have a line too, with an amount of 0.
  expect(payways).toHaveLength(store.accounts.items.length);
  expect(payways[0]).toMatchObject({ typeId: 16384, money: 0, payFlag: 0, tallyType: 2 });
  sell.mockRestore();
});

test('two people change the same offered card, and both changes stay', async () => {
  const tell = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  // The store begins with the card as it was before the colleague's save on the next line.
  const store = new TimesCardEditStore(card);
  ask('vx-rofa-timesCard-save', { ...card, price: 120, hashKey: 'colleague' });
  store.form.change({ title: '干洗新卡' });
  await store.save();
  const [saved] = ask('vx-rofa-timesCard-list', { flag: 1 }).rows;
  // The title comes from this store, the price from the colleague, and the 10 times from neither
  // change.
  expect(saved).toMatchObject({ title: '干洗新卡', price: 120, times: 10 });
  expect(tell).toHaveBeenCalled();
});

test('uses are tested against the card as it is now', async () => {
  const [own] = held();
  const store = new UseTimesCardStore(false, own);
  // The card has 10 uses left, so 11 is too many and 10 is just allowed. A leading zero or a
  // fraction is no valid number of uses.
  expect(['0', '01', '1.5', '11', '10'].map((text) => store.faultOf(text))).toEqual([
    '请输入大于0的整数',
    '请输入大于0的整数',
    '请输入大于0的整数',
    '使用次数不能大于剩余次数',
    undefined,
  ]);
  store.setUseTimes(3);
  await expect(store.save()).resolves.toMatchObject({ customer: customer.name });
  // 10 - 3 = 7.
  expect(held()[0].remainTimes).toBe(7);
  const chooser = new UseTimesCardStore(true);
  expect(chooser.fault).toBe('请选择客户');
  // The customer has one card, and it is chosen without another step.
  expect(await chooser.setCustomer(customer)).toBe(1);
  expect(chooser.cardItem?.id).toBe(own.id);
  // The 3 uses entered before stay, and are now tested against a card with none left.
  store.setCard({ ...own, remainTimes: 0 });
  expect(store.fault).toBe('使用次数不能大于剩余次数');
});

// The rows work on the same rank, so their order matters: each later one supplies what the row
// before found missing or wrong, and stops at the next fault. Run alone, a later row would meet an
// earlier message.
test.each<[string, (store: SVIPRankEditStore) => void, string]>([
  ['a name', () => undefined, '输入名称'],
  ['months', (store) => store.setName(' 金卡'), '请输入有效月数'],
  ['a price', (store) => store.setEffectiveMonths('12.7'), '请输入价格'],
  [
    'at least one month',
    (store) => [store.setPrice('9'), store.setEffectiveMonths('0.5')],
    '至少1个月',
  ],
  [
    'a discount in tenths',
    (store) => [store.setEffectiveMonths(1), store.setDiscount('85')],
    '不超过10折',
  ],
  [
    'no amount below 0',
    (store) => [store.setDiscount('8.5'), store.setGiftMoney('-1')],
    '不能小于0',
  ],
])('a new rank needs %s', async (_what, change, message) => {
  change(rank);
  await expect(rank.check()).rejects.toThrow(message);
});

test('a rank can be sold and stopped on a server that tells no state', async () => {
  ask('vx-rofa-svip-save', { name: '金卡会员', price: 200, effectiveMonths: 12 });
  const listed = async (flag: number) => (await ranksInState({ jsonParam: { flag } })).data.rows;
  // The rank was saved without a state, and still has to be listed as on sale and not as stopped.
  const onSale = await listed(SVIPRankState.valid);
  expect(onSale.map(isOnSale)).toContain(true);
  expect(await listed(SVIPRankState.invalid)).toEqual([]);
});

test('a rank of 8.5 tenths makes its buyer pay 85 %, whoever presses twice', async () => {
  // The table has left a gift of -1 and a price of 9; both are replaced, while the discount of 8.5
  // stays.
  rank.setGiftMoney('');
  rank.setPrice(100);
  expect(rank.discount).toBe(8.5);
  await rank.submit();
  const [{ id }] = ask('vx-rofa-svip-list', { pageNum: 0 }).rows;
  const store = new SVIPOpenStore(id, customer);
  await store.load();
  await store.submit();
  const form = { traderKind: 2, traderId: customer.id };
  // 8.5 tenths are 0.85 of the price. The balance stays 0, since the rank comes without gift
  // money.
  expect(ask('vx-acct-get-balanceAndScore', form)).toMatchObject({ discount: 0.85, balance: 0 });
});

test('who sells something in advance to a stopped customer is asked once, and his answer counts', async () => {
  const alert = vi.spyOn(AppAlert, 'alert');
  // An earlier test leaves its spy on the same alert in place; without the reset its calls would
  // be counted here too.
  alert.mockReset();
  alert.mockImplementation((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
  const [pass] = ask('vx-rofa-timesCard-list', { flag: 1 }).rows;
  const [level] = ask('vx-rofa-svip-list', { flag: 1 }).rows;
  const ways = {
    次卡客: (party: PaidParty) => new TimesCardOpenStore(party, pass),
    等级客: (party: PaidParty) => new SVIPOpenStore(level.id, party),
    充值客: (party: PaidParty) => new RechargeStore(party),
  };
  for (const [name, open] of Object.entries(ways)) {
    // Each kind of sale gets a new customer, who is stopped before the store loads him.
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: name });
    ask('vx-mdm-user-cust-disable', { id });
    const store = open({ id, name });
    await store.load();
    // Where the store has no total of its own, 100 is paid.
    store.setAmount(store.totalMoney || 100, account('现金'));
    await settlePayment(store);
    expect(alert).toHaveBeenCalledOnce();
    expect(alert.mock.calls[0][1]).toContain('已停用');
    // Forgets the calls but keeps the answer, so the next kind of sale is counted from 0 again.
    alert.mockClear();
  }
});
