import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { minus } from '../../../src/core/numbers/DecimalMath';
import { noteSold } from '../../bill/sold';
import type { Bill } from '../../core/billKinds';
import { saveParam } from '../../core/params';
import type { Form } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { annotate, dateText, insert, records } from '../../core/records/record';
import { demoSecurityCode } from '../../demo/seedUnit';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { lastDayOf } from '../paidRanks';
import { noteFormerUses } from '../timesCards';

let boss: ReturnType<typeof logIn>;
let compId: number;
const cash = () => accountOf(1);
const scan = () => accountOf(5);
const accounts: Form[] = [];
const accountOf = (chanId: number) => accounts.find((account) => account.chanId === chanId)?.id;
const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

beforeAll(() => {
  openTestShop({ sales: 10 });
  boss = logIn('13800000001');
  accounts.push(...records('account', { shopId: 11, flag: 1 }, SESSION));
  compId = insert('sc_user_cust', { userName: '何洁', mobile: '13900001111' }, SESSION).id;
});
afterAll(closeTestShop);

let number = 0;
const key = () => {
  number += 1;
  return `card ${number}`;
};

const service = () => records('dres_style', { servFlag: 1 }, SESSION)[0];

function offer(price = 100, times = 10) {
  const card = { title: '改衣十次卡', price, times, servGoods: { id: service().id } };
  return boss.ask('vx-rofa-timesCard-save', { hashKey: key(), ...card }).val as number;
}

const ways = (own: number, online = 0) => [
  ...(online
    ? [{ typeId: 16384, accountId: scan(), money: online, payFlag: 0, tallyType: 2 }]
    : []),
  { typeId: 1, accountId: cash(), money: own, payFlag: 1, tallyType: 1 },
  { typeId: 256, accountId: accountOf(2), money: 0, payFlag: 1, tallyType: 1 },
];

const saleForm = (timesCardId: number, payways: Form[], price = 100, hashkey = key()) => ({
  main: { hashkey, compId, totalMoney: price, shopId: 11 },
  details: [{ timesCardId, price, num: 1, money: price }],
  fin: { balance: 0 },
  payways,
});
const sell = (form: Form) => boss.ask('vx-rofa-timesCardRecharge-saveBill', form);
const held = (form: Form = {}) => boss.ask('vx-rofa-custTimesCard-list', { compId, ...form }).rows;
const use = (id: number, useTimes: number) =>
  boss.ask('vx-rofa-timesCard-use', { id, useTimes, hashKey: key() });

test('ten uses are sold for cash and WeChat, and count when all of it has come', () => {
  const before = [cash(), scan()].map((id) => total('account', id));
  const form = saleForm(offer(), ways(60, 40));
  const { val: billId } = sell(form);
  expect(sell(form).val).toBe(billId);
  expect(held({ flag: 1 })).toEqual([]);
  expect(() => use(billId, 1)).toThrow('尚未付清');
  boss.ask('vx-rofa-cardRechargeBill-launchMisOnlinePay', {
    billId,
    payCode: '130000000000000001',
  });
  for (const _look of [1, 2]) boss.ask('vx-rofa-cardRechargeBill-checkOnlinePayFlag', { billId });
  expect([cash(), scan()].map((id, index) => total('account', id) - before[index])).toEqual([
    60, 40,
  ]);
  expect(held({ flag: 1 })).toMatchObject([{ id: billId, remainTimes: 10, compName: '何洁' }]);
  const { balance, score } = boss.ask('vx-acct-get-balanceAndScore', {
    traderKind: 2,
    traderId: compId,
  });
  expect([balance, score]).toEqual([0, 0]);
});

test('a card that was sold a while ago is nobody else’s, whoever still has the key of its save', () => {
  const form = saleForm(offer(), ways(100));
  const { val: id } = sell(form);
  const other = insert('sc_user_cust', { userName: '朋友' }, SESSION).id;
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.advanceTimersByTime(11 * 60_000);
  const moved = { ...form, main: { ...form.main, id, compId: other } };
  expect(() => sell(moved)).toThrow('单据已保存，不能修改');
  vi.useRealTimers();
});

