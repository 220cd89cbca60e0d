/*
 * Tests the goods editor from saving to stock, prices, purchases and rights, through requests of
 * people with different positions and shops. The test shop is opened once, and goods, bills and
 * parameters stay from test to test. That is why forms get running numbers, sums are compared with
 * what was there before, and a changed parameter is set back. Where a refusal is expected, the
 * tests use post and look at its code or message; ask gives the data directly.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import { minus } from '../../../src/core/numbers/DecimalMath';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { dateText, update } from '../../core/records/record';
import { logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
/**
 * Dictionary entries by typeId, filled before the first test, so that forms use colours and sizes
 * that the shop really has.
 */
let dict: Record<number, Form[]>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  dict = {};
  for (const entry of boss.ask('vx-config-list-dict', { pageSize: 0 }).rows) {
    dict[entry.typeId] = [...(dict[entry.typeId] ?? []), entry];
  }
});

/**
 * Takes the first entries of a type, leaving out those with props. The order is stable, so two
 * calls with the same type name the same colours or sizes.
 */
const codes = (typeId: number, count: number) =>
  dict[typeId]
    .filter(({ props }) => !props)
    .slice(0, count)
    .map(({ codeValue }) => Number(codeValue));

/**
 * Shared by all tests; it keeps names and hash keys apart.
 */
let number = 0;

/**
 * Two colours in three sizes with 2 pieces each, which makes 6 combinations and 12 pieces; many
 * numbers below come from this. fields replace single values of spuCommonDto, while extra replaces
 * whole parts of the form, such as stock.
 */
function styleForm(fields: Form = {}, extra: Form = {}) {
  number += 1;
  const [colorIds, sizeIds] = [codes(630, 2), codes(603, 3)];
  return {
    spuCommonDto: {
      name: `测试衬衫${number}`,
      stdprice1: 199,
      purPrice: 80,
      colorIds: colorIds.join(),
      sizeIds: sizeIds.join(),
      ...fields,
    },
    stock: colorIds.flatMap((colorId) =>
      sizeIds.map((sizeId) => ({ colorId, sizeId, stockNum: 2 })),
    ),
    ...extra,
  };
}

const detail = (id: number, who = boss) => who.ask('vx-dres-fetchGoodsDetails', { id });

test('new goods can be sold at once: code, barcodes, stock and pinyin are there', () => {
  const { val, dresCode } = boss.ask('vx-dres-saveGoods', styleForm({ name: '亚麻衬衫' }));
  const { spuBarcodes, spuStockNum, spuCommonDto } = detail(val);
  // A set drops repeats, so 6 means that each combination got a barcode of its own.
  expect(new Set(spuBarcodes.map(({ barcode }: Form) => barcode)).size).toBe(6);
  expect(spuStockNum.map(({ stockNum }: Form) => stockNum)).toEqual([2, 2, 2, 2, 2, 2]);
  expect(spuCommonDto).toMatchObject({ name: '亚麻衬衫', code: dresCode, stdprice1: 199 });
  // The first letters of the pinyin of 亚麻衬衫. The list must hold this style alone, with 6 × 2 = 12
  // pieces.
  const { rows } = boss.ask('vx-dres-spu-list', { searchToken: 'ymcs' });
  expect(rows).toMatchObject([{ id: val, invNum: 12 }]);
});

test('goods and services stay what they are', () => {
  // Returns the code only: 0 for a save that went through, below 0 for a refusal.
  const save = (id: number, form: Form) => boss.post('vx-dres-saveGoods', { id, ...form }).code;
  const coats = boss.ask('vx-dres-saveGoods', styleForm()).val;
  const cleaning = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '干洗', stdprice1: 45 },
    spuExtraDto: { servFlag: 1 },
  }).val;
  expect(save(coats, { spuExtraDto: { servFlag: 1 } })).toBeLessThan(0);
  expect(save(cleaning, { spuExtraDto: { servFlag: 0 } })).toBeLessThan(0);
  // What the editor says anyway changes nothing.
  expect(save(coats, { spuExtraDto: { servFlag: 0 }, spuCommonDto: { stdprice1: 210 } })).toBe(0);
  expect(save(cleaning, { spuExtraDto: { servFlag: 1 }, spuCommonDto: { stdprice1: 50 } })).toBe(0);
});

