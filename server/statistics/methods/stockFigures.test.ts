import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../../src/bill/BillRecordType';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { branchOf } from '../../../src/statistics/goods/classRows';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, insert, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const [SHOP, OTHER] = [11, 12];
const session = { unitId: 1, shopId: SHOP, userId: 101 } as Session;

let boss: ReturnType<typeof logIn>;
let account: number;
/** A colour and size that nobody has sold or bought. */
let sku: Form;

beforeAll(() => {
  openTestShop({ styles: 60, sales: 200 });
  boss = logIn();
  account = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows[0].id;
  const styles = new Map(
    boss.ask('vx-syncdata', { table: 'dres_style' }).rows.map((style: Form) => [style.id, style]),
  );
  sku = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows.findLast((own: Form) => {
    const { flag, servFlag, suppId } = styles.get(own.tenantSpuId) as Form;
    return flag === 1 && !servFlag && suppId;
  });
  boss.ask('vx-dres-adjustInv', { billDetails: [{ ...own(), commitNum: 20 }] });
});
afterAll(closeTestShop);

const own = () => {
  const { tenantSpuId, colorId, sizeId } = sku;
  return { tenantSpuId, colorId, sizeId };
};
const line = (num: number, more: Form = {}) => ({
  ...own(),
  num,
  price: 10,
  realPrice: 10,
  money: 10 * num,
  ...more,
});
let key = 0;
const bill = (num: number, main: Form = {}, more: Form = {}) => {
  key += 1;
  const money = 10 * num;
  return {
    isPend: 0,
    details: [line(num, more)],
    fin: { balance: 0 },
    payways: [{ typeId: 1, accountId: account, money, payFlag: 1, tallyType: 1 }],
    main: {
      hashKey: `stock ${key}`,
      shopId: SHOP,
      proDate: dateText(),
      totalMoney: money,
      totalNum: num,
      ...main,
    },
  };
};

const FIGURES = ['stockNum', 'puringNum', 'orderNum', 'movingNum'] as const;
const numbers = (row: Form = {}) => FIGURES.map((name) => row[name]);

/** Where the pieces are, by colour and size and by style, and shop by shop. */
function figures() {
  const ofSku = boss
    .ask('vx-inv-stat-skuInvNumList', { tenantSpuId: sku.tenantSpuId })
    .rows.find(({ id }: Form) => id === Object.values(own()).join('_'));
  const [style] = boss.ask('vx-inv-stat-spuInvNumList', { tenantSpuId: sku.tenantSpuId }).rows;
  const inShops = ofSku.shopInvNums.map(numbers);
  expect(FIGURES.map((_name, place) => inShops[0][place] + inShops[1][place])).toEqual(
    numbers(ofSku),
  );
  return { sku: numbers(ofSku), style: numbers(style) };
}

test('what is ordered, promised and sent moves the figures, and what is delivered of it once more', () => {
  const before = figures();
  const moved = () => {
    const now = figures();
    const by = now.sku.map((num, place) => num - before.sku[place]);
    expect(now.style.map((num, place) => num - before.style[place])).toEqual(by);
    return by;
  };
  const [{ suppId }] = records('dres_style', { id: sku.tenantSpuId }, session);
  const [{ id: custId }] = records('sc_user_cust', {}, session);

  const ordered = boss.ask('vx-rofa-savePurchaseOrder', bill(9, { compId: suppId })).val;
  const promised = boss.ask('vx-rofa-saveSaleOrder', bill(5, { compId: custId })).val;
  const transfer = { otherShopId: OTHER, billDetails: [{ ...own(), commitNum: 3 }] };
  const sent = boss.ask('vx-rofa-saveTransfersBill', { hashKey: 'sent', ...transfer }).val;
  expect(moved()).toEqual([-3, 9, 5, 3]);

  const origin = (relBillId: number, details: Form[]) => [
    { relBillId, srcType: BillRecordType.OrderBill },
    { relBillDetId: details[0].id },
  ];
  const order = boss.ask('vx-rofa-loadPurchaseUnDeliveryData', { id: ordered });
  const [toOrder, ofLine] = origin(ordered, order.details);
  boss.ask('vx-rofa-savePurchaseBill', bill(4, { compId: suppId, ...toOrder }, ofLine));
  const promise = boss.ask('vx-rofa-loadOrderDetails', { id: promised });
  const [toPromise, ofPromise] = origin(promised, promise.details);
  boss.ask('vx-rofa-saveBill', bill(2, { compId: custId, ...toPromise }, ofPromise));
  expect(moved()).toEqual([-3 + 4 - 2, 5, 3, 3]);

  boss.ask('vx-rofa-purchaseOrderDone', { id: ordered });
  boss.ask('vx-inv-move-out-bill-cancel', { id: sent });
  expect(moved()).toEqual([4 - 2, 0, 3, 0]);
});

