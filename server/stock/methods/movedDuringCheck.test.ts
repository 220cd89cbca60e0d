/*
 * Checks that a stock check doesn't write off pieces that come in while it is going on. Tables of
 * cases pair something done before the check with something done during it, and give the pieces
 * that must be left. moveDuringCheck gives each case its own style, sets its stock to ten, does
 * all the first steps, begins one check, does all the second steps and hands back functions to
 * finish the check and read the stock. Nobody counts in most of these runs, so whatever is left
 * has come in during the check.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { Form } from '../../core/people/session';
import { run, value } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { dateText, find, records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { noteFormerMoves } from '../formerMoves';

/**
 * The first two shops belong to business 1, the third to business 2.
 */
const [SHOP, SECOND, PARTNER] = [11, 12, 21];

/** The owner at work in a shop. */
function workIn(unitId: number, shopId: number) {
  // A login of his own for each place, so that all three can be at work side by side.
  const person = logIn();
  person.ask('vx-mdm-rofa-change-unit', { unitId, shopId });
  return person;
}

let first: ReturnType<typeof workIn>;
let second: ReturnType<typeof workIn>;
let partner: ReturnType<typeof workIn>;
let accountId: number;
/** Two sizes of each style that the other business has, too. */
let goods: [Form, Form][];

beforeAll(() => {
  openTestShop({ styles: 40 });
  first = workIn(1, SHOP);
  second = workIn(1, SECOND);
  partner = workIn(2, PARTNER);
  accountId = first.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows[0].id;
  const { ids } = first.ask('vx-inv-chain-move-styles', { shopId: PARTNER });
  // A style with a single colour and size is dropped, because one case moves a sale from one size
  // to another.
  goods = (ids as number[]).flatMap((tenantSpuId) => {
    const skus = records('dres_style_detail', { tenantSpuId }, { unitId: 1 } as never);
    const [one, other] = skus.map(({ colorId, sizeId }) => ({ tenantSpuId, colorId, sizeId }));
    return other ? [[one, other]] : [];
  });
  expect(goods.length).toBeGreaterThan(Object.keys(MOVES).length);
});
// Files note changes by the second, and one check follows another later.
beforeEach(() => {
  // The faked time of the test before is the starting point here, so each test begins a minute
  // later than the last one did.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 60_000 });
});
afterAll(() => {
  vi.useRealTimers();
  closeTestShop();
});

const stock = ({ tenantSpuId, colorId, sizeId }: Form, shopId = SHOP) =>
  total('stock', shopId, tenantSpuId, colorId, sizeId);

/**
 * Saves a bill with one line at price 1, so the money equals the pieces and is paid in full. A
 * negative num brings pieces back; an id saves over a former bill.
 */
