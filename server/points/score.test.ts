import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { doLongWork } from '../core/background/longWork';
import type { Form, Session } from '../core/people/session';
import { post, total } from '../core/records/ledger';
import { annotate, dateText, find, insert, records, update } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { scoreTimesOf } from './scoreMultiples';
import { clearScores, expireScores, monthsBefore } from './scoreUpkeep';

const DAY_MS = 24 * 60 * 60_000;
const dayIn = (days: number) => dateText(new Date(Date.now() + days * DAY_MS));
const dayBefore = (day: string) => dateText(new Date(Date.parse(`${day}T12:00`) - DAY_MS));

let boss: ReturnType<typeof logIn>;
let manager: ReturnType<typeof logIn>;
let session: Session;
let styles: Form[];
let shirt: Form;
let cash: number;
let scan: number;
let customer: number;
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  manager = logIn('13800000002');
  session = boss.record as Session;
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 60 });
  [shirt] = rows;
  styles = [shirt, rows.find(({ tenantSpuId }: Form) => tenantSpuId !== shirt.tenantSpuId)];
  const accounts = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  cash = accounts.find((account: Form) => account.name === '现金').id;
  scan = accounts.find((account: Form) => account.name === '扫码收款').id;
});
afterAll(closeTestShop);

beforeEach(() => {
  key += 1;
  const mobile = `1360000${String(key).padStart(4, '0')}`;
  const birthday = dayIn(0).replace(/^\d{4}/, '1990');
  customer = boss.ask('vx-mdm-saveCustomer', { userName: `会员${key}`, mobile, birthday }).val;
});