test('a repeated save makes one style, and a changed one goes over it with its stock', () => {
  const form = styleForm();
  // styleForm has just raised the number, so no other test uses this key.
  const key = { hashKey: `lost ${number}` };
  const first = boss.ask('vx-dres-saveGoods', form, key);
  expect(boss.ask('vx-dres-saveGoods', form, key)).toEqual(first);
  const [sku] = form.stock;
  // The same key as before, but now with the id and another stock. It must not be answered like
  // the repeat above: the 2 pieces of the first combination become 7.
  const changed = { ...form, id: first.val, stock: [{ ...sku, stockNum: 7 }] };
  boss.ask('vx-dres-saveGoods', changed, key);
  expect(detail(first.val).spuStockNum[0].stockNum).toBe(7);
});

test.each(['none', 'one'])(
  'who never heard of his new goods, and saves them in another colour, has as many: %s sold since',
  (sold) => {
    // The second and third colour of the dictionary: the goods are first saved in former, then in
    // color.
    const [former, color] = codes(630, 3).slice(1);
    const [sizeId] = codes(603, 1);
    const formOf = (colorId: number) => ({
      ...styleForm({ colorIds: String(colorId), sizeIds: String(sizeId) }),
      stock: [{ colorId, sizeId, stockNum: 5 }],
    });
    // Both saves below carry this key, as when the answer to the first one got lost and the person
    // went on editing.
    const key = { hashKey: `colour ${number}` };
    const { val: id } = boss.ask('vx-dres-saveGoods', formOf(former), key);
    if (sold === 'one') {
      // Sets the count from 5 to 4, so the stock is no longer what the first save made.
      const piece = { tenantSpuId: id, colorId: former, sizeId, commitNum: 4 };
      boss.ask('vx-dres-adjustInv', { billDetails: [piece] });
    }
    // Only stock that has changed since needs the consent; in the other case the save has to go
    // through without it.
    const agreed = { id, confirmDeleteHasStockSpec: sold === 'one' };
    boss.ask('vx-dres-saveGoods', { ...formOf(color), ...agreed }, key);
    const stock = detail(id).spuStockNum.filter(({ stockNum }: Form) => stockNum);
    // With no sale the 5 pieces of the new form count, not 5 + 5. With one sold, the 4 that are
    // left move to the new colour. Rows with 0 are filtered out above, so the former colour must
    // be empty.
    expect(stock).toMatchObject([{ colorId: color, stockNum: sold === 'one' ? 4 : 5 }]);
  },
);

test('what was bought in a colour that turned out to be wrong goes back, or is cancelled, in the right one', () => {
  const [wrong, right] = codes(630, 2);
  const [sizeId] = codes(603, 1);
  const common = { colorIds: String(wrong), sizeIds: String(sizeId) };
  // Starts without stock, so that all pieces in this test come from the purchases.
  const { val: id } = boss.ask('vx-dres-saveGoods', { ...styleForm(common), stock: [] });
  const session = boss.record as Session;
  // Always books in the wrong colour, even after the correction; a negative num is a return. The
  // number is raised for each bill, as two bills with one key would pass for a repeat.
  const buy = (num: number) => {
    const line = { tenantSpuId: id, colorId: wrong, sizeId, num, price: 80, realPrice: 80 };
    number += 1;
    const main = { hashKey: `bought ${number}`, shopId: 11, proDate: dateText() };
    return boss.ask('vx-rofa-savePurchaseBill', {
      details: [{ ...line, money: 80 * num }],
      main: { ...main, compId: supplier, totalMoney: 80 * num },
      payways: [],
    }).val;
  };
  const stock = () =>
    detail(id)
      .spuStockNum.filter(({ stockNum }: Form) => stockNum)
      .map(({ colorId, stockNum }: Form) => [colorId, stockNum]);
  // Has to stand before the first call of buy, which reads it.
  const supplier = boss.ask('vx-mdm-fetchSupplierList', {}).rows[0].id;
  const bill = buy(5);
  const correction = { id, spuCommonDto: { colorIds: String(right) } };
  // The 5 pieces bought so far lie in the wrong colour, so taking that colour away needs the
  // consent.
  boss.ask('vx-dres-saveGoods', { ...correction, confirmDeleteHasStockSpec: true });
  saveParam('shop', 11, 'invinout_checknum', '1', session);
  const back = buy(-2);
  // The return names the wrong colour, yet it is taken from the right one: 5 - 2 = 3.
  expect(stock()).toEqual([[right, 3]]);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: back });
  // Cancelling the return brings its 2 pieces back, 3 + 2 = 5; cancelling the purchase then takes
  // all 5 away.
  expect(stock()).toEqual([[right, 5]]);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: bill });
  expect(stock()).toEqual([]);
  // The parameter belongs to the shop that the following tests use too.
  saveParam('shop', 11, 'invinout_checknum', '0', session);
});

