/*
 * Exercises TransfersHistoryStore together with the server's records and stock ledger, so that
 * lists, stocks and rights are checked against each other. Two stores, one for each direction, are
 * made once and shared by several tests, and so are the records. A test therefore resets or
 * filters a store before it relies on its rows. Requests belong to the shop chosen last with
 * workIn, so the order of these calls matters. The tests about midnight make their own stores
 * under a clock that was set back.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { run } from '../../../../server/core/records/db';
import { total } from '../../../../server/core/records/ledger';
import type { Rec } from '../../../../server/core/records/record';
import { dateText, update } from '../../../../server/core/records/record';
import { demoLogins } from '../../../../server/demo/seed';
import { logIn } from '../../../../server/testShop';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import type { LoginRecord } from '../../../net/LoginRecord';
import { ask, openTestShop } from '../../testShop';
import { TransfersHistoryStore } from './TransfersHistoryStore';
import { TransfersTypes } from './TransfersTypes';

const FIRST = 11;
const SECOND = 12;
/**
 * Taken from the present time, it makes a store believe that it was created yesterday.
 */
const DAY_MS = 24 * 60 * 60 * 1000;

let sent: TransfersHistoryStore;
let incoming: TransfersHistoryStore;
let sku: { tenantSpuId: number; colorId: number; sizeId: number };

beforeAll(async () => {
  await openTestShop();
  // What the shops sent each other today would be in the lists too.
  run(
    "DELETE FROM rec WHERE kind = 'transfer' AND json_extract(data, '$.bizDate') = ?",
    dateText(),
  );
  // One article in one colour and size is enough for all tests, whichever comes first in the
  // table. Stocks are then followed for just this combination.
  const { rows } = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }) as {
    rows: (typeof sku)[];
  };
  [sku] = rows;
  sent = new TransfersHistoryStore(TransfersTypes.OUT);
  incoming = new TransfersHistoryStore(TransfersTypes.IN);
});

/** The same person goes to another shop. */
async function workIn(shopId: number) {
  // The unit stays and the shop changes. The new login has to be saved before the next request, or
  // that would still be made for the former shop.
  const { unitId } = stores.commonStore;
  await stores.userStore.saveUser(
    ask('vx-mdm-rofa-change-unit', { unitId, shopId }) as LoginRecord,
  );
}

/**
 * Reads the ledger directly, so the pair of stocks, first shop and then second, doesn't depend on
 * where the user is working.
 */
const stocks = () =>
  [FIRST, SECOND].map((shop) => total('stock', shop, sku.tenantSpuId, sku.colorId, sku.sizeId));

/** Sends three pieces to the second shop. */
async function send() {
  // Leaves the user in the first shop, which tests rely on when they act as the sender right
  // afterwards.
  await workIn(FIRST);
  // Three pieces at 50 make the 150 that the sum of the list is compared with later.
  const line = { ...sku, commitNum: 3, price: 50, money: 150 };
  const form = { otherShopId: SECOND, bizDate: dateText(), billDetails: [line] };
  return (ask('vx-rofa-saveTransfersBill', form) as { val: number }).val;
}

/** What both shops see of their transfers today. */
async function lists() {
  // The user ends up in the second shop, so a test that wants to act as the sender afterwards must
  // call workIn(FIRST) again.
  await workIn(FIRST);
  // Forgets the filters and searches of earlier steps, which would otherwise narrow what is
  // compared.
  sent.reset();
  await sent.reload();
  const out = sent.dataSource.map(({ key, isTransfersIn }) => [Number(key), isTransfersIn]);
  await workIn(SECOND);
  incoming.reset();
  await incoming.reload();
  return [out, incoming.dataSource.map((row) => [Number(row.key), row.isTransfersIn])];
}

