/*
 * Runs requisitions and transfers between shops through the methods a client would call, against
 * one test shop opened before the first test and closed after the last. Two logins, one working in
 * each shop of the same unit, ask for goods and answer, while a third is made where another unit
 * takes part. The tests share the database, the logins and six goods, so stock is compared with a
 * figure read earlier in the same test and not with a fixed number. Replies are checked together
 * with what they leave behind: stock, state of the requisition, lists and the books of the other
 * side.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { seededRandom } from '../../core/random';
import { total } from '../../core/records/ledger';
import { dateText, get, insert, records, update } from '../../core/records/record';
import { demoLogins } from '../../demo/seed';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

/**
 * FIRST and SECOND are shops of unit 1, OTHER_UNIT is a shop of unit 2. Orders within the unit use
 * the first two, trade between businesses needs the third.
 */
const [FIRST, SECOND, OTHER_UNIT] = [11, 12, 21];
/**
 * A session made by hand, for reading and writing records directly without a login. Its unitId
 * decides whose books are meant, so the same barcode can be looked up in unit 1 and in unit 2.
 */
const unitSession = (unitId: number, shopId: number): Session => ({
  id: '',
  unitId,
  shopId,
  userId: 101,
  isBoss: true,
  origin: '',
});

type Person = ReturnType<typeof logIn>;

/**
 * By default the first one sends and the second one asks. Both are set before the tests run and
 * keep their shop throughout.
 */
let first: Person;
let second: Person;
/**
 * The position counts: quantities in the helpers below belong to the goods at the same index, so
 * [10, 2] means 10 of skus[0] and 2 of skus[1].
 */
let skus: Form[];

/** The owner at work in a shop; each has a session of his own there. */
function workIn(shopId: number, unitId = 1) {
  const person = logIn();
  // The shop is part of the login's session, so each call after this one acts for that shop
  // without naming it.
  person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  return person;
}

// The database has to be open before anybody logs in, and the goods are read last, from the books
// of unit 1.
beforeAll(() => {
  openTestShop();
  first = workIn(FIRST);
  second = workIn(SECOND);
  skus = records('dres_style_detail', {}, unitSession(1, FIRST)).slice(0, 6);
});
afterAll(closeTestShop);

/**
 * Takes just the three fields that name the goods, so that spreading the result into a line
 * doesn't carry along the id, barcode or other fields of the record.
 */
const skuOf = ({ tenantSpuId, colorId, sizeId }: Form) => ({ tenantSpuId, colorId, sizeId });
/**
 * Reads the ledger itself and not a reply, so a test sees what was really booked for the shop.
 */
const stock = (shop: number, { tenantSpuId, colorId, sizeId }: Form) =>
  total('stock', shop, tenantSpuId, colorId, sizeId);

/**
 * Saves a requisition and gives its id. Unless told otherwise the second shop asks the first.
 */
const askFor = (nums: number[], who = second, targetShopId = FIRST) =>
  who.ask('vx-inv-askBill-saveBill', {
    targetShopId,
    billDetails: nums.map((num, index) => ({ ...skuOf(skus[index]), num })),
  }).val as number;

const detailOf = (id: number, who = first) => who.ask('vx-inv-askBill-getBillDetail', { id });

/**
 * Gives the whole reply with code, msg and data, since many tests expect a refusal. The srcType
 * tells whether the requisition is answered alone (2) or along with others (4). A new hashKey for
 * each call keeps two equal answers from passing for the same one.
 */
function answer(askBillIds: number[], nums: number[], srcType: number, otherShopId = SECOND) {
  const details = nums.map((num, index) => ({ ...skuOf(skus[index]), num, otherShopId }));
  return first.post('vx-inv-move-out-bill-saveFromAskSum', {
    askBillIds,
    main: { srcType },
    details,
    hashKey: randomUUID(),
  });
}

