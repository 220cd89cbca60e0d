import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { PRICE_HAS_CHANGED } from '../../src/bill/saveRefusals';
import { ParameterOwner } from '../../src/core/parameters/parameters';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE as FORBIDDEN } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import { linesOf } from '../bill/billLines';
import { saveParam } from '../core/params';
import type { Form, Session } from '../core/people/session';
import { dateText, get, insert, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

const OWNER: Session = {
  id: '',
  unitId: 1,
  shopId: 11,
  userId: 101,
  isBoss: true,
  origin: '',
};

let boss: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
/** He may neither change prices nor add gifts nor wipe change off. */
let trainee: ReturnType<typeof logIn>;
let skus: Form[];
let cash: number;
let compId: number;

/** A style that costs 100 with one piece of it, each time another one. */
function goodsFor100(fields: Form = {}) {
  const { tenantSpuId, colorId, sizeId } = skus.shift() as Form;
  const prices = { stdprice1: 100, stdprice2: 90, stdprice3: 60, priceBySku: 0, special: 0 };
  update('dres_style', tenantSpuId, { ...prices, ...fields }, OWNER);
  return { tenantSpuId, colorId, sizeId };
}

beforeAll(() => {
  openTestShop({ styles: 80 });
  boss = logIn();
  clerk = logIn('13800000003');
  trainee = logIn('13800000005');
  // Both may pay out for what comes back: here it is about how much.
  for (const { record } of [clerk, trainee]) {
    const role = get('role', Number(record.roleIds), OWNER);
    update('role', role.id, { funcs: [...role.funcs, { id: Features.sale.refund }] }, OWNER);
  }
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 5000 });
  skus = [...new Map((rows as Form[]).map((sku) => [sku.tenantSpuId, sku])).values()];
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows as Form[];
  cash = accounts.find(({ name }) => name === '现金')?.id;
  const person = { userName: '老客户', mobile: '13800990011', discount: 0.65 };
  compId = boss.ask('vx-mdm-saveCustomer', person).val;
});
afterAll(closeTestShop);

function saleOf(lines: Form[], { main, ...parts }: Form = {}): Form {
  const details = lines.map((line) => ({ num: 1, price: 100, ...line }));
  const moneyOf = ({ num, realPrice }: Form) => num * realPrice;
  const goods = details.reduce((sum, line) => sum + moneyOf(line), 0);
  const totalMoney =
    goods - (main?.favorMoney ?? 0) - (main?.otherCost ?? 0) * (goods < 0 ? 1 : -1);
  const way = { typeId: 1, accountId: cash, money: totalMoney, payFlag: 1, tallyType: 1 };
  return {
    isPend: 0,
    main: {
      hashKey: randomUUID(),
      shopId: 11,
      compId: 0,
      proDate: dateText(),
      totalMoney,
      ...main,
    },
    details: details.map((line) => ({ ...line, money: moneyOf(line) })),
    payways: [way],
    fin: { balance: 0 },
    ...parts,
  };
}

const save = (by: ReturnType<typeof logIn>, form: Form, apiKey = 'vx-rofa-saveBill') =>
  by.post(apiKey, form);

const sell = (line: Form, more?: Form) => saleOf([{ ...goodsFor100(), ...line }], more);

const LET_OFF = { main: { favorMoney: 100 } };

const offerAt = (sku: Form, price: number) => {
  const rule = { spuId: sku.tenantSpuId, execVal: { execType: 2, execNum: price } };
  const days = { startDate: `${dateText()} 00:00:00`, endDate: '2099-12-31 23:59:59' };
  const act = {
    actName: '限时',
    actType: ActivityType.timeLimitDiscount,
    shopIds: '-1',
    spuRange: 3,
  };
  insert('activity', { ...act, ...days, spuList: [rule] }, OWNER);
  return { ...sku, realPrice: price };
};