test('a transfer is sent, received, sent back or cancelled, and both shops’ lists and stocks follow', async () => {
  // Later checks are differences from these numbers, so the test doesn't depend on how much the
  // shops hold at the start.
  const [first, second] = stocks();
  const id = await send();
  // Sending takes the goods from the first shop at once, but the second gets them only when it
  // receives the transfer.
  expect(stocks()).toEqual([first - 3, second]);
  expect(await lists()).toEqual([[[id, false]], [[id, false]]]);
  const [row] = incoming.dataSource;
  expect(row).toMatchObject({ transfersOut: '人民路店', transfersIn: '万象城店', transfersNum: 3 });
  expect(incoming.sumInfo).toEqual({ totalNum: 3, totalMoney: 150 });

  // Works because lists() has just left the user in the second shop, the one that may receive.
  await incoming.transfersIn(incoming.seen(id));
  expect(stocks()).toEqual([first - 3, second + 3]);
  expect(await lists()).toEqual([[[id, true]], [[id, true]]]);
  expect((await incoming.getTransferHistoryDetails(id)).vxCaption?.receiver).toBe('李木子');
  // Once received, a transfer can't be cancelled any more; the server refuses, and the error
  // passes through the store to the caller.
  await expect(incoming.cancellationBill(incoming.seen(id))).rejects.toThrow('单据状态已改变');

  await incoming.rollBack(incoming.seen(id));
  expect(stocks()).toEqual([first, second]);
  // Rolling back doesn't reload the list. Updating this single bill gives its row the new state,
  // and dataSource then leaves it out.
  await incoming.updateBill(id);
  expect(incoming.dataSource).toEqual([]);
  expect(await lists()).toEqual([[], []]);

  const wrong = await send();
  await sent.cancellationBill(sent.seen(wrong));
  expect(stocks()).toEqual([first, second]);
  expect(await lists()).toEqual([[], []]);
  await workIn(FIRST);
  // Brings the cancelled and the rolled-back transfer together, as in both cases the goods are
  // with the sender again. The later bill comes first.
  sent.setFilter({ flag: true });
  await sent.reload();
  expect(sent.dataSource).toMatchObject([
    { key: String(wrong), isCancellation: true },
    { key: String(id), isCancellation: false, isRolledBack: true },
  ]);
  const [, { billNo }] = sent.dataSource;
  // Without the reset the filter for cancelled bills would still be set, and the search by number
  // wouldn't prove that it finds a rolled-back transfer by itself.
  sent.reset();
  sent.searchBillNo = billNo;
  await sent.reload();
  expect(sent.dataSource.map(({ key }) => key)).toEqual([String(id)]);
});

test('transfers are found by number, other shop, sender and goods, on any day when searched', async () => {
  const id = await send();
  await workIn(FIRST);
  sent.reset();
  await sent.reload();
  const [{ billNo }] = sent.dataSource;
  // The transfer was made today, so with this day set it can be found only if a search disregards
  // the days. The empty token at the end shows that the limit then holds again.
  sent.setOuterInjectDate({ start: '2020-01-01', end: '2020-01-01' });
  for (const [searchToken, isFound] of [
    [billNo, true],
    ['万象城', true],
    ['李木子', true],
    ['没有', false],
    ['', false],
  ] as const) {
    sent.onSearchChange({ searchToken });
    await sent.reload();
    const found = sent.dataSource.some(({ key }) => Number(key) === id);
    // The token is compared along with the result so that a failure tells which case it was.
    expect([searchToken, found]).toEqual([searchToken, isFound]);
    expect(sent.days).toEqual(searchToken ? {} : sent.outerInjectDate);
  }
  // Replaces the day in 2020 with today, so that the other conditions alone decide. Status 2 finds
  // nothing, because the transfer was sent but not received.
  const shape = { start: dateText(), end: dateText() };
  for (const [filter, ids] of [
    [{ otherShopId: SECOND }, [id]],
    [{ otherShopId: FIRST }, []],
    [{ status: [2] }, []],
    [{ tenantSpuId: sku.tenantSpuId }, [id]],
    [{ tenantSpuId: sku.tenantSpuId + 1 }, []],
  ] as const) {
    sent.setFilter({ shape, ...filter });
    await sent.reload();
    expect([filter, sent.dataSource.map(({ key }) => Number(key))]).toEqual([filter, ids]);
  }
});

