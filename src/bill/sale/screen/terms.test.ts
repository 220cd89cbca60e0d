// @vitest-environment jsdom
import { autorun, runInAction } from 'mobx';
import {
  afterEach,
  beforeAll,
  beforeEach,
  expect,
  type MockInstance,
  onTestFinished,
  test,
  vi,
} from 'vitest';
import { insert, records, update } from '../../../../server/core/records/record';
import { COUPON_STATE } from '../../../../server/marketing/promotions';
import { vipLevels } from '../../../../server/points/vipLevels';
import { ActivitySvc } from '../../../core/ActivitySvc';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { stores } from '../../../core/stores';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { DbSyncCore } from '../../../db/DbSyncCore';
import { DictType } from '../../../db/DictType';
import { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { navigationRef } from '../../../navigation/navigationRef';
import { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { sounds } from '../../../platform/sounds';
import { BillType } from '../../BillType';
import { BillApiSvc } from '../../editor/BillApiSvc';
import { PendingBillSvc } from '../../pending/PendingBillSvc';
import { ask, openTestShop, removeAll, setParameters } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { SaleEditorSessionV2 } from '../secondLayout/SaleEditorSessionV2';
import { onBottomButtonClick } from './onBottomButtonClick';
import { rechargeCustomer } from './rechargeCustomer';
import { SaleEditorSession } from './SaleEditorSession';
import { suspendBill } from './suspendBill';
import { answer, openSaleStack, ready, told } from './testSaleStack';

/**
 * One store serves the whole file, while the stack and the editor are opened anew for each test.
 * Tests that leave and reopen a sale must assign both again, or afterEach would close the wrong
 * stack.
 */
let store: SaleEditorStore;
let shirt: GoodsItem;
let trousers: GoodsItem;
let stack: ReturnType<typeof openSaleStack>;
let editor: SaleEditorSession;
/**
 * Numbers the customers, so that names and mobiles differ. Tests that save the latest customer
 * again build his name from it, which works only until the next addCustomer.
 */
let count = 0;
let moved: MockInstance | undefined;

vi.spyOn(sounds, 'play').mockResolvedValue();

/**
 * Read at each call and not once at the top, because openTestShop runs in beforeAll, after this
 * module has been evaluated.
 */
const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

/**
 * The period spans 2020 to 2099, so an offer ends in these tests by its flag, not by its date. The
 * given values are spread last and can replace the defaults, as halfPrice does with spuRange. No
 * event is sent: whoever wants the open sale to hear of the offer has to emit one or let time
 * pass.
 */
function startActivity(values: object) {
  const period = { startDate: '2020-01-01 00:00:00', endDate: '2099-01-01 00:00:00' };
  const { id } = insert(
    'activity',
    { actName: '活动', ...period, spuRange: 1, ...values },
    session(),
  );
  return id;
}

/**
 * Takes 10 off once the goods come to at least 1, so one shirt at 100 costs 90. The threshold is
 * an amount and not a number of pieces, as the test with the steps 1 and 150 shows.
 */
const TEN_OFF = {
  actType: 8,
  ruleType: 2,
  execVal: { execType: 22, execOther: [{ num: 1, value: 10 }] },
};

/**
 * Holds for the given style alone. Its 5 makes 50 of a price of 100, and 30 of one of 60.
 */
const halfPrice = ({ spuID: spuId }: GoodsItem) => ({
  actType: 9,
  spuRange: 3,
  spuList: [{ spuId, execVal: { execType: 1, execNum: 5 } }],
});

/** The bill has been standing there for a while. */
function later() {
  // The real function is taken out before it is replaced; calling Date.now inside the mock would
  // call the mock again without end. Time still runs, just 60 seconds ahead, and setTimeout isn't
  // affected.
  const { now } = Date;
  moved = vi.spyOn(Date, 'now').mockImplementation(() => now() + 60_000);
}

/** Somebody with 97 %, on the device too. */
async function addCustomer(discount = 0.97): Promise<number> {
  // Gives the id under which the server saved him. Coupons of everybody are removed on the way, so
  // a test has to insert its own after the last call of this.
  count += 1;
  const form = { userName: `客人${count}`, mobile: `1391111000${count}`, discount };
  const { val } = ask('vx-mdm-saveCustomer', form);
  // He was welcomed with some.
  removeAll('custCoupon');
  return val;
}

// Both goods cost 100, which lets a total be read as a percentage; the shirt also has a second
// price of 40 for the wholesale cases. These prices are set on the objects in memory and not in
// the records, so a test that syncs goods must write the records itself.
beforeAll(async () => {
  store = await openTestShop();
  await setParameters({ sales_discount_mode: '0' });
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40, getBarcode: true });
  const [first, second] = goods.filter(({ special }) => !special);
  shirt = Object.assign(first, { price1: 100, price2: 40 });
  trousers = Object.assign(second, { price1: 100 });
});

// Offers of the test before are removed before the editor opens, so that it can't read them. Each
// test then starts with one shirt on the bill, a total of 100 unless settings say otherwise.
beforeEach(async () => {
  removeAll('activity');
  stack = openSaleStack();
  editor = await stack.open();
  await ready(editor);
  await store.addDetailItem(shirt);
});

