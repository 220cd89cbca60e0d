import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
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