test('a requisition is answered with fewer pieces: one transfer is on its way, and it is over', () => {
  const id = askFor([10, 2]);
  const before = stock(FIRST, skus[0]);
  // The list is sorted by day and then by id, both descending, so the requisition that was just
  // made is the first row.
  const [listed] = first.ask('vx-inv-askBill-listBill', { type: 2, doneFlags: '1' }).rows;
  expect(listed).toMatchObject({ id, totalNum: 12, deliverNum: 0 });
  // The line with 0 is dropped before anything is booked. The transfer has 8 pieces of one kind,
  // and the requisition still ends as a whole.
  expect(answer([id], [8, 0], 2).code).toBe(0);
  expect(stock(FIRST, skus[0])).toBe(before - 8);
  const [transfer] = second.ask('vx-inv-move-bill-list', { inOutType: 2 }).rows;
  expect(transfer).toMatchObject({ totalNum: 8, flag: 1, outBillNo: expect.any(String) });
  // Both shops read the same state: 8 of 12 pieces came, and doneFlag 3 says that it ended with
  // something left over, where 2 would mean that all of it was delivered.
  for (const who of [first, second]) {
    expect(detailOf(id, who)).toMatchObject({ doneFlag: 3, deliverNum: 8, totalNum: 12 });
  }
  // One piece would still fit into the 10 that were wanted, but an ended requisition takes no
  // further answer.
  expect(answer([id], [1], 2).msg).toContain('已处理');
});

test('of several requisitions what is owed stays open until it was sent, whatever the portions', () => {
  // The fixed seed gives the same portions on each run, so a failure can be repeated.
  const random = seededRandom(5);
  const wanted = [7, 5, 9, 4];
  const ids = [askFor(wanted), askFor(wanted)];
  const start = wanted.map((_num, index) => stock(FIRST, skus[index]));
  const sent = wanted.map(() => 0);
  // The limit keeps a requisition that never closes from looping for ever; the comparison of the
  // sums after the loop fails then.
  for (let round = 0; round < 40; round += 1) {
    const open = first.ask('vx-inv-askBill-listBill', { type: 2, doneFlags: '1' }).rows;
    // A single closed requisition makes the whole answer fail, so those that are done are taken
    // out before the next round.
    const ours = ids.filter((id) => open.some((row: Form) => row.id === id));
    if (!ours.length) break;
    // The sums cover open lines only. After 9 of the first goods, one requisition has its 7 and
    // drops out, the other has 2 of 7: the line says num 7 and deliverNum 2, and up to 5 may
    // follow.
    const { details } = first.ask('vx-inv-askBill-sumBySkuAndShop', { askBillIds: ours });
    const portions = wanted.map((_num, index) => {
      const line = details.find(
        (one: Form) =>
          one.tenantSpuId === skus[index].tenantSpuId &&
          one.colorId === skus[index].colorId &&
          one.sizeId === skus[index].sizeId,
      );
      // Goods without a line are fully delivered and get 0. The others get anything from nothing
      // to all that is owed.
      return line ? random.int(0, line.num - line.deliverNum) : 0;
    });
    // An answer without any pieces would be refused as empty, so the round is skipped and new
    // portions are drawn.
    if (portions.every((num) => !num)) continue;
    expect(answer(ours, portions, 4).code).toBe(0);
    for (const [index, num] of portions.entries()) sent[index] += num;
  }
  // Each quantity was asked for twice, so 14, 10, 18 and 8 have to leave. One requisition adds up
  // to 7 + 5 + 9 + 4 = 25.
  expect(sent).toEqual(wanted.map((num) => 2 * num));
  for (const id of ids) expect(detailOf(id)).toMatchObject({ doneFlag: 2, deliverNum: 25 });
  // The ledger must have lost exactly what was sent, whatever the number of transfers.
  expect(wanted.map((_num, index) => stock(FIRST, skus[index]))).toEqual(
    start.map((num, index) => num - sent[index]),
  );
});

