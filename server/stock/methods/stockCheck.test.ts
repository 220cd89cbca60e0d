import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { callAs } from '../../call';
import type { Form } from '../../core/people/session';
import { value } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { dateText, find, records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;
let boss: ReturnType<typeof logIn>;
let skus: Form[];

beforeAll(() => {
  openTestShop();
  boss = logIn();
  setParam('inv_check_allownegative', '0');
  const session = { ...boss.record, unitId: 1 } as never;
  const isPlain = ({ tenantSpuId }: Form) =>
    !find('dres_style', tenantSpuId, session)?.servFlag &&
    find('dres_style', tenantSpuId, session)?.flag === 1;
  skus = records('dres_style_detail', {}, session)
    .filter(isPlain)
    .map(({ tenantSpuId, colorId, sizeId }) => ({ tenantSpuId, colorId, sizeId }));
});
afterAll(closeTestShop);

function setParam(code: string, val: string) {
  const data = [{ ownerId: 1, code, val }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.unit, data });
}

const stock = ({ tenantSpuId, colorId, sizeId }: Form) =>
  total('stock', SHOP, tenantSpuId, colorId, sizeId);

function setStock(sku: Form, commitNum: number) {
  boss.ask('vx-dres-adjustInv', { invId: SHOP, billDetails: [{ ...sku, commitNum }] });
}