// The clock goes back first, so closing already happens at the real time. A test that never called
// later leaves moved undefined or already restored, and both are harmless.
afterEach(() => {
  moved?.mockRestore();
  stack.close();
});

// The event gives no promise to wait for, hence the polling. The offer brings 100 down to 90, and
// flag 0 brings it back to 100 after a second event.
test('an offer that is saved beside a sale holds for it, and no longer than it runs', async () => {
  const id = startActivity(TEN_OFF);
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  await vi.waitFor(() => expect(store.totalMoney).toBe(90));
  update('activity', id, { flag: 0 }, session());
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  await vi.waitFor(() => expect(store.totalMoney).toBe(100));
});

// No event is emitted here, as another till wouldn't send one to this device. The minute that
// passes is what makes the payment look again: 100 becomes 90 or 50, the page opens once, and the
// cashier is told of the change.
test.each([
  ['10 off', () => TEN_OFF, 90],
  ['half the price', () => halfPrice(shirt), 50],
])(
  'what another till has made of the offers holds from the payment on at the latest: %s',
  async (_offer, of, due) => {
    startActivity(of());
    later();
    await onBottomButtonClick(editor);
    expect([stack.opened.length, store.totalMoney]).toEqual([1, due]);
    expect(told()).toEqual([expect.stringContaining(`已从¥100.00变为¥${due}.00`)]);
  },
);

test('whoever takes up a suspended sale hears what it costs without an offer that has ended', async () => {
  const id = startActivity(TEN_OFF);
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  await vi.waitFor(() => expect(store.totalMoney).toBe(90));
  // Suspends the sale as it stands, leaves it, and loads it again by the id that the server gave.
  // The store is reset between, so that what is on the bill afterwards comes from the saved sale
  // and not from memory.
  const takeUp = async () => {
    const { val } = (await store.suspend()).data;
    stack.close();
    store.reset();
    stack = openSaleStack();
    editor = await stack.open({ type: 'pending', data: await PendingBillSvc.load(val) });
    await ready(editor);
    return told();
  };
  // The offer still runs, so the saved 90 is also the price of now and there is no news.
  expect(await takeUp()).toEqual([]);
  update('activity', id, { flag: 0 }, session());
  // What this round returns is ignored, because the comparison may end after the editor is ready;
  // the polling below asks again until the message about 90 and 100 is there.
  await takeUp();
  await vi.waitFor(() =>
    expect(told()).toEqual([expect.stringContaining('已从¥90.00变为¥100.00')]),
  );
});

// The sale is saved at 100 and changes to 200 in the middle of the comparison. That difference
// comes from the cashier's own trousers, so it must not be announced as a change of the offers.
test('who changes a suspended sale while it is compared with the offers hears no news of them', async () => {
  const { val } = (await store.suspend()).data;
  stack.close();
  store.reset();
  stack = openSaleStack();
  // Bound before the spy is set, so that the mock can go on to the real comparison with the right
  // this. The mock holds for one call; later ones run the real method anyway.
  const match = store.promotions.match.bind(store.promotions);
  const compare = vi.spyOn(store.promotions, 'match').mockImplementationOnce(async () => {
    await store.addDetailItem(trousers);
    return match();
  });
  editor = await stack.open({ type: 'pending', data: await PendingBillSvc.load(val) });
  await ready(editor);
  await vi.waitFor(() => expect(store.totalMoney).toBe(200));
  compare.mockRestore();
  expect(told()).toEqual([]);
});

// The same suspended sale is loaded twice, and only the kept draft tells of the second shirt. The
// total must be 200 the second time, not the 100 that was suspended, and the difference must stay
// unmentioned.
test('goods that came onto a suspended sale before it was left again are no news of the offers', async () => {
  const { val } = (await store.suspend()).data;
  const takeUp = async () => {
    stack.end();
    store.reset();
    stack = openSaleStack();
    editor = await stack.open({ type: 'pending', data: await PendingBillSvc.load(val) });
    await ready(editor);
  };
  await takeUp();
  await store.addDetailItem(shirt);
  await store.keepDraft();
  await takeUp();
  // Waits for the offers, since an empty list of messages would prove little if they were still
  // being read.
  await editor.hasOffers();
  expect([store.totalMoney, told()]).toEqual([200, []]);
});

// The reply is cut down to its benefits, as from a server that says nothing else about the offers.
// The payment still opens, at the undiscounted 100, and fullReductions isn't called to make up for
// what is missing.
test('a server that has no names for its offers is asked for them once', async () => {
  // Taken before the spy is set, otherwise the mock would call itself.
  const { calculateSale } = BillApiSvc;
  const silent = vi.spyOn(BillApiSvc, 'calculateSale').mockImplementation(async (form) => {
    const reply = await calculateSale(form);
    return { ...reply, data: { benefits: reply.data.benefits } };
  });
  startActivity(TEN_OFF);
  const read = vi.spyOn(ActivitySvc, 'fullReductions');
  later();
  await onBottomButtonClick(editor);
  expect([stack.opened.length, store.totalMoney, read.mock.calls.length]).toEqual([1, 100, 0]);
  silent.mockRestore();
});