test('whatever colours and sizes are ordered by, the pages have each once and end at the sum', () => {
  for (const orderBy of FIGURES.flatMap((name) => [`${name} desc`, `${name} asc`])) {
    const [field, direction] = orderBy.split(' ');
    const all: Form[] = [];
    let total = 1;
    for (let pageNo = 1; all.length < total; pageNo += 1) {
      const fields = { pageSize: '50', pageNo: String(pageNo) };
      const page = boss.ask('vx-inv-stat-skuInvNumList', { orderBy }, fields);
      if (!page.rows.length) break;
      total = page.total;
      all.push(...page.rows);
      expect(page.sum.stockNum).toBeGreaterThan(0);
    }
    expect(new Set(all.map(({ id }) => id)).size).toBe(total);
    const found = all.map((row) => row[field]);
    const sign = direction === 'desc' ? -1 : 1;
    expect(found).toEqual(found.toSorted((a, b) => sign * (a - b)));
  }
});

test('below its lower bound a goods is warned of until enough has come', () => {
  const warned = () =>
    boss
      .ask('vx-inv-stat-warnList', { shopId: SHOP })
      .rows.find(({ tenantSpuId }: Form) => tenantSpuId === sku.tenantSpuId);
  const [{ stockNum }] = boss.ask('vx-inv-stat-spuInvNumList', {
    tenantSpuId: sku.tenantSpuId,
    shopId: SHOP,
  }).rows;
  update('dres_style', sku.tenantSpuId, { invWarnMin: stockNum + 3 }, session);
  expect(warned()).toMatchObject({ stockNum, lower: stockNum + 3, diffNum: -3 });
  const [{ suppId: compId }] = records('dres_style', { id: sku.tenantSpuId }, session);
  boss.ask('vx-rofa-savePurchaseBill', bill(3, { compId }));
  expect(warned()).toBeUndefined();

  // Another shop is warned by colour and size.
  saveParam('shop', SHOP, 'rofa_inv_warning_mode', '2', session);
  const there = total('stock', SHOP, sku.tenantSpuId, sku.colorId, sku.sizeId);
  update('dres_style_detail', sku.id, { invWarningUpper: there - 2 }, session);
  expect(warned()).toMatchObject({ ...own(), upper: there - 2, diffNum: 2 });
  update('dres_style_detail', sku.id, { invWarningUpper: there }, session);
  expect(warned()).toBeUndefined();
  saveParam('shop', SHOP, 'rofa_inv_warning_mode', '1', session);
});

