/*
 * Opens one test shop and asks its goods methods the same questions as people with different
 * rights. The hooks fill `boss` and `all`, which the tests share: `all` is a copy of the goods
 * taken before the first test, and a condition is checked by filtering that copy with a plain
 * predicate and comparing ids. Later tests change stock, prices, settings and the clerk's position
 * in the same shop, so a test can meet what an earlier one left. `ask` is used where an answer is
 * expected, `post` mostly where the code or message of a refusal matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import type { Form } from '../../core/people/session';
import { stockOf } from '../../core/records/ledger';
import { dateText, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

/**
 * Set by `beforeAll`, so it can be read inside a test or a function that a test calls, but not
 * while the tables of `test.each` are being built.
 */
let boss: ReturnType<typeof logIn>;
let all: Form[];

/**
 * The rows, `total` and `sum` come back together; helpers below that need just the goods take
 * `rows`.
 */
const list = (form: Form = {}) => boss.ask('vx-dres-spu-list', form);
const goodsOf = (person: typeof boss): Form[] => person.ask('vx-dres-spu-list', {}).rows;
/**
 * Sorted by number, so two lists can be compared for their members whatever their order. `map`
 * makes a new array, so the rows given in keep their own order.
 */
const ids = (rows: Form[]) => rows.map(({ id }) => id).sort((a, b) => a - b);

beforeAll(() => {
  openTestShop({ styles: 72, sales: 60 });
  boss = logIn();
  // Takes in running and stopped styles, goods and services alike. The predicates of the cases
  // pick from this list, so a style missing here would be missing from the expected result too.
  all = list({ flags: '0,1', servFlag: -1 }).rows;
});
afterAll(closeTestShop);

/**
 * Counts from the ledger instead of reading `invNum` of the row, so the stock conditions are
 * measured against a second source. A style without entries in shop 11 gives 0.
 */
const stock = ({ id }: Form) =>
  stockOf(id)
    .filter(({ shopId }) => shopId === 11)
    .reduce((sum, { num }) => sum + num, 0);

/**
 * The first value that is filled in among the styles. Asking for a value some style really has
 * makes sure that the case finds at least one.
 */
const property = (field: string) => all.find((style) => style[field])?.[field];

/**
 * Stands in for a session where a test writes a record directly with `update`, without going
 * through a method.
 */
const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

/** One colour and size of a style. */
const skuOf = ({ id: tenantSpuId, colorIds, sizeIds }: Form) => ({
  tenantSpuId,
  colorId: Number(colorIds.split(',')[0]),
  sizeId: Number(sizeIds.split(',')[0]),
});

/**
 * Takes the type first and the style second, so the result can be handed to `map` as well as
 * called on one style. It gives undefined for a style without `spuProps` or without that type.
 */
const material = (typeId: number) => (style: Form) =>
  style.spuProps?.find(({ propTypeId }: Form) => propTypeId === typeId)?.propId;

/**
 * Finds the id by the exact name, so the cases needn't know ids. An unknown name gives undefined,
 * and reading `id` of it fails the test.
 */
const classNamed = (name: string) =>
  boss
    .ask('vx-syncdata', { table: 'dres_style_class' })
    .rows.find((item: Form) => item.name === name);

const today = dateText();
/**
 * For a limit that includes its own day: a sale that ended up to yesterday is one that ended
 * before `today`.
 */
const yesterday = () => dateText(new Date(Date.now() - 24 * 60 * 60 * 1000));

/**
 * The form is a function because the table is built before `beforeAll` has run, when `all` and
 * `boss` are still undefined. The predicate says in plain code which styles of `all` the form must
 * find.
 */
type Case = [name: string, form: () => Form, test: (style: Form) => boolean];

/**
 * Fields whose condition has the same name and means plain equality. Each becomes a case of its
 * own, so adding a name here is enough to test one more.
 */