function sale(money: number, more: Form = {}) {
  key += 1;
  const { main, ...parts } = more;
  const line = { ...shirt, num: 1, price: money, realPrice: money, money };
  return {
    isPend: 0,
    details: [line],
    payways: [{ typeId: 1, accountId: cash, money, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
    ...parts,
    main: {
      hashKey: `score ${key}`,
      shopId: 11,
      compId: customer,
      proDate: dateText(),
      totalNum: 1,
      totalMoney: money,
      ...main,
    },
  };
}

const points = () => total('score', customer);
const saveRule = (domainKind: number, money: number, score: number) =>
  boss.ask('vx-score-rule-scoreRule-saveRuleFromMeta', { domainKind, money, score });
const setUnit = (code: string, val: unknown, who = boss) => {
  const entry = { code, val, domainKind: 'business', ownerId: 1 };
  return who.post('vx-config-saveSystemParam', { ownerKind: '7', data: [entry] });
};

test('ten for a point, rounded down; a weekend triples them, the bill says so, and all go back', () => {
  saveRule(21, 10, 1);
  setUnit('rofa_rounding_score', '1');
  const plain = boss.ask('vx-rofa-saveBill', sale(199));
  expect(points()).toBe(19);
  const act = { actName: '周末三倍', ruleValue: 3, startDate: dayIn(0), endDate: dayIn(1) };
  const { val: id } = boss.ask('vx-score-multiPoints-save', act);
  const overlap = { ...act, startDate: dayIn(1), endDate: dayIn(9) };
  expect(boss.post('vx-score-multiPoints-save', overlap).msg).toContain('重叠');
  expect(boss.ask('vx-score-multiPoints-list', { flag: 1 }).rows).toMatchObject([{ id, flag: 1 }]);
  const tripled = boss.ask('vx-rofa-saveBill', sale(199));
  expect(points()).toBe(19 + 57);
  const full = boss.ask('vx-rofa-getBillFull', { id: tripled.val });
  expect(full.main).toMatchObject({ score: 57, scoreTimesFlag: 1 });
  const { rows } = boss.ask('vx-score-scoreAcctFlow-listByFlowCust', { traderId: customer });
  expect(rows.map((row: Form) => [row.score, row.scoreTimesFlag])).toEqual([
    [57, 1],
    [19, undefined],
  ]);
  boss.ask('vx-rofa-cancellationBill', { id: tripled.val });
  boss.ask('vx-rofa-cancellationBill', { id: plain.val });
  expect(points()).toBe(0);
  boss.ask('vx-score-multiPoints-stop', { id });
  const over = boss.ask('vx-score-multiPoints-list', { flag: 0 }).rows;
  expect(over).toContainEqual(expect.objectContaining({ id, flag: 0 }));
});

test('a day of members that a month lacks is its last one, as for coupons', () => {
  const memberDay = { kind: 'memberDay', scoreTimes: 3, type: 'monthly', days: [31], flag: 1 };
  boss.ask('vx-score-autoMultiPoints-save', memberDay);
  const times = ['2027-02-28', '2027-03-28', '2027-03-31'].map((proDate) =>
    scoreTimesOf({ compId: customer, proDate }, session),
  );
  boss.ask('vx-score-autoMultiPoints-disable', { kind: 'memberDay' });
  expect(times).toEqual([3, 1, 3]);
});

test('a birthday doubles points; of several multiples the greatest counts, or all of them', () => {
  saveRule(21, 1, 1);
  const birthday = { kind: 'birthday', scoreTimes: 2, effectDayType: '1', flag: 1 };
  boss.ask('vx-score-autoMultiPoints-save', birthday);
  const today = Number(dateText().slice(8));
  const memberDay = { kind: 'memberDay', scoreTimes: 3, type: 'monthly', days: [today], flag: 1 };
  boss.ask('vx-score-autoMultiPoints-save', memberDay);
  boss.ask('vx-rofa-saveBill', sale(10));
  expect(points()).toBe(30);
  const setMode = (val: string) => {
    const data = [{ code: 'multi_score_act_mode', val, domainKind: 'business', ownerId: 11 }];
    boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  };
  setMode('1');
  boss.ask('vx-rofa-saveBill', sale(10));
  expect(points()).toBe(30 + 60);
  setMode('0');
  boss.ask('vx-score-autoMultiPoints-disable', { kind: 'memberDay' });
  boss.ask('vx-rofa-saveBill', sale(10));
  expect(points()).toBe(30 + 60 + 20);
  boss.ask('vx-score-autoMultiPoints-disable', { kind: 'birthday' });
  const wrong = { kind: 'birthday', scoreTimes: 1.5 };
  expect(boss.post('vx-score-autoMultiPoints-save', wrong).code).toBeLessThan(0);
});

test.each([
  ['the sun, and has a lunar date noted from before', 0, 20],
  ['the moon, on another day', 1, 10],
])('whoever celebrates by %s gets the points of that birthday', (_calendar, isLunar, score) => {
  saveRule(21, 1, 1);
  const rule = { kind: 'birthday', scoreTimes: 2, effectDayType: '0', flag: 1 };
  boss.ask('vx-score-autoMultiPoints-save', rule);
  const [, month] = dateText().split('-').map(Number);
  // Never within months of today, whatever the year.
  const birthMd = `1990-${((month + 5) % 12) + 1}-15`;
  boss.ask('vx-mdm-saveCustomer', { id: customer, birthMd, birthLunarFlag: isLunar });
  boss.ask('vx-rofa-saveBill', sale(10));
  expect(points()).toBe(score);
  boss.ask('vx-score-autoMultiPoints-disable', { kind: 'birthday' });
});

test('a changed bill brings points by the rule of its day', () => {
  saveRule(21, 1, 1);
  const given = sale(100);
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', given);
  saveRule(21, 10, 1);
  const change = (money: number, seen: number, more: Form) => {
    const { main, ...parts } = sale(money, more);
    return boss.ask('vx-rofa-saveBill', { ...parts, main: { ...main, id, ver: seen } });
  };
  const next = change(100, ver, { main: { rem: '改备注' } });
  expect(points()).toBe(100);
  change(50, next.ver, {});
  expect(points()).toBe(50);
});

test('points that come with a recharge lead up to the next level, too', () => {
  const main = { rechargeMoney: 100, totalMoney: 100, giftsMoney: 0, giftsScore: 500 };
  boss.ask('vx-mdm-payForRechargeMoney', sale(100, { details: [], main }));
  expect(points()).toBe(500);
  expect(find('sc_user_cust', customer, session)?.rank).toBe(1);
});

test('points pay what the rule allows, and an edited bill keeps what it had', () => {
  saveRule(21, 1, 1);
  saveRule(22, 1, 100);
  const config = {
    salesMoneyLimit: { limit: 1, lowerLimit: 200 },
    scoreDeductionLimit: { limit: 1, rate: 10, upperLimit: '' },
  };
  setUnit('sale_bill_score_config', config);
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 10000 });
  const paidBy = (money: number, usedScore: number, scoreMoney: number, main: Form = {}) => {
    const left = money - scoreMoney;
    const specials = [
      { matId: 0, matCode: '66666', num: -1, price: scoreMoney, money: -scoreMoney },
    ];
    const payways = [{ typeId: 1, accountId: cash, money: left, payFlag: 1, tallyType: 1 }];
    return sale(money, { specials, payways, main: { usedScore, totalMoney: left, ...main } });
  };
  expect(boss.post('vx-rofa-saveBill', paidBy(199, 1000, 10)).msg).toContain('积分抵扣');
  expect(boss.post('vx-rofa-saveBill', paidBy(300, 4000, 40)).msg).toContain('积分抵扣');
  expect(boss.post('vx-rofa-saveBill', paidBy(300, 300, 30)).msg).toContain('积分抵扣');
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', paidBy(300, 3000, 30));
  expect(points()).toBe(10000 - 3000 + 270);
  const day = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
  const { rows } = boss.ask('vx-rofa-fetchCustomerAnalyseDataWithScore', day);
  expect(rows.find(({ compId }: Form) => compId === customer)).toMatchObject({
    balScore: 7270,
    gainedScore: 10270,
    exchangeScore: 3000,
  });

  setUnit('sale_bill_score_mode', { mode: '1', scoreGrades: [{ money: 5, score: 500 }] });
  expect(boss.post('vx-rofa-saveBill', paidBy(300, 3000, 30)).msg).toContain('积分抵扣');
  boss.ask('vx-rofa-saveBill', paidBy(300, 3000, 30, { id, ver }));
  boss.ask('vx-rofa-saveBill', paidBy(20, 500, 5));
  // Nobody gets money for points, on an edited bill either.
  expect(boss.post('vx-rofa-saveBill', paidBy(4, 500, 5)).msg).toContain('超过应收');
  setUnit('sale_bill_score_mode', { mode: '0', scoreGrades: [] });
  setUnit('sale_bill_score_config', {});
});

