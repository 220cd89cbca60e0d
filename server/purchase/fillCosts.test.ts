import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DictType } from '../../src/db/DictType';
import type { Form, Session } from '../core/people/session';
import { dateText, get, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

let boss: ReturnType<typeof logIn>;
let compId: number;
let others: Form;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  compId = boss.ask('vx-mdm-fetchSupplierList', {}).rows[0].id;
  others = newGoods(1)[0];
});
afterAll(closeTestShop);

/** Goods of two sizes that nobody gave a cost. */
function newGoods(priceBySku: number): Form[] {
  const { val: tenantSpuId } = boss.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: '亚麻衬衫', stdprice1: 100 },
    spuExtraDto: { colorIds: '1', sizeIds: '8,9', priceBySku },
  });
  return [8, 9].map((sizeId) => ({ tenantSpuId, colorId: 1, sizeId }));
}

function buy(sku: Form, realPrice: number, main: Form = {}): Form {
  const details = [{ ...sku, num: 1, price: realPrice, realPrice, money: realPrice }];
  const head = { hashKey: randomUUID(), shopId: 11, proDate: dateText(), compId };
  return boss.ask('vx-rofa-savePurchaseBill', {
    isPend: 0,
    main: { ...head, totalMoney: realPrice, ...main },
    details,
    payways: [],
    fin: { balance: 0 },
  });
}
const cancel = ({ val: id }: Form) => boss.ask('vx-rofa-cancelPurchaseBill', { id });

/** They are bought for 75 and for 80 after that. */
const CASES: [string, cost: number, (first: Form, second: Form, sku: Form) => void][] = [
  ['both stand', 75, () => {}],
  ['the first one is saved anew', 75, ({ val: id, ver }, _next, sku) => buy(sku, 75, { id, ver })],
  ['the first one is corrected', 57, ({ val: id, ver }, _next, sku) => buy(sku, 57, { id, ver })],
  ['the first one is cancelled', 80, (first) => cancel(first)],
  ['the first one had other goods', 80, ({ val: id, ver }) => buy(others, 75, { id, ver })],
  ['the second one is cancelled', 75, (_first, second) => cancel(second)],
  [
    'somebody has emptied it before the third one',
    90,
    (_first, _second, { tenantSpuId: id, ...sku }) => {
      const skuPrices = [{ ...sku, purPrice: 0 }];
      boss.ask('vx-dres-saveGoods', { id, spuCommonDto: { purPrice: 0 }, skuPrices });
      buy({ tenantSpuId: id, ...sku }, 90);
    },
  ],
  [
    'both are cancelled',
    0,
    (first, second) => {
      cancel(first);
      cancel(second);
    },
  ],
];

test.each(
  CASES.flatMap(([name, cost, change]) => [
    [name, 'one price', 0, cost, change] as const,
    [name, 'a price for each size', 1, cost, change] as const,
  ]),
)(
  'goods without a cost have that of their first purchase: %s, %s',
  (_1, _2, bySku, cost, change) => {
    const [sku, other] = newGoods(bySku);
    change(buy(sku, 75), buy(sku, 80), sku);
    const { skuPrices, spuCommonDto } = boss.ask('vx-dres-fetchGoodsDetails', {
      id: sku.tenantSpuId,
    });
    const costOf = ({ sizeId }: Form) =>
      bySku ? skuPrices.find((own: Form) => own.sizeId === sizeId).purPrice : spuCommonDto.purPrice;
    expect([costOf(sku), costOf(other)]).toEqual([cost, bySku ? 0 : cost]);
  },
);

