/*
 * Follows goods through deliveries, transfers, sales, checks and seasons, and expects each page,
 * report and the ledger to tell the same stock. Two logins of the owner, one in each shop, share a
 * jacket that beforeAll creates. The first test leads this jacket through one long chain of steps,
 * each building on the stock that the one before left. The later tests make goods of their own and
 * mostly take a size off them while its pieces are away, to see that it comes back with the
 * pieces.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../core/people/session';
import { stockOf } from '../core/records/ledger';
import { dateText, records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const [FIRST, SECOND] = [11, 12];

/** The owner at work in a shop; each has a session of his own there. */
function workIn(shopId: number) {
  const person = logIn();
  person.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId });
  return person;
}

/**
 * Filled by beforeAll, which runs after the tables of test.each are built: the cases there may
 * read these only inside their functions.
 */
let first: ReturnType<typeof workIn>;
let second: ReturnType<typeof workIn>;
/** One jacket in two sizes. */
let id: number;
/**
 * The first and the second size of the model goods, whatever sizes these really are.
 */
let medium: Form;
let supplier: number;
let large: Form;

beforeAll(() => {
  openTestShop();
  first = workIn(FIRST);
  second = workIn(SECOND);
  // Any goods with at least two sizes will do as a model: a comma in sizeIds shows them. With one
  // size only, large would stay undefined.
  const [like] = first
    .ask('vx-dres-spu-list', {})
    .rows.filter(({ sizeIds }: Form) => String(sizeIds).includes(','));
  supplier = like.suppId;
  const colorIds = String(like.colorIds).split(',')[0];
  const sizeIds = String(like.sizeIds).split(',').slice(0, 2);
  const form = { name: '羊毛外套', colorIds, sizeIds: sizeIds.join(), purPrice: 60 };
  id = first.ask('vx-dres-saveGoods', { spuCommonDto: form }).val;
  [medium, large] = sizeIds.map((sizeId) => ({
    tenantSpuId: id,
    colorId: Number(colorIds),
    sizeId: Number(sizeId),
  }));
});
afterAll(closeTestShop);

const add = (nums: number[]) => nums.reduce((sum, num) => sum + num, 0);

/** What each place says that the shop has of the jacket: one number, or the places differ. */
function toldStock(who: typeof first, shopId: number) {
  // Six numbers are gathered for one shop: four pages give five of them, as the list tells both a
  // row and a sum, and the ledger gives the last.
  const { spuStockNum } = who.ask('vx-dres-fetchGoodsDetails', { id });
  const inventory = who.ask('vx-dres-fetchGoodsInventory', { tenantSpuIds: [id] });
  // The sheet is asked with shop 0 and its rows are narrowed to the shop afterwards.
  const sheet = who.ask('vx-dres-stockSheet', { tenantSpuId: id, shopId: 0 }).rows as Form[];
  // Both flags are asked for, as the jacket is also looked up while it is stopped, and rows[0]
  // must exist then.
  const { rows, sum } = who.ask('vx-dres-spu-list', { tenantSpuIds: String(id), flags: '0,1' });
  const numsOf = (skus: Form[]) => add(skus.map(({ stockNum }) => stockNum));
  const told = [
    numsOf(spuStockNum),
    numsOf(Object.values(inventory)),
    numsOf(sheet.filter(({ invId }) => invId === shopId)),
    rows[0].invNum,
    sum.goodsCount,
    add(stockOf(id).flatMap((sku) => (sku.shopId === shopId ? sku.num : []))),
  ];
  // Equal numbers fall together in the set: six times 7 gives 7. If one differs, the whole list is
  // returned, so the failed comparison shows which place is wrong.
  const [num, ...others] = new Set(told);
  return others.length ? told : num;
}

/** What the reports say that a shop has of everything. */
function reported(who: typeof first, shopId: number) {
  // These totals cover all goods of the shop, so they are compared with one another and not with
  // the stock of the jacket.
  const today = { startDate: dateText(), endDate: dateText() };
  const diary = who.ask('vx-rofa-area-diary-for-diary', undefined, { ...today, shopIds: shopId });
  return [
    who.ask('vx-dres-spu-list', { flag: 1, pageSize: 1 }).sum.goodsCount,
    who.ask('vx-rofa-index-diary', { ...today, shopId }).invDiary.stockNum,
    diary.goodsDiary.stockNum,
  ];
}