test('who got points in another shop stands there with all that he has', () => {
  for (const [shopId, score] of [
    [11, 30],
    [12, 20],
  ]) {
    boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score, shopId });
  }
  const day = { proDateGte: dateText(), proDateLte: dateText(), shopIds: '12', pageSize: 0 };
  const { rows } = boss.ask('vx-rofa-fetchCustomerAnalyseDataWithScore', day);
  const own = rows.find(({ compId }: Form) => compId === customer);
  expect(own).toMatchObject({ balScore: 50, gainedScore: 20 });
});

test('the oldest points are spent first, and what is left of them ends', () => {
  const earned = (score: number, day: string) => {
    const { id } = insert('scoreChange', { custId: customer, score, proDate: day }, session);
    post(id, day, [{ what: 'score', a: customer, num: score }]);
  };
  earned(100, dayIn(-400));
  earned(50, dayIn(-10));
  earned(-30, dayIn(-1));
  expireScores(session, 12, dateText(), [12]);
  expect(points()).toBe(120);
  expireScores(session, 12, dateText());
  expect(points()).toBe(50);
  expireScores(session, 12, dateText());
  expect(points()).toBe(50);
  clearScores(session, [11]);
  expect(points()).toBe(0);
});

test('with all points of a shop its levels end that were given by hand, whoever has points left', () => {
  const customers = records('sc_user_cust', { flag: 1 }, session);
  const [one, other] = customers.filter(({ shopId }) => shopId === 11);
  const elsewhere = customers.find(({ shopId }) => shopId === 12);
  const all = [one, other, elsewhere] as typeof customers;
  for (const { id } of all) update('sc_user_cust', id, { rank: 2 }, session);
  clearScores(session, [11], true);
  post(-7, dateText(), [{ what: 'score', a: one.id, num: 10 }]);
  const levels = () => all.map(({ id }) => records('sc_user_cust', { id }, session)[0].rank);
  expect(levels()).toEqual([2, 2, 2]);
  clearScores(session, [11]);
  expect(levels()).toEqual([0, 0, 2]);
});