test('a requisition that is named twice is counted and answered once', () => {
  const id = askFor([5]);
  // Once as a number and once as text: both have to come down to one id, or the sum would be 10.
  const askBillIds = [id, String(id)];
  const { details } = first.ask('vx-inv-askBill-sumBySkuAndShop', { askBillIds });
  expect(details).toMatchObject([{ num: 5, deliverNum: 0 }]);
  // More than was wanted may be sent. The line takes the two extra pieces as well and counts as
  // delivered, with 7 of 5.
  expect(answer([id, id], [7], 1).code).toBe(0);
  expect(detailOf(id)).toMatchObject({ doneFlag: 2, deliverNum: 7 });
});

test('what is wrong is refused, and nothing moves', () => {
  const id = askFor([3]);
  const before = stock(FIRST, skus[0]);
  // Goods with 0 pieces are dropped first, which leaves nothing to send.
  expect(answer([id], [0], 2).msg).toBe('空单不允许保存');
  expect(answer([id], [-3], 2).msg).toContain('负数');
  // Only skus[0] was asked for; the 4 pieces are for skus[1].
  expect(answer([id], [0, 4], 2).msg).toContain('没有要这款货品');
  // The second shop made the requisition and can't answer it: that is for the shop it is addressed
  // to.
  const elsewhere = second.post('vx-inv-move-out-bill-saveFromAskSum', { askBillIds: [id] });
  expect(elsewhere.msg).toContain('切换');
  const line = { ...skuOf(skus[0]), num: 1 };
  // The own shop, no shop at all, and a shop of another unit: none of them can be asked.
  for (const targetShopId of [SECOND, 0, OTHER_UNIT]) {
    const form = { targetShopId, billDetails: [line] };
    expect(second.post('vx-inv-askBill-saveBill', form).msg).toBe('请选择要货门店');
  }
  // Only the asking shop may withdraw a requisition. Once it has, the full 3 pieces are refused
  // too, and the stock is as it was before.
  expect(first.post('vx-inv-askBill-delete', { id }).code).not.toBe(0);
  expect(second.post('vx-inv-askBill-delete', { id }).code).toBe(0);
  expect(answer([id], [3], 2).code).not.toBe(0);
  expect(stock(FIRST, skus[0])).toBe(before);
});

// Two ways of undoing a transfer. Each function gets the id of the transfer, not that of the
// requisition.
test.each<[string, (id: number) => void]>([
  ['is cancelled', (id) => first.ask('vx-inv-move-out-bill-cancel', { id })],
  [
    'was taken in and goes back',
    (id) => {
      // The receiver first takes the goods in and then cancels the receipt. That alone has to
      // bring them back to the sender and open the requisition.
      second.ask('vx-inv-move-in-bill-receive', { id });
      second.ask('vx-inv-move-in-bill-cancel', { id });
    },
  ],
])('when the transfer %s, the requisition can be answered once more', (_reason, takeBack) => {
  const id = askFor([5, 2, 1]);
  const before = stock(FIRST, skus[0]);
  // The third one wasn't sent: it ended with the answer.
  takeBack(answer([id], [4, 2], 2).data.val);
  expect(stock(FIRST, skus[0])).toBe(before);
  // All 8 pieces are open again, also the line that got nothing: the transfer remembers it with 0
  // pieces.
  expect(detailOf(id)).toMatchObject({ doneFlag: 1, deliverNum: 0, totalNum: 8 });
  // Sending the full quantities proves that each of the three lines takes goods again, which the
  // flag of the head alone wouldn't show.
  expect(answer([id], [5, 2, 1], 2).code).toBe(0);
  expect(detailOf(id)).toMatchObject({ doneFlag: 2, deliverNum: 8 });
});