test('what one shop lacks is warned of though another has plenty', () => {
  const { tenantSpuId } = sku;
  const stockIn = (shopId: number) =>
    boss.ask('vx-inv-stat-spuInvNumList', { tenantSpuId, shopId }).rows[0]?.stockNum ?? 0;
  const there = stockIn(OTHER);
  const here = stockIn(SHOP);
  expect(here).toBeGreaterThan(there);
  update('dres_style', tenantSpuId, { invWarnMin: here, invWarnMax: 0 }, session);
  const warned = () =>
    boss
      .ask('vx-inv-stat-warnList', { shopId: -1 }, { pageSize: '0' })
      .rows.filter((row: Form) => row.tenantSpuId === tenantSpuId);
  expect(warned()).toEqual([expect.objectContaining({ stockNum: there, diffNum: there - here })]);
  expect(warned()[0].vxCaption.shopId).toBe(records('shop', { id: OTHER }, session)[0].name);
  // It may keep an eye on colours and sizes, whatever this one does.
  saveParam('shop', OTHER, 'rofa_inv_warning_mode', '2', session);
  expect(warned()).toEqual([]);
  saveParam('shop', OTHER, 'rofa_inv_warning_mode', '1', session);
  update('dres_style', tenantSpuId, { invWarnMin: 0 }, session);
});

const cents = (rows: Form[], field: string): number =>
  rows.reduce(
    (sum, row) => sum + Math.round(row[field] * 100) + cents(row.subRows ?? [], field),
    0,
  );

test('however the stock is divided, the parts come to the whole, and shops to their part', () => {
  const types = { class: 'classId', color: 'colorId', size: 'sizeId', brand: 'brandId' };
  const [first, ...others] = Object.entries({ ...types, supp: 'suppId', season: 'season' }).map(
    ([type, field]) => {
      const { rows } = boss.ask('vx-inv-stat-propList', { type });
      const part = rows.flatMap(branchOf).find((row: Form) => row[field] && row.stockNum);
      const shops = boss.ask('vx-inv-stat-propShops', { type, id: part[field] }).rows;
      for (const name of ['stockNum', 'stockMoney', 'salesValue', 'salesNum']) {
        expect(cents(shops, name)).toBe(cents([{ ...part, subRows: [] }], name));
      }
      return ['stockNum', 'stockMoney', 'salesValue', 'salesNum'].map((name) => cents(rows, name));
    },
  );
  expect(first[1]).toBeGreaterThan(0);
  for (const sums of others) expect(sums).toEqual(first);
});

test('the movements of some days come to what home says, day by day and kind by kind', () => {
  const days = { proDateGte: '2020-01-01', proDateLte: dateText() };
  const period = { startDate: days.proDateGte, endDate: days.proDateLte };
  const read = (form: Form = {}, fields: Form = {}) =>
    boss.ask('vx-inv-stat-flowList', { shopId: SHOP, ...days, ...form }, fields);
  const { sum, sumByDay, rows: first, total } = read({}, { pageSize: '20', pageNo: '1' });
  expect(sum.num).toBe(boss.ask('vx-rofa-index-diary', period).invDiary.addNum);
  const sumOf = (list: Form[]) => list.reduce((all, { num }) => all + num, 0);
  expect(sumOf(sumByDay)).toBe(sum.num);
  const all = read().rows;
  expect([all.length, sumOf(all)]).toEqual([total, sum.num]);
  expect(all.slice(0, 20)).toEqual(first);
  const { rows: stock } = boss.ask('vx-inv-stat-spuInvNumList', { shopId: SHOP });
  const stockNow = new Map<number, number>(
    stock.map((style: Form) => [style.tenantSpuId, style.stockNum]),
  );
  for (const { tenantSpuId } of first) {
    // From what is there now, back through what each bill did.
    let left = stockNow.get(tenantSpuId) ?? 0;
    for (const row of all.filter((move: Form) => move.tenantSpuId === tenantSpuId)) {
      expect(row.remainNum).toBe(left);
      left -= row.num;
    }
  }
  const kinds = [1112, 1300, 3500, 3700, 3800, 3101, 3400, 3820, 3720].map((bizType) =>
    read({ bizType }),
  );
  expect(kinds.reduce((count, kind) => count + kind.total, 0)).toBe(total);
  expect(sumOf(kinds.map((kind) => kind.sum))).toBe(sum.num);
});