test.each([
  ['2026-08-31', 6, '2026-02-28'],
  ['2026-01-15', 1, '2025-12-15'],
  ['2026-03-31', 13, '2025-02-28'],
])('%s less %i months is %s', (day, months, before) => {
  expect(monthsBefore(day, months)).toBe(before);
});

test('recalculated points follow today’s rule; what was given by hand stays', () => {
  saveRule(21, 1, 1);
  boss.ask('vx-rofa-saveBill', sale(100));
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 7 });
  saveRule(21, 10, 1);
  boss.ask('vx-rofa-recalculationRofaScore');
  expect(points()).toBe(17);
});

test('a sale made before there was a rule gets the multiple of its day when points are recalculated', () => {
  saveRule(21, 1, 0);
  const act = { actName: '今日三倍', ruleValue: 3, startDate: dayIn(0), endDate: dayIn(0) };
  expect(boss.post('vx-score-multiPoints-save', { ...act, endDate: '无' }).code).toBeLessThan(0);
  const { val: id } = boss.ask('vx-score-multiPoints-save', act);
  boss.ask('vx-rofa-saveBill', sale(100));
  boss.ask('vx-score-multiPoints-stop', { id });
  expect(points()).toBe(0);
  saveRule(21, 10, 1);
  boss.ask('vx-rofa-recalculationRofaScore');
  expect(points()).toBe(30);
});

test('the boss alone switches points off, clears them and lets them end; both never go together', () => {
  const clear = { flag: 1, month: 2, day: 29 };
  expect(setUnit('score_auto_clear_config', clear, manager).code).toBeLessThan(0);
  expect(manager.post('vx-config-cleanScore', { shopId: 11 }).code).toBeLessThan(0);
  expect(setUnit('rofa_rounding_score', '0', manager).code).toBe(0);
  expect(setUnit('score_auto_clear_config', clear).code).toBe(0);
  const expiry = { flag: 1, months: 12, periodType: 'month' };
  expect(setUnit('score_auto_expire_config', expiry).msg).toContain('不能同时');
  expect(setUnit('score_auto_clear_config', { ...clear, flag: 0 }).code).toBe(0);
  expect(setUnit('score_auto_expire_config', expiry).code).toBe(0);
});