test.each([
  ['alone is over all the same', 2, 3],
  ['along with others waits for the rest', 4, 1],
])('of which fewer pieces go out after all, a requisition that was answered %s', (...given) => {
  // The first value is just the wording for the title. The same steps run with both kinds of
  // answer and differ only in the state after a short delivery.
  const [, srcType, doneFlag] = given;
  const id = askFor([5, 2]);
  const { val } = answer([id], [5, 2], srcType).data;
  // Saves the same transfer with other quantities and reads the requisition afterwards. Goods that
  // are missing from nums are taken off the transfer.
  const change = (nums: number[]) => {
    const billDetails = nums.map((commitNum, index) => ({ ...skuOf(skus[index]), commitNum }));
    first.ask('vx-rofa-saveTransfersBill', { id: val, otherShopId: SECOND, billDetails });
    return detailOf(id);
  };
  // The second line is gone and the first has 3 of 5. Answered alone the requisition stays over
  // (3), otherwise it waits for more (1).
  expect(change([3])).toMatchObject({ doneFlag, deliverNum: 3 });
  // Putting the pieces back makes it delivered in both cases; 6 of 5 and 2 of 2 give 8.
  expect(change([6, 2])).toMatchObject({ doneFlag: 2, deliverNum: 8 });
  first.ask('vx-inv-move-out-bill-cancel', { id: val });
  expect(detailOf(id)).toMatchObject({ doneFlag: 1, deliverNum: 0 });
});

test('a colour and size that another business asks for on two lines goes out once', () => {
  const theirs = unitSession(2, OTHER_UNIT);
  // The other unit has its own record for the same goods with ids of its own. The barcode is what
  // links the two.
  const [sku] = records('dres_style_detail', { barcode: skus[0].barcode }, theirs);
  const far = workIn(OTHER_UNIT, 2);
  const line = { ...skuOf(sku), spuId: sku.tenantSpuId, num: 5 };
  const asked = { targetShopId: FIRST, details: [line, line] };
  const { val } = far.ask('vx-inv-chain-move-ask-bill-save', asked);
  // A requisition between units is kept once in each unit's books. The twinId leads from the copy
  // of the asking side to the one the first shop can open.
  const { twinId: id } = get('requisition', val, theirs);
  const { details } = first.ask('vx-inv-chain-move-ask-bill-detail', { id });
  // The two lines of 5 arrive as one of 10, so the 6 pieces sent below match a single line. Booked
  // per asked line they would come to 12.
  expect(details).toMatchObject([{ num: 10 }]);
  const sent = { ...skuOf(skus[0]), spuId: skus[0].tenantSpuId, actualMoveNum: 6 };
  const form = { id, details: [sent] };
  const { val: transfer } = first.ask('vx-inv-chain-move-ask-bill-convertToChainMoveBill', form);
  expect(first.ask('vx-inv-chain-move-bill-detail', { id: transfer }).totalNum).toBe(6);
});

test('a form doesn’t say who made a transfer, or how it is numbered', () => {
  const billDetails = [{ ...skuOf(skus[0]), commitNum: 1 }];
  // The form brings a creator and a number of its own. It is saved twice, as new and with its id,
  // because making and editing both have to ignore them.
  const form = { otherShopId: SECOND, billDetails, createdBy: 7, billNo: 'X1' };
  const { val: id, billNo } = first.ask('vx-rofa-saveTransfersBill', form);
  first.ask('vx-rofa-saveTransfersBill', { ...form, id });
  const [transfer] = records('transfer', { id }, unitSession(1, FIRST));
  // The creator is the user who is logged in, and the number is the one given in the reply to the
  // first save.
  expect(transfer).toMatchObject({ billNo, createdBy: 101 });
});

test('nobody sends or asks for more pieces than a line can have', () => {
  // One line that suits all four methods: some name the goods by spuId and count in num, others
  // use tenantSpuId and commitNum.
  const line = { ...skuOf(skus[0]), spuId: skus[0].tenantSpuId, num: 1e12, commitNum: 1e12 };
  for (const [method, otherShopId] of [
    ['vx-rofa-saveTransfersBill', SECOND],
    ['vx-inv-chain-move-out-bill-save', OTHER_UNIT],
    ['vx-inv-askBill-saveBill', SECOND],
    ['vx-inv-chain-move-ask-bill-save', OTHER_UNIT],
  ] as const) {
    const shops = { otherShopId, targetShopId: otherShopId };
    // The lines go in under both names and the shop under both fields as well, so each method
    // finds what it reads and gets as far as the quantity.
    const { msg } = first.post(method, { ...shops, billDetails: [line], details: [line] });
    expect(msg).toContain('数量过大');
  }
});