test('a size with stock goes only after a question, and comes back with its stock', () => {
  const { val: id } = boss.ask('vx-dres-saveGoods', styleForm());
  const { spuCommonDto, ver } = detail(id);
  const [first, ...others] = spuCommonDto.sizeIds.split(',');
  // Carries the version that was read, which matters twice: it is current for the first saves and
  // out of date further down.
  const fewer = { id, ver, spuCommonDto: { sizeIds: others.join() } };
  // The subCode tells this question apart from a plain refusal; the same form with the consent
  // goes through.
  expect(boss.post('vx-dres-saveGoods', fewer)).toMatchObject({ code: -1, subCode: -1102 });
  boss.ask('vx-dres-saveGoods', { ...fewer, confirmDeleteHasStockSpec: true });
  const removed = detail(id);
  // Two colours in the two sizes that are left make 4 barcodes. The stock keeps its 6 rows, since
  // the pieces of the removed size still exist.
  expect(removed.spuBarcodes).toHaveLength(4);
  expect(removed.spuStockNum).toHaveLength(6);
  const { barcode } = detail(id).spuBarcodes[0];
  // The save with the consent has changed the goods, so the version in fewer is no longer the
  // current one.
  expect(boss.post('vx-dres-saveGoods', fewer).msg).toMatch('已被他人修改');
  // Sent without a version, and without any stock: the size is only named again.
  const again = { id, spuCommonDto: { sizeIds: [first, ...others].join() } };
  boss.ask('vx-dres-saveGoods', again);
  const { spuBarcodes } = detail(id);
  expect(spuBarcodes).toHaveLength(6);
  // A combination that stayed all the time must keep its barcode when the others come back.
  expect(spuBarcodes).toContainEqual(expect.objectContaining({ barcode }));
});

test('goods of two suppliers with the same code: the new ones get another one, once somebody agrees', () => {
  const { code } = detailOfFirst().spuCommonDto;
  const form = styleForm({ code });
  // The message of the refusal is itself the consent: sent back word for word, it agrees to
  // exactly the code it names.
  const { msg: consent } = boss.post('vx-dres-saveGoods', form);
  expect(consent).toContain(`${code}-2`);
  expect(boss.ask('vx-dres-saveGoods', { ...form, consent }).dresCode).toBe(`${code}-2`);
});

// The forms are functions because this table is built before beforeAll has run, when there is no
// login and no dictionary yet.
test.each([
  ['a name of blanks', () => styleForm({ name: '  ' }), '名称'],
  ['a code in use', () => styleForm({ code: detailOfFirst().spuCommonDto.code }), '已存在'],
  [
    'a barcode of other goods',
    () => {
      const form = styleForm();
      const { barcode } = detailOfFirst().spuBarcodes[0];
      // Only the first combination gets the barcode that belongs to other goods.
      return { ...form, spuBarcodes: [{ ...form.stock[0], barcode }] };
    },
    '已被其他货品使用',
  ],
  [
    'a barcode twice',
    () => {
      const form = styleForm();
      // All six combinations of the same form share one barcode, so the clash lies within the
      // form.
      return { ...form, spuBarcodes: form.stock.map((sku) => ({ ...sku, barcode: 'same' })) };
    },
    '重复',
  ],
  ['a price below 0', () => styleForm({ stdprice1: -1 }), '小于0'],
])('refused: %s', (_reason, form, message) => {
  expect(boss.post('vx-dres-saveGoods', form()).msg).toMatch(message);
});

/**
 * Some goods that exist already: the first row of the list. Declared after the table above, which
 * works because the functions there run only with the tests.
 */
const detailOfFirst = () => detail(boss.ask('vx-dres-spu-list', { pageSize: 1 }).rows[0].id);