const plain = ['brandId', 'suppId', 'season', 'unit', 'styleId', 'liningId', 'gradeId'];
const more = ['originId', 'inspecterId', 'execStdId', 'safetyCatId'];

// Conditions are given as text in some cases and as numbers in others, since both must work.
// Compare the two class cases: `classId` of 上装 also finds the classes below it, such as T恤 and 衬衫,
// while `classIds` with 上装 and T恤 finds just T恤, because there a class doesn't bring its children
// along.
test.each<Case>([
  ...[...plain, ...more].map(
    (field): Case => [
      field,
      () => ({ [field]: property(field) }),
      (style) => style[field] === property(field),
    ],
  ),
  ['without brand', () => ({ brandId: -99 }), ({ brandId }) => !brandId],
  ['without season', () => ({ season: 0 }), ({ season }) => !season],
  ['without material', () => ({ liningId: -99 }), ({ liningId }) => !liningId],
  ['without supplier', () => ({ suppId: '-99' }), ({ suppId }) => !suppId],
  [
    'one of two brands',
    () => ({ brandId: `${all[1].brandId},${all[2].brandId}` }),
    ({ brandId }) => [all[1].brandId, all[2].brandId].includes(brandId),
  ],
  [
    'a class with all below it',
    () => ({ classId: classNamed('上装').id }),
    ({ vxCaption }) => /T恤|衬衫|卫衣|毛衣/.test(vxCaption.classId ?? ''),
  ],
  [
    'several classes, just these',
    () => ({ classIds: `${classNamed('上装').id},${classNamed('T恤').id}` }),
    ({ vxCaption }) => vxCaption.classId === 'T恤',
  ],
  ['without class', () => ({ classIds: '0' }), ({ classId }) => !classId],
  [
    'colours',
    () => ({ colorIds: all[0].colorIds }),
    ({ colorIds }) =>
      String(colorIds)
        .split(',')
        .some((id) => all[0].colorIds.split(',').includes(id)),
  ],
  [
    'one size',
    () => ({ sizeIds: all[0].sizeIds.split(',')[0] }),
    ({ sizeIds }) => sizeIds.split(',').includes(all[0].sizeIds.split(',')[0]),
  ],
  [
    'an inner material',
    () => ({ inmaterial: all.map(material(847)).find(Boolean) }),
    (style) => material(847)(style) === all.map(material(847)).find(Boolean),
  ],
  ['without ingredients', () => ({ ingredients: -99 }), (style) => !material(848)(style)],
  ['special offers', () => ({ special: '1' }), ({ special }) => special === 1],
  ['no special offers', () => ({ special: '0' }), ({ special }) => !special],
  ['stopped', () => ({ flag: '0' }), ({ flag }) => flag === 0],
  ['services', () => ({ servFlag: 1 }), ({ servFlag }) => servFlag === 1],
  ['goods only', () => ({ servFlag: 0 }), ({ servFlag }) => servFlag === 0],
  ['with picture', () => ({ hasPic: '1' }), ({ docId }) => Boolean(docId)],
  ['without picture', () => ({ hasPic: '0' }), ({ docId }) => !docId],
  ['prices from', () => ({ stdpriceGte: '200' }), ({ stdprice1 }) => stdprice1 >= 200],
  ['prices up to', () => ({ stdpriceLte: 199 }), ({ stdprice1 }) => stdprice1 <= 199],
  [
    'on the market since',
    () => ({ marketDateStart: all[9].marketDate }),
    ({ marketDate }) => marketDate >= all[9].marketDate,
  ],
  [
    'on the market until',
    () => ({ marketDateEnd: all[9].marketDate }),
    ({ marketDate }) => marketDate <= all[9].marketDate,
  ],
  [
    'sale ended',
    () => ({ saleEndDateLte: yesterday() }),
    ({ saleEndDate }) => Boolean(saleEndDate) && saleEndDate < today,
  ],
  ['sale ends soon', () => ({ showWarning: 1 }), ({ saleEndDate }) => saleEndDate >= today],
  ['in stock', () => ({ stockNumGt: 0 }), (style) => stock(style) > 0],
  ['out of stock', () => ({ stockNum: '0' }), (style) => stock(style) === 0],
  ['not out of stock', () => ({ hiddenZeroStockNum: '1' }), (style) => stock(style) !== 0],
  [
    'named goods',
    () => ({ tenantSpuIds: [all[3].id, all[5].id].join() }),
    ({ id }) => [all[3].id, all[5].id].includes(id),
  ],
  [
    'words of name and code',
    () => ({ searchToken: '圆领 A100' }),
    ({ name, code }) => name.includes('圆领') && code.includes('A100'),
  ],
  ['a word by its initials', () => ({ searchToken: 'YLCM' }), ({ codepy }) => /ylcm/.test(codepy)],
])('goods are found by a condition: %s', (_name, form, matches) => {
  // The form of the case comes after the defaults, so `servFlag: 1` replaces -1. A case with
  // `flag` also has `flags` overwritten, otherwise the default would compete with it. That works
  // because the case gives '0' as text, which is truthy; the number 0 would leave `flags` at
  // '0,1'.
  const found = list({ flags: '0,1', servFlag: -1, ...form(), ...(form().flag && { flags: '' }) });
  const expected = all.filter(matches);
  expect(ids(found.rows)).toEqual(ids(expected));
  expect(found.total).toBe(expected.length);
  // The case shows nothing if it takes none or all.
  expect(expected.length).toBeGreaterThan(0);
  // A condition that was silently ignored would return the whole list, and this bound rules out a
  // case in which that would look right.
  expect(expected.length).toBeLessThan(all.length);
});