// The bill goes from 97 to 80 if the new discount of 0.8 is accepted and stays at 97 if not.
// Either answer concerns the goods already there: the trousers that follow cost 80 in both cases,
// which makes 160 or 177.
test.each([
  ['重新取价', 80],
  ['保持原价', 97],
])(
  'a customer whose discount is changed beside his bill is asked about: %s',
  async (choice, due) => {
    const id = await addCustomer();
    await store.buyer.choose({ id, name: '' });
    expect(store.totalMoney).toBe(97);
    ask('vx-mdm-saveCustomer', { id, userName: `客人${count}`, discount: 0.8 });
    // The change is announced twice, with and without an origin, and must still lead to one
    // question. A second one would show up in the check for an empty list at the end.
    EventBus.emit(EventTypes.SYNC_CUSTOMER);
    EventBus.emit(EventTypes.SYNC_CUSTOMER, { from: 'edit' });
    expect(await answer(choice)).toContain('该客户的折扣或价格已变更');
    await vi.waitFor(() => expect(store.totalMoney).toBe(due));
    // The next piece gets what he gets now, and nobody is asked again.
    EventBus.emit(EventTypes.SYNC_CUSTOMER);
    await store.addDetailItem(trousers);
    expect([store.totalMoney, told()]).toEqual([due + 80, []]);
  },
);

// His own discount is set to 0 along with the new rank, so that the one of the level applies. The
// shirt then costs 100 times that discount, while the trousers stay at the agreed 50.
test('whoever rises a level by what he pays in beside his bill has its discount on it', async () => {
  const id = await addCustomer();
  // A level below 0.97 is needed, otherwise rising to it would bring him nothing and no question
  // would come.
  const [level] = vipLevels(session()).filter(({ discount }) => discount < 0.97);
  await store.buyer.choose({ id, name: '' });
  await store.addDetailItem(trousers);
  const line = store.detailItems.find(({ goodsItem }) => goodsItem.spuID === trousers.spuID);
  runInAction(() => line?.agreePrice(50));
  // The page isn't really opened. The test takes the parameters it would have got and calls its
  // completeHandler itself, after the record has changed, because the handler is what makes the
  // bill read the customer again.
  const push = vi.spyOn(navigationRef, 'push').mockReturnValue();
  rechargeCustomer(editor);
  const [, page] = push.mock.lastCall ?? [];
  update('sc_user_cust', id, { discount: 0, rank: level.custRank }, session());
  (page as { completeHandler: () => void }).completeHandler();
  expect(await answer('确定')).toContain('客户折扣有变化');
  // Nobody has let that off the agreed price.
  await vi.waitFor(() => expect(store.totalMoney).toBe(50 + 100 * level.discount));
});

// Both customers have 0.97. Naming the first one takes the shirt from 100 to 97 and leaves the
// trousers at the agreed 50, without a question; the second one has the same terms, so nothing
// moves.
test('what was agreed before the customer is named stays, and the rest gets his prices', async () => {
  const [id, next] = [await addCustomer(), await addCustomer()];
  const confirm = vi.fn(async () => true);
  await store.addDetailItem(trousers);
  // Sorted by number, because the test is about the prices and not about the order of the lines.
  const prices = () => store.detailItems.map(({ realPrice }) => realPrice).sort((a, b) => a - b);
  const line = store.detailItems.find(({ goodsItem }) => goodsItem.spuID === trousers.spuID);
  runInAction(() => line?.agreePrice(50));
  await store.buyer.choose({ id, name: '' }, confirm);
  expect([prices(), confirm.mock.calls.length]).toEqual([[50, 97], 0]);
  // Another one with the same terms changes nothing: nobody is asked.
  await store.buyer.choose({ id: next, name: '' }, confirm);
  expect([prices(), confirm.mock.calls.length]).toEqual([[50, 97], 0]);
});

// The lower of two prices wins. At 0.8 the shirt costs 80, less than his 97, and stays there; at
// 0.98 it would cost 98, so he gets 97. In the last row 80 also beats the 90 he paid last. The
// discount of the bill follows the price that came out: 0.8, 0.97 and 0.8.
test.each([
  ['less than his', 0.8, 80],
  ['more than his', 0.98, 97],
  ['less than he paid last', 0.8, 80, 90],
])('what was let off the whole bill holds for who is named then: it costs %s', async (...row) => {
  const [, rate, price, lastPrice] = row;
  await setParameters({ sales_use_lastsaleprice: lastPrice ? '1' : '0' });
  const id = await addCustomer();
  // The first two rows have no fourth value, so last prices stay switched off for them.
  if (lastPrice) {
    vi.spyOn(store.formerDeals, 'loadLastPrices').mockResolvedValue(() => lastPrice);
  }
  store.updateDiscount(rate);
  await store.buyer.choose({ id, name: '' }, async () => true);
  expect(store.detailItems.map(({ realPrice }) => realPrice)).toEqual([price]);
  expect(store.discount).toBe(price / 100);
  await setParameters({ sales_use_lastsaleprice: '0' });
});

// The 0.8 is taken off his list price of 40 and not off the former 100, and his own 0.97 isn't
// multiplied in: 40 × 0.8 is 32.
test('what is let off the whole bill comes off the prices of who is named then', async () => {
  await setParameters({ enable_multiple_stdprice: '1' });
  store.updateDiscount(0.8);
  await store.buyer.choose({ id: await addCustomer(), name: '', priceType: 2 }, async () => true);
  expect([store.totalMoney, store.discount]).toEqual([32, 0.8]);
  await setParameters({ enable_multiple_stdprice: '0' });
});

