import { afterAll, beforeAll, expect, test } from 'vitest';
import { ReplenishmentType, standardRule } from '../../../src/statistics/tags/smartTagRule';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { rows } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { dateText, records, update } from '../../core/records/record';
import { openBy, openGoods, skuKey } from '../../stock/openGoods';
import { lastDays, suggestedNum } from '../../stock/replenishment';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

let boss: ReturnType<typeof logIn>;
let skus: Form[];

beforeAll(() => {
  openTestShop({ styles: 60, sales: 120 });
  boss = logIn();
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
});
afterAll(closeTestShop);

const { ByPlannedSales, BySkuWarning } = ReplenishmentType;

test.each([
  ['two weeks of what sells', ByPlannedSales, { soldNum: 30 }, 14],
  ['part of a piece is a whole one', ByPlannedSales, { soldNum: 1 }, 1],
  [
    'what is there and on its way counts',
    ByPlannedSales,
    { soldNum: 30, stockNum: 5, comingNum: 4 },
    5,
  ],
  ['more than enough is no order', ByPlannedSales, { soldNum: 30, stockNum: 50 }, 0],
  [
    'what was sold without being bought is wanted too',
    ByPlannedSales,
    { soldNum: 30, stockNum: -2 },
    16,
  ],
  ['what doesn’t sell isn’t wanted', ByPlannedSales, { stockNum: -2 }, 0],
  ['below the lower bound up to the upper', BySkuWarning, { stockNum: 2, lower: 3, upper: 10 }, 8],
  ['at the bound nothing', BySkuWarning, { stockNum: 3, lower: 3, upper: 10 }, 0],
  [
    'without an upper bound up to the lower',
    BySkuWarning,
    { stockNum: 2, lower: 3, comingNum: 0 },
    1,
  ],
  [
    'what is coming fills it up',
    BySkuWarning,
    { stockNum: 2, lower: 3, upper: 10, comingNum: 8 },
    0,
  ],
  ['what was sold without a bound, once it is sold out', BySkuWarning, { soldNum: 1 }, 1],
  ['not as long as there is one', BySkuWarning, { soldNum: 1, stockNum: 1 }, 0],
  ['nor what nobody has bought', BySkuWarning, { stockNum: -1 }, 0],
])('%s', (_reason, type, need, num) => {
  const nothing = { soldNum: 0, stockNum: 0, comingNum: 0, lower: 0, upper: 0 };
  const rule = { ...standardRule, replenishmentRule: { type } };
  expect(suggestedNum({ ...nothing, ...need }, rule)).toBe(num);
});

test.each([
  ['up to the upper bound', 2, { refillBy: 'upper' }, 6],
  ['up to the lower bound', 2, { refillBy: 'lower' }, 1],
  ['by the same number, less what is coming', 2, { refillBy: 'num', refillNum: 5 }, 3],
  ['by it too where more was sold than was there', -8, { refillBy: 'num', refillNum: 5 }, 3],
] as const)('what runs out is filled up %s', (_way, stockNum, refill, num) => {
  const rule = { ...standardRule, replenishmentRule: { type: BySkuWarning, ...refill } };
  const need = { soldNum: 0, stockNum, comingNum: 2, lower: 5, upper: 10 };
  expect(suggestedNum(need, rule)).toBe(num);
  setRule(rule);
  expect(boss.ask('vx-rofa-getSmartTagRule').replenishmentRule).toEqual(rule.replenishmentRule);
  setRule(standardRule);
});

const goodsOf = (tagName: string, form: Form = {}): Form[] =>
  boss.ask('vx-rofa-fetchSmartTagGoods', { tagName, ...form }).rows;

const setRule = (rule: Form) => boss.ask('vx-rofa-saveSmartTagRule', rule);

test('every goods that sold has one tag, and other rates cut elsewhere', () => {
  const tags = () => ['hot', 'popular', 'regular'].map((tag) => goodsOf(tag));
  const [hot, popular, regular] = tags();
  const all = [...hot, ...popular, ...regular];
  expect(new Set(all.map(({ id }) => id)).size).toBe(all.length);
  const sold = all.map(({ day30salesNum }) => day30salesNum);
  expect(sold).toEqual(sold.toSorted((a, b) => b - a));
  expect(hot.length).toBe(Math.ceil(all.length * 0.2));
  setRule({ hotRate: 40, popularRate: 90 });
  expect(tags()[0].length).toBe(Math.ceil(all.length * 0.4));
  for (const wrong of [{ hotRate: 95 }, { popularRate: 101 }, { planDays: 0 }, { hotRate: 2.5 }]) {
    expect(boss.post('vx-rofa-saveSmartTagRule', wrong).code).toBeLessThan(0);
  }
  setRule({ hotRate: 20, popularRate: 50 });
});

const listOf = (tagName?: string, shopId = 11): Form[] =>
  boss.ask('vx-rofa-fetchSpuReplenishmentList', { tagName, shopId }).rows;

const suggestedOf = ({ skus: own }: Form) => sum(own.map(({ replenishNum }: Form) => replenishNum));