// A bare date is read by JavaScript as midnight in UTC, which in New York is still the evening
// before: the 5th at 00:00 becomes the 4th at 19:00 or 20:00. The synced value must therefore be
// such that the device's own day is the one in the list.
test('devices west of London have the day on which a style was launched', () => {
  const { TZ } = process.env;
  process.env.TZ = 'America/New_York';
  const [style] = boss.ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const launched = dateText(new Date(style.marketDate));
  // Put back before the expectation, so a failure doesn't leave the other tests in New York.
  // `process.env` turns what it is given into text, so undefined would become the word
  // "undefined"; hence the fallback.
  process.env.TZ = TZ ?? '';
  expect(all.find(({ id }) => id === style.id)?.marketDate).toContain(launched);
});

// The barcode belongs to one colour and size, yet the answer must be the single style it is part
// of.
test('a scanned label finds its style', () => {
  const [, label] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 2 }).rows;
  expect(ids(list({ searchToken: label.barcode }).rows)).toEqual([label.tenantSpuId]);
});

// The total with the unset values must equal the total without them. `brand` is close to the real
// `brandId`: ignoring it would return a longer list that looks like a proper answer, so it has to
// be refused.
test('-1 and empty values are no conditions, and an unknown one is refused by its name', () => {
  const total = list({ flag: 1 }).total;
  const none = { classId: -1, classIds: '', brandId: '-1', colorIds: '', season: -1, suppId: null };
  expect(list({ flag: 1, ...none }).total).toBe(total);
  expect(boss.post('vx-dres-spu-list', { brand: 5 }).msg).toContain('brand');
});