/** Pieces leave the shop while others count. */
function sell(sku: Form, num: number, id?: number): number {
  const [account] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows;
  const { val } = boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: {
      id,
      hashKey: randomUUID(),
      shopId: SHOP,
      proDate: dateText(),
      totalNum: num,
      totalMoney: num,
    },
    details: [{ ...sku, num, price: 1, realPrice: 1, money: num }],
    payways: [{ typeId: 1, accountId: account.id, money: num, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  return val;
}

// One without a remark goes on where the same person left an empty one.
const makePlan = (form: Form = { checkType: 5, rem: randomUUID() }): number =>
  boss.ask('vx-rofa-saveCheckPlan', form).val;
const count = (planId: number, sku: Form, commitNum: number, form: Form = {}) =>
  boss.ask('vx-rofa-saveCheckBill', { planId, billDetails: [{ ...sku, commitNum }], ...form });
/** Whoever is asked something goes on. */
function process(id: number) {
  const form = { id, bizDate: '2026-01-05' };
  const { code, msg: consent } = boss.post('vx-rofa-dealCheckPlan', form);
  if (code) boss.ask('vx-rofa-dealCheckPlan', { ...form, consent });
}

test.each<[string, (plan: number, sku: Form) => void, after: number]>([
  [
    'what is sold after the count isn’t missing',
    (plan, sku) => {
      count(plan, sku, 10);
      sell(sku, 2);
    },
    8,
  ],
  [
    'pieces found in two places add up',
    (plan, sku) => {
      count(plan, sku, 4);
      sell(sku, 1);
      count(plan, sku, 5);
    },
    8,
  ],
  [
    'what is sold between a count and its save isn’t too much',
    (plan, sku) => {
      sell(sku, 2);
      const billDetails = [{ ...sku, commitNum: 9, beforeNum: 10 }];
      boss.ask('vx-rofa-saveCheckBill', { planId: plan, billDetails });
    },
    7,
  ],
  ['none found is a count', (plan, sku) => count(plan, sku, 0), 0],
  [
    'missing pieces that somebody has written off by hand aren’t missing once more',
    (plan, sku) => {
      count(plan, sku, 8);
      sell(sku, 1);
      setStock(sku, 7);
    },
    7,
  ],
  [
    'a piece that was thrown away after the count doesn’t come back',
    (plan, sku) => {
      count(plan, sku, 10);
      setStock(sku, 9);
    },
    9,
  ],
  [
    'what is found after a correction belongs to it',
    (plan, sku) => {
      count(plan, sku, 4);
      setStock(sku, 9);
      count(plan, sku, 6);
    },
    10,
  ],
  [
    'counted anew, the stock of that moment counts',
    (plan, sku) => {
      const { val: id, ver } = count(plan, sku, 10);
      sell(sku, 2);
      count(plan, sku, 8, { id, ver });
    },
    8,
  ],
  [
    'a number that was typed wrong is put right for its own moment',
    (plan, sku) => {
      const { val: id, ver } = count(plan, sku, 40);
      sell(sku, 1);
      count(plan, { ...sku, countedThen: 1 }, 10, { id, ver });
    },
    9,
  ],
  [
    'a remark changes nothing about the count',
    (plan, sku) => {
      const { val: id, ver } = count(plan, sku, 9);
      sell(sku, 2);
      count(plan, sku, 9, { id, ver, rem: '后仓' });
    },
    7,
  ],
  [
    'pieces that were sold without being counted aren’t missing twice',
    (plan, sku) => {
      count(plan, sku, 0);
      sell(sku, 3);
    },
    0,
  ],
  [
    'a deleted bill counts nothing',
    (plan, sku) => {
      count(plan, skus[20], 1);
      boss.ask('vx-rofa-deleteCheckBill', { id: count(plan, sku, 3).val });
    },
    10,
  ],
])('%s', (_reason, work, after) => {
  const sku = skus[0];
  setStock(sku, 10);
  const plan = makePlan();
  work(plan, sku);
  const before = stock(sku);
  const { sum } = boss.ask('vx-rofa-fetchCheckPlanPL', { planId: plan });
  process(plan);
  expect(stock(sku)).toBe(after);
  const summary = boss.ask('vx-rofa-fetchCheckPlanPL', { planId: plan });
  expect(summary.sum).toEqual(sum);
  boss.ask('vx-rofa-rollBackCheckPlan', { id: plan });
  expect(stock(sku)).toBe(before);
  expect(value('SELECT count(*) FROM flow WHERE bill = ?', plan)).toBe(0);
});

test('a plan for a brand takes its goods alone, and what nobody counted of them is gone', () => {
  const styles = boss.ask('vx-dres-spu-list', { pageSize: 0 }).rows as Form[];
  const brandOf = (sku: Form) => styles.find(({ id }) => id === sku.tenantSpuId)?.brandId;
  const [first, ...rest] = skus;
  const uncounted = rest.find((sku) => brandOf(sku) === brandOf(first)) as Form;
  const other = rest.find((sku) => brandOf(sku) !== brandOf(first)) as Form;
  const stopped = rest.find(
    (sku) =>
      brandOf(sku) === brandOf(first) &&
      ![first, uncounted].some(({ tenantSpuId }) => tenantSpuId === sku.tenantSpuId),
  ) as Form;
  for (const sku of [first, uncounted, other, stopped]) setStock(sku, 6);
  const spuRange = { tenantSpuIds: String(stopped.tenantSpuId) };
  boss.ask('vx-dres-spu-disableByWhere', { spuRange });

  const plan = makePlan({ checkType: 2, spuBrandIds: [brandOf(first)] });
  const refused = boss.post('vx-rofa-saveCheckBill', {
    planId: plan,
    billDetails: [{ ...other, commitNum: 1 }],
  });
  expect(refused.msg).toContain('不在盘点计划内');
  count(plan, first, 7);
  const { sum, rows } = boss.ask('vx-rofa-fetchUnCheckGoods', { planId: plan });
  expect(rows.flatMap(({ details }: Form) => details)).toContainEqual(
    expect.objectContaining({ sizeId: uncounted.sizeId, stockNum: 6, diffNum: -6, isCounted: 0 }),
  );
  expect(sum.unCheckNum).toBeGreaterThanOrEqual(6);
  const { profitNum, lossNum } = boss.ask('vx-rofa-fetchCheckPlanPL', {
    planId: plan,
    loadType: 'diff',
  }).sum;
  // What nobody has counted isn't missing yet.
  expect([profitNum, lossNum]).toEqual([1, 0]);
  process(plan);
  // No scanner finds what is stopped.
  expect([first, uncounted, other, stopped].map(stock)).toEqual([7, 0, 6, 6]);
  boss.ask('vx-dres-spu-enableByWhere', { spuRange });
  boss.ask('vx-rofa-rollBackCheckPlan', { id: plan });
  expect([first, uncounted, other].map(stock)).toEqual([6, 6, 6]);
});

test('what comes in after a check has begun isn’t missing, though nobody counts it', () => {
  const [first, ...rest] = skus;
  const { brandId } = boss.ask('vx-dres-spu-list', { id: first.tenantSpuId }).rows[0];
  const [sold, back, oversold, seen] = rest.filter((sku) => sku.tenantSpuId === first.tenantSpuId);
  const billDetails = [{ ...first, commitNum: 4 }];
  const there = { ...boss.record, id: boss.record.sessionId, unitId: 1, shopId: 12, isBoss: true };
  const elsewhere = (method: string, form: Form) =>
    callAs(there as never, method, {
      hashKey: randomUUID(),
      billDetails,
      ...form,
    }).data;
  elsewhere('vx-dres-adjustInv', { invId: 12 });
  const { val: transfer } = elsewhere('vx-rofa-saveTransfersBill', { otherShopId: SHOP });
  setStock(first, 6);
  setStock(sold, 2);
  setStock(back, 0);
  setStock(oversold, 1);
  setStock(seen, 5);
  const plan = makePlan({ checkType: 2, spuBrandIds: [brandId] });
  boss.ask('vx-inv-move-in-bill-receive', { id: transfer });
  sell(sold, 2);
  setStock(sold, 5);
  sell(back, -3);
  sell(oversold, 1);
  setStock(seen, 7);
  process(plan);
  expect([first, sold, back, oversold, seen].map(stock)).toEqual([4, 5, 3, 0, 7]);
  boss.ask('vx-rofa-rollBackCheckPlan', { id: plan });
  expect([first, sold, back, oversold].map(stock)).toEqual([10, 5, 3, 0]);
  // Who goes on with what was counted began then.
  count(plan, oversold, 2);
  boss.ask('vx-rofa-cancellationCheckPlan', { id: plan });
  process(boss.ask('vx-rofa-copyCheckPlan', { id: plan }).val);
  expect([first, sold, back, oversold].map(stock)).toEqual([4, 5, 3, 2]);
});

test('what an older bill gives back during a check has come in, and the rest is missing', () => {
  const { tenantSpuId } = skus[skus.length - 1];
  const { brandId } = boss.ask('vx-dres-spu-list', { id: tenantSpuId }).rows[0];
  const goods = skus.filter((sku) => sku.tenantSpuId === tenantSpuId).slice(-4);
  const [cancelled, changed, sent, before] = goods;
  for (const sku of goods) setStock(sku, 10);
  const sale = sell(cancelled, 3);
  const edited = sell(changed, 3);
  const billDetails = [{ ...sent, commitNum: 4 }];
  const form = { hashKey: randomUUID(), otherShopId: 12, billDetails };
  const { val: transfer } = boss.ask('vx-rofa-saveTransfersBill', form);
  boss.ask('vx-rofa-cancellationBill', { id: sell(before, 3) });
  const plan = makePlan({ checkType: 2, spuBrandIds: [brandId] });
  boss.ask('vx-rofa-cancellationBill', { id: sale });
  sell(changed, 1, edited);
  boss.ask('vx-inv-move-out-bill-cancel', { id: transfer });
  expect(goods.map(stock)).toEqual([10, 9, 10, 10]);
  process(plan);
  expect(goods.map(stock)).toEqual([3, 2, 4, 0]);
});

test('goods that two plans have counted are corrected once', () => {
  const sku = skus[4];
  setStock(sku, 10);
  const [first, second] = [makePlan(), makePlan()];
  for (const plan of [first, second]) count(plan, sku, 8);
  process(first);
  process(second);
  expect(stock(sku)).toBe(8);
  const { billNo } = find('checkPlan', second, { unitId: 1 }) as Form;
  expect(boss.post('vx-rofa-rollBackCheckPlan', { id: first }).msg).toContain(`先撤销${billNo}`);
  boss.ask('vx-rofa-rollBackCheckPlan', { id: second });
  boss.ask('vx-rofa-rollBackCheckPlan', { id: first });
  expect(stock(sku)).toBe(10);
  process(second);
  expect(stock(sku)).toBe(8);
});

test('two who have counted the same pieces are asked about before these are booked twice', () => {
  const [same, apart] = skus;
  for (const sku of [same, apart]) setStock(sku, 3);
  const plan = makePlan();
  for (const num of [3, 3]) count(plan, same, num);
  for (const num of [1, 2]) count(plan, apart, num);
  const { msg: consent } = boss.post('vx-rofa-dealCheckPlan', { id: plan });
  expect(consent).toMatch(/^[^\n]*：3\+3，共6件\n是否继续？$/);
  expect(stock(same)).toBe(3);
  boss.ask('vx-rofa-dealCheckPlan', { id: plan, consent });
  expect([stock(same), stock(apart)]).toEqual([6, 3]);
});

test('an older count, processed after a newer one, changes nothing', () => {
  const sku = skus[4];
  setStock(sku, 10);
  const [older, newer] = [makePlan(), makePlan()];
  count(older, sku, 8);
  count(newer, sku, 9);
  process(newer);
  process(older);
  expect(stock(sku)).toBe(9);
  for (const id of [older, newer]) boss.ask('vx-rofa-rollBackCheckPlan', { id });
  process(older);
  expect(stock(sku)).toBe(8);
});

test('what somebody has found for a newer plan isn’t missing from an older one', () => {
  const sku = skus[0];
  setStock(sku, 10);
  const { brandId } = boss.ask('vx-dres-spu-list', { id: sku.tenantSpuId }).rows[0];
  const [older, newer] = [makePlan({ checkType: 2, spuBrandIds: [brandId] }), makePlan()];
  count(newer, sku, 9);
  process(newer);
  process(older);
  expect(stock(sku)).toBe(9);
  for (const id of [older, newer]) boss.ask('vx-rofa-rollBackCheckPlan', { id });
  expect(stock(sku)).toBe(10);
});

test('what somebody has corrected by hand since stays when a plan is taken back', () => {
  const sku = skus[4];
  setStock(sku, 10);
  const [wrong, later] = [makePlan(), makePlan()];
  count(wrong, sku, 2);
  process(wrong);
  setStock(sku, 10);
  count(later, sku, 9);
  boss.ask('vx-rofa-rollBackCheckPlan', { id: wrong });
  expect(stock(sku)).toBe(10);
  process(wrong);
  expect(stock(sku)).toBe(10);
  process(later);
  expect(stock(sku)).toBe(9);
});

test('a surplus that was sold can’t be taken back', () => {
  const sku = skus[4];
  setStock(sku, 0);
  const plan = makePlan();
  count(plan, sku, 3);
  process(plan);
  setParam('invinout_checknum', '1');
  sell(sku, 2);
  const refused = boss.post('vx-rofa-rollBackCheckPlan', { id: plan });
  setParam('invinout_checknum', '0');
  expect(refused.msg).toContain('库存不足');
  expect(stock(sku)).toBe(1);
});

test('a cancelled plan is copied with its counts, and no other', () => {
  const sku = skus[3];
  setStock(sku, 10);
  const plan = makePlan();
  count(plan, sku, 9);
  expect(boss.post('vx-rofa-copyCheckPlan', { id: plan }).code).not.toBe(0);
  boss.ask('vx-rofa-cancellationCheckPlan', { id: plan });
  sell(sku, 4);
  const { val: copy } = boss.ask('vx-rofa-copyCheckPlan', { id: plan });
  process(copy);
  expect(stock(sku)).toBe(5);
  expect(boss.ask('vx-rofa-loadCheckedSkus', { planId: copy }).rows).toEqual([{ ...sku, num: 9 }]);
});

test.each<[string, (sku: Form) => [method: string, form: Form], message: string]>([
  [
    'a count below 0',
    (sku) => [
      'vx-rofa-saveCheckBill',
      { planId: makePlan(), billDetails: [{ ...sku, commitNum: -1 }] },
    ],
    '不能小于0',
  ],
  [
    'a size that the goods don’t have',
    (sku) => [
      'vx-rofa-saveCheckBill',
      { planId: makePlan(), billDetails: [{ ...sku, sizeId: 0, commitNum: 1 }] },
    ],
    '没有此颜色尺码',
  ],
  [
    'a change of a bill that was deleted meanwhile',
    (sku) => {
      const planId = makePlan();
      const { val: id } = count(planId, sku, 1);
      boss.ask('vx-rofa-deleteCheckBill', { id });
      const billDetails = [{ ...sku, commitNum: 2 }];
      return ['vx-rofa-saveCheckBill', { planId, id, billDetails }];
    },
    '作废',
  ],
  [
    'a count under a plan that was processed meanwhile',
    (sku) => {
      const planId = makePlan();
      count(planId, sku, stock(sku));
      process(planId);
      return ['vx-rofa-saveCheckBill', { planId, billDetails: [{ ...sku, commitNum: 2 }] }];
    },
    '已处理',
  ],
  ['a brand plan without a brand', () => ['vx-rofa-saveCheckPlan', { checkType: 2 }], '盘点范围'],
])('%s is refused', (_reason, prepare, message) => {
  const [method, form] = prepare(skus[5]);
  expect(boss.post(method, form).msg).toContain(message);
});

test('another shop’s plan isn’t changed from here', () => {
  const plan = makePlan();
  const { val: bill } = count(plan, skus[6], 1);
  const others = boss.ask('vx-mdm-org-shop-list', {}).rows.map(({ id }: Form) => id);
  const [other] = others.filter((id: number) => id !== SHOP);
  boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: other });
  const calls: [string, Form][] = [
    ['vx-rofa-dealCheckPlan', { id: plan }],
    ['vx-rofa-cancellationCheckPlan', { id: plan }],
    ['vx-rofa-deleteCheckBill', { id: bill }],
    ['vx-rofa-saveCheckBill', { planId: plan, billDetails: [{ ...skus[6], commitNum: 1 }] }],
    ['vx-rofa-saveCheckPlan', { checkType: 5, shopId: SHOP }],
  ];
  const messages = calls.map(([method, form]) => boss.post(method, form).msg);
  boss.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: SHOP });
  expect(new Set(messages)).toEqual(new Set(['请切换到对应门店后再操作']));
});