test.each<[string, () => Form, string]>([
  ['the price', () => sell({ realPrice: 100 }), ''],
  ['as little as his position may give', () => sell({ realPrice: 70 }), ''],
  ['less than that', () => sell({ realPrice: 69 }), '修改售价'],
  ['next to nothing', () => sell({ realPrice: 0.01 }), '修改售价'],
  ['another price type that he may not use', () => sell({ price: 60, realPrice: 60 }), '修改售价'],
  ['what a return never cost', () => sell({ num: -1, realPrice: 10_000 }), '修改售价'],
  ['the price for what comes back', () => sell({ num: -1, realPrice: 100 }), ''],
  [
    'a fee that a return brings along',
    () => sell({ num: -1, realPrice: 100 }, { main: { otherCost: 5000 } }),
    '退款金额',
  ],
  ['a gift', () => sell({ realPrice: 0, typeId: 2 }), '赠品'],
  ['change that he wipes off', () => sell({ realPrice: 100 }, { main: { favorMoney: 1 } }), '抹零'],
  [
    'less than nothing for other costs',
    () => sell({ realPrice: 100 }, { main: { otherCost: -99 } }),
    '不正确',
  ],
  [
    'a special price',
    () => saleOf([{ ...goodsFor100({ special: 1, stdprice1: 30 }), realPrice: 30 }]),
    '',
  ],
  ['an offer', () => saleOf([offerAt(goodsFor100(), 20)]), ''],
  ['the customer’s discount', () => sell({ realPrice: 65 }, { main: { compId } }), ''],
  [
    'what was agreed before the bill was put aside',
    () => {
      const form = saleOf([
        { ...goodsFor100(), realPrice: 1 },
        { ...goodsFor100(), realPrice: 0, typeId: 2 },
      ]);
      const { val: pendId } = save(boss, { ...form, isPend: 1 }).data;
      return { ...form, pendId, main: { ...form.main, hashKey: randomUUID() } };
    },
    '',
  ],
  [
    'a price of an order to a supplier that was put aside',
    () => {
      const form = sell({ realPrice: 1 });
      const { val: pendId } = save(boss, { ...form, isPend: 1 }, 'vx-rofa-savePurchaseOrder').data;
      return { ...form, pendId, main: { ...form.main, hashKey: randomUUID() } };
    },
    '修改售价',
  ],
  [
    'the price at which the goods were bought',
    () => {
      const bought = sell({ realPrice: 1 });
      const { val: id } = save(boss, bought, 'vx-rofa-savePurchaseBill').data;
      const [line] = linesOf(id);
      const details = bought.details.map((one: Form) => ({ ...one, relBillDetId: line.id }));
      return { ...bought, details, main: { ...bought.main, hashKey: randomUUID() } };
    },
    '修改售价',
  ],
  [
    'a price that he puts aside himself',
    () => ({ ...sell({ realPrice: 1 }), isPend: 1 }),
    '修改售价',
  ],
])('whoever may not change prices takes %s as the screen does', (_what, form, message) => {
  const { code, msg } = save(trainee, form());
  expect([msg, code < 0]).toEqual([
    message ? expect.stringContaining(message) : '',
    Boolean(message),
  ]);
});

test('whoever may not change prices gives another size for what the first one had cost, and more of them for his price', () => {
  const shirt = goodsFor100();
  const sold = saleOf([{ ...shirt, realPrice: 40 }], { main: { compId } });
  expect(save(boss, sold).code).toBe(0);
  const exchange = (num: number, realPrice: number) =>
    saleOf(
      [
        { ...shirt, num: -1, realPrice: Math.min(40, realPrice) },
        { ...shirt, sizeId: shirt.sizeId + 1, num, realPrice },
      ],
      { main: { compId } },
    );
  // One for 40 and one for 65 are two for 52.50.
  for (const form of [exchange(2, 40), exchange(2, 52.48), exchange(1, 39)]) {
    expect(save(trainee, form).msg).toContain('修改售价');
  }
  expect(save(trainee, exchange(2, 52.5)).msg).toBe('');

  // On the page of the sale it is the same.
  const larger = { ...shirt, sizeId: shirt.sizeId + 1, realPrice: 40 };
  const given = (...lines: Form[]) => save(boss, saleOf(lines)).data.val;
  const change = (id: number, num: number, realPrice: number) => {
    const main = { id, ver: get('sale', id, OWNER).ver };
    return save(clerk, saleOf([{ ...larger, num, realPrice }], { main })).msg;
  };
  const refusal = expect.stringContaining('修改售价');
  const one = given({ ...shirt, realPrice: 40 });
  expect([change(one, 1, 39), change(one, 2, 40), change(one, 1, 40)]).toEqual([
    refusal,
    refusal,
    '',
  ]);
  // It joins one of the other size that was on the sale already.
  const two = given({ ...shirt, realPrice: 40 }, larger);
  expect([change(two, 3, 40), change(two, 2, 40)]).toEqual([refusal, '']);

  // Of one size at two prices, the piece that has gone says what the other one costs. A further one at its price is new.
  const good = { ...shirt, realPrice: 100 };
  const { val: sale } = save(boss, saleOf([good, { ...shirt, realPrice: 30 }])).data;
  const [{ id: kept }] = boss.ask('vx-rofa-getBillFull', { id: sale, isPend: 0 }).details;
  const turn = (num: number, realPrice = 100) => {
    const main = { id: sale, ver: get('sale', sale, OWNER).ver };
    const other = { ...shirt, sizeId: shirt.sizeId + 1, realPrice: 30 };
    return save(clerk, saleOf([{ ...good, id: kept, num, realPrice }, other], { main })).msg;
  };
  expect([turn(1, 30), turn(2)]).toEqual([refusal, '']);
});