/**
 * A negative number makes negative money: -2 pieces at 60 give -120. What `more` holds is spread
 * last and wins over the fields before it.
 */
const lines = (nums: [sku: Form, num: number][], price: number, more: Form = {}) =>
  nums.map(([sku, num]) => ({
    ...sku,
    num,
    price,
    realPrice: price,
    money: num * price,
    ...more,
  }));

/**
 * Saves a bill of the first shop that is paid in full at once, whichever method is called. `more`
 * can add to the head or replace parts of it.
 */
function save(method: string, details: Form[], more: Form = {}) {
  const totalMoney = add(details.map(({ money }) => money));
  const [account] = first.ask('vx-fin-acct-list-by-tenantReal', { shopId: FIRST }).rows;
  const cash = { typeId: 1, accountId: account.id, payFlag: 1, tallyType: 1 };
  // An even exchange, such as -100 and 100, has no money to pay and so gets no payway at all.
  const payways = totalMoney ? [{ ...cash, money: totalMoney }] : [];
  // Methods with "Purchase" in their name get the supplier; a sale is made without a customer.
  const compId = method.includes('Purchase') ? supplier : 0;
  const head = { hashKey: randomUUID(), shopId: FIRST, proDate: dateText(), totalMoney, compId };
  const form = { isPend: 0, details, payways, fin: { balance: 0 } };
  return first.ask(method, { ...form, main: { ...head, ...more } });
}

const sell = (...nums: [sku: Form, num: number][]) => save('vx-rofa-saveBill', lines(nums, 100));