// No row has the id 0, so the flag given as the second argument decides alone, and the test needs
// no transfer of its own.
test('each state and side of a transfer has its actions', () => {
  const keys = (actions: { key: string }[]) => actions.map(({ key }) => key);
  for (const [store, flag, below, above] of [
    [sent, 1, ['print', 'add', 'edit'], ['cancellation', 'printTag']],
    [sent, -1, ['add'], ['printTag']],
    [incoming, 1, ['scanCheck', 'invIn'], ['cancellation', 'printTag']],
    [incoming, 2, ['print', 'rollback'], ['printTag']],
  ] as const) {
    expect(keys(store.getDetailsOptions(0, { flag }))).toEqual(below);
    expect(keys(store.getDetailsOptionsHeader(0, { flag }))).toEqual(above);
  }
});

test('who may not see what a transfer is worth isn’t told, and can’t change it', async () => {
  const id = await send();
  const { rows: roles } = ask('vx-om-getPositionList', {}) as { rows: Rec<'role'>[] };
  const { transferOut } = Features;
  // The clerk keeps just these two rights, to look and to edit. The role is changed before the
  // login below.
  const funcs = [transferOut.query, transferOut.edit].map((code) => ({ id: code }));
  const role = roles.find(({ code }) => code === 'clerk') as Rec<'role'>;
  update(
    'role',
    role.id,
    { funcs },
    { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' },
  );
  const clerk = logIn(demoLogins[2].account);
  const days = { bizDateS: dateText(), bizDateE: dateText() };
  const { rows, sum } = clerk.ask('vx-inv-move-bill-list', { inOutType: 1, ...days });
  // toEqual passes over keys that are undefined, so this holds whether totalMoney is missing from
  // the sum or undefined.
  expect([rows[0].id, rows[0].totalMoney, sum]).toEqual([
    id,
    undefined,
    { totalNum: sum.totalNum },
  ]);

  const seen = clerk.ask('vx-inv-move-out-bill-getBeanById', { id });
  const [line] = seen.billDetails;
  expect([line.price, line.money]).toEqual([undefined, undefined]);
  // The line goes back without price or money, as the clerk got it, and with two pieces instead of
  // three. The server must keep the price of 50, which gives the 100 expected below.
  const billDetails = [{ ...line, commitNum: 2 }];
  clerk.ask('vx-rofa-saveTransfersBill', { ...seen, billDetails });
  await workIn(FIRST);
  expect(await sent.getTransferHistoryDetails(id)).toMatchObject({ totalNum: 2, totalMoney: 100 });
});

test('on a device that was left on overnight the lists ask for today', async () => {
  const id = await send();
  await workIn(FIRST);
  // Only Date is faked, so timers and promises go on working while the store is made with the days
  // of yesterday.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY_MS });
  const list = new TransfersHistoryStore(TransfersTypes.OUT);
  const shape = list.outerInjectDate;
  vi.useRealTimers();
  // The real clock is back, and the transfer of today must be found although the store began a day
  // earlier.
  await list.reload();
  expect(list.rowsByKey.has(String(id))).toBe(true);

  // Yesterday somebody looked at his own and left the days as they were.
  list.outerInjectDate = shape;
  // These days equal the usual ones of the list, so they don't count as somebody's choice and have
  // to give way to today.
  list.setFilter({ shape, otherShopId: SECOND });
  await list.reload();
  expect(list.rowsByKey.has(String(id))).toBe(true);
});

test('days that somebody chose before midnight hold, and the panel still says them', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY_MS });
  const list = new TransfersHistoryStore(TransfersTypes.OUT);
  const { panel } = list;
  // The panel takes over the current filter before it opens; the choice reaches the list only when
  // the result of confirm goes into setFilter.
  panel.follow(list.filterDataSource);
  await panel.open();
  const shape = { start: '2020-01-01', end: '2020-01-31' };
  panel.setResult('shape', shape);
  list.setFilter(panel.confirm());
  vi.useRealTimers();
  await list.reload();
  // Unlike the usual days, chosen ones stay in the request after midnight, though they lie far
  // back.
  expect(list.requestParams()).toMatchObject({ bizDateS: shape.start, bizDateE: shape.end });
  panel.follow(list.filterDataSource);
  await panel.open();
  expect(panel.confirm().shape).toEqual(shape);

  // Back to the usual ones, which are those of today by now.
  panel.reset();
  list.setFilter(panel.confirm());
  await list.reload();
  // The end is today by the real clock, not the day on which the store was made.
  expect(list.requestParams()).toMatchObject({ bizDateE: dateText() });
});