test('a transfer that was taken in isn’t called voided, and no service is sent', () => {
  const line = (sku: Form) => ({ ...skuOf(sku), commitNum: 1 });
  const form = { otherShopId: SECOND, billDetails: [line(skus[0])] };
  const { val: id } = first.ask('vx-rofa-saveTransfersBill', form);
  second.ask('vx-inv-move-in-bill-receive', { id });
  // The transfer still exists and is in order, so the message has to say that it was received.
  expect(first.post('vx-rofa-saveTransfersBill', { ...form, id }).msg).toContain('已接收');

  const [service] = first.ask('vx-dres-spu-list', { servFlag: 1 }).rows;
  const { colorIds: colorId, sizeIds: sizeId } = service;
  // A service is listed among the styles, so its id can be put in a line like that of goods. Both
  // kinds of transfer have to turn it down.
  const billDetails = [line({ tenantSpuId: service.id, colorId, sizeId })];
  for (const [method, otherShopId] of [
    ['vx-rofa-saveTransfersBill', SECOND],
    ['vx-inv-chain-move-out-bill-save', OTHER_UNIT],
  ] as const) {
    expect(first.post(method, { otherShopId, billDetails }).msg).toContain('服务');
  }
});

test('goods leave only the shop in which somebody works, at money that follows from the price', () => {
  const form = {
    otherShopId: SECOND,
    billDetails: [{ ...skuOf(skus[0]), commitNum: 2, price: 10, money: 5 }],
  };
  // The login works in the first shop, so a form that names the second one as sender is refused.
  expect(first.post('vx-rofa-saveTransfersBill', { ...form, shopId: SECOND }).msg).toContain(
    '切换',
  );
  const { val } = first.ask('vx-rofa-saveTransfersBill', form);
  // 2 pieces at 10 make 20. The money of 5 in the form has no effect.
  expect(first.ask('vx-inv-move-out-bill-getBeanById', { id: val }).totalMoney).toBe(20);
});

test.each([
  ['as the sender', 1, FIRST, SECOND],
  ['as the receiver, whose message he has opened', 2, SECOND, FIRST],
])('who works in both shops sees a transfer %s', (_side, inOutType, shopId, otherShopId) => {
  const form = { otherShopId: SECOND, billDetails: [{ ...skuOf(skus[0]), commitNum: 1 }] };
  const { val: id, billNo } = first.ask('vx-rofa-saveTransfersBill', form);
  // The login stays in the first shop for both cases; inOutType alone picks the side from which
  // the transfer is shown.
  const seen = first.ask('vx-inv-move-out-bill-getBeanById', { id, inOutType });
  expect(seen).toMatchObject({ shopId, otherShopId });
  // The sender finds the number as billNo, the receiver finds the same one as outBillNo.
  expect(inOutType === 1 ? seen.billNo : seen.outBillNo).toBe(billNo);
});

test('goods that are added to a saved transfer have to be there', () => {
  // The two settings are opposites: with 1 the stock is checked and may not fall below zero, with
  // 0 it is the other way round.
  const forbid = (isOn: number) => {
    const session = unitSession(1, FIRST);
    saveParam('shop', FIRST, 'invinout_checknum', `${isOn}`, session);
    saveParam('shop', FIRST, 'inv_check_allownegative', `${1 - isOn}`, session);
  };
  forbid(1);
  // The last two goods, which the tests above don't move.
  const [sent, added] = skus.slice(4);
  const left = stock(FIRST, added);
  const lines = [{ ...skuOf(sent), commitNum: 0.5, price: 10, money: 5 }];
  const form = { shopId: FIRST, otherShopId: SECOND, billDetails: lines };
  const { val, ver } = first.ask('vx-rofa-saveTransfersBill', form);
  // One piece more than there is. With a stock of -3 the limit at 0 still gives a quantity of 1,
  // where -3 + 1 would be no quantity to send.
  const more = { ...lines[0], ...skuOf(added), commitNum: Math.max(left, 0) + 1 };
  const edited = { ...form, id: val, ver, billDetails: [...lines, more] };
  // The first save passed the check, and just the added line goes beyond the stock. The refusal
  // must leave that stock untouched.
  expect(first.post('vx-rofa-saveTransfersBill', edited).msg).toContain('库存不足');
  expect(stock(FIRST, added)).toBe(left);
  // The settings are stored in the shared database and would hold for the tests that follow.
  forbid(0);
});

