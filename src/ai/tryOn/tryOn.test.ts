/*
 * Checks sharing and trying on, from the app's stores down to the records of a test shop that is
 * opened again before each test. Some tests change records and then read them back through the
 * stores; others replace NetClient.post, to decide the order of the answers or to look at what is
 * sent. The last ones run small helpers over tables of cases.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { saveParam } from '../../../server/core/params';
import { insert, records, update } from '../../../server/core/records/record';
import { ask, openTestShop, removeAll } from '../../bill/testShop';
import { DbSvc } from '../../db/DbSvc';
import type { ServerResponse } from '../../net/NetClient';
import { NetClient } from '../../net/NetClient';
import { AiTryOnApi, type RecordCard } from './AiTryOnApi';
import { AiTryOnRecordStore } from './AiTryOnRecordStore';
import { AiTryOnSelectStore } from './AiTryOnSelectStore';
import {
  daysBetween,
  formatCost,
  formatMd,
  shareImage,
  shiftYearMonth,
  thisMonth,
} from './aiTryOnUtils';
import { cardsWith } from './cardsWith';
import { shareableStyle } from './shareableStyle';
import { TryOnShareStore } from './TryOnShareStore';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

beforeEach(async () => {
  await openTestShop();
});

async function openSelection() {
  const store = new AiTryOnSelectStore();
  await store.reload();
  return store;
}

test('only goods with a picture are offered, at most ten are shared, and customers get them', async () => {
  const store = await openSelection();
  expect(store.dataSource.every(({ docId, flag }) => docId && flag === 1)).toBe(true);
  const sharing = new TryOnShareStore();
  await expect(sharing.cardOf([], 10, 3)).rejects.toThrow('NO_SELECTION');
  // Eleven goods are toggled, one more than fits: ten stay ticked, and dataSource[10], the one
  // left out, finds the selection full.
  for (const goods of store.dataSource.slice(0, 11)) store.toggle(goods);
  expect(store.ticked.size).toBe(10);
  expect(store.isFullFor(store.dataSource[10])).toBe(true);

  // The credits have to be there before loadBalance, so that `enough` counts them. It is then the
  // highest total that is accepted, and one more is refused.
  insert('tryOnCredit', { num: 10, order: 'test' }, SESSION);
  const goods = store.ticked.rows;
  await sharing.loadBalance();
  const enough = sharing.balance as number;
  await expect(sharing.cardOf(goods, enough + 1, 3)).rejects.toThrow('点数不足');
  // A total of 2 is less than the 3 for one customer. The message has to differ from the one about
  // missing credits.
  await expect(sharing.cardOf(goods, 2, 3)).rejects.toThrow('次数');
  // cardOf reads showsPrice when it is called, so this comes first; false arrives in the record as
  // 0.
  sharing.setShowsPrice(false);
  const card = await sharing.cardOf(goods, enough, 3);
  const [share] = records('tryOnShare', {}, SESSION).slice(-1);
  expect(card).toMatchObject({
    title: '为您挑了10款，看看上身效果',
    thumbImageUrl: shareImage(goods[0]),
    path: `/ai_fitting/pages/fitting_room/index?shareId=${share.shareId}`,
  });
  expect(share).toMatchObject({ showPriceFlag: 0, maxFittingCount: enough });
});

test('bought is what a customer takes after trying it on, until he brings it back', async () => {
  // Without earlier tries the counts below start from 0.
  removeAll('tryOn');
  const [customer] = records('sc_user_cust', { flag: 1 }, SESSION);
  const [sku] = records('dres_style_detail', {}, SESSION);
  const { tenantSpuId, colorId, sizeId } = sku;
  const [{ id: accountId }] = records('account', { shopId: 11, name: '现金' }, SESSION);
  // Sells pieces of one colour and size at 10 each, paid in full from the cash account. A negative
  // number brings them back: -2 makes -20 of money. The random part of hashKey keeps two sales
  // from having the same key.
  const sell = (num: number) => {
    const money = 10 * num;
    const main = { compId: customer.id, totalMoney: money, totalNum: num };
    ask('vx-rofa-saveBill', {
      isPend: 0,
      fin: { balance: 0 },
      main: { ...main, hashKey: `sale ${Math.random()}`, shopId: 11 },
      details: [{ tenantSpuId, colorId, sizeId, num, price: 10, realPrice: 10, money }],
      payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
    });
  };
  const store = new AiTryOnRecordStore();
  // Loads again and gives the same fact at three levels: the row of the style, the customer's
  // count and the total of the store.
  const outcome = async () => {
    await store.load();
    const own = store.rows.find(({ custId }) => custId === customer.id) as RecordCard;
    const row = own.spuRows.find((one) => one.tenantSpuId === tenantSpuId);
    return [row?.purchasedFlag, own.purchasedSpuNum, store.stat.purchasedCount];
  };
  // The steps lie a second apart: a sale now, the try a second later, the next sale a second after
  // that. The order in time decides what counts as bought.
  const before = new Date(Date.now() + 1000);
  // Only Date is faked; real timers go on, so that awaited work isn't held up.
  vi.useFakeTimers({ toFake: ['Date'] });
  sell(1);
  vi.setSystemTime(before);
  insert('tryOn', { custId: customer.id, tenantSpuId, shareId: 'one' }, SESSION);
  // The piece sold before the try doesn't count.
  expect(await outcome()).toEqual([false, 0, 0]);
  vi.setSystemTime(before.getTime() + 1000);
  sell(2);
  expect(await outcome()).toEqual([true, 1, 1]);
  // Of 3 pieces sold 2 come back. The customer still has one, but that is from before the try, so
  // nothing is left that counts.
  sell(-2);
  expect(await outcome()).toEqual([false, 0, 0]);
  vi.useRealTimers();
});

test('what was tried on costs what the shop asks for it', async () => {
  const [style] = records('dres_style', { flag: 1 }, SESSION);
  const [customer] = records('sc_user_cust', { flag: 1 }, SESSION);
  // The two prices differ, so that the result shows which one was taken: with '2' as the default
  // it is 88, not 100.
  update('dres_style', style.id, { stdprice1: 100, stdprice2: 88, special: 0 }, SESSION);
  saveParam('shop', 11, 'enable_multiple_stdprice', '1', SESSION);
  saveParam('shop', 11, 'default_stdprice', '2', SESSION);
  insert('tryOn', { custId: customer.id, tenantSpuId: style.id, shareId: 'one' }, SESSION);
  const store = new AiTryOnRecordStore();
  await store.load();
  const rows = store.rows.flatMap(({ spuRows }) => spuRows);
  expect(rows.find(({ tenantSpuId }) => tenantSpuId === style.id)?.salePrice).toBe(88);
});

test('of months that are tapped quickly the last one stands, whichever answer comes last', async () => {
  const store = new AiTryOnRecordStore();
  // Keeps the resolver of each request in the order of the calls, so that the second can be
  // answered before the first. Both must be there when answers[1] is called, so load has to reach
  // post without waiting for anything before it.
  const answers: ((answer: ServerResponse) => void)[] = [];
  const post = vi
    .spyOn(NetClient, 'post')
    .mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  store.prevMonth();
  const first = store.load();
  store.prevMonth();
  const second = store.load();
  const wanted = shiftYearMonth(thisMonth(), -2);
  answers[1]({ data: { stat: { shareCount: 2 }, yearMonth: wanted } });
  await second;
  // The late answer is for the month after the wanted one; it must change neither the month nor
  // the count of 2.
  answers[0]({ data: { stat: { shareCount: 1 }, yearMonth: shiftYearMonth(wanted, 1) } });
  await first;
  expect([store.yearMonth, store.stat.shareCount, store.loading]).toEqual([wanted, 2, false]);
  // A failed load rejects for its caller and also leaves its mark in the store: a failure, no rows
  // and no loading.
  post.mockRejectedValueOnce(new Error('offline'));
  await expect(store.load()).rejects.toThrow('offline');
  expect([Boolean(store.failure), store.rows, store.loading]).toEqual([true, [], false]);
  post.mockRestore();
});

test('goods opened right after the start can be shared as soon as the device’s file is open', async () => {
  const [{ tenantSpuId }] = (await openSelection()).dataSource;
  // Closing the database brings back the state right after the start, in which shareableStyle has
  // to wait for ready() before it can query.
  const database = DbSvc.getInstance() as unknown as { close(): Promise<void> };
  await database.close();
  expect(await shareableStyle(tenantSpuId)).toMatchObject({ id: tenantSpuId });
});

test('without a month the records are those of this one', () => {
  const { yearMonth, rows } = ask('vx-rofa-aiTryOn-recordList', {});
  expect([yearMonth, rows.length > 0]).toEqual([thisMonth(), true]);
});

test('the records ask only for what is given', () => {
  const post = vi.spyOn(NetClient, 'post').mockResolvedValue({ data: {} });
  const apiKey = 'vx-rofa-aiTryOn-recordList';
  // A function, so that it reads the latest request each time and not the first one.
  const sent = () => post.mock.lastCall?.[1];
  // Empty strings are left out of the request, but hasPic: 0 below must stay: 0 is an answer, not
  // a gap.
  AiTryOnApi.fetchRecordList({ yearMonth: '', searchToken: '' });
  expect(sent()).toEqual({ apiKey });
  AiTryOnApi.fetchRecordList({ status: 'ALL' });
  expect(sent()).toEqual({ apiKey, status: 'ALL' });
  AiTryOnApi.fetchGoodsList({ shopId: 12, hasPic: 0 });
  expect(sent()?.jsonParam).toMatchObject({ shopId: 12, hasPic: 0, flag: 1, needStockNum: 1 });
  post.mockRestore();
});

const card = (custId: number, ...bought: boolean[]) =>
  ({ custId, spuRows: bought.map((purchasedFlag) => ({ purchasedFlag })) }) as RecordCard;

// Customer 2 bought one of two styles and so appears under both statuses.
test.each([
  ['ALL', [1, 2, 3]],
  ['PURCHASED', [1, 2]],
  ['FITTING_ONLY', [2, 3]],
] as const)('%s shows customers %j', (status, custIds) => {
  const cards = [card(1, true), card(2, true, false), card(3, false)];
  const shown = cardsWith(status, cards);
  expect(shown.map(({ custId }) => custId)).toEqual(custIds);
  // cardsWith must filter copies: card 2 keeps both rows, although each status shows only one of
  // them.
  expect(cards[1].spuRows).toHaveLength(2);
});

// Days count from midnight to midnight: from 23:00 on the 24th to 01:00 on the 26th are 26 hours,
// but 2 days.
test.each([
  ['a whole cost', () => formatCost(3), '3'],
  ['a half goes up', () => formatCost(0.25), '0.3'],
  ['a cost that the server doesn’t name', () => formatCost(Number.NaN), '—'],
  ['a day', () => formatMd('2026-06-24 10:00:00'), '6/24'],
  ['no date', () => formatMd('soon'), ''],
  ['days', () => daysBetween('2026-06-24 23:00:00', '2026-06-26 01:00:00'), 2],
  ['days since nothing', () => daysBetween('', '2026-06-26'), undefined],
  ['the month before January', () => shiftYearMonth('2026-01', -1), '2025-12'],
])('%s', (_name, write, text) => {
  expect(write()).toBe(text);
});