const shopSetting = (code: string, val: unknown) => {
  const data = [{ code, val, domainKind: 'business', ownerId: 11 }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
};

function recharge(payway: Form) {
  key += 1;
  const payways = [{ accountId: cash, money: 100, ...payway }];
  const main = { hashKey: `score ${key}`, shopId: 11, compId: customer, proDate: dateText() };
  const sums = { totalNum: 0, totalMoney: 100, rechargeMoney: 100, giftsMoney: 0 };
  const form = { isPend: '0', main: { ...main, ...sums }, payways };
  return boss.ask('vx-mdm-payForRechargeMoney', form).val as number;
}

test('nobody loses points by buying cheap goods with stored money', () => {
  saveRule(21, 1, 1);
  shopSetting('discount_not_produce_score', '1');
  shopSetting('discount_not_produce_score_limit', '0.5');
  shopSetting('store_value_cos_allow_cal_score', '0');
  recharge({ typeId: 1, payFlag: 1, tallyType: 1 });
  const form = sale(100, { payways: [{ typeId: 16, money: 100, payFlag: 1 }] });
  const details = form.details.map((line: Form) => ({ ...line, price: 300 }));
  boss.ask('vx-rofa-saveBill', { ...form, details });
  expect(points()).toBe(0);
  shopSetting('discount_not_produce_score', '0');
  shopSetting('store_value_cos_allow_cal_score', '1');
});

test('a recharge that is paid online earns the multiple of its day too', () => {
  saveRule(23, 1, 1);
  const act = { actName: '今日三倍', ruleValue: 3, startDate: dayIn(0), endDate: dayIn(0) };
  const { val: id } = boss.ask('vx-score-multiPoints-save', act);
  const billId = recharge({ accountId: scan, typeId: 16384, payFlag: 0, tallyType: 2 });
  expect(points()).toBe(0);
  boss.ask('vx-rofa-viprecharge-launchMisOnlinePay', { billId, payCode: '280000000000000001' });
  for (let look = 0; look < 2; look += 1) {
    boss.ask('vx-rofa-viprecharge-checkMisPayFlag', { billId });
  }
  expect(points()).toBe(300);
  boss.ask('vx-score-multiPoints-stop', { id });
  saveRule(21, 1, 1);
});

/** Brings the piece of a sale over 100 back. */
function giveBack(relBillId: number) {
  const [line] = boss.ask('vx-rofa-getBillFull', { id: relBillId }).details;
  const back = { ...shirt, relBillDetId: line.id, num: -1, price: 100, realPrice: 100 };
  const payways = [{ typeId: 1, accountId: cash, money: -100, payFlag: 1, tallyType: 1 }];
  const main = { srcType: 9, relBillId, totalNum: -1 };
  const details = [{ ...back, money: -100 }];
  return boss.ask('vx-rofa-saveBill', { ...sale(-100, { payways, main }), details }).val;
}

test('goods that come back take their own points along, and old ones end all the same', () => {
  saveRule(21, 1, 1);
  const { id } = insert('scoreChange', { custId: customer, score: 70 }, session);
  post(id, dayIn(-400), [{ what: 'score', a: customer, num: 70 }]);
  giveBack(boss.ask('vx-rofa-saveBill', sale(100)).val);
  expect(points()).toBe(70);
  expireScores(session, 12, dateText());
  expect(points()).toBe(0);
});

const ENDS: [string, () => void][] = [
  ['were cleared', () => clearScores(session, [11])],
  ['ran out', () => expireScores(session, 1, dayIn(70))],
];

test.each(ENDS)(
  'points that %s are not taken once more, whatever becomes of their sale',
  (_how, end) => {
    saveRule(21, 1, 1);
    const [returned, cancelled, changed, kept] = [100, 100, 100, 100].map((money) =>
      boss.ask('vx-rofa-saveBill', sale(money)),
    );
    boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: -30 });
    end();
    expect(points()).toBe(0);
    giveBack(returned.val);
    boss.ask('vx-rofa-cancellationBill', { id: cancelled.val });
    const { main, ...form } = sale(50);
    boss.ask('vx-rofa-saveBill', { ...form, main: { ...main, id: changed.val, ver: changed.ver } });
    saveRule(21, 10, 1);
    boss.ask('vx-rofa-recalculationRofaScore');
    expect(points()).toBe(0);

    // What he gets from now on is his, and goes with its sale.
    const { val } = boss.ask('vx-rofa-saveBill', sale(100));
    expect(points()).toBe(10);
    giveBack(val);
    giveBack(kept.val);
    expect(points()).toBe(0);
  },
);

/** One piece of a style for so much; below 0 it comes back. */
const piece = (style: number, money: number): Form => {
  const { tenantSpuId, colorId, sizeId } = styles[style];
  const price = Math.abs(money);
  return { tenantSpuId, colorId, sizeId, num: Math.sign(money), price, realPrice: price, money };
};

/** Saves a sale of these, paid in cash, on a day that multiplies points. */
function deal(details: Form[], ruleValue = 1, main: Form = {}): number {
  const money = details.reduce((all, line) => all + line.money, 0);
  const act = { actName: '多倍', ruleValue, startDate: dayIn(0), endDate: dayIn(0) };
  const multiple = ruleValue > 1 && boss.ask('vx-score-multiPoints-save', act).val;
  const { val } = boss.ask('vx-rofa-saveBill', { ...sale(money, { main }), details });
  if (multiple) boss.ask('vx-score-multiPoints-stop', { id: multiple });
  return val;
}