test('uses are sales without money; a cancelled one gives them back, and nobody takes too many', () => {
  const { val: id } = sell(saleForm(offer(100, 3), ways(100)));
  const money = total('account', cash());
  const { val: saleId } = use(id, 2);
  expect(boss.ask('vx-rofa-getBillFull', { id: saleId })).toMatchObject({
    main: {
      hasTimesCardDeduction: 1,
      timesCardDeductionNum: 2,
      timesCardDeductionMoney: 66.66,
      origPriceSum: { total: 66.66 },
    },
    details: [{ num: 2, tenantSpuId: service().id }],
    canRefund: false,
  });
  const { content } = boss.ask('vx-printer-saleBillPrint', { id: saleId, printerType: 280 });
  expect(content).toMatch(
    /应收" *\| *"￥66\.66[\s\S]*实收" *\| *"￥66\.66[\s\S]*次卡抵扣 *\| *66\.66/,
  );
  const last = use(id, 1).val;
  expect(boss.ask('vx-rofa-getBillFull', { id: last }).main.timesCardDeductionMoney).toBe(33.34);
  expect(() => use(id, 1)).toThrow('已用完');
  expect(total('account', cash())).toBe(money);
  boss.ask('vx-rofa-cancellationBill', { id: saleId, hashKey: key() });
  expect(total('uses', id)).toBe(2);
  expect(boss.ask('vx-rofa-timesCard-useList', { id }).rows).toMatchObject([{ useTimes: 1 }]);
});

test('whoever stops a customer hears that he still has visits that he has paid for', () => {
  const { id } = insert('sc_user_cust', { userName: '梁雨' }, SESSION);
  const form = saleForm(offer(), ways(100));
  sell({ ...form, main: { ...form.main, compId: id } });
  const { code, msg } = boss.post('vx-mdm-user-cust-disable', { id });
  expect([code, msg]).toEqual([
    NEEDS_CONSENT,
    expect.stringContaining('梁雨还有未结清的款项或余额'),
  ]);
  expect(boss.post('vx-mdm-user-cust-disable', { id, consent: msg }).code).toBe(0);
});

test('each use of a card is sold for its share of the price', () => {
  const { id: spuId } = service();
  const figures = () => {
    const ask = (method: string, form: Form = {}) => boss.ask(method, form) as Form;
    const { costMoney, netSales, profit } = ask('vx-rofa-diary-findOperatingProfit');
    const { performance } = ask('vx-rofa-fetchStatisticsStaffPerformanceData').sum;
    const { totalMoney: bought } = ask('vx-mdm-user-cust-stat', { compId });
    const { totalMoney: listed } = ask('vx-rofa-sales-bill-list', { proDateGte: dateText() }).sum;
    const { totalFavorMoney: takenOff = 0 } =
      ask('vx-rofa-fetchProfitBySku').rows.find(({ id }: Form) => id === spuId) ?? {};
    return { costMoney, netSales, profit, performance, bought, listed, takenOff };
  };
  annotate('dres_style', spuId, { purPrice: 20 }, SESSION);
  const { val: card } = sell(saleForm(offer(1000), ways(1000), 1000));
  const before = figures();
  const rise = () =>
    Object.fromEntries(
      Object.entries(figures()).map(([name, now]) => [name, minus(now, before[name as 'profit'])]),
    );
  for (const num of [3, 7]) use(card, num);
  const money = { netSales: 1000, performance: 1000, bought: 1000, listed: 1000 };
  const all = { ...money, costMoney: 200, profit: 800, takenOff: 0 };
  expect(rise()).toEqual(all);

  // As files have them that were begun before.
  for (const { id } of records('sale', { timesCardId: card }, SESSION)) {
    const old = annotate('sale', id, { totalMoney: 0, timesCardDeductionMoney: 0 }, SESSION);
    noteSold(old as Bill, SESSION);
    const { timesCardDeductionNum: times = 0 } = old;
    annotate('sale', id, { timesCardDeductionMoney: times * 100 }, SESSION);
  }
  expect(rise()).toMatchObject({ netSales: 0, profit: -200 });
  noteFormerUses();
  expect(rise()).toEqual(all);
});

test('a card is cancelled until it is used, with the money that came for it', () => {
  const balances = () => [cash(), scan()].map((id) => total('account', id));
  const before = balances();
  const cancel = (id: number, form: Form = {}) =>
    boss.ask('vx-rofa-timesCardRecharge-cancel', { id, hashKey: key(), ...form });
  // Half of it was to come by scan, and never did.
  const halfPaid = sell(saleForm(offer(), ways(50, 50))).val;
  expect(balances()).toEqual([before[0] + 50, before[1]]);
  cancel(halfPaid);
  expect(balances()).toEqual(before);
  const { val: id } = sell(saleForm(offer(), ways(100)));
  const { val: visit } = use(id, 1);
  expect(() => cancel(id)).toThrow('次卡已使用，不能作废');
  boss.ask('vx-rofa-cancellationBill', { id: visit, hashKey: key() });
  cancel(id);
  expect(balances()).toEqual(before);
  expect(held({ id })).toEqual([]);
  expect(() => use(id, 1)).toThrow('作废');
});