test('where money has no cents, he gives another size for what the screen rounds its price to', () => {
  const shirt = goodsFor100({ priceBySku: 1 });
  const other = { ...shirt, sizeId: shirt.sizeId + 1 };
  for (const [sku, stdprice1] of [
    [shirt, 100],
    [other, 71],
  ] as const) {
    insert('dres_shop_sku', { ...sku, stdprice1 }, OWNER);
  }
  save(boss, saleOf([{ ...shirt, realPrice: 40 }], { main: { compId } }));
  const decimals = (val: string) => saveParam('shop', OWNER.shopId, 'price_scale', val, OWNER);
  decimals('0');
  const exchange = (realPrice: number) => {
    const lines = [
      { ...shirt, num: -1, realPrice: 40 },
      { ...other, price: 71, realPrice },
    ];
    return save(trainee, saleOf(lines, { main: { compId } })).msg;
  };
  // 28.40
  expect([exchange(27), exchange(28)]).toEqual([expect.stringContaining('修改售价'), '']);
  decimals('2');
});

test('what a customer paid last is his price where the shop has it so, and nowhere else', () => {
  const sku = goodsFor100();
  const sold = () => saleOf([{ ...sku, realPrice: 33 }], { main: { compId } });
  save(boss, sold());
  const lastPrices = (val: string) =>
    saveParam('shop', OWNER.shopId, 'sales_use_lastsaleprice', val, OWNER);
  expect(save(trainee, sold()).msg).toContain('修改售价');
  lastPrices('1');
  expect(save(trainee, sold()).msg).toBe('');
  // The average of an exchange, which the screen rounds where money has no cents.
  const average = saleOf([{ ...sku, num: 3, realPrice: 98 / 3 }], { main: { compId } });
  expect(save(boss, average).msg).toBe('');
  saveParam('shop', OWNER.shopId, 'price_scale', '0', OWNER);
  expect(save(trainee, sold()).msg).toBe('');
  saveParam('shop', OWNER.shopId, 'price_scale', '2', OWNER);
  lastPrices('0');
});

test('goods bring their last price as the screen rounds it, also while an offer makes them cheaper', () => {
  const sku = goodsFor100();
  save(boss, saleOf([{ ...sku, realPrice: 32.6 }], { main: { compId } }));
  const change = (params: Record<string, string>) => {
    for (const [code, val] of Object.entries(params))
      saveParam('shop', OWNER.shopId, code, val, OWNER);
  };
  change({ sales_use_lastsaleprice: '1', rofa_return_price_mode: '0', price_scale: '0' });
  offerAt(sku, 20);
  const bring = (realPrice: number) =>
    save(trainee, saleOf([{ ...sku, num: -1, realPrice }], { main: { compId } })).msg;
  expect([bring(34), bring(33)]).toEqual([expect.stringContaining('最多可退33元'), '']);
  change({ sales_use_lastsaleprice: '0', rofa_return_price_mode: '1', price_scale: '2' });
});

test('a customer’s type of price is for who may sell at it, and for bills that others began for him', () => {
  const resale = { userName: '批发客户', mobile: '13800990019', priceType: 3 };
  const main = { compId: boss.ask('vx-mdm-saveCustomer', resale).val };
  const trade = (num: number, realPrice: number, more: Form = {}) => {
    const form = saleOf([{ ...goodsFor100({ stdprice3: 60 }), num, realPrice }], { main });
    return save(trainee, { ...form, ...more }).msg;
  };
  const begun = saleOf([{ ...goodsFor100({ stdprice3: 60 }), realPrice: 60 }], { main });
  const { val: pendId } = save(boss, { ...begun, isPend: 1 }).data;
  expect([trade(1, 60), trade(1, 60, { pendId })]).toEqual([
    expect.stringContaining('修改售价'),
    '',
  ]);
  // What comes back is worth no more because somebody else serves him.
  expect([trade(-1, 61), trade(-1, 60)]).toEqual([expect.stringContaining('最多可退60元'), '']);
});

test('no other save’s key puts something aside at any price', () => {
  const known = sell({ realPrice: 100 });
  save(trainee, known);
  const { hashKey } = known.main;
  expect(save(trainee, { ...sell({ realPrice: 1 }), hashKey, isPend: 1 }).msg).toContain('售价');
});

test('an order has no price of somebody else’s', () => {
  const cheap = saleOf([{ ...goodsFor100(), num: 9, realPrice: 1 }], { main: { compId } });
  const { val: id } = save(boss, cheap, 'vx-rofa-saveSaleOrder').data;
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id }).details;
  const own = saleOf([{ ...cheap.details[0], num: 1, relBillDetId }]);
  expect(save(trainee, own, 'vx-rofa-saveSaleOrder').msg).toContain('售价');
});