test('people see and change what their position allows, and keep the rest', () => {
  const { val: id } = boss.ask('vx-dres-saveGoods', styleForm());
  // The field must be missing, not just empty, for somebody who may not see purchase prices.
  expect(detail(id, clerk).spuCommonDto).not.toHaveProperty('purPrice');
  expect(clerk.post('vx-dres-saveGoods', styleForm()).code).toBeLessThan(0);
  const warehouse = logIn('13800000008');
  const save = (spuCommonDto: Form) => warehouse.post('vx-dres-saveGoods', { id, spuCommonDto });
  expect(save({ name: '改名' }).msg).toMatch('权限');
  expect(save({ stdprice1: 1 }).msg).toMatch('权限');
  // The remark is open to this position, although name and price are not. The save sends nothing
  // else, and the prices must still be there afterwards.
  const form = { id, spuExtraDto: { rem: '易皱' } };
  expect(warehouse.post('vx-dres-saveGoods', form).code).toBe(0);
  expect(detail(id)).toMatchObject({
    spuCommonDto: { purPrice: 80, stdprice1: 199 },
    spuExtraDto: { rem: '易皱' },
  });
});

test('goods that are not shared are unknown in the other shop until they are', () => {
  const { val: id } = boss.ask('vx-dres-saveGoods', styleForm());
  const other = logIn('13800000004');
  // Asks in three ways, as the goods could show up in the synchronised styles, in their
  // combinations or in the list. Called before and after sharing.
  const knows = () => [
    other.ask('vx-syncdata', { table: 'dres_style' }).rows.some((row: Form) => row.id === id),
    other
      .ask('vx-syncdata', { table: 'dres_style_detail' })
      .rows.some((row: Form) => row.tenantSpuId === id),
    other.ask('vx-dres-spu-list', { pageSize: 0 }).rows.some((row: Form) => row.id === id),
  ];
  expect(knows()).toEqual([false, false, false]);
  const asked = { spuGroup: '', tenantSpuId: id };
  expect(boss.ask('vx-dres-findShopsWithoutSpu', asked).rows).toMatchObject([{ name: '万象城店' }]);
  boss.ask('vx-dres-saveGoods', { id, spuExtraDto: { isPublic: true } });
  expect(knows()).toEqual([true, true, true]);
});

test('opening stock that counts later waits in a purchase', () => {
  const form = styleForm({}, { directInv: false });
  const { val: id } = boss.ask('vx-dres-saveGoods', form);
  // No stock rows at all, rather than rows with 0; the 12 pieces are found in the waiting purchase
  // instead.
  expect(detail(id).spuStockNum).toEqual([]);
  const { rows } = boss.ask('vx-trade-pendBill-findPendPurchaseBill');
  expect(rows).toContainEqual(expect.objectContaining({ totalNum: 12, srcType: 7 }));
});

test('a delivery that brings several new styles waits in one purchase for each supplier', () => {
  const [a, b] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
  const styleOf = (supplier: Form, name: string) =>
    styleForm({ name }, { directInv: false, spuExtraDto: { orgSuppId: supplier.id } });
  // Pieces and money of the waiting purchases, for a and b separately.
  const waiting = () => {
    const { rows } = boss.ask('vx-trade-pendBill-findPendPurchaseBill');
    return [a, b].map(({ id }) =>
      rows.flatMap(({ compId, totalNum, totalMoney }: Form) =>
        compId === id ? [[totalNum, totalMoney]] : [],
      ),
    );
  };
  // Purchases that waited before are kept as they are; the new one is expected in front of them.
  const [beforeA, beforeB] = waiting();
  boss.ask('vx-dres-saveGoods', styleOf(a, '新到一款'));
  boss.ask('vx-dres-saveGoods', styleOf(b, '别家一款'));
  boss.ask('vx-dres-saveGoods', styleOf(a, '新到两款'));
  // Each style has 12 pieces at 80, which is 960. Both styles of a add up to 24 and 1920, though
  // one of b came in between.
  expect(waiting()).toEqual([
    [[24, 1920], ...beforeA],
    [[12, 960], ...beforeB],
  ]);
});