test('plans are found by number, maker, remark and the goods counted under them', () => {
  const style = boss.ask('vx-dres-spu-list', { id: skus[12].tenantSpuId }).rows[0];
  const plan = makePlan();
  count(plan, skus[12], 1, { rem: '二楼仓库' });
  const empty = makePlan({ checkType: 0 });
  const found = (form: Form) =>
    boss.ask('vx-rofa-fetchCheckPlanList', form).rows.map(({ id }: Form) => id);
  for (const form of [
    { searchKey: style.code },
    { searchKey: '二楼' },
    { tenantSpuId: style.id },
    { searchKey: find('checkPlan', plan, { unitId: 1 })?.billNo },
  ]) {
    expect(found(form)).toContain(plan);
    expect(found(form)).not.toContain(empty);
  }
  boss.ask('vx-rofa-cancellationCheckPlan', { id: empty });
  expect(found({})).not.toContain(empty);
  expect(found({ showDel: true, flag: -1 })).toContain(empty);
  expect(boss.ask('vx-rofa-fetchCheckPlanDetail', { id: empty }).sum.lossNum).toBe(0);
});

test('a count is found by the goods on it, and by their code', () => {
  const [sku] = skus;
  const other = skus.find(({ tenantSpuId }) => tenantSpuId !== sku.tenantSpuId) as Form;
  const planId = makePlan();
  const { val: id } = count(planId, sku, 3);
  const { val: otherId } = count(planId, other, 3);
  const { tenantSpuId } = sku;
  const { code } = boss.ask('vx-dres-spu-list', { id: tenantSpuId }).rows[0];
  for (const asked of [{ tenantSpuId }, { searchToken: code }]) {
    const found = boss
      .ask('vx-rofa-checkBill-list', { planId, ...asked })
      .rows.map((bill: Form) => bill.id);
    expect(found).toContain(id);
    expect(found).not.toContain(otherId);
  }
});