// Customers with discount 1 are used, so that a total shows nothing but the price type. One
// without a type keeps the 2 of the bill and pays 40; one with type 1 brings the bill to 100.
test('who is named on a wholesale bill pays wholesale prices, also for what comes then', async () => {
  await setParameters({ enable_multiple_stdprice: '1' });
  store.setPriceType(2);
  // Answers no, so a question would also keep the old prices; the check below makes sure that it
  // isn't even asked.
  const confirm = vi.fn(async () => false);
  await store.buyer.choose({ id: await addCustomer(1), name: '' }, confirm);
  expect([store.totalMoney, store.goodsPriceType]).toEqual([40, 2]);
  // One with a price type of his own has that.
  await store.buyer.choose({ id: await addCustomer(1), name: '', priceType: 1 }, async () => true);
  expect([store.totalMoney, store.goodsPriceType]).toEqual([100, 1]);
  expect(confirm).not.toHaveBeenCalled();
  await setParameters({ enable_multiple_stdprice: '0' });
});

// The bill first takes price type 2 from its customer, at 40. Neither of the two chosen next has a
// type, so the bill must return to type 1 and 100 rather than inherit his.
test('a wholesale customer’s prices don’t stay for who is chosen after a wrong name, however slowly that loads', async () => {
  await setParameters({ enable_multiple_stdprice: '1' });
  const [wrong, right] = [await addCustomer(1), await addCustomer(1)];
  await store.buyer.choose({ id: await addCustomer(1), name: '', priceType: 2 }, async () => true);
  expect(store.goodsPriceType).toBe(2);
  // Both are started without waiting, so the second choice is made while the first one is still
  // loading. Awaited one by one, they would not overlap.
  await Promise.all(
    [wrong, right].map((id) => store.buyer.choose({ id, name: '' }, async () => true)),
  );
  expect([store.totalMoney, store.goodsPriceType]).toEqual([100, 1]);
  await setParameters({ enable_multiple_stdprice: '0' });
});

// A refusal holds for the customer it was given for. The first one pays 100 anyway and raises no
// question; for the second the answer is no, the total stays 100, and choosing him again doesn't
// ask again. The third is a new question, and yes makes it 97.
test('who keeps the prices for one customer is asked again for the next one', async () => {
  const [id, next] = [await addCustomer(), await addCustomer()];
  const confirm = vi.fn(async () => false);
  await store.buyer.choose({ id: await addCustomer(1), name: '' }, confirm);
  await store.buyer.choose({ id, name: '' }, confirm);
  expect(store.totalMoney).toBe(100);
  // His card is scanned, too.
  await store.buyer.choose({ id, name: '' }, confirm);
  expect([store.totalMoney, confirm.mock.calls.length]).toEqual([100, 1]);
  confirm.mockResolvedValue(true);
  await store.buyer.choose({ id: next, name: '' }, confirm);
  expect([store.totalMoney, confirm.mock.calls.length]).toEqual([97, 2]);
  // What is typed now was agreed, be it the price of before.
  runInAction(() => store.detailItems[0].agreePrice(100));
  // The typed 100 equals the old list price but counts as agreed, so going back to a customer with
  // 0.97 neither changes it nor asks.
  await store.buyer.choose({ id, name: '' }, confirm);
  expect([store.totalMoney, confirm.mock.calls.length]).toEqual([100, 2]);
});

// Accepting the new prices reaches only what wasn't agreed: the shirt goes to 80, the trousers
// stay at 50, 130 together.
test('what was agreed with a customer stays when his discount is changed beside his bill', async () => {
  const id = await addCustomer();
  await store.buyer.choose({ id, name: '' });
  await store.addDetailItem(trousers);
  const line = store.detailItems.find(({ goodsItem }) => goodsItem.spuID === trousers.spuID);
  runInAction(() => line?.agreePrice(50));
  ask('vx-mdm-saveCustomer', { id, userName: `客人${count}`, discount: 0.8 });
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  await answer('重新取价');
  await vi.waitFor(() => expect(store.totalMoney).toBe(50 + 80));
});

// The customer himself doesn't change here, the price type he refers to does. With type 2 disabled
// his 40 no longer holds and the shirt costs 100 again.
test('a price that is stopped at another till while its customer pays is no longer his', async () => {
  await setParameters({ enable_multiple_stdprice: '1' });
  const typeId = DictType.priceType;
  const [wholesale] = records('sc_dict', { typeId, codeValue: 2, flag: 1 }, session());
  const id = await addCustomer();
  ask('vx-mdm-saveCustomer', { id, userName: `客人${count}`, discount: 1, priceType: 2 });
  await store.buyer.choose({ id, name: '', priceType: 2 });
  expect(store.totalMoney).toBe(40);
  ask('vx-config-disable-dict', { id: wholesale.id });
  later();
  // Not awaited yet, because the payment waits for an answer that is given in the next line;
  // awaiting it here would never end.
  const payment = onBottomButtonClick(editor);
  expect(await answer('重新取价')).toContain('该客户的折扣或价格已变更');
  await payment;
  expect(store.totalMoney).toBe(100);
  // The price type is shared by all tests, so it is enabled again on the server and then read anew
  // into the store of the device.
  ask('vx-config-enable-dict', { id: wholesale.id });
  await stores.priceTypeStore.getPriceItems();
  await setParameters({ enable_multiple_stdprice: '0' });
});

