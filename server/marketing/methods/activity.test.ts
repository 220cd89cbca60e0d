import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { findSession } from '../../core/people/sessions';
import { insert, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';
const MANAGER = '13800000002';
const FULL = 'vx-act-saveFull';
const COUNT = 'vx-act-fullCountPrice-save';
const FREE = 'vx-act-fullExempt-save';
const NTH = 'vx-act-commonAct-save';

let boss: ReturnType<typeof logIn>;
let styles: number[];

beforeAll(() => {
  openTestShop();
  boss = logIn();
  styles = boss.ask('vx-dres-spu-list', { flag: 1 }).rows.map(({ id }: Form) => id);
});
afterAll(closeTestShop);

const day = (days: number) => {
  const date = new Date(Date.now() + days * 24 * 60 * 60 * 1000);
  return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}-${String(date.getDate()).padStart(2, '0')}`;
};
const days = (from: number, to: number) => ({
  startDate: `${day(from)} 00:00:00`,
  endDate: `${day(to)} 23:59:59`,
});

const anOffer = (form: Form = {}): Form => ({
  actName: '活动',
  shopIds: '-1',
  spuRange: 1,
  ...days(0, 3),
  ruleType: 2,
  execVal: { execType: 22, execOther: [{ num: '200', value: '30' }] },
  ...form,
});

/** What running activities take off pieces of one style at these prices. */
function moneyOff(prices: number[], style = styles[0], on = boss, proDate?: string) {
  const details = prices.map((realPrice) => ({ tenantSpuId: style, num: 1, realPrice }));
  const { rows } = on.ask('vx-config-loadFullReductionResult', { main: { proDate }, details });
  return rows.reduce((sum: number, { actMoney }: Form) => sum + actMoney, 0);
}

const end = (id: number) => boss.ask('vx-act-disable', { id });

test.each<[string, string, Form, [number[], number][]]>([
  [
    'money off in steps',
    FULL,
    {
      ruleType: 2,
      execVal: {
        execType: 22,
        execOther: [
          { num: '200', value: '30' },
          { num: '400', value: '80' },
        ],
      },
    },
    [
      [[199], 0],
      [[200], 30],
      [[320, 100], 80],
    ],
  ],
  [
    'money off again and again',
    FULL,
    {
      ruleType: 2,
      groupValueLimit: '100',
      execVal: { execType: '5', execNum: '10', autoExecDouble: '1' },
    },
    [
      [[99], 0],
      [[250], 20],
    ],
  ],
  [
    'a discount from a number of pieces',
    FULL,
    { ruleType: 3, execVal: { execType: 21, execOther: [{ num: '3', value: '8.5' }] } },
    [
      [[100, 100], 0],
      [[100, 100, 100], 45],
    ],
  ],
  [
    'three for a price',
    COUNT,
    { num: 3, price: 240 },
    [
      [[100, 100], 0],
      [[100, 90, 80, 70], 30],
    ],
  ],
  [
    'a number for a price in steps',
    COUNT,
    {
      execVal: {
        execType: '27',
        execOther: [
          { num: 2, value: 150 },
          { num: 3, value: 199 },
        ],
      },
    },
    [
      [[100, 100, 100], 101],
      [[90, 90, 15], 30],
      [[100, 100, 100, 100], 101],
      [[100, 100, 100, 100, 100, 15], 151],
    ],
  ],
  [
    'buy two get one',
    FREE,
    { execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } },
    [
      [[100, 90], 0],
      [[100, 90, 80, 70, 60, 50], 110],
      [[100, 100, 100, 10], 100],
    ],
  ],
  [
    'buy two get two, of which one may be left',
    FREE,
    { execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 2 } },
    [
      [[100, 100], 0],
      [[100, 100, 100], 100],
      [[100, 100, 100, 100], 200],
    ],
  ],
  [
    'free pieces in steps',
    FREE,
    {
      execVal: {
        autoExecDouble: 0,
        execOther: [
          { num: 2, value: 1 },
          { num: 4, value: 2 },
        ],
      },
    },
    [
      [[100, 90, 80], 80],
      [[100, 90, 80, 70, 60, 50], 110],
    ],
  ],
  [
    'the second at half price',
    NTH,
    { execVal: { autoExecDouble: 1, execOther: [{ num: 2, value: 5 }] } },
    [
      [[100], 0],
      [[100, 90, 80, 70, 60], 75],
    ],
  ],
  [
    'the second and the third for less, once a bill',
    NTH,
    {
      execVal: {
        autoExecDouble: 2,
        execOther: [
          { num: 2, value: 8 },
          { num: 3, value: 5 },
        ],
      },
    },
    [
      [[100, 90], 18],
      [[100, 90, 80, 70, 60, 50], 58],
    ],
  ],
])('%s', (_name, method, rule, bills) => {
  const { execVal: _val, ruleType: _type, ...offer } = anOffer();
  const { val: id } = boss.ask(method, { ...offer, ...rule });
  expect(bills.map(([prices]) => moneyOff(prices))).toEqual(bills.map(([, off]) => off));
  end(id);
  expect(moneyOff([500, 500, 500])).toBe(0);
});

test.each<[string, Form, number]>([
  [COUNT, { num: 3, price: 240 }, 19_999_980],
  [FREE, { execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } }, 33_333_300],
  [NTH, { execVal: { autoExecDouble: 1, execOther: [{ num: 2, value: 5 }] } }, 25_000_000],
])('%s: a million pieces, typed by mistake, keep nobody waiting', (method, rule, off) => {
  const { execVal: _val, ruleType: _type, ...offer } = anOffer();
  const { val: id } = boss.ask(method, { ...offer, ...rule });
  const details = [{ tenantSpuId: styles[0], num: 1_000_000, realPrice: 100 }];
  const { rows } = boss.ask('vx-config-loadFullReductionResult', { details });
  expect(rows).toMatchObject([{ id, actMoney: off }]);
  end(id);
});

test('a changed rule leaves nothing of the old one', () => {
  const { execVal: _val, ruleType: _type, ...offer } = anOffer();
  const steps = { execType: '27', execOther: [{ num: 2, value: 150 }] };
  const { val: id } = boss.ask(COUNT, { ...offer, execVal: steps });
  boss.ask(COUNT, { ...offer, id, num: 3, price: 240 });
  expect(moneyOff([100, 100])).toBe(0);
  boss.ask(COUNT, { ...offer, id, execVal: steps });
  expect(moneyOff([100, 100])).toBe(50);
  end(id);
});

test('what a filter finds is the list of goods, in the chosen shops only', () => {
  const [{ classId }] = boss.ask('vx-dres-spu-list', { id: styles[0] }).rows;
  const inClass = boss.ask('vx-dres-spu-list', { flag: 1, classId }).rows.map(({ id }: Form) => id);
  const other = styles.find((id) => !inClass.includes(id)) as number;
  const { shopId } = boss.record;
  const { val: id } = boss.ask(FULL, anOffer({ shopIds: String(shopId), spuRange: 3 }), {
    spuRangeParam: JSON.stringify({ spuQryParam: { flag: 1, classId } }),
  });
  expect([moneyOff([420]), moneyOff([420], other)]).toEqual([30, 0]);
  const { rows } = boss.ask('vx-mkt-findDimSpuByEventPlanId', { planId: id });
  expect(rows.map((row: Form) => row.id).sort()).toEqual(inClass.sort());

  const search = (form: Form) =>
    boss.ask('vx-act-findConflictSpus', { ...days(3, 5), ...form }).rows;
  const sorted = (ids: number[]) => [...ids].sort();
  expect(sorted(search({ shopIds: '' }))).toEqual(inClass);
  expect(search({ shopIds: String(shopId), actId: id })).toEqual([]);
  expect(search({ shopIds: '', ...days(4, 5) })).toEqual([]);
  const chosen = (spuId: number) => anOffer({ spuRange: 3, spuList: [{ spuId }] });
  expect(boss.post(FULL, chosen(inClass[0])).msg).toContain('冲突');
  end(boss.ask(FULL, chosen(other)).val);
  end(id);
});

test('an offer holds in its shops, from its first day to its last', () => {
  const elsewhere = logIn('13800000004');
  const { val: id } = boss.ask(
    FULL,
    anOffer({ ...days(1, 2), shopIds: String(boss.record.shopId) }),
  );
  const off = [0, 1, 2, 3].map((date) => moneyOff([200], styles[0], boss, day(date)));
  expect(off).toEqual([0, 30, 30, 0]);
  expect(moneyOff([200], styles[0], elsewhere, day(1))).toBe(0);
  end(id);
});

test('a till hears only of what counts in its shop', () => {
  const { rows } = boss.ask('vx-mdm-org-shop-list');
  const other = rows.find((shop: Form) => shop.id !== boss.record.shopId);
  const execVal = { autoExecDouble: 1, buyNum: 2, giveNum: 1 };
  const { val: id } = boss.ask(FREE, anOffer({ shopIds: String(other.id), execVal }));
  const found = (form: Form) => boss.ask('vx-act-fullExempt-list', { groupFlag: 1, ...form }).rows;
  expect([found({ incDetails: 1 }), found({}).length]).toEqual([[], 1]);
  end(id);
});

test('who has no right neither creates nor ends an activity', () => {
  const { val: id } = boss.ask(FULL, anOffer());
  const clerk = logIn(CLERK);
  for (const method of [FULL, COUNT, FREE, NTH]) {
    expect(clerk.post(method, anOffer()).msg).toContain('权限');
  }
  expect(clerk.post('vx-act-disable', { id }).msg).toContain('权限');
  expect(moneyOff([200])).toBe(30);
  end(id);
  expect(boss.post(FULL, anOffer({ id })).msg).toContain('已结束');
});

test('whoever works in one shop neither ends nor changes what another shop offers', () => {
  const session = findSession(boss.record.sessionId, '') as Session;
  const [own] = records('authorization', { account: MANAGER }, session);
  const other = records('shop', {}, session).find(({ id }) => id !== boss.record.shopId)?.id;
  const goods = styles.slice(0, 2).map((spuId) => ({ spuId }));
  const { val: id } = boss.ask(FULL, anOffer({ spuRange: 3, spuList: goods.slice(1) }));
  update('authorization', own.id, { shopIds: String(other) }, session);
  const manager = logIn(MANAGER);
  expect(manager.post('vx-act-disable', { id }).msg).toContain('其他门店');
  const change = (form: Form) => manager.post(FULL, anOffer({ id, spuRange: 3, ...form }));
  expect(change({ spuList: goods.slice(1), ...days(0, 9) }).msg).toContain('其他门店');
  expect(change({ spuList: goods.slice(0, 1) }).msg).toContain('其他门店');
  // It holds in his shop too, where goods may join it.
  expect(change({ spuList: goods }).code).toBe(0);
  const shownTo = (who: typeof boss) => who.ask('vx-act-list', { groupFlag: 1 }).rows[0].mayChange;
  expect([boss, manager].map(shownTo)).toEqual([true, false]);

  boss.ask(FULL, anOffer({ id, spuRange: 3, spuList: goods, shopIds: String(boss.record.shopId) }));
  expect(change({ spuList: goods, shopIds: String(boss.record.shopId) }).msg).toContain('其他门店');
  update('authorization', own.id, { shopIds: own.shopIds }, session);
  expect(logIn(MANAGER).post('vx-act-disable', { id }).code).toBe(0);
});

test.each<[string, Form, string]>([
  ['no name', { actName: ' ' }, '名称'],
  ['ends before it starts', days(3, 2), '早于开始'],
  ['is over already', days(-3, -1), '早于今天'],
  ['no day', { endDate: '' }, '时间'],
  ['none of the goods', { spuRange: 3, spuList: [] }, '货品'],
  ['another unit’s shop', { shopIds: '99999' }, '门店'],
  ['no rule', { execVal: undefined }, '规则'],
  ['falls', { execVal: { execType: 22, execOther: [{ num: 2, value: 3 }] } }, '规则'],
])('an activity is refused: %s', (_name, form, reason) => {
  expect(boss.post(FULL, anOffer(form)).msg).toContain(reason);
});

test('a flash sale on a day that there isn’t is refused', () => {
  const [startDate, endDate] = [10, 12].map((hour) => `2100-13-01 ${hour}:00:00`);
  const form = { startDate, endDate, execNum: 9, stockNum: 5 };
  const sale = { ...form, goodsItem: { tenantSpuId: styles[0] } };
  expect(boss.post('vx-act-secondKill-save', sale).msg).toContain('时间');
});

test('a discount whose goods nobody has priced one by one is refused', () => {
  const all = { spuRangeParam: { spuQryParam: { flag: 1 } } };
  expect(boss.post('vx-act-timeLimitDiscountAct-save', anOffer(all)).msg).toBe('请选择活动货品');
});

test('a running one keeps its start, and the chain may forbid it all', () => {
  const { val: id } = boss.ask(FULL, anOffer());
  expect(boss.post(FULL, anOffer({ id, ...days(1, 3) })).msg).toContain('开始时间');
  boss.ask(FULL, anOffer({ id, ...days(0, 9) }));
  const session = findSession(boss.record.sessionId, '') as Session;
  insert('setting', { code: 'chainMarketing', value: { isControlled: true } }, session);
  expect(boss.ask('vx-rofa-chain-shop-chainCtrlMkt').val).toBe(true);
  expect(boss.post(FULL, anOffer({ id, ...days(0, 9) })).msg).toContain('连锁总部');
});