test('what a new style begins with is no correction', () => {
  const kinds = () =>
    [3101, 3400].map(
      (bizType) => boss.ask('vx-inv-stat-flowList', { bizType, proDateGte: dateText() }).sum.num,
    );
  const before = kinds();
  boss.ask('vx-dres-spu-createBatch', {
    spus: [
      {
        spuCommonDto: { name: '新款', code: 'FIRST1', purPrice: 5, stdprice1: 9 },
        spuExtraDto: { colorIds: '1', sizeIds: '8' },
        spuBarcodes: [],
        stock: [{ colorId: 1, sizeId: 8, stockNum: 6 }],
      },
    ],
  });
  expect(kinds()).toEqual([before[0] + 6, before[1]]);
});

test('each figure of a goods is the sum of its records', () => {
  const best = boss.ask('vx-rofa-fetchSmartTagGoods', { tagName: 'hot' }).rows;
  for (const tenantSpuId of [...best.slice(0, 3).map(({ id }: Form) => id), sku.tenantSpuId]) {
    const list = (name: string, form: Form = {}): Form[] =>
      boss.ask(`vx-dres-loadGoodsStatistical${name}`, { tenantSpuId, ...form }).rows;
    const sumOf = (rows: Form[], field: string) =>
      Math.round(rows.reduce((all, row) => all + (row[field] ?? 0), 0) * 100) / 100;
    const totals = boss.ask('vx-dres-loadGoodsStatisticalSum', { tenantSpuId });
    expect(sumOf(list('InvFlow'), 'num')).toBe(totals.stockNum);
    expect(sumOf(list('Inv'), 'stockNum')).toBe(totals.stockNum);
    expect(sumOf(list('SaleDetail'), 'salesNum')).toBe(totals.salesNum);
    expect(sumOf(list('SaleBackDetail'), 'backNum')).toBe(sumOf(list('Sale'), 'backNum'));
    expect(sumOf(list('PurDetail'), 'purNum')).toBe(totals.purNum);
    expect(sumOf(list('MoveOutDetails'), 'num')).toBe(totals.moveOutNum);
    expect(sumOf(list('MoveInDetails'), 'num')).toBe(totals.moveInNum);
    expect(sumOf(list('Profit'), 'profit')).toBe(totals.profit);
    const customers = list('Cust');
    expect(customers.length).toBe(totals.custNum);
    for (const { compId, totalNum, buyCnt } of customers.slice(0, 3)) {
      const bills = list('CustDetails', { compId });
      expect([sumOf(bills, 'totalNum'), bills.length]).toEqual([totalNum, buyCnt]);
    }
    // Shop by shop it is the same.
    const inShops = [SHOP, OTHER].map((shopId) => list('SaleDetail', { shopId }));
    expect(sumOf(inShops.flat(), 'salesNum')).toBe(totals.salesNum);
  }
});

test('who brings goods back hasn’t bought them once more', () => {
  const compId = boss.ask('vx-mdm-saveCustomer', { userName: '方晴' }).val;
  for (const num of [2, -1]) boss.ask('vx-rofa-saveBill', bill(num, { compId }));
  const { tenantSpuId } = sku;
  const customers: Form[] = boss.ask('vx-dres-loadGoodsStatisticalCust', { tenantSpuId }).rows;
  const own = customers.find((row) => row.compId === compId);
  expect(own).toMatchObject({ totalNum: 1, buyCnt: 1 });
});