test('goods go to another business and back by their barcodes, and both books are right', () => {
  const [ours, theirs] = [unitSession(1, FIRST), unitSession(2, OTHER_UNIT)];
  const [sku] = records('dres_style_detail', { barcode: skus[0].barcode }, theirs);
  // With a barcode that the other unit doesn't know, these goods have no counterpart there and
  // can't be sent.
  update('dres_style_detail', skus[3].id, { barcode: '只有这里' }, ours);
  const far = workIn(OTHER_UNIT, 2);
  const stocks = () => [stock(FIRST, skus[0]), stock(OTHER_UNIT, sku)];
  const [own, other] = stocks();
  expect(first.ask('vx-rofa-chain-shop-list', { joinedFlag: 1 }).rows).toMatchObject([
    { id: OTHER_UNIT, unitId: 2 },
  ]);

  const send = (line: Form, otherShopId = OTHER_UNIT) =>
    first.post('vx-inv-chain-move-out-bill-save', {
      otherShopId,
      chainUnitId: 2,
      billDetails: [{ ...skuOf(line), commitNum: 3 }],
    });
  expect(send(skus[3]).msg).toContain('对方没有以下货品');
  // The receiver's own purchase price, which gives the 3 * 11 = 33 that he sees on the incoming
  // transfer below.
  update('dres_style', sku.tenantSpuId, { purPrice: 11 }, theirs);
  const underWay = () => far.ask('vx-dres-spu-list', { id: sku.tenantSpuId }).rows[0].movingNum;
  const expected = underWay();
  const { data } = send(skus[0]);
  // Sending takes the pieces from the sender at once. The receiver has them as under way until he
  // confirms.
  expect(stocks()).toEqual([own - 3, other]);
  expect(underWay()).toBe(expected + 3);
  const sheet = { tenantSpuId: skus[0].tenantSpuId, shopId: FIRST };
  const movedOut = () =>
    first
      .ask('vx-dres-stockSheet', sheet)
      .rows.find((row: Form) => row.colorId === skus[0].colorId && row.sizeId === skus[0].sizeId)
      .moveOutNum;
  const sentInAll = movedOut();
  const sentBy = { inOutType: 2, searchToken: '人民路' };
  const [incoming] = far.ask('vx-inv-chain-move-bill-list', sentBy).rows;
  // Nobody learns what goods cost the other business.
  expect(incoming).toMatchObject({ billNo: data.billNo, totalNum: 3, totalMoney: 33 });
  far.ask('vx-inv-chain-move-bill-confirm', { id: incoming.id });
  const taken = far.ask('vx-inv-chain-move-bill-detail', { id: incoming.id });
  expect(taken).toMatchObject({ inOutFlag: 2, ownerName: '李木子' });
  expect(stocks()).toEqual([own - 3, other + 3]);
  expect(first.ask('vx-inv-chain-move-bill-detail', { id: data.val }).inOutFlag).toBe(2);
  // Undone in reverse order: the receiver gives back what he took in, then the sender cancels.
  far.ask('vx-inv-chain-move-bill-revoke', { id: incoming.id });
  first.ask('vx-inv-chain-move-bill-cancel', { id: data.val });
  expect(stocks()).toEqual([own, other]);
  // The figure to compare with was read after sending and contains these 3 pieces, so cancelling
  // has to take them off.
  expect(movedOut()).toBe(sentInAll - 3);

  // Now the other way round: the other unit asks with its own ids, and the first shop reads the
  // line with the ids of its own goods.
  const demand = far.ask('vx-inv-chain-move-ask-bill-save', {
    targetShopId: FIRST,
    chainUnitId: 1,
    proDate: dateText(),
    details: [{ spuId: sku.tenantSpuId, colorId: sku.colorId, sizeId: sku.sizeId, num: 5 }],
  });
  const [asked] = first.ask('vx-inv-chain-move-ask-bill-list', { type: 2, askFlags: '1' }).rows;
  const { ver, details } = first.ask('vx-inv-chain-move-ask-bill-detail', { id: asked.id });
  expect(details).toMatchObject([{ ...skuOf(skus[0]), num: 5 }]);
  const sent = { spuId: skus[0].tenantSpuId, colorId: skus[0].colorId, sizeId: skus[0].sizeId };
  const form = { id: asked.id, ver, details: [{ ...sent, actualMoveNum: 4 }] };
  const answered = first.ask('vx-inv-chain-move-ask-bill-convertToChainMoveBill', form);
  expect(stocks()).toEqual([own - 4, other]);
  const ended = far.ask('vx-inv-chain-move-ask-bill-detail', { id: demand.val });
  // The asking side sees the answer in its copy: 4 of 5 pieces, and the requisition is over.
  expect(ended).toMatchObject({ askFlag: 2, details: [{ num: 5, actualMoveNum: 4 }] });
  expect(ended.moveOutBillNo).toBeTruthy();
  const fewer = { otherShopId: OTHER_UNIT, billDetails: [{ ...sent, commitNum: 2 }] };
  // Editing the transfer has to reach the requisition of the other unit, where 4 pieces become 2.
  first.ask('vx-inv-chain-move-bill-edit', { id: answered.val, ...fewer });
  expect(far.ask('vx-inv-chain-move-ask-bill-detail', { id: demand.val })).toMatchObject({
    actualTotalMoveNum: 2,
    details: [{ num: 5, actualMoveNum: 2 }],
  });
  first.ask('vx-inv-chain-move-bill-cancel', { id: answered.val });
  // Cancelling opens both copies; if only one were changed, the two businesses would disagree.
  for (const [who, id] of [
    [far, demand.val],
    [first, asked.id],
  ] as const) {
    expect(who.ask('vx-inv-chain-move-ask-bill-detail', { id })).toMatchObject({ askFlag: 1 });
  }

  // The other business has deleted the style and given its barcode to another one.
  const { id: _id, ...label } = sku;
  // Any live style other than the first one will do. The copied label leaves out its old id, so a
  // new record with the same barcode is made.
  const [successor] = records('dres_style', { flag: 1, idNe: sku.tenantSpuId }, theirs);
  update('dres_style', sku.tenantSpuId, { flag: -1 }, theirs);
  insert('dres_style_detail', { ...label, tenantSpuId: successor.id }, theirs);
  const { billNo } = send(skus[0]).data;
  // The receiver's copy has the same number and stands in his books with side 'in'. Its line must
  // name the live style and not the deleted one.
  const [twin] = records('chainTransfer', { billNo, side: 'in' }, theirs);
  expect(twin.billDetails).toMatchObject([{ tenantSpuId: successor.id }]);
});

