/*
 * Plays the lists of chain transfers and requisitions against the local test server. Rows go in by
 * insert, a store loads them by reload or acts on one of them, and what counts is the rows shown,
 * the steps offered and the stock of both shops. A filter or search is set first, and the reload
 * after it fetches by it. The database is opened once for all tests, so rows of one test are still
 * there in the next, and checks either look up their own ids or clear the table first.
 */
import { beforeAll, expect, test } from 'vitest';
import { run } from '../../../../server/core/records/db';
import { total } from '../../../../server/core/records/ledger';
import { dateText, insert } from '../../../../server/core/records/record';
import { testControl } from '../../../../server/core/testControl';
import { localAdapter } from '../../../../server/testShop';
import { NetClient } from '../../../net/NetClient';
import { ChainTransfersDetailsStore } from '../../../stock/shopBills/ChainTransfersDetailsStore';
import { ask, openTestShop } from '../../testShop';
import { ChainTransfersHistoryStore } from './ChainTransfersHistoryStore';
import { MoveGoodsHistoryStore, MoveGoodsTypes } from './MoveGoodsHistoryStore';
import { TransfersApi } from './TransfersApi';
import { TransfersTypes } from './TransfersTypes';

/**
 * Shop 11 is the one that looks at the lists: a transfer with outShopId 11 is one it sent, and one
 * with inShopId 11 is one it gets.
 */
const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const today = dateText();

beforeAll(async () => {
  // The deletion has to follow the opening, since it removes rows that the shop comes with.
  await openTestShop();
  // What the demonstration shop exchanged would be in the lists too.
  run("DELETE FROM rec WHERE kind IN ('chainTransfer', 'requisition')");
});

// Of the two bills sent, LD1 is of today and LD3 of 2020. Of the two that come, LD4 has inOutFlag
// 1 and LD2 has 2. Without a filter only those with flag 1 are listed, however old they are.
test('chain transfers wait in the list of the shop that sent or gets them, from whichever day', async () => {
  const made = { bizDate: today, ownerId: 101, inOutFlag: 1 };
  const shops = { outShopId: 11, inShopId: 12 };
  insert('chainTransfer', { ...made, ...shops, billNo: 'LD1', totalNum: 4 }, session);
  // Spread after made, this replaces its inOutFlag of 1 by 2. LD4 sets it to 1 again.
  const back = { outShopId: 12, inShopId: 11, inOutFlag: 2 };
  insert('chainTransfer', { ...made, ...back, billNo: 'LD2', totalNum: 5 }, session);
  const old = { ...back, inOutFlag: 1, bizDate: '2020-01-01' };
  insert('chainTransfer', { ...made, ...old, billNo: 'LD4' }, session);
  insert('chainTransfer', { ...made, ...shops, billNo: 'LD3', bizDate: '2020-01-01' }, session);

  const sent = new ChainTransfersHistoryStore(TransfersTypes.OUT);
  await sent.reload();
  expect(sent.dataSource).toMatchObject([
    { billNo: 'LD1', transfersOut: '人民路店', transfersIn: '万象城店', isTransfersIn: false },
    { billNo: 'LD3' },
  ]);
  // LD3 has no totalNum and adds nothing, so the sum is the 4 of LD1.
  expect(sent.sumInfo.totalNum).toBe(4);
  // The token is part of the name of the other shop, to which both bills went, so both are found.
  sent.onSearchChange({ searchToken: '万象城' });
  await sent.reload();
  expect(sent.dataSource.map(({ billNo }) => billNo)).toEqual(['LD1', 'LD3']);

  const incoming = new ChainTransfersHistoryStore(TransfersTypes.IN);
  await incoming.reload();
  expect(incoming.dataSource).toMatchObject([{ billNo: 'LD4', isTransfersIn: false }]);
  // An empty filter drops the preset one, and LD2 with its flag 2 joins the list. The empty object
  // below matches whatever row comes second, but still fixes the length at two.
  incoming.setFilter({});
  await incoming.reload();
  expect(incoming.dataSource).toMatchObject([{ billNo: 'LD2', isTransfersIn: true }, {}]);
});

/** The head of a transfer of two pieces, and what a shop has of them. */
function twoPieces() {
  const { rows } = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  const [{ tenantSpuId, colorId, sizeId }] = rows;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 2 }];
  return {
    head: { bizDate: today, inOutFlag: 1, totalNum: 2, billDetails },
    // Reads the ledger anew at each call, so the same function serves before and after a step.
    stock: (shop: number) => total('stock', shop, tenantSpuId, colorId, sizeId),
  };
}