test.each([
  ['for dearer ones on a day of double points', 100, 300, [1, 2], 500],
  ['for dearer ones after such a day', 100, 300, [2, 1], 400],
  ['for cheaper ones after such a day', 300, 100, [2, 1], 200],
  ['for others at the same price after such a day', 100, 100, [2, 1], 200],
  ['for dearer ones, and had brought no points', 100, 300, [0, 1], 200],
])(
  'who exchanges goods %s has no points once he has none of them',
  (_, first, next, times, score) => {
    saveRule(21, 1, 1);
    const seen = [false, true].map((isOnItsPage) => {
      deal([piece(0, first)], times[0], { notProduceScore: Number(!times[0]) });
      const relBillId = deal([piece(1, next), piece(0, -first)], times[1]);
      const exchanged = points();
      const [{ id: relBillDetId }] = boss.ask('vx-rofa-getBillFull', { id: relBillId }).details;
      const back = piece(1, -next);
      if (isOnItsPage) deal([{ ...back, relBillDetId }], 1, { srcType: 9, relBillId });
      else deal([back]);
      return [exchanged, points()];
    });
    expect(seen).toEqual([
      [score, 0],
      [score, 0],
    ]);
  },
);

test.each(ENDS)(
  'points that %s are not taken once more with goods that come back without their sale, or for others',
  (_how, end) => {
    saveRule(21, 1, 1);
    deal([piece(0, 100)]);
    deal([piece(0, 100)]);
    end();
    deal([piece(0, -100)]);
    const returned = points();
    deal([piece(1, 300), piece(0, -100)]);
    const exchanged = points();
    deal([piece(1, -300)]);
    expect([returned, exchanged, points()]).toEqual([0, 200, 0]);
  },
);

test.each(ENDS)(
  'points that went with returned goods before others %s are none that a cancelled return leaves over',
  (_how, end) => {
    saveRule(21, 1, 1);
    const sales = [100, 100].map((money) => deal([piece(0, money)]));
    const returns = [giveBack(sales[0]), deal([piece(0, -100)])];
    deal([piece(1, 300)]);
    end();
    for (const id of returns) boss.ask('vx-rofa-cancellationBill', { id });
    const cancelled = points();
    for (const id of sales) giveBack(id);
    expect([cancelled, points()]).toEqual([0, 0]);
  },
);

test('older bills, which say only what they brought, change no points until their goods come back', () => {
  saveRule(21, 1, 1);
  const bought = deal([{ ...piece(0, 200), num: 2, price: 100, realPrice: 100 }], 2);
  const exchange = deal([piece(1, 300), piece(0, -100)]);
  const returned = giveBack(bought);
  for (const id of [bought, exchange, returned]) {
    annotate('sale', id, { scoreTerms: undefined }, session);
  }
  saveRule(21, 10, 1);
  const { main, ...form } = sale(100);
  const { val: id } = boss.ask('vx-rofa-saveBill', { ...form, main });
  boss.ask('vx-rofa-cancellationBill', { id });
  const before = points();
  deal([piece(1, -300)]);
  expect([before, points()]).toEqual([400, 0]);
});

test('a return that is cancelled leaves no point to goods that came back without their sale', () => {
  saveRule(21, 1, 1);
  setUnit('rofa_rounding_score', '1');
  const id = deal([{ ...piece(0, 201), num: 2, price: 100.5, realPrice: 100.5 }]);
  const cancelled = giveBack(id);
  deal([piece(0, -100.5)]);
  boss.ask('vx-rofa-cancellationBill', { id: cancelled });
  const left = points();
  giveBack(id);
  setUnit('rofa_rounding_score', '0');
  expect([left, points()]).toEqual([101, 0]);
});