test.each<[string, Form, number, boolean?, boolean?]>([
  ['the whole price', { realPrice: 100 }, 100],
  ['a lower one', { realPrice: 70 }, 70],
  ['less by what was wiped off', { realPrice: 100, favorMoney: 10 }, 90],
  ['nothing, for a gift', { realPrice: 0, typeId: 2 }, 0],
  ['a member’s price, who brings it back', { realPrice: 65 }, 65, true, true],
  ['a member’s price, and nobody shows a card', { realPrice: 65 }, 65, true, false],
  ['a lower one, and a member brings it who pays less', { realPrice: 70 }, 65, false, true],
])('goods come back without their receipt for what was paid: %s', (...row) => {
  const [, { favorMoney, ...line }, paid, wasMember = false, isMember = false] = row;
  const sku = goodsFor100();
  const buyer = (isKnown: boolean) => ({ compId: isKnown ? compId : 0 });
  const sold = saleOf([{ ...sku, ...line }], { main: { ...buyer(wasMember), favorMoney } });
  const { details } = boss.ask('vx-rofa-getBillFull', { id: save(boss, sold).data.val });
  const back = (realPrice: number, named = {}) =>
    save(trainee, saleOf([{ ...sku, num: -1, realPrice, ...named }], { main: buyer(isMember) }));
  const refusal = expect.stringMatching(/最多可退|不存在/);
  // The receipt says what was paid, whoever brings it.
  const paidThen = Math.max(paid, line.realPrice - (favorMoney ?? 0));
  const byReceipt = { relBillDetId: details[0].id };
  expect([back(paid + 1).msg, back(paidThen + 1, byReceipt).msg]).toEqual([refusal, refusal]);
  expect(back(paid).msg).toBe('');
  // In exchange for something else, too.
  const other = { ...goodsFor100(), realPrice: 100 };
  const exchange = [{ ...sku, num: -1, realPrice: paid }, other];
  expect(save(trainee, saleOf(exchange, { main: buyer(isMember) })).msg).toBe('');
});

test.each<[string, (sku: Form) => Form]>([
  ['a gift', (sku) => saleOf([{ ...sku, realPrice: 0, typeId: 2 }])],
  ['what was let off altogether', (sku) => saleOf([{ ...sku, realPrice: 100 }], LET_OFF)],
])(
  'what one customer got for nothing makes the goods of others worth no less: %s',
  (_what, free) => {
    const sku = goodsFor100();
    const back = (num: number) => boss.ask('vx-config-loadReturnPrice', { ...sku, num }).val;
    save(boss, free(sku));
    expect(back(-1)).toBe(0);
    save(boss, saleOf([{ ...sku, realPrice: 90 }]));
    save(boss, free(sku));
    expect([back(-1), back(-3)]).toEqual([90, 30]);
    expect(save(trainee, saleOf([{ ...sku, num: -1, realPrice: 90 }])).msg).toBe('');
  },
);

test('looking for the sale of goods leaves what they bring as it is', () => {
  const sku = goodsFor100();
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '先看单据' });
  save(boss, saleOf([{ ...sku, realPrice: 90 }]));
  save(boss, saleOf([{ ...sku, realPrice: 50 }], { main: { compId } }));
  const back = () => boss.ask('vx-config-loadReturnPrice', { ...sku, num: -1 }).val;
  expect(back()).toBe(90);
  boss.ask('vx-rofa-salesbill-lastSale', { details: [sku] });
  expect(back()).toBe(90);
});

test('what a customer has of several purchases comes back for what they cost together', () => {
  const sku = goodsFor100();
  const main = { compId };
  for (const realPrice of [50, 80]) save(boss, saleOf([{ ...sku, realPrice }], { main }));
  const back = (lines: Form[]) =>
    save(
      trainee,
      saleOf(
        lines.map((line) => ({ ...sku, ...line })),
        { main },
      ),
    ).msg;
  const piece = { num: -1, realPrice: 80 };
  expect(back([piece, piece])).toContain('最多可退50元');
  expect(back([{ num: -2, realPrice: 65 }])).toBe('');
});