const saveBy = (method: string) => (sku: Form, num: number, id?: number) =>
  first.ask(method, {
    isPend: 0,
    main: { id, hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), totalMoney: num },
    details: [{ ...sku, num, price: 1, realPrice: 1, money: num }],
    payways: [{ typeId: 1, accountId, money: num, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  }).val as number;
const sell = saveBy('vx-rofa-saveBill');
const buy = saveBy('vx-rofa-savePurchaseBill');

/**
 * Sent back with a changed line, so that the line is altered instead of being replaced by a new
 * one.
 */
const lineOf = (bill: number) => value('SELECT id FROM line WHERE bill = ?', bill);

const pieces = (sku: Form, commitNum: number) => ({ billDetails: [{ ...sku, commitNum }] });
/**
 * With an id, a transfer that was already sent gets a new number of pieces.
 */
const sendTo = (otherShopId: number, sku: Form, num: number, id?: number) =>
  first.ask('vx-rofa-saveTransfersBill', { id, otherShopId, ...pieces(sku, num) }).val as number;
/**
 * Both shops use the same id for the transfer, unlike businesses, where each side has its own
 * record.
 */
function sendAndReceive(sku: Form) {
  const id = sendTo(SECOND, sku, 4);
  second.ask('vx-inv-move-in-bill-receive', { id });
  return id;
}
const sendInChain = (sku: Form) =>
  first.ask('vx-inv-chain-move-out-bill-save', { otherShopId: PARTNER, ...pieces(sku, 4) }).val;
/**
 * The partner's record of the same transfer, which is the one that he confirms or revokes.
 */
const twinOf = (id: number): number => find('chainTransfer', id, { unitId: 1 })?.twinId;

/**
 * Takes a function instead of the person, because the tables are built when the module loads and
 * beforeAll logs people in only later.
 */
const step = (who: () => typeof first, method: string) => (_skus: [Form, Form], id: number) =>
  who().ask(method, { id });
const here = () => first;
const there = () => second;

/**
 * Leaves the plan open; nothing is posted to the stock yet.
 */
function countBefore(sku: Form, num: number): number {
  const { val: id } = first.ask('vx-rofa-saveCheckPlan', { checkType: 5, rem: randomUUID() });
  first.ask('vx-rofa-saveCheckBill', { planId: id, ...pieces(sku, num) });
  return id;
}

/**
 * Processes the check at once. From ten pieces, a count of 7 posts a difference of -3 and one of
 * 13 posts +3; a correction then sets the stock directly, after that difference.
 */
function checkBefore(sku: Form, num: number, corrected?: number) {
  const id = countBefore(sku, num);
  first.ask('vx-rofa-dealCheckPlan', { id });
  if (corrected) first.ask('vx-dres-adjustInv', { invId: SHOP, ...pieces(sku, corrected) });
  return id;
}

/**
 * Gives the id of the bill that the second step works on, or 0 where there is none.
 */
type Before = (skus: [Form, Form]) => number;
type During = (skus: [Form, Form], id: number) => unknown;

/** What was there before the check, what happens during it, and how many pieces came in by that. */
const MOVES: Record<string, [Before, During, came: number]> = {
  'a sale is cancelled': [([sku]) => sell(sku, 3), step(here, 'vx-rofa-cancellationBill'), 3],
  'a sale has fewer pieces': [([sku]) => sell(sku, 3), ([sku], id) => sell(sku, 1, id), 2],
  'a sale has more pieces': [([sku]) => sell(sku, 3), ([sku], id) => sell(sku, 5, id), 0],
  'a sale was of the other size': [
    ([sku]) => sell(sku, 3),
    ([, sku], id) => sell({ ...sku, id: lineOf(id) }, 3, id),
    3,
  ],
  'a sale is saved anew': [([sku]) => sell(sku, 3), ([sku], id) => sell(sku, 3, id), 0],
  'a customer brings pieces back': [([sku]) => sell(sku, 3), ([sku]) => sell(sku, -2), 2],
  'goods are delivered': [() => 0, ([sku]) => buy(sku, 2), 2],
  'a delivery had more pieces': [([sku]) => buy(sku, 5), ([sku], id) => buy(sku, 8, id), 3],
  'a delivery is cancelled': [([sku]) => buy(sku, 5), step(here, 'vx-rofa-cancelPurchaseBill'), 0],
  'a supplier takes fewer back': [([sku]) => buy(sku, -4), ([sku], id) => buy(sku, -1, id), 3],
  'a supplier takes none back': [
    ([sku]) => buy(sku, -4),
    step(here, 'vx-rofa-cancelPurchaseBill'),
    4,
  ],
  'fewer go to another shop': [
    ([sku]) => sendTo(SECOND, sku, 4),
    ([sku], id) => sendTo(SECOND, sku, 1, id),
    3,
  ],
  'another shop gets none': [
    ([sku]) => sendTo(SECOND, sku, 4),
    step(here, 'vx-inv-move-out-bill-cancel'),
    4,
  ],
  'another shop refuses them': [
    ([sku]) => sendTo(SECOND, sku, 4),
    step(there, 'vx-inv-move-prein-bill-cancel'),
    4,
  ],
  'another shop gives them back': [
    ([sku]) => sendAndReceive(sku),
    step(there, 'vx-inv-move-in-bill-cancel'),
    4,
  ],
  'another shop’s goods arrive': [
    ([sku]) => {
      // The second shop first gets four pieces, so that it has something to send.
      sendAndReceive(sku);
      // These four are on their way when the check begins and are received during it.
      const form = { otherShopId: SHOP, ...pieces(sku, 4) };
      return second.ask('vx-rofa-saveTransfersBill', form).val;
    },
    step(here, 'vx-inv-move-in-bill-receive'),
    4,
  ],
  'fewer go to another business': [
    ([sku]) => sendInChain(sku),
    ([sku], id) =>
      first.ask('vx-inv-chain-move-bill-edit', { id, otherShopId: PARTNER, ...pieces(sku, 1) }),
    3,
  ],
  'another business gives them back': [
    ([sku]) => {
      // This is the sender's id; the partner has to be asked with that of the twin.
      const id = sendInChain(sku);
      partner.ask('vx-inv-chain-move-bill-confirm', { id: twinOf(id) });
      return id;
    },
    (_skus, id) => {
      // The partner gives up what he confirmed before the sender cancels; after both steps the
      // four pieces are back.
      partner.ask('vx-inv-chain-move-bill-revoke', { id: twinOf(id) });
      first.ask('vx-inv-chain-move-bill-cancel', { id });
    },
    4,
  ],
  'their season begins': [
    ([{ tenantSpuId }]) => {
      // Puts the pieces aside before the check, so that they lie outside the stock when it begins.
      const spuRange = { tenantSpuIds: String(tenantSpuId) };
      first.ask('vx-inv-trans-toSeasonalInv', { spuRange });
      return 0;
    },
    ([{ tenantSpuId }]) => {
      // Brings back all ten pieces of the size, which is why ten must be left.
      const spuRange = { tenantSpuIds: String(tenantSpuId) };
      first.ask('vx-inv-trans-backFromSeasonalInv', { spuRange });
    },
    10,
  ],
};

/**
 * Taking back a check changes the books while the new check runs, yet brings no piece into the
 * shop.
 */
const takeBack = step(here, 'vx-rofa-rollBackCheckPlan');

/** No piece moves by it: what was counted stays as it was counted, and what nobody counts is missing. */
const FORMER_CHECKS: typeof MOVES = {
  'a former check is taken back': [([sku]) => checkBefore(sku, 7), takeBack, 0],
  'one that found too many is taken back': [([sku]) => checkBefore(sku, 13), takeBack, 0],
  'one with a correction after it is taken back': [([sku]) => checkBefore(sku, 7, 5), takeBack, 0],
  'one with too many and a correction is taken back': [
    ([sku]) => checkBefore(sku, 13, 5),
    takeBack,
    0,
  ],
  'a former count is booked': [
    ([sku]) => countBefore(sku, 13),
    step(here, 'vx-rofa-dealCheckPlan'),
    0,
  ],
};

/** More were sold than the shop had by its books. */
const OWED: typeof MOVES = {
  'a piece is delivered that was owed': [([sku]) => sell(sku, 11), ([sku]) => buy(sku, 1), 1],
  'what was delivered is sold again': [
    ([sku]) => sell(sku, 12),
    ([sku]) => {
      // The stock goes from -2 to 1 and then to -1. Of the three pieces that came two were sold,
      // so one must be left.
      buy(sku, 3);
      sell(sku, 2);
    },
    1,
  ],
  'nothing comes of what was owed': [([sku]) => sell(sku, 11), () => undefined, 0],
  'another check finds nothing of what came': [
    ([sku]) => sell(sku, 11),
    ([sku]) => {
      // The stock goes from -1 to 3. The inner check then counts 0 and is processed, so the outer
      // one has nothing left to keep.
      buy(sku, 4);
      first.ask('vx-rofa-dealCheckPlan', { id: countBefore(sku, 0) });
    },
    0,
  ],
};

const CHECKED_TWICE: typeof MOVES = {
  'nobody finds for a newer check what came': [
    ([sku]) => sell(sku, 11),
    ([sku]) => {
      buy(sku, 4);
      // This check begins after the delivery, so the four pieces were there for it to find. Nobody
      // counted them, and they are missing.
      const { val: id } = first.ask('vx-rofa-saveCheckPlan', { checkType: 0, rem: randomUUID() });
      first.ask('vx-rofa-dealCheckPlan', { id });
    },
    0,
  ],
};

/** All of it happens beside one check of the whole shop. */
function moveDuringCheck(moves: typeof MOVES, count?: (sku: Form, planId: number) => void) {
  // The place in the table picks the style, which keeps the cases from touching each other's
  // stock.
  const all = Object.entries(moves).map(([name, [before, during, came]], index) => {
    const skus = goods[index];
    const billDetails = skus.map((sku) => ({ ...sku, commitNum: 10 }));
    // Both sizes start with ten pieces, before the first step of the case.
    first.ask('vx-dres-adjustInv', { invId: SHOP, billDetails });
    return { name, skus, bill: before(skus), during, came };
  });
  // Puts what went before into an earlier second than the beginning of the check.
  vi.setSystemTime(Date.now() + 1000);
  const form = { checkType: 0, rem: randomUUID() };
  const { val: planId } = first.ask('vx-rofa-saveCheckPlan', form);
  // All counts are saved before the first move, so no move is already contained in a count.
  for (const { skus } of all) count?.(skus[0], planId);
  for (const { skus, bill, during } of all) during(skus, bill);
  return {
    finish: () => first.ask('vx-rofa-dealCheckPlan', { id: planId }),
    came: all.map(({ name, came }) => [name, came]),
    // Reads the stock at the time of the call, so it can be used before and after the check is
    // finished.
    left: () => all.map(({ name, skus: [sku] }) => [name, stock(sku)] as const),
  };
}

test.each([
  ['', { ...MOVES, ...FORMER_CHECKS }],
  [', nor where there were too few', OWED],
  [', unless a newer check misses it', CHECKED_TWICE],
])(
  'what comes in during a check isn’t missing, though nobody counts anything%s',
  (_where, moves) => {
    const { finish, came, left } = moveDuringCheck(moves);
    finish();
    expect(left()).toEqual(came);
  },
);

test('a check that an older program began goes on with what has come in', () => {
  // The case of the other size and those where fewer pieces go elsewhere are left out here, so
  // this test says nothing of them.
  const { 'a sale was of the other size': _size, ...moves } = MOVES;
  const noted = Object.entries(moves).filter(([name]) => !name.startsWith('fewer go'));
  const { finish, came, left } = moveDuringCheck(Object.fromEntries(noted));
  // Takes away what was noted during the moves; noteFormerMoves has to work it out again before
  // the check is finished.
  run('DELETE FROM checkMove');
  noteFormerMoves();
  finish();
  expect(left()).toEqual(came);
});

test('what moves after it was counted is neither missing nor too much', () => {
  // For the cancelled sale, for example, 7 pieces are in the books and 6 are counted. The sale's 3
  // come back, making 10, and the finished check must leave 9.
  const { finish, left } = moveDuringCheck(MOVES, (sku, planId) => {
    // One piece is missing.
    first.ask('vx-rofa-saveCheckBill', { planId, ...pieces(sku, stock(sku) - 1) });
  });
  // Worked out before the check is finished, when the books hold all the moves but not yet the
  // missing piece.
  const expected = left().map(([name, num]) => [name, num - 1]);
  finish();
  expect(left()).toEqual(expected);
});