test('who may not see them gets no price, supplier or other shop’s stock', () => {
  const { query, statisticalPurchase } = Features.goods;
  const hidden = ['purprice', 'provider'].map((colAlias) => ({ colAlias, mode: 0 }));
  const funcs = [{ id: query }, { id: statisticalPurchase }];
  const role = { name: '看货', code: 'looker', funcs, cols: hidden };
  const { id } = insert('role', role, session);
  update('hr_staff', 105, { roleIds: String(id), roleCodes: 'looker' }, session);
  const clerk = logIn('13800000005');
  const ask = (method: string, form: Form = {}) => clerk.ask(method, form);
  const { tenantSpuId } = sku;
  const list = ask('vx-inv-stat-spuInvNumList', { tenantSpuId, shopId: OTHER });
  expect(list.rows[0].shopInvNums).toEqual([]);
  expect(list.rows[0].stockNum).toBe(
    boss.ask('vx-inv-stat-spuInvNumList', { tenantSpuId, shopId: SHOP }).rows[0].stockNum,
  );
  expect(ask('vx-dres-loadGoodsStatisticalSum', { tenantSpuId })).toEqual({
    purNum: expect.any(Number),
  });
  const answers = [
    ask('vx-inv-stat-propList', { type: 'color' }),
    ask('vx-dres-loadGoodsStatisticalPur', { tenantSpuId }),
    ask('vx-dres-loadGoodsStatisticalPurDetail', { tenantSpuId }),
  ];
  expect(JSON.stringify(answers)).not.toMatch(/money|price|cost|salesValue|compId/i);
  expect(clerk.post('vx-inv-stat-propList', { type: 'supp' }).code).toBeLessThan(0);
  expect(clerk.post('vx-inv-stat-spuInvNumList', { suppId: 1 }).code).toBeLessThan(0);
  expect(clerk.post('vx-dres-loadGoodsStatisticalSale', { tenantSpuId }).code).toBeLessThan(0);
});

test('who looks at the stock of all shops learns nothing of what others buy and sell', () => {
  const { other, goods } = Features;
  const rights = [other.showMultiShopStock, ...Object.values(goods)].flat();
  const funcs = rights.map((right) => ({ id: right }));
  const { id } = insert('role', { name: '一店', code: 'oneShop', funcs, cols: [] }, session);
  update('hr_staff', 105, { roleIds: String(id), roleCodes: 'oneShop' }, session);
  const manager = logIn('13800000005');
  const { tenantSpuId } = sku;
  const sums = (who: typeof boss, shopId: number) =>
    who.ask('vx-dres-loadGoodsStatisticalSum', { tenantSpuId, shopId });
  expect(sums(manager, SHOP)).toEqual(sums(boss, SHOP));
  expect(Object.keys(sums(manager, OTHER))).toEqual(['stockNum', 'moveOutNum', 'moveInNum']);
  const { stockNum, salesNum, purNum } = sums(manager, -1);
  expect(stockNum).toBe(sums(boss, -1).stockNum);
  expect({ salesNum, purNum }).toMatchObject({
    salesNum: sums(boss, SHOP).salesNum,
    purNum: sums(boss, SHOP).purNum,
  });
  for (const list of ['SaleDetail', 'PurDetail', 'Cust', 'Profit'])
    expect(
      manager.ask(`vx-dres-loadGoodsStatistical${list}`, { tenantSpuId, shopId: OTHER }).rows,
    ).toEqual([]);
});

test('who sees only his own sales finds no others behind a goods, and orders what the shop needs', () => {
  const funcs = [Features.goods.statisticalSale, Features.purchase.add].map((id) => ({ id }));
  const { id } = insert('role', { name: '导购', code: 'seller', funcs, cols: [] }, session);
  saveParam('role', id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', session);
  update('hr_staff', 105, { roleIds: String(id), roleCodes: 'seller' }, session);
  const clerk = logIn('13800000005');
  const { tenantSpuId } = sku;
  const sales = (who: typeof boss): Form[] =>
    who.ask('vx-dres-loadGoodsStatisticalSaleDetail', { tenantSpuId, shopId: SHOP }).rows;
  expect(sales(boss).length).toBeGreaterThan(0);
  expect(sales(clerk)).toEqual([]);
  expect(clerk.ask('vx-dres-loadGoodsStatisticalSum', { tenantSpuId })).toEqual({ salesNum: 0 });

  const wanted = (who: typeof boss) =>
    who
      .ask('vx-rofa-fetchSpuReplenishmentList', { shopId: SHOP })
      .rows.flatMap(({ skus }: Form) => skus.map(({ replenishNum }: Form) => replenishNum));
  expect(wanted(boss).length).toBeGreaterThan(0);
  expect(wanted(clerk)).toEqual(wanted(boss));
});