test('what somebody has typed into a purchase that waits stays when the next new style joins it', () => {
  // The third supplier, because the test before leaves purchases for the first two.
  const [, , supplier] = boss.ask('vx-syncdata', { table: 'sc_org_supp' }).rows;
  // Saves one more new style of this supplier and returns his purchases that wait afterwards.
  const arrive = () => {
    const extra = { directInv: false, spuExtraDto: { orgSuppId: supplier.id } };
    boss.ask('vx-dres-saveGoods', styleForm({}, extra));
    const { rows } = boss.ask('vx-trade-pendBill-findPendPurchaseBill');
    return rows.filter(({ compId }: Form) => compId === supplier.id);
  };
  const [{ id }] = arrive();
  const { main, details } = boss.ask('vx-rofa-getBillFull', { id, isPend: 1 });
  // The total fits the other amounts: 960 for the goods + 15 - 5 = 970.
  const typed = { rem: '缺一箱', otherCost: 15, favorMoney: 5, totalMoney: 970 };
  // pendId and pendVer tie the save to the purchase that waits, which is to stay waiting.
  const form = { pendId: id, pendVer: main.ver, isPend: 1, details, payways: [] };
  const hashKey = randomUUID();
  boss.ask('vx-rofa-savePurchaseBill', { ...form, main: { ...main, ...typed, hashKey } });
  // Still a single purchase with the same id. The second style adds 12 pieces and 960, so 970
  // becomes 1930 and the typed amounts remain in it.
  expect(arrive()).toMatchObject([{ id, ...typed, totalNum: 24, totalMoney: 1930 }]);
});

test('each colour and size has its prices, of which lists show the lowest', () => {
  const form = styleForm({ stdprice1: 0 }, {});
  // The prices run from 100 to 105 over the six combinations. The style itself has 0, so the 100
  // expected below can only come from them.
  const skuPrices = form.stock.map(({ colorId, sizeId }, index) => ({
    colorId,
    sizeId,
    purPrice: 50,
    stdprice1: 100 + index,
  }));
  const priced = { ...form, spuExtraDto: { priceBySku: true }, skuPrices };
  const { val: id } = boss.ask('vx-dres-saveGoods', priced);
  expect(detail(id)).toMatchObject({
    spuCommonDto: { stdprice1: 100 },
    priceRange: { stdprice1: { minPrice: 100, maxPrice: 105 }, purPrice: { minPrice: 50 } },
  });
  expect(boss.ask('vx-syncdata', { table: 'dres_shop_sku' }).rows).toContainEqual(
    expect.objectContaining({ tenantSpuId: id, stdprice1: 105 }),
  );
});

/** Two pieces in each of six colours and sizes; the first colour costs 100, the second one 150. */
function pricedForm(extra: Form = {}) {
  // The stock is listed colour by colour, so the indexes 0 to 2 are the three sizes of the first
  // colour.
  const form = styleForm({}, extra);
  const skuPrices = form.stock.map(({ colorId, sizeId }, index) => ({
    colorId,
    sizeId,
    purPrice: index < 3 ? 100 : 150,
    stdprice1: 300,
  }));
  return { ...form, spuExtraDto: { priceBySku: true }, skuPrices };
}

test('stock that waits for its purchase costs what its colours and sizes cost', () => {
  const { val: id } = boss.ask('vx-dres-saveGoods', pricedForm({ directInv: false }));
  const { rows } = boss.ask('vx-trade-pendBill-findPendPurchaseBill');
  const lines = rows.flatMap(
    (pend: Form) => boss.ask('vx-rofa-getBillFull', { id: pend.id, isPend: 1 }).details,
  );
  const own = lines.filter(({ tenantSpuId }: Form) => tenantSpuId === id);
  // In the order of the form, with the price of each combination and not the 80 of the style.
  expect(own.map(({ realPrice }: Form) => realPrice)).toEqual([100, 100, 100, 150, 150, 150]);
});

test('stock is worth what its colours and sizes cost, wherever it is added up', () => {
  const today = { startDate: dateText(), endDate: dateText() };
  // The same value from three places that add it up separately: the goods list and two daily
  // reports.
  const worth = () => [
    boss.ask('vx-dres-spu-list', { flags: '1' }).sum.invTotalCost,
    boss.ask('vx-rofa-index-diary', today).invDiary.stockMoney,
    boss.ask('vx-rofa-area-diary-for-diary', undefined, { ...today, shopIds: '11' }).goodsDiary
      .stockMoney,
  ];
  const before = worth();
  boss.ask('vx-dres-saveGoods', pricedForm());
  // 3 sizes × 2 pieces × 100 = 600, and 3 × 2 × 150 = 900, together 1500. Only the difference
  // counts, as other tests have left stock behind.
  expect(worth().map((money, index) => minus(money, before[index]))).toEqual([1500, 1500, 1500]);
});