// As long as his terms can't be read, the bill stays at 100 and choosing him doesn't fail. Once
// the call works again and a minute has passed, the payment finds the difference, asks, and comes
// to 97.
test('a customer whose discount couldn’t be read has it from the payment on at the latest', async () => {
  const id = await addCustomer();
  const lost = new KZError(NetErrorType.UnknownError, '');
  const read = vi.spyOn(CustomerApiSvc, 'fetchScoreAndBalance').mockRejectedValue(lost);
  await store.buyer.choose({ id, name: '' });
  expect(store.totalMoney).toBe(100);
  read.mockRestore();
  later();
  const payment = onBottomButtonClick(editor);
  expect(await answer('重新取价')).toContain('该客户的折扣或价格已变更');
  await payment;
  expect(store.totalMoney).toBe(97);
});

// The chosen 0.5 beats both the old 0.97 and the new 0.8, so the total stays 50 and nothing is
// asked.
test('a discount that the cashier has chosen stays when that of the customer changes', async () => {
  const id = await addCustomer();
  await store.buyer.choose({ id, name: '' });
  store.updateDiscount(0.5);
  ask('vx-mdm-saveCustomer', { id, userName: `客人${count}`, discount: 0.8 });
  const read = vi.spyOn(store.buyer, 'renew');
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  // Waits for the very promise that the event has set off. Without it the check would run before
  // the customer was read and would pass whatever came of it.
  await read.mock.results[0].value;
  expect([store.discount, store.totalMoney, told()]).toEqual([0.5, 50, []]);
});

// The coupon is inserted after he was chosen, so the bill can't know it yet. Either the event or
// the minute that passes before the payment makes it read his coupons again.
test.each([
  ['here', () => EventBus.emit(EventTypes.COUPONS_TIMECARDS_REFRESH)],
  ['at another till', later],
])('a coupon that the customer gets beside his bill is offered on it: %s', async (_where, hear) => {
  const custId = await addCustomer();
  await store.buyer.choose({ id: custId, name: '' });
  expect(store.promotions.hasCoupons).toBe(false);
  const execDto = { execType: 5, execNum: 20 };
  insert('custCoupon', { custId, execDto, effectiveDate: '2020-01-01' }, session());
  hear();
  await onBottomButtonClick(editor);
  await vi.waitFor(() => expect(store.customer?.usableCoups).toHaveLength(1));
  expect(store.promotions.hasCoupons).toBe(true);
});

// The coupon is on the bill when it is marked as used. With no coupon left at all, the bill must
// still drop the one it holds, and its total goes back to 97.
test('the last coupon of a customer leaves his bill when he turns out to have none', async () => {
  const custId = await addCustomer();
  const execDto = { execType: 5, execNum: 20 };
  const coupon = { custId, execDto, effectiveDate: '2020-01-01' };
  const { id } = insert('custCoupon', coupon, session());
  await store.buyer.choose({ id: custId, name: '' });
  await store.promotions.readCoupons();
  // Puts the coupon on as a choice of the cashier would. The change is made inside an action
  // because the store is observed by MobX; calculate has to follow, since it works out what the
  // coupon takes off.
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups ?? [];
  });
  await store.promotions.calculate();
  update('custCoupon', id, { flag: COUPON_STATE.used }, session());
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  await vi.waitFor(() => expect(store.promotions.hasCoupons).toBe(false));
  later();
  await onBottomButtonClick(editor);
  expect([store.promotions.usedCoups, store.totalMoney]).toEqual([[], 97]);
});

// 100 × 0.97 less the coupon of 20 is 77. The payment finds the coupon used, goes back to 97,
// tells the cashier and opens its page, also if the server takes 2.1 seconds to answer.
test.each([
  ['quick', 0],
  ['slow', 2100],
])(
  'a coupon that its customer has used at another till pays nothing here: %s',
  async (_line, ms) => {
    const custId = await addCustomer();
    const execDto = { execType: 5, execNum: 20 };
    const coupon = { custId, execDto, effectiveDate: '2020-01-01' };
    const { id } = insert('custCoupon', coupon, session());
    await store.buyer.choose({ id: custId, name: '' });
    await store.promotions.readCoupons();
    runInAction(() => {
      store.promotions.usedCoups = store.customer?.usableCoups ?? [];
    });
    await store.promotions.calculate();
    expect(store.totalMoney).toBe(77);
    update('custCoupon', id, { flag: COUPON_STATE.used }, session());
    // No event tells of the used coupon, so the time that passes is the one reason for the payment
    // to look again.
    later();
    const { calculateSale } = BillApiSvc;
    // Delays one calculation and then passes it to the real function, so the answer is late but
    // right.
    vi.spyOn(BillApiSvc, 'calculateSale').mockImplementationOnce(async (form) => {
      await new Promise((resolve) => setTimeout(resolve, ms));
      return calculateSale(form);
    });
    await onBottomButtonClick(editor);
    expect([stack.opened.length, store.totalMoney]).toEqual([1, 97]);
    expect(told()).toEqual([expect.stringContaining('已从¥77.00变为¥97.00')]);
  },
);