// Each figure turns the order into a rising one: for `desc` it is negated, so 5, 3, 1 is checked
// as -5, -3, -1. A style without an end of sale counts as Infinity, since it must come last.
test.each([
  ['stockNum desc', (row: Form) => -row.invNum],
  ['stockNum asc', (row: Form) => row.invNum],
  ['salesNum desc', (row: Form) => -row.salesNum],
  ['salesNumAllShop', (row: Form) => row.salesNumAllShop],
  ['movingNum desc', (row: Form) => -row.movingNum],
  ['saleEndDate', ({ saleEndDate }: Form) => (saleEndDate ? Date.parse(saleEndDate) : Infinity)],
])('goods are ordered by %s, page after page', (orderBy, figure) => {
  // Four pages of 20 hold up to 80 goods, enough for the 72 styles of the shop.
  const pages = [1, 2, 3, 4].flatMap((pageNo) => list({ orderBy, pageNo, pageSize: 20 }).rows);
  // Equal ids mean that no style was lost between two pages or shown on both, which needs a fixed
  // order among styles with the same figure.
  expect(ids(pages)).toEqual(ids(list().rows));
  const values = pages.map(figure);
  expect(new Set(values).size).toBeGreaterThan(1);
  // Equal values are handled first because Infinity - Infinity is NaN, which is no usable answer
  // for a sort.
  expect(values).toEqual([...values].sort((a, b) => (a === b ? 0 : a - b)));
});

test('sums belong to the rows that are listed, and only some people get them', () => {
  const form = { classId: classNamed('上装').id, flag: 1 };
  const { rows, sum } = list(form);
  const total = (figure: (row: Form) => number) =>
    rows.reduce((all: number, row: Form) => all + figure(row), 0);
  // The sums are worked out again from the rows. For the cost this holds as long as `extraWorth`
  // adds nothing for these styles, since the list would count that too.
  expect(sum).toMatchObject({
    styleCount: rows.length,
    goodsCount: total(({ invNum }) => invNum),
    goodsCostPriceAll: total(({ invNum, purPrice }) => invNum * purPrice),
  });
  // What was paid includes what has been sold since.
  const listed = new Set(ids(rows));
  const bought: Form[] = boss.ask('vx-rofa-loadPurchaseDetailBill', {
    shopId: 11,
    pageSize: 0,
  }).rows;
  // Narrowed to the listed styles, as the sum follows the conditions of the list and not the whole
  // shop.
  const paid = bought.filter(({ tenantSpuId }) => listed.has(tenantSpuId));
  expect(sum.goodsTotalPurchaseCost).toBe(paid.reduce((all, { money }) => all + money, 0));
  expect(sum.goodsTotalPurchaseCost).toBeGreaterThan(sum.goodsCostPriceAll);
  expect(sum.goodsCount).toBeGreaterThan(0);
  // Without a class the list covers the running goods of the shop, so its stock and cost must
  // agree with those the diary of the home page works out by another way.
  const everything = list({ flag: 1 }).sum;
  const { invDiary } = boss.ask('vx-rofa-index-diary', { startDate: today, endDate: today });
  expect([everything.goodsCount, everything.goodsCostPriceAll]).toEqual([
    invDiary.stockNum,
    invDiary.stockMoney,
  ]);
  // A list of running goods also tells how many pieces are left of stopped ones. Asking for the
  // stopped ones themselves must give the same number.
  expect(everything.inValidSpuInvTotalNum).toBe(list({ flag: 0 }).sum.goodsCount);
  expect(everything.inValidSpuInvTotalNum).toBeGreaterThan(0);
  const clerk = logIn(CLERK);
  expect(clerk.ask('vx-dres-spu-list', form).sum).toBeUndefined();
  expect(clerk.post('vx-dres-spu-list', { shopId: 12 }).code).not.toBe(0);
});