test('a changed exchange goes on knowing what its goods had brought', () => {
  saveRule(21, 1, 1);
  deal([piece(0, 100)], 2);
  const id = deal([piece(1, 300), piece(0, -100)]);
  const { ver } = boss.ask('vx-rofa-getBillFull', { id }).main;
  deal([piece(1, 250), piece(0, -100)], 1, { id, ver });
  const changed = points();
  deal([piece(1, -250)]);
  expect([changed, points()]).toEqual([350, 0]);
});

test('points that were cleared are not taken once more when their sale turns out to be another’s', () => {
  saveRule(21, 1, 1);
  const { main, ...form } = sale(100);
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', { ...form, main });
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 30 });
  clearScores(session, [11]);
  const mobile = '13611119999';
  const { val: compId } = boss.ask('vx-mdm-saveCustomer', { userName: '真正的买家', mobile });
  boss.ask('vx-rofa-saveBill', { ...form, main: { ...main, compId, id, ver } });
  expect([points(), total('score', compId)]).toEqual([0, 100]);
});

test('points of the day with which older ones ended are still there, and go with their goods', () => {
  saveRule(21, 1, 1);
  const first = monthsBefore(dayIn(0), 1);
  const [ended, kept] = [dayBefore(first), first].map((proDate) =>
    deal([piece(0, 100)], 1, { proDate }),
  );
  expireScores(session, 1, dayIn(0));
  const left = [points()];
  for (const id of [ended, kept]) {
    giveBack(id);
    left.push(points());
  }
  expect(left).toEqual([100, 100, 0]);
});

test('a cancelled bill whose points were cleared has spent none any more', () => {
  saveRule(21, 1, 1);
  saveRule(22, 1, 100);
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 200 });
  const specials = [{ matCode: '66666', money: 2 }];
  const { details: _goods, ...form } = sale(98, { specials, main: { usedScore: 200 } });
  const details = [{ ...shirt, num: 1, price: 100, realPrice: 100, money: 100 }];
  const { val: id } = boss.ask('vx-rofa-saveBill', { ...form, details });
  clearScores(session, [11]);
  boss.ask('vx-rofa-cancellationBill', { id });
  const { rows } = boss.ask('vx-score-scoreAcctFlow-listByFlowCust', { traderId: customer });
  expect(rows.map((row: Form) => row.score)).toEqual([200]);
  const day = { proDateGte: dateText(), proDateLte: dateText(), pageSize: 0 };
  const figures = boss.ask('vx-rofa-fetchCustomerAnalyseDataWithScore', day).rows;
  expect(figures.find(({ compId }: Form) => compId === customer)).toMatchObject({
    balScore: 200,
    gainedScore: 200,
    exchangeScore: 0,
  });
});

test('recalculated points of a sale go back with its goods, and nobody loses his level', () => {
  saveRule(21, 1, 0);
  const form = sale(100);
  const { val: relBillId } = boss.ask('vx-rofa-saveBill', form);
  giveBack(relBillId);
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 600 });
  boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: -600 });
  saveRule(21, 1, 1);
  boss.ask('vx-rofa-recalculationRofaScore');
  expect(points()).toBe(0);
  expect(find('sc_user_cust', customer, session)?.rank).toBe(1);
});

test('points that come back with a cancelled return lead up to a level that takes fewer by now', () => {
  saveRule(21, 1, 1);
  const { val: relBillId } = boss.ask('vx-rofa-saveBill', sale(400));
  const back = giveBack(relBillId);
  const levels = boss.ask('vx-mdm-cust-rule-get').rows as Form[];
  const require = (score: string) =>
    boss.ask(
      'vx-mdm-cust-rule-save',
      levels.map(({ ver: _ver, ...own }, place) =>
        place === 1 ? { ...own, scoreValueClause: score } : own,
      ),
    );
  require('300');
  const rank = () => find('sc_user_cust', customer, session)?.rank;
  expect([points(), rank()]).toEqual([0, 0]);
  boss.ask('vx-rofa-cancellationBill', { id: back });
  expect([points(), rank()]).toEqual([400, 1]);
  require('500');
  expect(rank()).toBe(1);
});