test('what shops send and ask is told only to who may see it, and waits for the others', () => {
  const clerk = logIn(demoLogins[2].account);
  for (const [method, form] of [
    ['vx-inv-move-bill-list', { inOutType: 1 }],
    ['vx-inv-move-bill-list', { inOutType: 2 }],
    ['vx-inv-chain-move-bill-list', { inOutType: 1 }],
    ['vx-inv-chain-move-ask-bill-list', { type: 1 }],
    ['vx-inv-askBill-listBill', { type: 2 }],
  ] as const) {
    // The method is compared along with the message, so a failure shows which of the five calls
    // let the clerk through.
    expect([method, clerk.post(method, form).msg]).toEqual([
      method,
      expect.stringContaining('您当前暂无该权限'),
    ]);
  }
  const billDetails = [{ ...skuOf(skus[0]), commitNum: 1 }];
  // Without waiting transfers the entry may be missing, which counts as 0.
  const waiting = () => second.ask('vx-rofa-todo-list').moveBill?.itemCnt ?? 0;
  const before = waiting();
  const { val: id } = first.ask('vx-rofa-saveTransfersBill', { otherShopId: SECOND, billDetails });
  expect(clerk.post('vx-inv-move-out-bill-getBeanById', { id }).msg).toMatch('您当前暂无该权限');
  expect(waiting()).toBe(before + 1);
  second.ask('vx-inv-move-in-bill-receive', { id });
  expect(waiting()).toBe(before);
  // The list of things to do can be read by the clerk, but it leaves out what he has no right to.
  expect(clerk.ask('vx-rofa-todo-list').askBill).toBeUndefined();
});