test.each<[string, (card: number) => Form, string]>([
  ['a price that isn’t the card’s', (card) => saleForm(card, ways(1), 1), '价格已变更'],
  ['less than the price', (card) => saleForm(card, ways(99.9)), '实收99.9元'],
  [
    'nobody',
    (card) => ({ ...saleForm(card, ways(100)), main: { hashkey: key(), shopId: 11 } }),
    '请选择客户',
  ],
])('a sale for %s is refused', (_reason, form, message) => {
  expect(() => sell(form(offer()))).toThrow(message);
});

test('a paid rank brings its discount, points, money and coupons, and a cancelled one takes back what is left', () => {
  saveParam('shop', 11, 'usescore', '1', SESSION);
  const [coupon] = records('coupon', { flag: 0 }, SESSION);
  const benefits = {
    discount: 0.85,
    score: 500,
    giftMoney: 50,
    coupons: [{ couponId: coupon.id, num: 2 }],
  };
  const svipId = boss.ask('vx-rofa-svip-save', {
    hashKey: key(),
    name: '金卡',
    price: 100,
    effectiveMonths: 1,
    benefits,
  }).val;
  const standing = () =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId });
  const coupons = () => boss.ask('vx-mdm-fetchCouponsAndTimesCard', { compId }).couponsNum;
  const before = coupons();
  const buy = () =>
    boss.ask('vx-rofa-svipBill-saveBill', {
      main: { compId, svipId, price: 100, money: 100, shopId: 11, hashkey: key() },
      fin: { balance: 0 },
      payways: ways(100),
    }).val;
  const money = total('account', cash());
  const id = buy();
  expect(standing()).toMatchObject({
    discount: 0.85,
    score: 500,
    giftBalance: 50,
    balance: 0,
    svip: { name: '金卡' },
  });
  const ofRanks = { traderId: compId, bizTypeIn: '7120' };
  const { rows: points } = boss.ask('vx-score-scoreAcctFlow-listByFlowCust', ofRanks);
  expect(points).toMatchObject([{ score: 500, balScore: 500 }]);
  expect(coupons()).toBe(before + 2);
  const { main } = boss.ask('vx-rofa-svipBill-getFull', { id });
  expect(main.benefits.coupons).toMatchObject([{ num: 2, title: coupon.title }]);
  const again = boss.ask('vx-rofa-svipBill-getFull', { id: buy() }).main;
  expect(again.svipFrom > main.svipTo).toBe(true);
  boss.ask('vx-rofa-svipBill-cancel', { id: again.id, reclaimBenefits: true, hashKey: key() });
  expect(standing()).toMatchObject({ score: 500, giftBalance: 50, discount: 0.85 });
  boss.ask('vx-rofa-svipBill-cancel', { id, reclaimBenefits: true, hashKey: key() });
  expect(standing()).toMatchObject({ score: 0, giftBalance: 0, balance: 0 });
  expect(standing().svip).toBeUndefined();
  expect([coupons(), total('account', cash())]).toEqual([before, money]);
});

test('a paid rank gives no points where customers have none, and isn’t sold with coupons that are over', () => {
  const custId = boss.ask('vx-mdm-saveCustomer', { userName: '金卡客', hashKey: key() }).val;
  const days = { effectPeriodType: 0, effectiveDate: dateText(), expiresDate: dateText() };
  const effect = { execDto: { execType: 5, execNum: 10 } };
  const couponId = boss.ask('vx-rofa-saveCoup', {
    title: '当日券',
    hashKey: key(),
    ...days,
    ...effect,
  }).val;
  const benefits = { score: 500, coupons: [{ couponId, num: 1 }] };
  const rank = { name: '节日金卡', price: 100, effectiveMonths: 1, benefits };
  const svipId = boss.ask('vx-rofa-svip-save', { hashKey: key(), ...rank }).val;
  const buy = () => {
    const main = { compId: custId, svipId, price: 100, shopId: 11, hashkey: key() };
    boss.ask('vx-rofa-svipBill-saveBill', { main, payways: ways(100) });
  };
  saveParam('shop', 11, 'usescore', '0', SESSION);
  buy();
  saveParam('shop', 11, 'usescore', '1', SESSION);
  expect(total('score', custId)).toBe(0);
  expect(records('custCoupon', { custId, coupId: couponId }, SESSION)).toHaveLength(1);

  annotate('coupon', couponId, { effectiveDate: '2020-01-01', expiresDate: '2020-01-31' }, SESSION);
  expect(buy).toThrow('“当日券”已停用或已过期');
});