// A coupon isn't saved with a suspended sale: the bill of 77 is put aside at 97, and taking it up
// at 97 is no news. It leaves the bill only once the save has succeeded, which the first, failing
// attempt checks.
test('a sale that is put aside with a coupon costs what it does without, also when it is taken up', async () => {
  const custId = await addCustomer();
  const execDto = { execType: 5, execNum: 20 };
  insert('custCoupon', { custId, execDto, effectiveDate: '2020-01-01' }, session());
  await store.buyer.choose({ id: custId, name: '' });
  await store.promotions.readCoupons();
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups ?? [];
  });
  await store.promotions.calculate();
  expect(store.totalMoney).toBe(77);
  const noAnswer = new KZError(NetErrorType.TimeOut, '请求超时');
  const save = vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(noAnswer);
  await suspendBill(editor);
  await answer('挂单');
  // The button starts the commit without handing its promise to the test, so the end of the failed
  // save is read from the spy. After it the bill still has its coupon and costs 77.
  await vi.waitFor(() => expect(save.mock.settledResults[0]?.type).toBe('rejected'));
  expect([store.promotions.usedCoups.length, store.totalMoney]).toEqual([1, 77]);
  await suspendBill(editor);
  await answer('挂单');
  // The customer is gone once the bill has been cleared, which shows that the second attempt got
  // through.
  await vi.waitFor(() => expect(store.customer).toBeNull());
  const [{ id, totalMoney }] = await PendingBillSvc.list(BillType.SALE, '', custId);
  expect(totalMoney).toBe(97);
  stack.close();
  stack = openSaleStack();
  await ready(await stack.open({ type: 'pending', data: await PendingBillSvc.load(id) }));
  await store.promotions.calculate();
  expect([store.totalMoney, told()]).toEqual([97, []]);
});

// The server has saved the sale and used the coupon, but the device sees a timeout. Anything that
// reads the offers afterwards finds the coupon used; it was used by this very sale, so it has to
// stay and the total remains 77.
test('a coupon that a sale has used up, though nobody heard of it, stays on the sale', async () => {
  const custId = await addCustomer();
  const execDto = { execType: 5, execNum: 20 };
  // He has another one left.
  for (const _ of [1, 2]) {
    insert('custCoupon', { custId, execDto, effectiveDate: '2020-01-01' }, session());
  }
  await store.buyer.choose({ id: custId, name: '' });
  await store.promotions.readCoupons();
  runInAction(() => {
    store.promotions.usedCoups = store.customer?.usableCoups?.slice(0, 1) ?? [];
  });
  await store.promotions.calculate();
  const { totalMoney } = store;
  store.setPayAccounts();
  const { saveSaleBill } = BillApiSvc;
  // Really saves before it throws. A plain rejection would leave the coupon unused on the server
  // and test something else.
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockImplementationOnce(async (form) => {
    await saveSaleBill(form);
    throw new KZError(NetErrorType.TimeOut, '请求超时');
  });
  await expect(store.save()).rejects.toThrow('请求超时');
  // From here each way of hearing about offers and customers is gone through in turn. Rejections
  // of the last two are swallowed, because the test asks what is left on the bill and not whether
  // they succeed.
  EventBus.emit(EventTypes.SYNC_CUSTOMER);
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  later();
  await editor.hasOffers();
  await store.promotions.match();
  await store.promotions.settle().catch(() => undefined);
  // As after a restart, when nothing is known from before.
  await store.promotions.hearNews().catch(() => undefined);
  expect([totalMoney, store.promotions.usedCoups.length, store.totalMoney]).toEqual([77, 1, 77]);
});

// The savings must match before and after the server's answer, so that the figure doesn't jump:
// 100 at 0.8 saves 20, two shirts at 0.8 cost 160 and save 40.
test('what a sale saves is told with what it costs, before the server has worked it out', async () => {
  const told = () => [store.totalMoney, store.promotions.savings];
  store.updateDiscount(0.8);
  expect(told()).toEqual([80, 20]);
  await store.promotions.calculate();
  expect(told()).toEqual([80, 20]);
  await store.addDetailItem(shirt);
  expect(told()).toEqual([160, 40]);
  await store.promotions.calculate();
  expect(told()).toEqual([160, 40]);
});

// First the calculation for 0.9 fails, and going back to 0.8 must show the 20 known for it. Then a
// calculation for 0.9 fails only after a newer one for 0.8 has succeeded, and must not wipe out
// that result.
test('a lost answer makes nothing of what a sale saves, nor does that about an older state of it', async () => {
  const { promotions } = store;
  const lost = new KZError(NetErrorType.TimeOut, '请求超时');
  store.updateDiscount(0.8);
  await promotions.calculate();
  const calculate = vi.spyOn(BillApiSvc, 'calculateSale').mockRejectedValue(lost);
  store.updateDiscount(0.9);
  await expect(promotions.calculate()).rejects.toThrow();
  store.updateDiscount(0.8);
  expect(promotions.savings).toBe(20);

  // Filled in as soon as the promise is made, since its executor runs at once; the test decides
  // with it when the older request fails.
  let lose = (_error: Error) => {};
  const never = new Promise<never>((_, reject) => {
    lose = reject;
  });
  calculate.mockReturnValue(never);
  store.updateDiscount(0.9);
  const older = promotions.calculate();
  // The older request keeps its open promise, while the next calculation reaches the real function
  // again.
  calculate.mockRestore();
  store.updateDiscount(0.8);
  await promotions.calculate();
  lose(lost);
  await expect(older).rejects.toThrow();
  expect(promotions.calculated).toMatchObject({ benefits: { total: 20 } });
});