// Steps only note what they find; all are compared at the end, so a failure shows from which step
// on the numbers went apart.
test('whatever happens to a jacket, its stock is the same number everywhere', () => {
  const told: Record<string, unknown> = {};
  const expected: Record<string, unknown> = {};
  /** What the shops have after a step, and what is on its way to the second one. */
  function after(step: string, work: () => unknown, inFirst: number, inSecond = 0, moving = 0) {
    work();
    // What is on its way is read from the second shop, the one that the pieces go to.
    const [{ movingNum }] = second.ask('vx-dres-spu-list', { tenantSpuIds: String(id) }).rows;
    told[step] = [toldStock(first, FIRST), toldStock(second, SECOND), movingNum];
    expected[step] = [inFirst, inSecond, moving];
    for (const [who, shopId] of [[first, FIRST] as const, [second, SECOND] as const]) {
      // Three equal reports leave one number, which makes an array of three with the step and the
      // shop. Each number that differs makes it longer, and the message then names where.
      const [num, ...others] = new Set(reported(who, shopId));
      expect([step, shopId, num, ...others]).toHaveLength(3);
    }
  }

  const order = save('vx-rofa-savePurchaseOrder', lines([[medium, 10]], 60));
  // The order is loaded once, so both deliveries refer to the same line and to the version it had
  // before the first of them.
  const { main, details } = first.ask('vx-rofa-loadPurchaseUnDeliveryData', { id: order.val });
  const receive = (num: number) =>
    save('vx-rofa-savePurchaseBill', lines([[medium, num]], 60, { relBillDetId: details[0].id }), {
      srcType: 2,
      relBillId: main.id,
      relBillVer: main.ver,
    });
  // An order alone brings no pieces: the stock must still be 0.
  after('ordered', () => undefined, 0);
  after('the first six come', () => receive(6), 6);
  // Kept for later: this delivery of four is the one that gets cancelled.
  let last: Form = {};
  after(
    'the other four come',
    () => {
      last = receive(4);
    },
    10,
  );

  const pieces = (sku: Form, commitNum: number) => [{ ...sku, commitNum }];
  let moved: Form = {};
  // The three have left the first shop but belong to no stock until they are received: 7, 0 and 3
  // under way make up the 10.
  after(
    'three go to the second shop',
    () => {
      const form = { otherShopId: SECOND, billDetails: pieces(medium, 3) };
      moved = first.ask('vx-rofa-saveTransfersBill', form);
    },
    7,
    0,
    3,
  );
  after('they arrive', () => second.ask('vx-inv-move-in-bill-receive', { id: moved.val }), 7, 3);
  // An adjustment names the number that is there, not the difference: 2 turns the 3 into 2.
  after(
    'one was missing',
    () => second.ask('vx-dres-adjustInv', { billDetails: pieces(medium, 2) }),
    7,
    2,
  );

  after('one is sold', () => sell([medium, 1]), 6, 2);
  // The medium one goes back to 7 and the large one falls to -1, so the sum stays 6.
  after('exchanged for a size that nobody had booked', () => sell([medium, -1], [large, 1]), 6, 2);
  const { val: planId } = first.ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  // The count finds 7 and 0, where the books have 7 and -1. Nothing may change before the check is
  // dealt with.
  const billDetails = [...pieces(medium, 7), ...pieces(large, 0)];
  after('counted', () => first.ask('vx-rofa-saveCheckBill', { planId, billDetails }), 6, 2);
  after('sold before the check is done', () => sell([medium, 1]), 5, 2);
  // What was sold since the count still goes off it: 7 counted, less 1, makes 6. Setting the stock
  // to the counted number would give 7 and lose that sale.
  after('checked', () => first.ask('vx-rofa-dealCheckPlan', { id: planId }), 6, 2);

  const spuRange = { tenantSpuIds: String(id) };
  after('put away', () => first.ask('vx-inv-trans-toSeasonalInv', { spuRange }), 0, 2);
  after('taken out', () => first.ask('vx-inv-trans-backFromSeasonalInv', { spuRange }), 6, 2);
  after(
    'two go back to the supplier',
    () => save('vx-rofa-savePurchaseBill', lines([[medium, -2]], 60)),
    4,
    2,
  );
  // The four pieces of that delivery go off the 4 that are left, which makes 0.
  after(
    'a delivery is cancelled though its pieces are sold',
    () => first.ask('vx-rofa-cancelPurchaseBill', { id: last.val }),
    0,
    2,
  );
  // The second shop still has 2 of this size, hence the confirmation. They must go on counting
  // there although the goods no longer list the size.
  after(
    'its size is taken away',
    () => {
      const spuCommonDto = { sizeIds: String(large.sizeId) };
      const confirmed = { confirmDeleteHasStockSpec: true };
      first.ask('vx-dres-saveGoods', { id, spuCommonDto, ...confirmed });
    },
    0,
    2,
  );
  after('stopped', () => first.ask('vx-dres-spu-disableByWhere', { spuRange }), 0, 2);
  after('started again', () => first.ask('vx-dres-spu-enableByWhere', { spuRange }), 0, 2);
  expect(told).toEqual(expected);
});

test('what a customer brings back to a shop that never had it is in the lists of that shop', () => {
  const { colorId, sizeId } = medium;
  const form = { name: '羊毛背心', colorIds: `${colorId}`, sizeIds: `${sizeId}`, isPublic: 0 };
  const tenantSpuId = first.ask('vx-dres-saveGoods', { spuCommonDto: form }).val;
  // Taken before the return, as the second shop has other goods as well.
  const before = reported(second, SECOND)[0];
  const main = { hashKey: randomUUID(), shopId: SECOND, proDate: dateText(), totalMoney: 0 };
  const details = lines([[{ ...medium, tenantSpuId }, -1]], 0);
  second.ask('vx-rofa-saveBill', { isPend: 0, main, details, payways: [], fin: { balance: 0 } });
  // One expected number for three reports: a set with a second number in it fails too.
  expect(new Set(reported(second, SECOND))).toEqual(new Set([before + 1]));
});

