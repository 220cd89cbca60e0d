/*
 * Runs a sale bill past midnight under a faked clock and checks on which day it is booked. One
 * store serves all the tests; before each it is reset on the evening of 2026-12-22 and a new
 * watcher is put on it. The tests then move the clock, put goods on the bill or load a draft, and
 * read `store.date`. Where a bill already has goods, `isDateMeant` asks the user instead, and the
 * mocked alert presses the button under test.
 */
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insert } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { accountApi } from '../../finance/accountApi';
import { NetErrorType } from '../../net/NetErrorType';
import { PendingBillSvc } from '../pending/PendingBillSvc';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { setDate } from '../sale/screen/changeBusinessDate';
import { openTestShop } from '../testShop';
import { BillApiSvc } from './BillApiSvc';
import { watchNewDay } from './watchNewDay';

let store: SaleEditorStore;
let shirt: GoodsItem;
let stop: () => void;
/**
 * By default the mocked alert shows nothing and presses no button, so a test that expects a
 * question has to queue its answer first.
 */
const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();

beforeAll(async () => {
  store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 20 });
  // Goods marked `special` are passed over. The cast holds only while the first 20 goods include
  // one without that mark.
  shirt = goods.find(({ special }) => !special) as GoodsItem;
});

const readOffers = () => store.promotions.load('timeLimit');
/**
 * The watcher and the answers to the dialog change the date through this same function.
 */
const changeDate = (date: string) => setDate({ store, readOffers }, date);

beforeEach(() => {
  // Only the date and intervals are faked. `setTimeout` stays real, so asynchronous work that
  // waits on it still ends by itself.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  // The clock has to be faked and set before the watcher starts: its interval must belong to the
  // fake timers, or `advanceTimersByTime` couldn't fire it.
  vi.setSystemTime('2026-12-22T21:00:00');
  store.reset();
  stop = watchNewDay(store, changeDate);
});

afterEach(() => {
  // The interval was made by the fake clock, so it is cleared before the real timers come back.
  // This also ends the reaction, which would otherwise go on following the shared store in the
  // next test.
  stop();
  vi.useRealTimers();
});

test('a till that stays on overnight books the next bill on the new day', async () => {
  await store.addDetailItem(shirt);
  vi.setSystemTime('2026-12-23T00:10:00');
  // Setting the system time fires no timer. Moving on by 60 seconds lets the watcher look once; it
  // finds goods on the bill and leaves the date at 2026-12-22.
  vi.advanceTimersByTime(60_000);
  expect(store.date).toBe('2026-12-22');
  store.deleteSPUItem(shirt.spuID);
  vi.advanceTimersByTime(60_000);
  expect(store.date).toBe('2026-12-23');

  // That bill isn't finished before the day after; another one was dated by hand.
  const draftNotes = { discount: 1, proposedDate: '2026-12-23' };
  // `main` is taken while the bill is dated 2026-12-23, the same day as `proposedDate` in the
  // notes. Such a date counts as proposed, so it moves on to the 24th. With `proDate` 2026-12-20
  // the two differ, which counts as chosen by hand, and the date stays.
  const { main } = store.formData();
  vi.setSystemTime('2026-12-24T09:00:00');
  await store.loadDraft({ main, draftNotes });
  expect(store.date).toBe('2026-12-24');
  await store.loadDraft({ main: { ...main, proDate: '2026-12-20' }, draftNotes });
  expect(store.date).toBe('2026-12-20');
});

test('what was put aside on the first bill of a morning is finished on the day on which it is taken up', async () => {
  vi.setSystemTime('2026-12-23T08:00:00');
  await store.addDetailItem(shirt);
  expect(store.date).toBe('2026-12-23');
  const { data } = await store.suspend();
  vi.setSystemTime('2026-12-24T09:00:00');
  store.reset();
  // The bill was put aside on the 23rd with the date that was proposed then, so taking it up on
  // the 24th moves it to that day.
  await store.loadEditor(await PendingBillSvc.load(data.val), 'pending');
  expect(store.date).toBe('2026-12-24');
});

test('goods that come first thing in the morning find the new day, unless another was chosen', async () => {
  // A phone in a pocket has run no timer.
  vi.setSystemTime('2026-12-23T08:00:00');
  // No interval has fired here. The date moves because `hasContent` turns true, which sets off the
  // watcher's reaction.
  await store.addDetailItem(shirt);
  expect(store.date).toBe('2026-12-23');
  store.reset();
  runInAction(() => {
    // Now the date differs from `proposedDate`, and the same reaction leaves it alone when the
    // goods come.
    store.date = '2026-12-20';
  });
  vi.setSystemTime('2026-12-24T08:00:00');
  await store.addDetailItem(shirt);
  expect(store.date).toBe('2026-12-20');
});