test('members pay by the shop’s rule where a colour and size has a price of its own, too', () => {
  const form = styleForm({ stdprice1: 0 }, {});
  // The array holds an entry for the first three only; for the rest the index gives undefined, and
  // spreading that adds no field.
  const skuPrices = form.stock.map(({ colorId, sizeId }, index) => ({
    colorId,
    sizeId,
    stdprice1: 100 * (index + 1),
    // Emptied, written down as 0, and a price that somebody wants.
    ...[{ stdprice2: '' }, { stdprice2: 0 }, { stdprice2: 250 }][index],
  }));
  const priced = { ...form, spuExtraDto: { priceBySku: true }, skuPrices };
  const { val: id } = boss.ask('vx-dres-saveGoods', priced);
  const members = detail(id).skuPrices.map(({ stdprice2 }: Form) => stdprice2);
  // Empty and missing prices follow the rule, here 95%: 100 gives 95 and 400 gives 380. A 0 that
  // was written down stays 0, and so does the wish for 250.
  expect(members).toEqual([95, 0, 250, 380, 475, 570]);
});

test('goods that another shop keeps to itself are neither changed nor counted here', () => {
  const form = styleForm();
  const { val: id } = boss.ask('vx-dres-saveGoods', form);
  const other = logIn('13800000004');
  expect(other.post('vx-dres-fetchGoodsDetails', { id }).msg).toMatch('本店没有');
  // Written straight to the record, past the editor: the goods now belong to the other shop alone.
  update('dres_style', id, { inShops: String(other.record.shopId) }, boss.record as Session);
  const rem = { id, spuExtraDto: { rem: '别店' } };
  expect(boss.post('vx-dres-saveGoods', rem).msg).toMatch('切换到对应门店');
  const billDetails = [{ ...form.stock[0], tenantSpuId: id, commitNum: 9 }];
  // Counting is refused like editing, though the boss's shop made these goods and has stock of
  // them.
  expect(boss.post('vx-dres-adjustInv', { billDetails }).msg).toMatch('本店没有');
});

test('who may change no prices can not make all colours and sizes cost the same', () => {
  const form = styleForm();
  const skuPrices = form.stock.map(({ colorId, sizeId }, index) => ({
    colorId,
    sizeId,
    stdprice1: 100 + index,
  }));
  const { val: id } = boss.ask('vx-dres-saveGoods', {
    ...form,
    spuExtraDto: { priceBySku: true },
    skuPrices,
  });
  // Holds no price at all, yet it would drop the prices of the single combinations, so it needs
  // the right to change prices.
  const asOne = { id, spuExtraDto: { priceBySku: false } };
  expect(logIn('13800000008').post('vx-dres-saveGoods', asOne).msg).toMatch('权限');
  // The refused save has left all six prices in place; the boss's save below removes them.
  expect(detail(id).skuPrices).toHaveLength(6);
  boss.ask('vx-dres-saveGoods', asOne);
  expect(detail(id).skuPrices).toEqual([]);
});

// 0 is tried as well because it is falsy like the empty text, but an ordinary discount before it
// is emptied.
test.each([0.8, 0])('an emptied discount of %s is the whole price', (discount) => {
  const { val: id } = boss.ask('vx-dres-saveGoods', styleForm());
  boss.ask('vx-dres-saveGoods', { id, spuCommonDto: { discount } });
  boss.ask('vx-dres-saveGoods', { id, spuCommonDto: { discount: '' } });
  expect(detail(id).spuCommonDto.discount).toBe(1);
  // The discount is a factor, with 1 for the whole price, so 85 is refused instead of being read
  // as a percentage.
  const tooMuch = { id, spuCommonDto: { discount: 85 } };
  expect(boss.post('vx-dres-saveGoods', tooMuch).code).toBe(-1);
});

test('shared goods of a group reach the shops of that group only', () => {
  const other = logIn('13800000004');
  const session = boss.record as Session;
  update('shop', other.record.shopId, { spuGroups: '2' }, session);
  const spuExtraDto = { isPublic: true, spuGroups: 3 };
  // Makes a new style with each call, so the second check isn't about goods that the shop was
  // refused before.
  const share = () => boss.ask('vx-dres-saveGoods', styleForm({}, { spuExtraDto })).val;
  expect(other.post('vx-dres-fetchGoodsDetails', { id: share() }).msg).toMatch('本店没有');
  // The shop stays in group 2 and joins 3 as well; one group in common is enough.
  update('shop', other.record.shopId, { spuGroups: '2,3' }, session);
  expect(other.post('vx-dres-fetchGoodsDetails', { id: share() }).code).toBe(0);
});