test('the price that nobody has typed follows from the cost that a purchase brings', () => {
  const priceTypes = boss.ask('vx-config-list-dict', { typeId: DictType.priceType }).rows;
  const setRule = (codeValue: number, rule: Form) => {
    const { id } = priceTypes.find((type: Form) => type.codeValue === codeValue);
    const props = JSON.stringify({ autoCountSalesPrice: 1, ...rule });
    update('sc_dict', id, { props }, { unitId: 1 } as Session);
  };
  setRule(1, { srcPriceType: 0, discount: 2 });
  setRule(2, { srcPriceType: 1, discount: 0.9 });
  const pricesOf = ({ tenantSpuId: id }: Form) => {
    const { purPrice, stdprice1, stdprice2 } = boss.ask('vx-dres-fetchGoodsDetails', {
      id,
    }).spuCommonDto;
    return [purPrice, stdprice1, stdprice2];
  };
  const add = (spuCommonDto: Form) => ({
    tenantSpuId: boss.ask('vx-dres-saveGoods', { spuCommonDto: { name: '夹克', ...spuCommonDto } })
      .val,
    colorId: 1,
    sizeId: 8,
  });
  const [jacket, typed] = [{}, { stdprice1: 300 }].map((prices) =>
    add({ colorIds: '1', sizeIds: '8', ...prices }),
  );
  const { val: id, ver } = buy(jacket, 1500);
  expect(pricesOf(jacket)).toEqual([1500, 3000, 2700]);
  buy(jacket, 150, { id, ver });
  expect(pricesOf(jacket)).toEqual([150, 300, 270]);
  // Whoever types 300 by himself keeps it, and what is in the shop is never given away.
  const other = buy(typed, 150);
  expect(pricesOf(typed)).toEqual([150, 300, 270]);
  cancel(other);
  cancel({ val: id });
  expect([pricesOf(typed), pricesOf(jacket)]).toEqual([
    [0, 300, 270],
    [0, 300, 270],
  ]);
  buy(jacket, 40);
  expect(pricesOf(jacket)).toEqual([40, 80, 72]);
});

test('goods that nobody gave a supplier are of the one who brought them last', () => {
  const [sku] = newGoods(0);
  const supplier = () => get('dres_style', Number(sku.tenantSpuId), { unitId: 1 }).suppId;
  const [, { id: second }, { id: third }] = boss.ask('vx-mdm-fetchSupplierList', {}).rows;
  const first = buy(sku, 75);
  expect(supplier()).toBe(compId);
  const next = buy(sku, 75, { compId: second });
  expect(supplier()).toBe(second);
  cancel(next);
  expect(supplier()).toBe(compId);
  // They were somebody else's.
  const { val: id, ver } = first;
  buy(sku, 75, { id, ver, compId: third });
  expect(supplier()).toBe(third);
  // What somebody has said himself stays.
  boss.ask('vx-dres-saveGoods', { id: sku.tenantSpuId, spuExtraDto: { orgSuppId: second } });
  cancel(buy(sku, 75));
  expect(supplier()).toBe(second);
});

test.each([
  ['one price', 0],
  ['a price for each size', 1],
])(
  'goods that were sold before anybody said what they cost have the first cost: %s',
  (_1, bySku) => {
    const [{ id: accountId }] = records('account', { shopId: 11 }, { unitId: 1 } as Session);
    const days = { proDateGte: dateText(), proDateLte: dateText() };
    const profitSum = () => boss.ask('vx-rofa-diary-findProfitSum', { ...days, shopIds: '11' });
    const before = profitSum();
    const seen = () => {
      const { costMoney, withoutCostNum = 0 } = profitSum();
      return [costMoney - before.costMoney, withoutCostNum - (before.withoutCostNum ?? 0)];
    };
    const [sku, other] = newGoods(bySku);
    const sell = (sold: Form, num: number) =>
      boss.ask('vx-rofa-saveBill', {
        isPend: 0,
        main: { hashKey: randomUUID(), shopId: 11, totalMoney: num * 15 },
        details: [{ ...sold, num, price: 15, realPrice: 15, money: num * 15 }],
        payways: [{ typeId: 1, accountId, money: num * 15, payFlag: 1 }],
        fin: {},
      });
    const price = (purPrice: number, priced = sku, isDeliveryCost = false) => {
      const skuPrices = [{ ...priced, purPrice }];
      const prices = { spuCommonDto: { purPrice }, skuPrices };
      boss.ask('vx-dres-saveGoods', { id: sku.tenantSpuId, ...prices, isDeliveryCost });
    };
    sell(sku, 1);
    expect(seen()).toEqual([0, 1]);
    // A purchase that is corrected or cancelled corrects them too, with what was sold meanwhile.
    const wrong = buy(sku, 500);
    sell(sku, 1);
    expect(seen()).toEqual([1000, 0]);
    const { val: id, ver } = wrong;
    const right = buy(sku, 4, { id, ver });
    expect(seen()).toEqual([8, 0]);
    cancel(right);
    expect(seen()).toEqual([0, 2]);
    price(5);
    expect(seen()).toEqual([10, 0]);
    // A dearer delivery changes no former profit.
    price(6, sku, true);
    sell(sku, 1);
    expect(seen()).toEqual([16, 0]);
    if (!bySku) return;
    sell(other, 1);
    expect(seen()).toEqual([16, 1]);
    // What becomes of one size is no matter of another one.
    price(7, other);
    price(8, other);
    price(0);
    cancel(buy(sku, 8));
    expect(seen()).toEqual([24, 0]);
  },
);