test('goods whose supplier was stopped are ordered from nobody until somebody chooses another', () => {
  const suppliers = () => listOf().map(({ skus: [first] }) => first.suppId);
  const suppId = suppliers().find(Boolean);
  const switchTo = (flag: 0 | 1) =>
    update('sc_org_supp', suppId, { flag }, { unitId: 1 } as Session);
  switchTo(0);
  const [left] = [suppliers(), switchTo(1)];
  expect([left.includes(suppId), left.length]).toEqual([false, suppliers().length]);
});

test('what is suggested is what the tag says, and once ordered it isn’t suggested again', () => {
  const hot = goodsOf('hot', { shopIds: 11 });
  const suggested = listOf('hot');
  expect(suggested.length).toBeGreaterThan(0);
  for (const style of suggested) {
    expect(hot.find(({ id }) => id === style.id)?.replenishNum).toBe(suggestedOf(style));
  }
  expect(listOf().length).toBeGreaterThan(suggested.length);

  const details = suggested.flatMap(({ id, skus: own }) =>
    own
      .filter(({ suppId }: Form) => suppId)
      .map(({ colorId, sizeId, replenishNum: num, purPrice: price }: Form) => ({
        tenantSpuId: id,
        colorId,
        sizeId,
        num,
        price,
        realPrice: price,
        money: num * price,
      })),
  );
  const main = { hashKey: 'replenished', shopId: 11, ownerId: 101, proDate: dateText() };
  const order = { main, details };
  boss.ask('vx-rofa-savePurchaseOrderBillBatch', order);
  boss.ask('vx-rofa-savePurchaseOrderBillBatch', order);
  expect(listOf('hot').filter(({ skus: own }) => own[0].suppId)).toEqual([]);
});

test('by warning, a size below its bound is filled up, and one that is sold out', () => {
  const session = { unitId: 1, shopId: 11 } as Session;
  saveParam('shop', 11, 'rofa_inv_warning_mode', '2', session);
  const [sku] = skus.filter(({ flag = 1 }) => flag === 1);
  update('dres_style_detail', sku.id, { invWarningLower: 500, invWarningUpper: 510 }, session);
  setRule({ replenishmentRule: { type: BySkuWarning } });
  const open = openBy(openGoods([11], session), skuKey);
  const filledTo = listOf().flatMap(({ id, skus: own }) =>
    own.map(({ tenantSkuId, colorId, sizeId, replenishNum, totalStockNum }: Form) => {
      const orderNum = open.get(skuKey({ tenantSpuId: id, colorId, sizeId }))?.orderNum ?? 0;
      return { tenantSkuId, orderNum, num: replenishNum + totalStockNum };
    }),
  );
  const others = filledTo.filter(({ tenantSkuId }) => tenantSkuId !== sku.id);
  expect(filledTo).toContainEqual(expect.objectContaining({ tenantSkuId: sku.id, num: 510 }));
  for (const { num, orderNum } of others) expect(num).toBe(Math.max(1, orderNum));
  saveParam('shop', 11, 'rofa_inv_warning_mode', '1', session);
  setRule({ replenishmentRule: { type: ByPlannedSales } });
});

test('where the shop watches whole styles, what one lacks is shared out to what there is least of', () => {
  setRule({ replenishmentRule: { type: BySkuWarning } });
  const session = { unitId: 1, shopId: 11 } as Session;
  const [{ tenantSpuId: id }] = skus.filter(({ flag = 1 }) => flag === 1);
  const own = (): Form[] =>
    boss
      .ask('vx-rofa-fetchSpuReplenishmentList', { id, shopId: 11 })
      .rows.flatMap((style: Form) => style.skus);
  const stocked = stockIn([11]).get(id) ?? 0;
  const coming = openGoods([11], session)
    .filter(({ tenantSpuId }) => tenantSpuId === id)
    .map(({ puringNum, movingNum }) => puringNum + movingNum);
  const there = sum([stocked, ...coming]);
  const suggest = (invWarnMin: number | '') => {
    update('dres_style', id, { invWarnMin, invWarnMax: '' }, session);
    return own().map(({ replenishNum }) => replenishNum);
  };
  expect(suggest('')).toEqual([]);
  expect(suggest(stocked)).toEqual([]);
  expect(sum(suggest(there + 2))).toBe(2);
  expect(sum(suggest(there + 1000))).toBe(1000);
  const nums = own().map((sku) => sku.totalStockNum + sku.replenishNum);
  expect(Math.max(...nums) - Math.min(...nums)).toBeLessThanOrEqual(1);
  update('dres_style', id, { invWarnMin: '' }, session);
  setRule({ replenishmentRule: { type: ByPlannedSales } });
});

test('a tag suggests for several shops what each of them lacks by itself', () => {
  const shops = records('shop', { flag: 1 }, { unitId: 1 } as Session);
  const each = shops.flatMap(({ id }) => listOf(undefined, id));
  const hot = goodsOf('hot');
  expect(hot.map(({ replenishNum }) => replenishNum)).toEqual(
    hot.map(({ id }) => sum(each.filter((style) => style.id === id).map(suggestedOf))),
  );
});