test('a size that is taken off its goods while their last piece is under way is there again with it', () => {
  const { colorId, sizeId } = medium;
  const form = { name: '羊毛围巾', colorIds: `${colorId}`, sizeIds: `${sizeId},${large.sizeId}` };
  const tenantSpuId = first.ask('vx-dres-saveGoods', { spuCommonDto: form }).val;
  const billDetails = [{ ...medium, tenantSpuId, commitNum: 1 }];
  first.ask('vx-dres-adjustInv', { billDetails });
  const sent = first.ask('vx-rofa-saveTransfersBill', { otherShopId: SECOND, billDetails });
  const spuCommonDto = { sizeIds: `${large.sizeId}` };
  // The piece has left the first shop and hasn't reached the second, so the size goes while
  // neither has it in stock.
  first.ask('vx-dres-saveGoods', { id: tenantSpuId, spuCommonDto });
  second.ask('vx-inv-move-in-bill-receive', { id: sent.val });
  const [style] = second.ask('vx-dres-spu-list', { tenantSpuIds: tenantSpuId }).rows;
  expect(style.sizeIds.split(',')).toContain(`${sizeId}`);
});

/**
 * Leaves goods with the large size only. Doing it twice asks for the same sizes again, which the
 * barcode cases below rely on.
 */
const dropMedium = (id: number) =>
  first.ask('vx-dres-saveGoods', { id, spuCommonDto: { sizeIds: `${large.sizeId}` } });

// Each case changes what became of the medium size's barcode while the piece is under way. The
// first clears it while the size is still there; the others drop the size first and then give the
// barcode away.
test.each<[string, (tenantSpuId: number, barcode: string) => void]>([
  [
    'is gone',
    (id) => first.ask('vx-dres-saveGoods', { id, spuBarcodes: [{ ...medium, barcode: '' }] }),
  ],
  [
    'is on the other size now',
    (id, barcode) => {
      dropMedium(id);
      first.ask('vx-dres-saveGoods', { id, spuBarcodes: [{ ...large, barcode }] });
    },
  ],
  [
    'is on other goods now',
    (id, barcode) => {
      dropMedium(id);
      // The other goods are the jacket, whose id large carries; the parameter `id` hides the outer
      // one here.
      first.ask('vx-dres-saveGoods', {
        id: large.tenantSpuId,
        spuBarcodes: [{ ...large, barcode }],
      });
    },
  ],
])(
  'whoever takes pieces in gets them, though their size was taken off and its barcode %s',
  (_case, change) => {
    const { colorId, sizeId } = medium;
    const spuCommonDto = {
      name: '羊毛手套',
      colorIds: `${colorId}`,
      sizeIds: `${sizeId},${large.sizeId}`,
    };
    const tenantSpuId = second.ask('vx-dres-saveGoods', { spuCommonDto }).val;
    // A function, as the barcodes are read before the change and again after the receipt.
    const barcodes = () =>
      records('dres_style_detail', { tenantSpuId, flag: 1 }, { unitId: 1 } as Session).map(
        ({ barcode }) => barcode,
      );
    const billDetails = [{ ...medium, tenantSpuId, commitNum: 1 }];
    second.ask('vx-dres-adjustInv', { billDetails });
    const { val: id } = second.ask('vx-rofa-saveTransfersBill', {
      otherShopId: FIRST,
      billDetails,
    });
    change(tenantSpuId, barcodes()[0]);
    dropMedium(tenantSpuId);
    logIn('13800000009').ask('vx-inv-move-in-bill-receive', { id });
    // Two sizes need two barcodes. One alone would mean that the size didn't come back, or came
    // with the barcode that the other size has now.
    expect(new Set(barcodes()).size).toBe(2);
  },
);