test.each([
  ['取消', false, '2026-12-22'],
  ['改为今天', true, '2026-12-23'],
  ['继续', true, '2026-12-22'],
])('what was begun in the evening asks in the morning, once: %s', async (text, goesOn, date) => {
  await store.addDetailItem(shirt);
  runInAction(() => {
    // A price set by hand shows whether a change of the date leaves it as it is: the sum must be 1
    // after each answer.
    store.detailItems[0].realPrice = 1;
  });
  vi.setSystemTime('2026-12-23T08:00:00');
  const ask = () => isDateMeant(store, store.date, () => changeDate('2026-12-23'));
  // This answer serves one alert only. The second `ask` below has no button pressed for it, so it
  // has to come back true without a question.
  alert.mockImplementationOnce((_title, message, buttons) => {
    expect(message).toBe('营业日期2026-12-22与当前日期2026-12-23不一致，是否继续？');
    buttons?.find((button) => button.text === text)?.onPress?.();
  });
  // The elements are evaluated from left to right, so the date and the sum are read after the
  // question has been answered.
  expect([await ask(), store.date, store.salesMoney]).toEqual([goesOn, date, 1]);
  if (goesOn) expect(await ask()).toBe(true);
});

test.each([
  ['which have opened already', undefined, []],
  ['whose cash may be counted already', 0, ['现金如已点过，请更正账户的期初余额。']],
])(
  'whoever enters what happened before the first day of the books hears that it counts beside them, %s',
  async (_books, openingMoney, more) => {
    const [account] = stores.accountsStore.availableAccounts;
    // The books open on 2026-12-20. An `openingMoney` of 0 brings the further line about cash, an
    // undefined one doesn't.
    const opened = { ...account, createdDate: '2026-12-20 09:00:00', openingMoney };
    vi.spyOn(accountApi, 'getAccountsList').mockResolvedValueOnce({ data: { rows: [opened] } });
    await stores.accountsStore.refresh();
    const messageOf = async (date: string) => {
      alert.mockImplementationOnce((_title, _message, buttons) => buttons?.at(-1)?.onPress?.());
      await isDateMeant({}, date, () => undefined);
      // The first line of the message is about the date not being today's and is cut off; what
      // remains is about the opening of the books.
      return String(alert.mock.lastCall?.[1]).split('\n').slice(1);
    };
    // The opening day itself brings no warning; the day before it does.
    expect(await messageOf('2026-12-20')).toEqual([]);
    expect(await messageOf('2026-12-19')).toEqual([
      '这一天早于开账日2026-12-20：单上的货和钱会在期初之外再算一次。',
      ...more,
    ]);
    await stores.accountsStore.refresh();
  },
);

test('a day that the server refuses is asked about again', async () => {
  vi.setSystemTime('2026-12-24T21:00:00');
  await store.addDetailItem(shirt);
  vi.setSystemTime('2026-12-25T08:00:00');
  const press = (text: string) =>
    alert.mockImplementationOnce((_title, _message, buttons) =>
      buttons?.find((button) => button.text === text)?.onPress?.(),
    );
  const ask = () => isDateMeant(store, store.date, () => changeDate('2026-12-25'));
  press('继续');
  // The user goes on with the old date. Without the refusal that follows, this answer would stand
  // and the next `ask` would put no question.
  await ask();
  const refusal = Object.assign(new Error('您的岗位不能修改业务日期'), {
    type: NetErrorType.BusinessError,
  });
  vi.spyOn(BillApiSvc, 'saveSaleBill').mockRejectedValueOnce(refusal);
  await expect(store.save()).rejects.toThrow('业务日期');
  press('改为今天');
  expect([await ask(), store.date]).toEqual([true, '2026-12-25']);
});

test('a sale of yesterday that is gone on with can have the offers of today', async () => {
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
  const spuList = [{ spuId: shirt.spuID, execVal: { execType: 1, execNum: 5 } }];
  // The offer holds on 2026-12-22 only and halves the price of the shirt, as the check of
  // `realPrice` below shows.
  const dates = { startDate: '2026-12-22 00:00:00', endDate: '2026-12-22 23:59:59' };
  const discount = { shopIds: '-1', ...dates, spuRange: 3, spuList, actType: 9 };
  insert('activity', discount, session);
  await store.promotions.load('timeLimit');
  await store.addDetailItem(shirt);
  const [{ price, realPrice }] = store.detailItems;
  expect(realPrice).toBe(price / 2);
  await store.cacheFormData();
  const { formCacheData } = await store.loadCacheData();
  vi.setSystemTime('2026-12-23T08:00:00');
  store.reset();
  // The offers are loaded again after the clock has moved and before the draft comes back, so that
  // its line is compared with those of the 23rd.
  await store.promotions.load('timeLimit');
  await store.loadDraft(formCacheData as never);
  // The draft still carries the halved price. Renewing the outdated lines brings `realPrice` back
  // to the full `price`.
  store.prices.renewLines(await store.prices.findOutdated());
  expect(store.detailItems).toMatchObject([{ price, realPrice: price }]);
});