test('by warning, what one shop lacks is suggested though another has plenty', () => {
  const session = { unitId: 1, shopId: 11 } as Session;
  const [{ id }] = goodsOf('hot');
  const stocked = [11, 12].map((shop) => stockIn([shop]).get(id) ?? 0);
  const [least, most] = stocked.toSorted((a, b) => a - b);
  expect(most).toBeGreaterThan(least);
  update('dres_style', id, { invWarnMin: most, invWarnMax: most + 1000 }, session);
  setRule({ replenishmentRule: { type: BySkuWarning } });
  const numOf = (form?: Form) => goodsOf('hot', form).find((row) => row.id === id)?.replenishNum;
  expect(numOf()).toBeGreaterThan(900);
  // Where that one keeps an eye on colours and sizes, a bound of the whole style says nothing.
  const lacking = stocked[0] === least ? 11 : 12;
  saveParam('shop', lacking, 'rofa_inv_warning_mode', '2', session);
  expect(numOf()).toBeLessThan(900);
  saveParam('shop', lacking, 'rofa_inv_warning_mode', '1', session);
  update('dres_style', id, { invWarnMin: '', invWarnMax: '' }, session);
  setRule({ replenishmentRule: { type: ByPlannedSales } });
});

test.each([
  ['sizes, by warning', BySkuWarning, '2'],
  ['whole styles, by warning', BySkuWarning, '1'],
  ['by days of sales', ByPlannedSales, '1'],
])('what customers ordered and the shop lacks is suggested: %s', (_by, type, mode) => {
  saveParam('shop', 11, 'rofa_inv_warning_mode', mode, { unitId: 1, shopId: 11 } as Session);
  setRule({ replenishmentRule: { type } });
  const { colorId } = skus[0];
  const sizes = [...new Set(skus.map(({ sizeId }) => sizeId))].slice(0, 3);
  const uniform = { name: `校服${mode}${type}`, stdprice1: 88, purPrice: 45 };
  const { val: id } = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { ...uniform, colorIds: String(colorId), sizeIds: sizes.join() },
    stock: sizes.map((sizeId, place) => ({ colorId, sizeId, stockNum: [5, 9, 4][place] })),
  });
  const details = sizes.map((sizeId, place) => {
    const num = [7, 3, 4][place];
    return { tenantSpuId: id, colorId, sizeId, num, price: 88, realPrice: 88, money: 88 * num };
  });
  boss.ask('vx-rofa-saveSaleOrder', {
    isPend: 0,
    payways: [],
    fin: { balance: 0 },
    details,
    main: { hashKey: uniform.name, compId: 0, totalMoney: 88 * 14 },
  });
  const suggested = listOf().find((style) => style.id === id)?.skus ?? [];
  expect(suggested.map(({ sizeId, replenishNum }: Form) => [sizeId, replenishNum])).toEqual([
    [sizes[0], 2],
  ]);
  saveParam('shop', 11, 'rofa_inv_warning_mode', '1', { unitId: 1, shopId: 11 } as Session);
  setRule({ replenishmentRule: { type: ByPlannedSales } });
});

test('a goods is recommended to who bought the like, and not to who has it', () => {
  const [{ id }] = goodsOf('hot');
  const ask = (): Form[] =>
    boss.ask('vx-rofa-fetchSpuIntelligentCustomers', {}, { tenantSpuId: String(id) }).rows;
  const likely = ask();
  expect(likely.length).toBeGreaterThan(0);
  const nums = likely.map(({ num }) => num);
  expect(nums).toEqual(nums.toSorted((a, b) => b - a));
  // Who has bought nothing of the class isn't told to have done so.
  const styles = new Map(
    records('dres_style', {}, { unitId: 1 } as Session).map((one) => [one.id, one]),
  );
  const sold = (custId: number, field: 'classId' | 'brandId') =>
    rows<{ styleId: number; num: number }>(
      `SELECT tenantSpuId styleId, num FROM line
       WHERE kind = 'sale' AND flag = 1 AND compId = ? AND proDate >= ?`,
      custId,
      lastDays(180).startDate,
    )
      .filter(({ styleId }) => styles.get(styleId)?.[field] === styles.get(id)?.[field])
      .reduce((sum, { num }) => sum + num, 0);
  for (const { custId, classNum, brandNum } of likely) {
    expect([classNum, brandNum]).toEqual([sold(custId, 'classId'), sold(custId, 'brandId')]);
  }
  const [sku] = skus.filter(({ tenantSpuId }) => tenantSpuId === id);
  const line = { tenantSpuId: id, colorId: sku.colorId, sizeId: sku.sizeId };
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      hashKey: 'has it now',
      shopId: 11,
      compId: likely[0].custId,
      totalNum: 1,
      totalMoney: 50,
      proDate: dateText(),
    },
    details: [{ ...line, num: 1, price: 50, realPrice: 50, money: 50 }],
    payways: [{ typeId: 1, accountId: account.id, money: 50, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  expect(ask().map(({ custId }) => custId)).not.toContain(likely[0].custId);
});