// Each case takes the pieces out of stock and returns the step that brings them back, so the test
// can drop the size in between.
test.each<[string, (tenantSpuId: number) => () => void]>([
  [
    'their season begins',
    (id) => {
      const spuRange = { tenantSpuIds: String(id) };
      first.ask('vx-inv-trans-toSeasonalInv', { spuRange });
      return () => first.ask('vx-inv-trans-backFromSeasonalInv', { spuRange });
    },
  ],
  [
    'the check that missed them is taken back',
    (tenantSpuId) => {
      const { val: planId } = first.ask('vx-rofa-saveCheckPlan', { checkType: 5, rem: '围巾' });
      // Counting 0 of the 2 pieces makes the check take both off; rolling it back must return
      // them.
      const billDetails = [{ ...medium, tenantSpuId, commitNum: 0 }];
      first.ask('vx-rofa-saveCheckBill', { planId, billDetails });
      first.ask('vx-rofa-dealCheckPlan', { id: planId });
      return () => first.ask('vx-rofa-rollBackCheckPlan', { id: planId });
    },
  ],
])(
  'a size that was taken off its goods is there again with its pieces when %s',
  (_case, takeAway) => {
    const { colorId, sizeId } = medium;
    const form = { name: '羊毛帽', colorIds: `${colorId}`, sizeIds: `${sizeId},${large.sizeId}` };
    const tenantSpuId = first.ask('vx-dres-saveGoods', { spuCommonDto: form }).val;
    first.ask('vx-dres-adjustInv', { billDetails: [{ ...medium, tenantSpuId, commitNum: 2 }] });
    const giveBack = takeAway(tenantSpuId);
    dropMedium(tenantSpuId);
    giveBack();
    const [style] = first.ask('vx-dres-spu-list', { tenantSpuIds: tenantSpuId }).rows;
    // Only the presence of the size matters, not its place among the others.
    expect([style.invNum, style.sizeIds.split(',')]).toEqual([
      2,
      expect.arrayContaining([`${sizeId}`]),
    ]);
  },
);

/**
 * A function, as medium and large have no value yet when this line runs.
 */
const withBothSizes = (name: string) => ({
  name,
  colorIds: `${medium.colorId}`,
  sizeIds: `${medium.sizeId},${large.sizeId}`,
});

test('a size that was taken off its goods comes back with its pieces at its own price', () => {
  const tenantSpuId = second.ask('vx-dres-saveGoods', {
    spuCommonDto: { ...withBothSizes('羊毛袜'), priceBySku: 1 },
    skuPrices: [
      { ...medium, stdprice1: 80 },
      { ...large, stdprice1: 150 },
    ],
  }).val;
  const billDetails = [{ ...medium, tenantSpuId, commitNum: 1 }];
  second.ask('vx-dres-adjustInv', { billDetails });
  const { val: id } = second.ask('vx-rofa-saveTransfersBill', { otherShopId: FIRST, billDetails });
  dropMedium(tenantSpuId);
  logIn('13800000009').ask('vx-inv-move-in-bill-receive', { id });
  const { skuPrices } = first.ask('vx-dres-fetchGoodsDetails', { id: tenantSpuId });
  const [style] = first.ask('vx-dres-spu-list', { tenantSpuIds: tenantSpuId }).rows;
  const prices = skuPrices.map(({ sizeId, stdprice1 }: Form) => [sizeId, stdprice1]);
  // Each size must have kept its own price: the returning one would be wrong with the 150 of the
  // size that stayed.
  expect(Object.fromEntries(prices)).toEqual({ [medium.sizeId]: 80, [large.sizeId]: 150 });
  expect(style.stdprice1).toBe(80);
});

test('deleted goods are in the lists with a returned piece of a size that they had lost, though others have their barcode', () => {
  const spuCommonDto = withBothSizes('羊毛披肩');
  const tenantSpuId = first.ask('vx-dres-saveGoods', { spuCommonDto }).val;
  const session = { unitId: 1 } as Session;
  const barcodes = () =>
    records('dres_style_detail', { tenantSpuId, flag: 1 }, session).map(({ barcode }) => barcode);
  dropMedium(tenantSpuId);
  // With the medium size gone, this is the barcode of the large one, which the jacket takes over
  // below.
  const [barcode] = barcodes();
  first.ask('vx-dres-spu-deleteInBatch', { spuRange: { tenantSpuIds: `${tenantSpuId}` } });
  first.ask('vx-dres-saveGoods', { id, spuBarcodes: [{ ...large, barcode }] });
  // A sale of -1 brings the piece back into goods that are deleted by now.
  sell([{ ...medium, tenantSpuId }, -1]);
  const [style] = first.ask('vx-dres-spu-list', { tenantSpuIds: tenantSpuId }).rows;
  expect([style.invNum, style.sizeIds.split(',').length]).toEqual([1, 2]);
  // The old barcode is the jacket's now, so both sizes need new ones: three different codes in
  // all. If the large size took its old one back, there would be only two.
  expect(new Set([barcode, ...barcodes()]).size).toBe(3);
});