// The calculation is blocked only after the offer has arrived, so the bill already stands at 90.
// The payment has to give up waiting by itself and open with that total.
test('a line that answers nothing keeps nobody from paying, also with an offer on the bill', async () => {
  startActivity(TEN_OFF);
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  await vi.waitFor(() => expect(store.totalMoney).toBe(90));
  const calculate = vi.spyOn(BillApiSvc, 'calculateSale');
  // Registered before the spy is made to hang, so that a failing test doesn't leave the next ones
  // waiting for an answer.
  onTestFinished(() => calculate.mockRestore());
  calculate.mockReturnValue(new Promise(() => {}));
  await onBottomButtonClick(editor);
  expect([stack.opened.length, store.totalMoney]).toEqual([1, 90]);
});

// One shirt at 100 reaches the first step and gets 10 off; two at 200 pass 150 and get 30 off,
// which makes 170. The server's savings of 30 arrive while the device still holds the old 10, and
// adding the two would show 40.
test('what an offer takes off more by now is saved once, also where the offers answer late', async () => {
  const steps = {
    execType: 22,
    execOther: [1, 150].map((num) => ({ num, value: num === 1 ? 10 : 30 })),
  };
  startActivity({ ...TEN_OFF, execVal: steps });
  EventBus.emit(EventTypes.FR_SAVE_SUCCESS);
  await vi.waitFor(() => expect(store.totalMoney).toBe(90));
  const shown: number[] = [];
  // Records each value that the savings take, so a wrong one in between is found as well. What
  // autorun returns stops it when the test ends.
  onTestFinished(autorun(() => shown.push(store.promotions.savings)));
  const { match } = ActivitySvc;
  let answerNow = () => {};
  const late = new Promise<void>((resolve) => {
    answerNow = resolve;
  });
  vi.spyOn(ActivitySvc, 'match').mockImplementation((form) => late.then(() => match(form)));
  await store.addDetailItem(shirt);
  // Not awaited, because its answer is held back until answerNow; the calculation is meant to
  // finish first.
  store.promotions.match();
  await store.promotions.calculate();
  answerNow();
  await vi.waitFor(() => expect(store.totalMoney).toBe(170));
  await store.promotions.calculate();
  expect([shown.at(-1), Math.max(...shown)]).toEqual([30, 30]);
});

// At 0.8 a list price of 100 saves 20, and one of 150 saves 30 at a total of 120. The dearer copy
// is handed out for one fetch, the one that the event causes.
test('what a sale saves follows a list price that is changed beside it', async () => {
  store.updateDiscount(0.8);
  const saved = () => store.promotions.calculated?.benefits?.total;
  await vi.waitFor(() => expect(saved()).toBe(20), 3000);
  const dearer = GoodsItem.copy(shirt, { price1: 150 });
  vi.spyOn(GoodsSvc, 'fetchSPUGoodsItemWithID').mockResolvedValueOnce(dearer);
  EventBus.emit(EventTypes.SYNC_GOODS, { spuIds: [shirt.spuID] });
  await vi.waitFor(() => expect(saved()).toBe(30), 3000);
  expect(store.totalMoney).toBe(120);
});

/**
 * The row's new list price, whether it is that of one size, the price typed on the line before,
 * and the editor to run with. Without typed, the line follows the list.
 */
interface Changed {
  listed: number;
  isOfSize?: boolean;
  typed?: number;
  Editor?: typeof SaleEditorSession;
}

/** Another till gives goods other prices, those of the style or of this one size, and this device hears of it. */
async function price({ spuID, colorID, sizeID }: GoodsItem, values: object, isOfSize = false) {
  const sku = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
  // The flag says whether sizes have prices of their own. Given as 0, it makes the style's prices
  // count again after a round with one size; given as 1, the style's own prices are left as they
  // are.
  update(
    'dres_style',
    spuID,
    { priceBySku: isOfSize ? 1 : 0, ...(!isOfSize && values) },
    session(),
  );
  if (isOfSize) {
    // The size may have a record from an earlier round, which is updated then, since a second one
    // would leave two prices for the same size.
    const [known] = records('dres_shop_sku', sku, session());
    if (known) update('dres_shop_sku', known.id, { ...values, flag: 1 }, session());
    else insert('dres_shop_sku', { ...sku, ...values }, session());
  }
  // Both tables are needed, as the flag is in one and the price of the size in the other.
  await DbSyncCore.syncDataWithTypes(['dres_style', 'dres_shop_sku']);
}

/**
 * With a list price of 60, the customer pays 60 × 0.97 = 58.2, the discount of 0.9 gives 54, the
 * second price type costs 30, and the offer halves 60 to 30. A typed 90 stays through all four.
 */