test('the stock of another shop is told only to those who may see it, that of another unit to nobody', () => {
  const stock = 'vx-dres-fetchGoodsInventory';
  const tenantSpuIds = goodsOf(boss).map(({ id }) => id);
  expect(Object.keys(boss.ask(stock, { tenantSpuIds, shopId: 12 }))).not.toHaveLength(0);
  // Who may compare the sales of shops doesn't see their stock by that.
  const { id } = boss.ask('vx-om-getPositionList').rows.find(({ code }: Form) => code === 'clerk');
  const position = boss.ask('vx-om-role-getWithPrivs', { id });
  // This right stays in the clerk's position after the test; the next test filters it out before
  // it gives others.
  const funcs = [...position.funcs, { id: Features.diary.multiShop }];
  boss.ask('vx-om-role-saveWithPrivs', { ...position, funcs });
  expect(logIn(CLERK).post('vx-dres-spu-list', { shopId: 12 }).code).not.toBe(0);
  expect(logIn(CLERK).post(stock, { tenantSpuIds, shopId: 12 }).code).not.toBe(0);
  const wholesaler = logIn('13800000031');
  // Here the call answers with no goods instead of being refused as the clerk's is.
  expect(wholesaler.post(stock, { tenantSpuIds, shopId: 12 }).data).toEqual({});
});

test('who may look at the stock of other shops reads nowhere what these sell', () => {
  const { id } = boss.ask('vx-om-getPositionList').rows.find(({ code }: Form) => code === 'clerk');
  const { funcs, ...position } = boss.ask('vx-om-role-getWithPrivs', { id });
  const others = funcs.filter((func: Form) => func.id !== Features.diary.multiShop);
  // Exactly one of the two rights: stock of other shops yes, their trade no. The clerk logs in
  // after the position is saved.
  const seesStock = [...others, { id: Features.other.showMultiShopStock }];
  boss.ask('vx-om-role-saveWithPrivs', { ...position, funcs: seesStock });
  const clerk = logIn(CLERK);
  // The style that sold most, so there are sales that could be given away by mistake.
  const [{ id: tenantSpuId }] = boss.ask('vx-dres-spu-list', { orderBy: 'salesNum desc' }).rows;
  const sheet: Form[] = clerk.ask('vx-dres-stockSheet', { tenantSpuId, shopId: 0 }).rows;
  // The shops whose rows carry a field. A field that is left out counts as not told, while a 0
  // would count as told.
  const saying = (field: string) =>
    new Set(sheet.flatMap((row) => (row[field] === undefined ? [] : row.invId)));
  expect([saying('stockNum'), saying('salesNum'), saying('purNum')]).toEqual([
    new Set([11, 12]),
    new Set([11]),
    new Set([11]),
  ]);
  // Ordering by `salesNum` in another shop isn't refused but falls back to the usual order,
  // whereas ordering by `salesNumAllShop` below is an error.
  const there = clerk.ask('vx-dres-spu-list', { shopId: 12, orderBy: 'salesNum desc' }).rows;
  expect(there[0].stockNumAllShop).toBeGreaterThan(0);
  expect(there[0]).not.toHaveProperty('salesNum');
  expect(there[0]).not.toHaveProperty('salesNumAllShop');
  expect(clerk.post('vx-dres-spu-list', { orderBy: 'salesNumAllShop' }).code).not.toBe(0);
  // `ver` is read again after the save above, and `funcs` are those from the start, so the clerk
  // has the same rights as before this test.
  const { ver } = boss.ask('vx-om-role-getWithPrivs', { id });
  boss.ask('vx-om-role-saveWithPrivs', { ...position, ver, funcs });
});

test('what goods cost the shop is told only to those who may see it', () => {
  const clerk = logIn(CLERK);
  expect(goodsOf(boss)[0].purPrice).toBeGreaterThan(0);
  expect(goodsOf(clerk)[0]).not.toHaveProperty('purPrice');
  // The order alone would show which goods cost more, so it is refused even though the price
  // itself is left out of the rows.
  expect(clerk.post('vx-dres-spu-list', { orderBy: 'purPrice desc' }).code).not.toBe(0);
  const { tenantSpuId, compId } = boss.ask('vx-rofa-loadPurchaseDetailBill', {}).rows[0];
  const records = 'vx-dres-fetchGoodPurchageRecords';
  expect(boss.ask(records, { tenantSpuId, compId }).rows[0].price).toBeGreaterThan(0);
  const receiver = logIn('13800000009');
  const [record] = receiver.ask(records, { tenantSpuId, compId }).rows;
  const form = { tenantSpuId, billId: record.id };
  const [line] = receiver.ask('vx-dres-fetchPurchageGoodBuyDetails', form).rows;
  for (const shown of [record, line]) {
    expect(shown).not.toHaveProperty('money');
    expect(shown).not.toHaveProperty('price');
    expect(shown).not.toHaveProperty('realPrice');
  }
});