test.each<[string, Form, boolean, boolean, number]>([
  ['on offer, never sold', { offer: 20 }, false, false, 20],
  ['on offer, sold at the full price before', { offer: 20 }, true, false, 20],
  ['never sold, for a member', {}, false, true, 65],
  ['sold to somebody else, for a member', {}, true, true, 65],
])('goods that nobody knows to be his bring what they cost him now: %s', (...row) => {
  const [, { offer }, wasSold, isMember, now] = row;
  const goods = goodsFor100();
  if (wasSold) save(boss, saleOf([{ ...goods, realPrice: 100 }]));
  const sku = offer ? offerAt(goods, offer) : goods;
  const main = { compId: isMember ? compId : 0 };
  const back = (by: typeof boss, realPrice: number) =>
    save(by, saleOf([{ ...sku, num: -1, realPrice }], { main })).msg;
  const refusal = expect.stringContaining(`最多可退${now}元`);
  expect([back(trainee, now + 1), back(trainee, now), back(boss, 100)]).toEqual([refusal, '', '']);
  const { val } = boss.ask('vx-config-loadReturnPrice', { ...sku, ...main });
  expect(val).toBe(wasSold ? now : undefined);
});

test('where 100 bring 30 off and 200 bring 80, pieces off the rack bring nothing, on one bill or on two', () => {
  const sku = goodsFor100();
  save(boss, saleOf([{ ...sku, num: 2, realPrice: 100 }]));
  const fields = { actName: '满减', actType: ActivityType.fullReduction, shopIds: '-1', flag: 1 };
  const days = { startDate: `${dateText()} 00:00:00`, endDate: '2099-12-31 23:59:59' };
  const execOther = [
    { num: 100, value: 30 },
    { num: 200, value: 80 },
  ];
  const rule = { ruleType: 2, execVal: { execType: 22, execOther } };
  const spuList = [{ spuId: sku.tenantSpuId }];
  const { id } = insert('activity', { ...fields, ...days, ...rule, spuRange: 3, spuList }, OWNER);
  const line = (num: number) => ({ ...sku, num, price: 100, realPrice: 100, money: num * 100 });
  const off = (...nums: number[]) => {
    const form = { main: { compId: 0, proDate: dateText() }, details: nums.map(line) };
    const { rows } = boss.ask('vx-config-loadFullReductionResult', form);
    return rows.find((act: Form) => act.id === id).actMoney;
  };
  expect([off(1), off(1, -1), off(2, -1), off(2, -2)]).toEqual([30, 0, 30, 0]);
  // Another size costs nothing: who paid 70 gets no more than that for the first one.
  const exchange = [line(1), { ...line(-1), realPrice: 70, money: -70 }];
  const main = { compId: 0, proDate: dateText() };
  const { rows } = boss.ask('vx-config-loadFullReductionResult', { main, details: exchange });
  expect(rows.find((act: Form) => act.id === id).actMoney).toBe(30);
  const back = (num: number, realPrice: number) =>
    save(trainee, saleOf([{ ...sku, num, realPrice }])).msg;
  const refusal = (most: number) => expect.stringContaining(`最多可退${most}元`);
  expect([back(-1, 100), back(-1, 70)]).toEqual([refusal(70), '']);
  expect([back(-2, 70), back(-2, 60)]).toEqual([refusal(60), '']);
  const returnPrice = (goods: Form) => boss.ask('vx-config-loadReturnPrice', goods).val;
  const unsold = goodsFor100();
  update('activity', id, { spuList: [{ spuId: unsold.tenantSpuId }] }, OWNER);
  expect(returnPrice(unsold)).toBe(70);
  // Goods that cost less than an activity takes off are worth nothing, not less.
  update('dres_style', unsold.tenantSpuId, { stdprice1: 20 }, OWNER);
  const execVal = { execType: 22, execOther: [{ num: 20, value: 30 }] };
  insert('activity', { ...get('activity', id, OWNER), id: undefined, execVal }, OWNER);
  update('activity', id, { execVal }, OWNER);
  expect(returnPrice(unsold)).toBe(0);
  for (const act of records('activity', { actName: '满减' }, OWNER)) {
    update('activity', act.id, { flag: 0 }, OWNER);
  }
});

test.each([0, 1])(
  'where prices are rounded up, what nobody bought comes back at that: special %s',
  (special) => {
    const rounding = (val: string) =>
      saveParam('shop', OWNER.shopId, 'sales_price_roundoff_mode', val, OWNER);
    rounding('2');
    const goods = { ...goodsFor100({ stdprice1: 98.5, special }), num: -1, price: 98.5 };
    expect(boss.ask('vx-config-loadReturnPrice', goods).val).toBeUndefined();
    expect(save(trainee, saleOf([{ ...goods, realPrice: 99 }])).msg).toBe('');
    rounding('0');
  },
);

test('one piece that a member has bought makes no others dearer', () => {
  const sku = goodsFor100();
  const main = { compId };
  save(boss, saleOf([{ ...sku, realPrice: 95 }], { main }));
  const back = (realPrice: number) =>
    save(trainee, saleOf([{ ...sku, num: -3, realPrice }], { main })).msg;
  expect([back(95), back(75)]).toEqual([expect.stringContaining('最多可退75元'), '']);
});