const followed = { customer: 58.2, discount: 54, priceType: 30, offer: 30 };
const kept = { customer: 90, discount: 90, priceType: 90, offer: 90 };

test.each<[string, Changed, typeof kept]>([
  ['cheaper', { listed: 60 }, followed],
  ['cheaper, in the second form', { listed: 60, Editor: SaleEditorSessionV2 }, followed],
  ['cheaper in one size', { listed: 60, isOfSize: true }, followed],
  ['dearer', { listed: 200 }, { customer: 194, discount: 180, priceType: 30, offer: 100 }],
  ['cheaper than what somebody has typed', { listed: 60, typed: 90 }, kept],
])(
  'what nobody has typed follows a list price that changes beside the sale: %s',
  async (_reason, { listed, isOfSize, typed, Editor = SaleEditorSession }, dues) => {
    // The editor from beforeEach is closed first, so that the one of the row is alone with the
    // store.
    stack.close();
    stack = openSaleStack(Editor);
    await ready(await stack.open());
    await setParameters({ enable_multiple_stdprice: '1' });
    // Registered before any price is changed, so the records and the setting are put back also
    // when a step fails.
    onTestFinished(async () => {
      await price(shirt, { stdprice1: 100, stdprice2: 40 });
      await setParameters({ enable_multiple_stdprice: '0' });
    });
    const customer = { id: await addCustomer(), name: '' };
    // Each of these works out the price again in its own way, on a fresh bill. The offer has to
    // stay last: its activity isn't removed before the next test, and would hold for steps after
    // it.
    const steps: Record<keyof typeof kept, () => unknown> = {
      customer: () => store.buyer.choose(customer),
      discount: () => store.updateDiscount(0.9),
      priceType: () => store.setPriceType(2),
      async offer() {
        startActivity(halfPrice(shirt));
        await store.promotions.load('timeLimit');
      },
    };
    const found: Record<string, number> = {};
    for (const [step, run] of Object.entries(steps)) {
      store.reset();
      store.setDefaultDiscount();
      // The step before has left the changed price in the records, so each round goes back to 100
      // and 40 before it adds the shirt.
      await price(shirt, { stdprice1: 100, stdprice2: 40 });
      // The copy drops what it may know of prices by size, so the line starts from the style's
      // price and has to learn the new one from the sync.
      await store.addDetailItem(GoodsItem.copy(shirt, { priceBySku: false, skuItem: undefined }));
      const [line] = store.detailItems;
      if (typed) runInAction(() => line.costLike({ realPrice: typed, isTyped: true }));
      await price(shirt, { stdprice1: listed, stdprice2: 30 }, isOfSize);
      // Waits until the device knows the new list price; only then does the total show whether the
      // line followed it or kept what was typed.
      await vi.waitFor(() => expect(store.getPrice(line.goodsItem)).toBe(listed));
      expect(store.totalMoney).toBe(typed ?? listed);
      expect(told().join()).toContain(typed ? '' : `¥100.00 → ¥${listed}.00`);
      await run();
      found[step] = store.totalMoney;
    }
    expect(found).toEqual(dues);
  },
);

// The first change comes with a shirt on the bill, which stays at 100. The next two come after a
// reset, before any goods: the shirt then costs 100 under the plain settings, and 40 × 0.8 = 32
// under the second price with the unified discount.
test('a sale that waits for its first piece follows the shop’s settings, one that has begun doesn’t', async () => {
  const settings = (sales_discount_mode: string, default_stdprice: string) =>
    setParameters({
      sales_discount_mode,
      default_stdprice,
      unified_sales_discount: '0.8',
      enable_multiple_stdprice: '1',
    });
  await settings('3', '2');
  expect(store.detailItems[0].realPrice).toBe(100);
  store.reset();
  store.setDefaultDiscount();
  await settings('0', '1');
  await store.addDetailItem(shirt);
  expect(store.totalMoney).toBe(100);
  store.reset();
  store.setDefaultDiscount();
  await settings('3', '2');
  await store.addDetailItem(shirt);
  expect(store.totalMoney).toBe(32);
  await setParameters({ sales_discount_mode: '0', enable_multiple_stdprice: '0' });
});

// The settings that count are those at the first piece, not those when he was chosen. Changing to
// mode 3 gives the unified 0.98, so 98; changing to mode 0 gives his own 0.97, so 97.
test.each([
  ['0', '3', 98],
  ['3', '0', 97],
])(
  'who was chosen before any goods pays what the settings say by the first piece: %s, then %s',
  async (before, now, due) => {
    // Who buys without a name pays the same either way, and nobody more with one.
    const settings = (sales_discount_mode: string) =>
      setParameters({
        sales_discount_mode,
        unified_sales_discount: '0.98',
        discount_for_guest: '0.98',
      });
    onTestFinished(async () => {
      await setParameters({ sales_discount_mode: '0', discount_for_guest: '1' });
    });
    await settings(before);
    store.reset();
    store.setDefaultDiscount();
    await store.buyer.choose({ id: await addCustomer(), name: '' });
    // Has to lie between choosing him and adding the shirt; in any other order the test would not
    // tell the two moments apart.
    await settings(now);
    await store.addDetailItem(shirt);
    expect(store.totalMoney).toBe(due);
  },
);