test('goods that go to another shop after all are still wanted by the one that asked', () => {
  const session = unitSession(1, FIRST);
  const { id: _id, ...shop } = get('shop', SECOND, session);
  // A third shop in the unit, copied from the second, so that the transfer can be sent elsewhere.
  insert('shop', { ...shop, id: 13, shopId: 13, name: '中山路店' }, session);
  const id = askFor([5]);
  const { val } = answer([id], [5], 2).data;
  const billDetails = [{ ...skuOf(skus[0]), commitNum: 5 }];
  // The same transfer now goes to shop 13. What it had delivered to the second shop is taken off
  // the requisition, which is open again.
  first.ask('vx-rofa-saveTransfersBill', { id: val, otherShopId: 13, billDetails });
  expect(detailOf(id)).toMatchObject({ doneFlag: 1, deliverNum: 0 });
  expect(answer([id], [5], 2).code).toBe(0);
  // The first transfer no longer belongs to the requisition. Cancelling it must not take away the
  // 5 pieces of the second answer.
  first.ask('vx-inv-move-out-bill-cancel', { id: val });
  expect(detailOf(id)).toMatchObject({ doneFlag: 2, deliverNum: 5 });
});

test('goods that arrive a day after they were sent lie in neither shop over night', () => {
  const yesterday = dateText(new Date(Date.now() - 24 * 60 * 60 * 1000));
  // The stock of both shops at the end of a day, as the diary gives it: the first shop, then the
  // second.
  const stockOn = (day: string) =>
    [FIRST, SECOND].map((shopIds) => {
      const form = { startDate: day, endDate: day, shopIds };
      return first.ask('vx-rofa-area-diary-for-diary', undefined, form).goodsDiary.stockNum;
    });
  const [before, now] = [stockOn(yesterday), stockOn(dateText())];
  const billDetails = [{ ...skuOf(skus[0]), commitNum: 2 }];
  const form = { otherShopId: SECOND, bizDate: yesterday, billDetails };
  const { val: id } = first.ask('vx-rofa-saveTransfersBill', form);
  second.ask('vx-inv-move-in-bill-receive', { id });
  // Sent yesterday and received today: last night the pieces had left the first shop but weren't
  // in the second. They are added there only today.
  expect(stockOn(yesterday)).toEqual([before[0] - 2, before[1]]);
  expect(stockOn(dateText())).toEqual([now[0] - 2, now[1] + 2]);
});

test('goods that only the asking shop has in its lists are in those of the shop that sends them, too', () => {
  const [sku] = skus.slice(-1);
  const id = sku.tenantSpuId as number;
  // The style is now limited to the asking shop.
  update('dres_style', id, { inShops: String(SECOND) }, unitSession(1, FIRST));
  const isListed = () =>
    (first.ask('vx-dres-spu-list', { flags: '1', pageSize: 0 }).rows as Form[]).some(
      (style) => style.id === id,
    );
  // Checked beforehand, so that the true at the end can only come from what happens in between.
  expect(isListed()).toBe(false);
  const billDetails = [{ ...skuOf(sku), num: 1 }];
  const { val } = second.ask('vx-inv-askBill-saveBill', { targetShopId: FIRST, billDetails });
  first.ask('vx-inv-move-out-bill-saveFromAskSum', {
    askBillIds: [val],
    hashKey: randomUUID(),
    main: { srcType: 2 },
    details: [{ ...billDetails[0], otherShopId: SECOND }],
  });
  // After the answer the sending shop lists the style, although nobody changed the style by hand.
  expect(isListed()).toBe(true);
});