// Receiving adds 2 to shop 11. Sending back takes these 2 away again, but shop 12 stays 2 below
// its start, as it has not taken them in yet. Cancelling an own transfer leaves shop 11 where it
// was.
test('a chain transfer is received, sent back or cancelled, and both stocks follow', async () => {
  const { head, stock } = twoPieces();
  const before = [stock(11), stock(12)];
  const { id } = insert('chainTransfer', { ...head, outShopId: 12, inShopId: 11 }, session);

  const incoming = new ChainTransfersHistoryStore(TransfersTypes.IN);
  const offered = () => incoming.getDetailsOptions(id).map(({ key }) => key);
  // A received bill no longer has flag 1 and would drop out of the preset list, so both flags are
  // asked for. Otherwise the step back could not be looked up after the reload.
  incoming.setFilter({ inOutFlag: [1, 2] });
  await incoming.reload();
  expect(offered()).toEqual(['scanCheck', 'invIn']);
  await incoming.transfersIn(incoming.seen(id));
  expect([stock(11), stock(12)]).toEqual([before[0] + 2, before[1] - 2]);
  await incoming.reload();
  expect(offered()).toEqual(['rollback']);
  await incoming.rollBack(incoming.seen(id));
  expect([stock(11), stock(12)]).toEqual([before[0], before[1] - 2]);

  const sent = new ChainTransfersHistoryStore(TransfersTypes.OUT);
  // This bill went out from shop 12, so shop 11 may not cancel it and is told to change to the
  // shop concerned.
  await expect(sent.cancellationBill(sent.seen(id))).rejects.toThrow('请切换到对应门店后再操作');
  const own = insert('chainTransfer', { ...head, outShopId: 11, inShopId: 12 }, session);
  await sent.cancellationBill(own);
  expect([stock(11), stock(12)]).toEqual([before[0], before[1] - 2]);
  await sent.updateBill(own.id);
  expect(sent.getDetailsOptions(own.id, { flag: -1 })).toEqual([]);
  // The options follow the bill that is handed over, even with an id of 0 that no list holds. With
  // moveType 4 the step to edit is missing, which a sender is offered otherwise.
  const fixed = { flag: 1, inOutFlag: 1, moveType: 4 };
  expect(sent.getDetailsOptions(0, fixed).map(({ key }) => key)).toEqual(['cancellation', 'print']);
});

test('goods that were sent back are marked in the sender’s list, and he can take them in', async () => {
  const { head } = twoPieces();
  const sent = { ...head, outShopId: 11, inShopId: 21, side: 'out' };
  // A receivedDate on a bill whose inOutFlag is 1 again tells that it had been received and came
  // back. The second bill has none and counts as under way.
  const { id } = insert('chainTransfer', { ...sent, receivedDate: today }, session);
  const underWay = insert('chainTransfer', sent, session);
  const list = new ChainTransfersHistoryStore(TransfersTypes.OUT);
  await list.reload();
  const marks = list.dataSource.map(({ key, isRolledBack }) => [key, isRolledBack]);
  // Only these two ids are compared, because transfers of earlier tests may be in the list too.
  expect(Object.fromEntries(marks)).toMatchObject({ [id]: true, [underWay.id]: false });
  expect(list.getDetailsOptions(id).map(({ key }) => key)).toContain('cancellation');
});

test('either side of a chain transfer is offered its own steps only, from wherever it was opened', async () => {
  const { head } = twoPieces();
  const { IN, OUT } = TransfersTypes;
  // Each row gives the sending shop, the receiving shop, the list from which the bill is opened
  // and the steps expected. Shop 11 gets no steps for its own transfer in the incoming list, and
  // may only print a foreign one in the outgoing list.
  for (const [outShopId, inShopId, type, steps] of [
    [11, 12, IN, []],
    [12, 11, IN, ['scanCheck', 'invIn']],
    [11, 12, OUT, ['cancellation', 'edit', 'print']],
    [12, 11, OUT, ['print']],
  ] as const) {
    const { id } = insert('chainTransfer', { ...head, outShopId, inShopId }, session);
    const bill = await TransfersApi.syncChainBillDetails(id);
    // The store has loaded no list here, so the steps must come from the fetched bill alone.
    const offered = new ChainTransfersHistoryStore(type).getDetailsOptions(id, bill);
    expect(offered.map(({ key }) => key)).toEqual(steps);
  }
});