test('a service comes back only with the right to give money back', () => {
  const sku = goodsFor100({ servFlag: 1 });
  const { val: id } = save(boss, saleOf([{ ...sku, realPrice: 100 }])).data;
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id }).details;
  const back = (by: typeof boss, named = {}) =>
    save(by, saleOf([{ ...sku, num: -1, realPrice: 100, ...named }])).msg;
  const refusal = expect.stringContaining('服务');
  const roles = [trainee, clerk].map(({ record }) => get('role', Number(record.roleIds), OWNER));
  for (const { id: role, funcs } of roles) {
    const others = (funcs as Form[]).filter((right) => right.id !== Features.sale.refund);
    update('role', role, { funcs: others }, OWNER);
  }
  expect([back(trainee), back(clerk, { relBillDetId })]).toEqual([refusal, refusal]);
  for (const { id: role, funcs } of roles) update('role', role, { funcs }, OWNER);
  expect(back(boss)).toBe('');
  expect(save(trainee, saleOf([{ ...sku, realPrice: 100 }])).msg).toBe('');
});

test('a saved bill keeps what somebody else agreed when a clerk corrects it, and an order its price', () => {
  const form = saleOf([{ ...goodsFor100(), realPrice: 1 }]);
  const { val: id, ver } = save(boss, form).data;
  const [line] = boss.ask('vx-rofa-getBillFull', { id }).details;
  const edit = (details: Form[]) =>
    save(clerk, { ...form, details, main: { ...form.main, hashKey: randomUUID(), id, ver } });
  expect(edit([{ ...form.details[0], id: line.id, realPrice: 0.5, money: 0.5 }]).msg).toContain(
    '售价',
  );
  const more = { ...form.details[0], id: line.id, num: 20, money: 20 };
  expect(edit([more]).msg).toContain('售价');
  expect(edit([{ ...form.details[0], id: line.id, rem: '改备注' }]).msg).toBe('');

  const order = saleOf([{ ...goodsFor100(), num: 2, realPrice: 1 }], { main: { compId } });
  expect(save(clerk, order, 'vx-rofa-saveSaleOrder').msg).toContain('售价');
  const { val: relBillId } = save(boss, order, 'vx-rofa-saveSaleOrder').data;
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
  const { payways: _paid, ...rest } = order;
  const main = {
    ...order.main,
    hashKey: randomUUID(),
    srcType: 2,
    relBillId,
    favorMoney: 0.1,
    totalMoney: 1.9,
  };
  const delivery = { ...rest, payways: [], main, details: [{ ...order.details[0], relBillDetId }] };
  expect(save(clerk, delivery).msg).toBe('');
});

test('nothing is put aside at any price as if it came back', () => {
  const { val: relBillId } = save(boss, sell({ realPrice: 100 })).data;
  const main = { srcType: BillRecordType.SaleReturnBill, relBillId };
  expect(save(clerk, { ...sell({ realPrice: 1 }, { main }), isPend: 1 }).msg).toContain('售价');
});

test('who may not change prices sells at the usual one to whoever had a price that was stopped', () => {
  saveParam('shop', 11, 'enable_multiple_stdprice', '1', OWNER);
  const [wholesale] = records('sc_dict', { typeId: DictType.priceType, codeValue: 2 }, OWNER);
  const role = Number(get('hr_staff', trainee.record.userId, OWNER).roleIds);
  const { funcs } = get('role', role, OWNER);
  update('role', role, { funcs: [...funcs, { id: Features.goods.stdprice2 }] }, OWNER);
  const person = { userName: '批发客', mobile: '13800990088', priceType: 2 };
  const main = { compId: boss.ask('vx-mdm-saveCustomer', person).val };
  const sku = goodsFor100({ stdprice2: 40 });
  const sellAt = (price: number) =>
    save(trainee, saleOf([{ ...sku, price, realPrice: price }], { main })).msg;
  expect([sellAt(40), sellAt(100)]).toEqual(['', '']);
  boss.ask('vx-config-disable-dict', { id: wholesale.id });
  expect([sellAt(40), sellAt(100)]).toEqual([expect.stringContaining('修改售价'), '']);
  // Nobody chooses it any more who hasn't heard of that.
  const usual = { ownerKind: '9', data: [{ ownerId: 11, code: 'default_stdprice', val: '2' }] };
  const ofMall = { mallPriceTypeId: 3, mallPriceTypeName: '批发', localPriceTypeId: 2 };
  const choose = () =>
    [
      boss.post('vx-config-saveSystemParam', usual),
      boss.post('vx-mallPriceMap-save', { ...ofMall, hashKey: randomUUID() }),
    ].map(({ msg }) => msg);
  expect(choose()).toEqual(Array(2).fill(expect.stringContaining('已停用')));
  boss.ask('vx-config-enable-dict', { id: wholesale.id });
  update('role', role, { funcs }, OWNER);
  saveParam('shop', 11, 'enable_multiple_stdprice', '0', OWNER);
});