test('who isn’t told the stock can’t work it out', () => {
  const person = logIn('13800000009');
  const [role] = boss
    .ask('vx-om-getPositionList', {})
    .rows.filter(({ code }: Form) => code === 'receiver');
  const data = [{ ownerId: role.id, code: RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, data });
  const planId = makePlan();
  const { val: id } = count(planId, skus[8], 3);
  const told = JSON.stringify([
    person.ask('vx-rofa-fetchCheckPlanDetail', { id: planId }),
    person.ask('vx-rofa-fetchCheckBillDetail', { id }),
    person.ask('vx-rofa-fetchCheckPlanPL', { planId }),
    person.ask('vx-rofa-fetchCheckPlanList', {}),
    person.ask('vx-rofa-checkBill-list', {}),
  ]);
  expect(told).toContain('"commitNum":3');
  expect(told).not.toMatch(/stockNum|diffNum|profitNum|lossNum|hasDiff|profitLose/);
});

test('who may neither see nor count is told nothing of a check', () => {
  const person = logIn('13800000005');
  const planId = makePlan();
  const { val: id } = count(planId, skus[9], 3);
  const messages = [
    person.post('vx-rofa-fetchCheckPlanList', {}),
    person.post('vx-rofa-fetchCheckPlanDetail', { id: planId }),
    person.post('vx-rofa-fetchCheckBillDetail', { id }),
    person.post('vx-rofa-checkBill-list', {}),
    person.post('vx-rofa-fetchCheckPlanPL', { planId }),
    person.post('vx-rofa-exportBillForSkuListByPlanId', { planId }),
  ].map(({ msg }) => msg);
  expect(new Set(messages)).toEqual(new Set(['您当前暂无该权限，需要有“查看库存”权限的同事办理']));
});

test('who may only look at a check doesn’t end it', () => {
  const cashier = logIn('13800000003');
  const id = makePlan();
  const isListed = () =>
    cashier
      .ask('vx-rofa-fetchCheckPlanList', { flag: 1 })
      .rows.some((plan: Form) => plan.id === id);
  expect(isListed()).toBe(true);
  expect(cashier.post('vx-rofa-cancellationCheckPlan', { id }).msg).toMatch('您当前暂无该权限');
  expect(isListed()).toBe(true);
});