test('levels that come without ids, as from other tills, are known by their names and places', () => {
  const levels = boss.ask('vx-mdm-cust-rule-get').rows as Form[];
  const save = (list: Form[]) =>
    boss.ask(
      'vx-mdm-cust-rule-save',
      list.map(({ id: _id, ver: _ver, ...level }, custRank) => ({ ...level, custRank })),
    );
  const rank = () => find('sc_user_cust', customer, session)?.rank;
  boss.ask('vx-mdm-batchUpdateCustProp', { ids: [customer], props: { rank: 3 } });
  save(levels.map((level, place) => (place === 3 ? { ...level, custRankName: '新名' } : level)));
  expect(rank()).toBe(3);
  save(levels);
  save(levels.filter((_level, place) => place !== 2));
  expect(rank()).toBe(2);
  save(levels);
  expect(rank()).toBe(3);
});

test.each([
  ['499', 0],
  ['500', 1],
  ['5000', 3],
])('who brings %s points along begins at level %i', (initScore, rank) => {
  key += 1;
  const form = { userName: `老会员${key}`, initScore };
  const { val } = boss.ask('vx-mdm-saveCustomer', form);
  expect(find('sc_user_cust', val, session)?.rank).toBe(rank);
});

test.each<[string, () => unknown, number]>([
  [
    'brings back what he bought without a name',
    () => {
      deal([piece(0, 100)], 1, { compId: 0 });
      deal([piece(0, -100)]);
    },
    0,
  ],
  [
    'exchanges what he bought without a name, and brings that back',
    () => {
      deal([piece(0, 100)], 1, { compId: 0 });
      deal([piece(1, 100), piece(0, -100)]);
      deal([piece(1, -100)]);
    },
    0,
  ],
  [
    'brings back without a receipt what points had paid in part',
    () => {
      boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 200 });
      const specials = [{ matId: 0, matCode: '66666', num: -1, price: 2, money: -2 }];
      const { main, ...form } = sale(98, { specials, details: [piece(0, 100)] });
      boss.ask('vx-rofa-saveBill', { ...form, main: { ...main, usedScore: 200 } });
      deal([piece(0, -98)]);
    },
    200,
  ],
  [
    'brings back one of two that points had paid, and that came by post',
    () => {
      boss.ask('vx-mdm-saveScoreChange', { traderId: customer, score: 400 });
      const specials = [{ matId: 0, matCode: '66666', num: -1, price: 4, money: -4 }];
      const shirts = { ...piece(0, 2), num: 2, money: 4 };
      const { main, ...form } = sale(8, { specials, details: [shirts] });
      boss.ask('vx-rofa-saveBill', { ...form, main: { ...main, usedScore: 400, otherCost: 8 } });
      deal([{ ...piece(0, 0), num: -1 }]);
    },
    204,
  ],
])('who %s has the points that he had', (_what, live, expected) => {
  saveRule(21, 1, 1);
  saveRule(22, 1, 100);
  live();
  expect(points()).toBe(expected);
});

test('recalculation takes no points for goods that their customer is said to have bought only since they came back', () => {
  saveRule(21, 1, 1);
  const { main, ...form } = sale(100);
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', {
    ...form,
    details: [piece(1, 100)],
    main,
  });
  deal([piece(0, -100)]);
  boss.ask('vx-rofa-saveBill', { ...form, details: [piece(0, 100)], main: { ...main, id, ver } });
  const before = points();
  boss.ask('vx-rofa-recalculationRofaScore');
  expect([before, points()]).toEqual([100, 100]);
});

test('all sales of a customer are recalculated, however many he has, and the tills needn’t wait for them', async () => {
  saveRule(21, 1, 1);
  const SALES = 250;
  for (let count = 0; count < SALES; count += 1) boss.ask('vx-rofa-saveBill', sale(1));
  saveRule(21, 1, 3);
  boss.ask('vx-rofa-recalculationRofaScore');
  expect(points()).toBeLessThan(3 * SALES);
  await doLongWork();
  expect(points()).toBe(3 * SALES);
});