test('a till that sells at the former price hears that it has changed, whether it knows the new one or not', () => {
  const sku = goodsFor100({ stdprice1: 200, stdprice2: 190 });
  const sell = (price: number) => save(trainee, saleOf([{ ...sku, price, realPrice: 100 }]));
  const refusal = (msg: string) => ({ code: PRICE_HAS_CHANGED, msg: expect.stringContaining(msg) });
  expect(sell(100)).toMatchObject(refusal('已变更'));
  expect(sell(200)).toMatchObject(refusal('修改售价'));
  expect(save(boss, saleOf([{ ...sku, realPrice: 100 }])).msg).toBe('');
});

test('a till that takes goods back for more than they bring by now hears that it has changed', () => {
  const sku = goodsFor100();
  save(boss, saleOf([{ ...sku, realPrice: 100 }]));
  const bringBack = () => save(trainee, saleOf([{ ...sku, num: -1, realPrice: 100 }]));
  offerAt(sku, 80);
  const refusal = { code: PRICE_HAS_CHANGED, msg: expect.stringContaining('最多可退80元') };
  expect(bringBack()).toMatchObject(refusal);
});

test('change is wiped off up to the shop’s limit, and by hand only where the position lets one', () => {
  const set = (ownerKind: string, ownerId: number, code: string, val: unknown) =>
    boss.ask('vx-config-saveSystemParam', { ownerKind, data: [{ ownerId, code, val }] });
  const sku = goodsFor100();
  const wipe = (by: typeof boss, favorMoney: number, realPrice = 100) =>
    save(by, saleOf([{ ...sku, price: 100, realPrice }], { main: { favorMoney } })).msg;
  const { roleIds } = clerk.record;
  const limit = (val: string) => set('9', 11, 'favor_money_ceil', val);
  const forbid = (val: string) => set(ParameterOwner.role, Number(roleIds), FORBIDDEN, val);

  // Without one it is less than ten, and less than a tenth of the bill.
  const tooMuch = expect.stringContaining('不能超过9.99');
  expect([9.99, 10, 99].map((money) => wipe(clerk, money))).toEqual(['', tooMuch, tooMuch]);
  // Where he may change prices, his lowest discount holds for both together. Change is wiped off all the same.
  const { funcs } = get('role', Number(roleIds), OWNER);
  const changesPrices = [...funcs, { id: Features.sale.modifyPrice }];
  update('role', Number(roleIds), { funcs: changesPrices }, OWNER);
  const atMost = (money: number) => expect.stringContaining(`不能超过${money}`);
  expect([wipe(clerk, 30), wipe(clerk, 30.01)]).toEqual(['', atMost(30)]);
  expect([wipe(clerk, 10, 80), wipe(clerk, 10.01, 80)]).toEqual(['', atMost(10)]);
  expect([wipe(clerk, 6.99, 70), wipe(clerk, 7, 70)]).toEqual(['', atMost(6.99)]);
  update('dres_style', sku.tenantSpuId, { special: 1 }, OWNER);
  expect([wipe(clerk, 9.99), wipe(clerk, 10)]).toEqual(['', atMost(9.99)]);
  update('dres_style', sku.tenantSpuId, { special: 0 }, OWNER);
  update('role', Number(roleIds), { funcs }, OWNER);
  limit('5');
  expect([wipe(clerk, 5), wipe(clerk, 6), wipe(boss, 6)]).toEqual([
    '',
    expect.stringContaining('不能超过5'),
    '',
  ]);
  forbid('1');
  expect(wipe(clerk, 1)).toContain('抹零');
  // What the shop wipes off by itself isn't his doing.
  set('9', 11, 'rofa_sales_auto_favor_config', JSON.stringify({ enable: 1, rule: 1 }));
  expect([wipe(clerk, 4), wipe(clerk, 6)]).toEqual(['', expect.stringContaining('抹零')]);
  forbid('0');
  limit('0');
});