// Limits tell prices as surely as an order does: moving `stdpriceGte` up until a style vanishes
// gives its price to the cent.
test.each([
  ['order', { orderBy: 'stdprice1 desc' }],
  ['limits', { stdpriceGte: 100 }],
])('the %s of goods doesn’t tell prices to who may not see them', (_what, form) => {
  // The same form works for the boss, so the refusal below comes from missing rights and not from
  // the form.
  expect(list(form).total).toBeGreaterThan(0);
  for (const method of ['vx-dres-spu-list', 'vx-dres-spu-listInSeasonalInv']) {
    expect(logIn('13800000009').post(method, form).msg).toMatch('您当前暂无该权限');
  }
});

test('a price range means the price that the list shows, and goods below none stay when others are hidden', () => {
  const save = (values: Form) => {
    const data = Object.entries(values).map(([code, val]) => ({
      code,
      val,
      domainKind: 'business',
      ownerId: 11,
    }));
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  };
  const shown = { default_stdprice: '2', sales_special_stdprice: '3' };
  save({ enable_multiple_stdprice: '1', ...shown });
  const [special, other] = [1, 0].map(
    (kind) => all.find((style) => style.special === kind) as Form,
  );
  // Takes many pieces off one colour and size, to bring the style below none for the check on
  // hidden goods.
  boss.ask('vx-dres-adjustInv', {
    billDetails: [{ ...skuOf(other), commitNum: -1000 }],
  });
  for (const [{ id }, field] of [
    [special, 'stdprice3'],
    [other, 'stdprice2'],
  ] as const) {
    // The field in brackets comes last and wins: the special style ends with 1, 2, 77777 and the
    // other with 1, 77777, 3. So 77777 is found just when the range reads the price that the
    // settings show for that kind of style.
    update('dres_style', id, { stdprice1: 1, stdprice2: 2, stdprice3: 3, [field]: 77_777 }, owner);
  }
  const range = { stdpriceGte: 77_777, stdpriceLte: 77_777 };
  expect(ids(list(range).rows)).toEqual(ids([special, other]));
  // A stock below zero isn't zero, so hiding empty stock must keep the style; a test for more than
  // 0 would drop it.
  expect(ids(list({ ...range, hiddenZeroStockNum: 1 }).rows)).toContain(other.id);
  save({ enable_multiple_stdprice: '0' });
  // With several prices switched off the range reads `stdprice1`, which is 1 for both styles, so
  // nothing is left.
  expect(list(range).total).toBe(0);
  // The settings are set anew for the tests that follow, but both styles keep their new prices, so
  // `all` no longer matches them.
  save({ enable_multiple_stdprice: '1', default_stdprice: '1', sales_special_stdprice: '' });
});

test('the shop says how many days before the end of a sale it is warned', () => {
  const count = () => boss.ask('vx-config-getSalesEndDateCount').val;
  // Saves the number of days for shop 11 and counts anew, so each call also replaces the setting
  // of the call before.
  const warnedBefore = (val: string) => {
    const data = [
      { code: 'rofa_dres_sales_warning_days', domainKind: 'business', ownerId: 11, val },
    ];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
    return count();
  };
  const all = warnedBefore('365');
  // The number on the home page and the list it leads to must agree, as both use the same
  // condition.
  expect(all).toBe(list({ flag: 1, showWarning: 1 }).total);
  expect(all).toBeGreaterThan(warnedBefore('1'));
  expect(warnedBefore('0')).toBe(0);
});