test('what was received without an answer and sent back can be received again', async () => {
  testControl.start(true);
  NetClient.setRequestConfig({ adapter: localAdapter });
  const { head, stock } = twoPieces();
  const { id } = insert('chainTransfer', { ...head, outShopId: 12, inShopId: 11 }, session);
  const before = stock(11);
  const incoming = new ChainTransfersHistoryStore(TransfersTypes.IN);
  // The server carries out the confirmation but its answer is lost, once. So the call fails
  // although the stock has already grown by 2.
  testControl.set('vx-inv-chain-move-bill-confirm', { drop: 'after', times: 1 });
  await expect(incoming.transfersIn(incoming.seen(id))).rejects.toThrow();
  expect(stock(11)).toBe(before + 2);
  await incoming.rollBack(incoming.seen(id));
  // Were this taken for a repeat of the unanswered call, nothing would be booked and the stock
  // would stay at before instead of before + 2.
  await incoming.transfersIn(incoming.seen(id));
  expect(stock(11)).toBe(before + 2);
});

test('a requisition is open, ended or cancelled, and only an open one can be cancelled', async () => {
  const own = { proDate: today, shopId: 11, targetShopId: 12, totalAskNum: 6 };
  const open = insert('requisition', { ...own, billNo: 'YH1', askFlag: 1 }, session);
  // Spread after own and askFlag 2 make YH2 an ended requisition, which the preset filter of
  // askFlags leaves out.
  const sent = { askFlag: 2, actualTotalMoveNum: 5 };
  const ended = insert('requisition', { ...own, ...sent, billNo: 'YH2' }, session);

  const raised = new MoveGoodsHistoryStore(MoveGoodsTypes.APPLY);
  await raised.reload();
  expect(raised.dataSource).toMatchObject([{ billNo: 'YH1', targetShopName: '万象城店' }]);
  const states = raised.filterDataSource.find(({ key }) => key === 'askFlags');
  expect(states).toMatchObject({ result: [{ key: 1, title: '未调拨' }] });
  raised.setFilter({ askFlags: [1, 2] });
  await raised.reload();
  expect(raised.dataSource).toMatchObject([
    { billNo: 'YH2', askStatus: '已结束', actualTotalMoveNum: 5 },
    { billNo: 'YH1', askStatus: '未调拨' },
  ]);
  // Opens a page of its own for each requisition, as a user would, and cancels what that page has
  // seen.
  const cancel = ({ id }: { id: number }) => {
    const page = new ChainTransfersDetailsStore(id, MoveGoodsTypes.APPLY, true);
    return page.invalidMoveGoodsBill(page.seen);
  };
  await expect(cancel(ended)).rejects.toThrow('单据状态已改变');
  await cancel(open);
  raised.setFilter({ flag: true });
  await raised.reload();
  expect(raised.dataSource).toMatchObject([{ billNo: 'YH1', isCancellation: true }]);

  const addressed = new MoveGoodsHistoryStore(MoveGoodsTypes.TRANSFER);
  // Both requisitions are addressed to shop 12, so shop 11 finds none. Shop 12 finds one, since
  // YH1 is cancelled by now and only YH2 still counts.
  await addressed.reload();
  expect(addressed.dataSource).toEqual([]);
  expect(ask('vx-inv-chain-move-ask-bill-list', { type: 2, shopId: 12, flag: 1 })).toMatchObject({
    total: 1,
  });
});

test('with all shops shown, what was sent and what comes are told apart', async () => {
  // Rows left by the tests above would be in the lists and their sums.
  run("DELETE FROM rec WHERE kind IN ('chainTransfer', 'requisition')");
  const made = { bizDate: today, proDate: today, ownerId: 101, inOutFlag: 1, askFlag: 1 };
  const sides = [
    ['out', { outShopId: 11, inShopId: 21, shopId: 11, targetShopId: 21 }, 3],
    ['in', { outShopId: 21, inShopId: 12, shopId: 21, targetShopId: 12 }, 5],
  ] as const;
  for (const [side, shops, num] of sides) {
    const own = { ...made, ...shops, side, billNo: side };
    insert('chainTransfer', { ...own, totalNum: num }, session);
    insert('requisition', { ...own, totalAskNum: num }, session);
  }
  // Asks without a shopId, once for each direction: 1 for what goes out and 2 for what comes. The
  // two methods name that field differently, hence the parameter.
  const lists = (method: string, name: string, sum: string) =>
    [1, 2].map((way) => {
      const found = ask(method, { [name]: way });
      return [found.rows.map(({ billNo }: { billNo: string }) => billNo), found.sum[sum]];
    });
  const apart = [
    [['out'], 3],
    [['in'], 5],
  ];
  expect(lists('vx-inv-chain-move-bill-list', 'inOutType', 'totalNum')).toEqual(apart);
  expect(lists('vx-inv-chain-move-ask-bill-list', 'type', 'totalAskNum')).toEqual(apart);
});