test('whoever may only sell corrects his own sale after a lost answer, at no other prices', () => {
  const own = sell({ realPrice: 100 });
  const { val: id, ver } = save(trainee, own).data;
  const [{ tenantSpuId, colorId, sizeId }] = own.details;
  const again = (num: number, realPrice: number, main: Form) =>
    save(trainee, saleOf([{ tenantSpuId, colorId, sizeId, num, realPrice }], { main }));
  const { hashKey } = own.main;
  expect(again(2, 1, { hashKey, id, ver }).msg).toContain('售价');
  expect(again(2, 100, { hashKey, id, ver }).msg).toBe('');
  expect(again(3, 100, { id }).msg).toContain('权限');

  // A key that stands for a change of a bill lets no other one pass.
  const changed = randomUUID();
  const form = saleOf([{ ...goodsFor100(), realPrice: 100 }], { main: { hashKey: changed, id } });
  expect(save(boss, form).msg).toBe('');
  expect(again(1, 1, { hashKey: changed }).msg).toContain('售价');
});

test('a form says neither in whose books a sale stands nor who made it', () => {
  const line = { ...goodsFor100(), realPrice: 100 };
  const main = { unitId: 2, flag: 0, createdBy: 101 };
  for (const [kind, isPend] of [['sale', 0] as const, ['pend', 1] as const]) {
    const { val } = clerk.ask('vx-rofa-saveBill', { ...saleOf([line], { main }), isPend });
    expect(get(kind, val, OWNER)).toMatchObject({ unitId: 1, flag: 1, createdBy: 103 });
  }
});

test('nobody gives a customer a discount below his own lowest, whether he may change prices or not', () => {
  const role = Number(get('hr_staff', trainee.record.userId, OWNER).roleIds);
  const { funcs } = get('role', role, OWNER);
  const more = [Features.customer.add, Features.customer.query].map((id) => ({ id }));
  update('role', role, { funcs: [...funcs, ...more] }, OWNER);
  const own = { userName: '新朋友', mobile: '13800990012' };
  const tryIt = (who: typeof trainee, method: string, form: Form) => who.post(method, form).msg;
  const refusal = '折扣不能低于70%';
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', { ...own, discount: 0.02 })).toBe(refusal);
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', { ...own, discount: 0.7 })).toBe('');
  const batch = (discount: number) => ({ ids: [compId], props: { discount } });
  expect(tryIt(trainee, 'vx-mdm-batchUpdateCustProp', batch(0.02))).toBe(refusal);
  const changesPrices = [...funcs, ...more, { id: Features.sale.modifyPrice }];
  update('role', role, { funcs: changesPrices }, OWNER);
  expect(tryIt(trainee, 'vx-mdm-batchUpdateCustProp', batch(0.02))).toBe(refusal);
  update('role', role, { funcs: [...funcs, ...more] }, OWNER);
  // What the owner gave him stays when somebody else corrects his name.
  const known = { userCust: { id: compId, userName: '老朋友', discount: 0.65 } };
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', known)).toBe('');
  expect(tryIt(boss, 'vx-mdm-batchUpdateCustProp', batch(0.65))).toBe('');
  // Nor one of the prices at which he may not sell himself.
  const typed = (priceType: number) => ({ id: compId, userName: '老朋友', priceType });
  const typedBatch = { ids: [compId], props: { priceType: 3 } };
  const noRight = '您当前暂无该权限，需要有“售价3（批发价）”权限的同事办理';
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', typed(3))).toBe(noRight);
  expect(tryIt(trainee, 'vx-mdm-batchUpdateCustProp', typedBatch)).toBe(noRight);
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', typed(1))).toBe('');
  expect(tryIt(boss, 'vx-mdm-batchUpdateCustProp', typedBatch)).toBe('');
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', typed(3))).toBe('');
  expect(tryIt(trainee, 'vx-mdm-saveCustomer', typed(0))).toBe('');
  update('role', role, { funcs }, OWNER);
});

test('whoever may not change prices gives another piece for the list price that was paid, though its customer gets more off by now', () => {
  const shirt = { ...goodsFor100(), realPrice: 100 };
  expect(save(boss, saleOf([{ ...shirt, num: 2 }], { main: { compId } })).code).toBe(0);
  // One for 100 and one for 65 are two for 82.50.
  for (const [num, realPrice] of [
    [1, 100],
    [2, 82.5],
  ]) {
    const lines = [
      { ...shirt, num: -1 },
      { ...shirt, num, realPrice },
    ];
    expect(save(trainee, saleOf(lines, { main: { compId } })).msg).toBe('');
  }
});

test('what was wiped off goods that were put aside is for all of them', () => {
  const goods = { ...goodsFor100(), realPrice: 100 };
  const taken = (num: number) => {
    const { val: pendId } = save(boss, {
      ...saleOf([{ ...goods, num: 5 }], LET_OFF),
      isPend: 1,
    }).data;
    return save(trainee, saleOf([{ ...goods, num }], { ...LET_OFF, pendId })).msg;
  };
  expect([taken(1), taken(5), taken(6)]).toEqual([expect.stringContaining('抹零'), '', '']);
});