test('points that goods took along weren’t spent of a rank that is taken back', () => {
  const custId = boss.ask('vx-mdm-saveCustomer', { userName: '退货客', hashKey: key() }).val;
  const rank = { name: '积分卡', price: 100, effectiveMonths: 1, benefits: { score: 50 } };
  const svipId = boss.ask('vx-rofa-svip-save', { hashKey: key(), ...rank }).val;
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const deal = (num: number) => {
    const money = 70 * num;
    const line = { tenantSpuId, colorId, sizeId, num, price: 70, realPrice: 70, money };
    const main = { compId: custId, shopId: 11, totalMoney: money, hashKey: key() };
    boss.ask('vx-rofa-saveBill', { main, details: [line], payways: ways(money), fin: {} });
  };
  deal(1);
  boss.ask('vx-mdm-saveScoreChange', { traderId: custId, score: -total('score', custId) });
  deal(-1);
  const before = total('score', custId);
  const bought = { compId: custId, svipId, price: 100, shopId: 11, hashkey: key() };
  const { val: id } = boss.ask('vx-rofa-svipBill-saveBill', { main: bought, payways: ways(100) });
  boss.ask('vx-rofa-svipBill-cancel', { id, reclaimBenefits: true, hashKey: key() });
  expect([before < 0, total('score', custId)]).toEqual([true, before]);
});

test('a rank that was sold twice by mistake runs on, whichever of the two is cancelled', () => {
  const rank = { name: '铜卡', price: 100, effectiveMonths: 1, benefits: { discount: 0.4 } };
  const svipId = boss.ask('vx-rofa-svip-save', { hashKey: key(), ...rank }).val;
  const periodOf = (id: number) => {
    const { svipFrom, svipTo } = boss.ask('vx-rofa-svipBill-getFull', { id }).main;
    return [svipFrom, svipTo];
  };
  const [first, second] = [1, 2].map(() => {
    const main = { compId, svipId, price: 100, shopId: 11, hashkey: key() };
    return boss.ask('vx-rofa-svipBill-saveBill', { main, payways: ways(100) }).val as number;
  });
  const period = periodOf(first);
  boss.ask('vx-rofa-svipBill-cancel', { id: first, hashKey: key() });
  expect(periodOf(second)).toEqual(period);
  boss.ask('vx-rofa-svipBill-cancel', { id: second, hashKey: key() });
});

test.each([
  ['2026-12-24', 1, '2027-01-23'],
  ['2026-01-31', 1, '2026-02-28'],
  ['2027-03-01', 12, '2028-02-29'],
])('a rank from %s for %i months ends on %s', (first, months, last) => {
  expect(lastDayOf(first, months)).toBe(last);
});

test('a rank that is paid by scan begins with the money, ends by itself, and goes back with the code only', () => {
  const rank = { name: '银卡', price: 100, effectiveMonths: 1, benefits: { discount: 0.5 } };
  const svipId = boss.ask('vx-rofa-svip-save', { hashKey: key(), ...rank }).val;
  const discount = () =>
    boss.ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: compId }).discount;
  const usual = discount();
  const { val: billId } = boss.ask('vx-rofa-svipBill-saveBill', {
    main: { compId, svipId, price: 100, shopId: 11, hashkey: key() },
    payways: ways(0, 100),
  });
  expect(discount()).toBe(usual);
  boss.ask('vx-rofa-svipBill-launchMisOnlinePay', { billId, payCode: '130000000000000001' });
  for (const _look of [1, 2]) boss.ask('vx-rofa-svipBill-checkMisPayFlag', { billId });
  expect(discount()).toBe(0.5);
  const yesterday = dateText(new Date(Date.now() - 24 * 60 * 60 * 1000));
  annotate('svipBill', billId, { svipFrom: '2020-01-01', svipTo: yesterday }, SESSION);
  expect(discount()).toBe(usual);
  const cancel = (more: Form) =>
    boss.ask('vx-rofa-svipBill-cancel', { id: billId, hashKey: key(), ...more });
  const money = total('account', scan());
  expect(() => cancel({})).toThrow('安全码');
  cancel({ securityCode: demoSecurityCode });
  expect(total('account', scan())).toBe(money - 100);
});

test('who may not change prices offers no pass that is cheaper than he may sell its service', () => {
  const clerk = logIn('13800000003');
  const { id, stdprice1 } = service();
  const offerBy = (by: typeof boss, price: number, times: number) =>
    by.post('vx-rofa-timesCard-save', { title: '友情卡', price, times, servGoods: { id } }).msg;
  const refused = expect.stringContaining('修改售价');
  expect(offerBy(clerk, 1, 1000)).toEqual(refused);
  expect([offerBy(clerk, stdprice1 * 10, 10), offerBy(boss, 1, 1000)]).toEqual(['', '']);
});
