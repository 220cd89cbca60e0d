import { afterAll, beforeAll, expect, test } from 'vitest';
import { Generals } from '../../../src/core/rights/Generals';
import { DictType } from '../../../src/db/DictType';
import { callAs } from '../../call';
import type { Form, Session } from '../../core/people/session';
import { rows } from '../../core/records/db';
import { stockOf } from '../../core/records/ledger';
import { records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

let boss: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop({ styles: 72 });
  boss = logIn();
});
afterAll(closeTestShop);

const list = (form: Form = {}): Form[] =>
  boss.ask('vx-dres-spu-list', { flags: '0,1', ...form }).rows;
const styleOf = (id: number) => list({ tenantSpuIds: id })[0];
const range = (...styles: Form[]) => ({ tenantSpuIds: styles.map(({ id }) => id).join() });
const isStocked = ({ id }: Form) => stockOf(id).some(({ num }) => num);
const newest = (form: Form = {}) => boss.ask('vx-dres-spu-propAdjust-list', form).rows[0];

const addStyle = (fields: Form = {}, more: Form = {}) => {
  const spuCommonDto = { name: '批量', stdprice1: 100, purPrice: 50, ...fields };
  const { val } = boss.ask('vx-dres-saveGoods', { spuCommonDto, spuExtraDto: {}, ...more });
  return styleOf(val);
};

test('what a filter finds is stopped, and nothing else', () => {
  const classId = list().find((style) => style.classId)?.classId;
  const wanted = list({ flags: 1, classId }).map(({ id }) => id);
  const others = list({ flags: 1 }).filter(({ id }) => !wanted.includes(id)).length;
  const spuQryParam = { classId, flag: '1' };
  const { total } = boss.ask('vx-dres-spu-disableByWhere', { spuRange: { spuQryParam } });
  expect(total).toBe(wanted.length);
  expect(list({ flags: 1 })).toHaveLength(others);
  const { id, execResult } = newest({ propName: 'flag', val: 0 });
  expect(JSON.parse(execResult)).toMatchObject({ total, failedNum: 0 });
  const { details, sum } = boss.ask('vx-dres-goodsPropAdjustBatchModifyDetails', { id });
  expect(sum.total).toBe(total);
  boss.ask('vx-dres-spu-restoreInBatch', {
    tenantSpuIds: details.map(({ tenantSpuId }: Form) => tenantSpuId).join(),
  });
  expect(list({ flags: 1 })).toHaveLength(others + wanted.length);
});

test('goods with stock stay, and the record says why; a deleted one comes back', () => {
  const stocked = list().find(isStocked) as Form;
  const empty = addStyle();
  boss.ask('vx-dres-spu-deleteInBatch', { spuRange: range(stocked, empty) });
  expect(styleOf(stocked.id)).toBeDefined();
  expect(styleOf(empty.id)).toBeUndefined();
  const { id } = newest({ propName: 'flag', val: -1 });
  const { details } = boss.ask('vx-dres-goodsPropAdjustBatchModifyDetails', { id });
  expect(details).toMatchObject([
    { tenantSpuId: stocked.id, execFlag: -1, execFailedCause: '还有库存' },
    { tenantSpuId: empty.id, execFlag: 1 },
  ]);
  // Meanwhile somebody else has got its code.
  addStyle({ code: empty.code });
  const restored = boss.ask('vx-dres-spu-restoreInBatch', { tenantSpuIds: `${empty.id}` });
  expect(restored.failedNum).toBe(0);
  expect(styleOf(empty.id)).toMatchObject({ flag: 1, code: `${empty.code}-2` });
});

test('goods that a customer has ordered aren’t deleted until he has them', () => {
  const style = addStyle();
  const [colorId, sizeId] = [style.colorIds, style.sizeIds].map(Number);
  const line = { tenantSpuId: style.id, colorId, sizeId, num: 1, price: 100, realPrice: 100 };
  const [{ id: compId }] = boss.ask('vx-syncdata', { table: 'sc_user_cust' }).rows;
  const main = { hashKey: 'ordered coat', compId, totalMoney: 100 };
  const order = { isPend: 0, main, payways: [], fin: { balance: 0 } };
  boss.ask('vx-rofa-saveSaleOrder', { ...order, details: [{ ...line, money: 100 }] });
  boss.ask('vx-dres-spu-deleteInBatch', { spuRange: range(style) });
  expect(styleOf(style.id)?.flag).toBe(1);
  const { id } = newest({ propName: 'flag', val: -1 });
  const { details } = boss.ask('vx-dres-goodsPropAdjustBatchModifyDetails', { id });
  expect(details[0].execFailedCause).toContain('订单');
});

test.each<[what: string, form: Form, price: number, members: number]>([
  ['one price', { typeid: 0, stdprice1: 88 }, 88, 84],
  ['one price, and another for members', { typeid: 0, stdprice1: 88, stdprice2: 80 }, 88, 80],
  ['more', { typeid: 1, stdprice1: 10.5 }, 110.5, 105],
  ['less', { typeid: 1, stdprice1: -10 }, 90, 86],
  ['less than nothing', { typeid: 1, stdprice1: -101 }, 100, 95],
  ['a factor', { typeid: 2, stdprice1: 0.9 }, 90, 86],
  ['a share of profit', { typeid: 3, stdprice1: 0.35 }, 77, 73],
])('%s', (_what, form, price, members) => {
  const style = addStyle();
  boss.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', { spuRange: range(style), ...form });
  expect(styleOf(style.id)).toMatchObject({ stdprice1: price, stdprice2: members });
  const [{ id }] = boss.ask('vx-dres-spu-adjustPriceInBatch-list2', { spuIds: style.id }).rows;
  const { details } = boss.ask('vx-dres-goodsPriceBatchModifyDetails', { id });
  const { execFlag, changedDataProps } = details[0];
  if (execFlag === 1) {
    expect(changedDataProps).toEqual([
      { label: '零售价', ov: 100, nv: price },
      { label: '会员价', ov: 95, nv: members },
    ]);
  } else expect(details[0].execFailedCause).toContain('小于0');
  boss.ask('vx-dres-spu-adjustPriceInBatch-revoke', { id });
  expect(styleOf(style.id)).toMatchObject({ stdprice1: 100, stdprice2: 95 });
});

test('colours and sizes with prices of their own change as well, and come back', () => {
  const [a, b] = [1, 2].map((colorId) => ({ colorId, sizeId: 8 }));
  const style = addStyle(
    {},
    {
      spuExtraDto: { colorIds: '1,2', sizeIds: '8', priceBySku: 1 },
      skuPrices: [
        { ...a, stdprice1: 100 },
        { ...b, stdprice1: 120 },
      ],
    },
  );
  const prices = () =>
    boss
      .ask('vx-dres-fetchGoodsDetails', { id: style.id })
      .skuPrices.map(({ stdprice1 }: Form) => stdprice1);
  const form = { spuRange: range(style), typeid: 1, stdprice1: 10 };
  const { val } = boss.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', form);
  expect([prices(), styleOf(style.id).stdprice1]).toEqual([[110, 130], 110]);
  boss.ask('vx-dres-spu-adjustPriceInBatch-revoke', { id: val });
  expect([prices(), styleOf(style.id).stdprice1]).toEqual([[100, 120], 100]);
});

test('goods whose sizes have got prices of their own since stay as they are', () => {
  const style = addStyle({}, { spuExtraDto: { colorIds: '1', sizeIds: '8,9' } });
  const form = { spuRange: range(style), typeid: 1, stdprice1: 10 };
  const { val: id } = boss.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', form);
  const skuPrices = [110, 130].map((stdprice1, index) => ({
    colorId: 1,
    sizeId: 8 + index,
    stdprice1,
  }));
  boss.ask('vx-dres-saveGoods', { id: style.id, spuExtraDto: { priceBySku: 1 }, skuPrices });
  expect(boss.post('vx-dres-spu-adjustPriceInBatch-revoke', { id }).msg).toContain('较新');
  expect(styleOf(style.id).stdprice1).toBe(110);
});

test('goods whose price isn’t that of the rule are counted, and a batch by the rules leaves none', () => {
  const session: Session = {
    id: '',
    unitId: 1,
    shopId: 11,
    userId: 101,
    isBoss: true,
    origin: '',
  };
  const [type] = records('sc_dict', { typeId: DictType.priceType, codeValue: 2 }, session);
  const rule = { isShow: 1, autoCountSalesPrice: 1, srcPriceType: 1, discount: 0.5, fixedNum: 0 };
  update('sc_dict', type.id, { props: JSON.stringify(rule) }, session);
  const others = () =>
    boss.ask('vx-dres-spu-adjustPriceInBatch-countOthers', { codeValue: 2 }).val as number;
  const before = others();
  const style = addStyle({ stdprice1: 100, stdprice2: 70 });
  addStyle({ stdprice1: 100, stdprice2: 70, servFlag: 1 });
  // Another shop has them, and no batch lists them here.
  update('dres_style', addStyle({ stdprice2: 70 }).id, { inShops: '12' }, session);
  expect(others()).toBe(before + 1);
  const form = { spuRange: range(style), typeid: 4, stdprice2: 0 };
  boss.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', form);
  expect([styleOf(style.id).stdprice2, others()]).toEqual([50, before]);
});

test('a price by the cost says when that is missing, and all shops that have the goods see the record', () => {
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const [type] = records('sc_dict', { typeId: DictType.priceType, codeValue: 2 }, session);
  const rule = { isShow: 1, autoCountSalesPrice: 1, srcPriceType: 0, discount: 2, fixedNum: 0 };
  update('sc_dict', type.id, { props: JSON.stringify(rule) }, session);
  const [free, priced] = [0, 30].map((purPrice) => addStyle({ stdprice2: 70, purPrice }));
  update('dres_style', free.id, { inShops: '11,12' }, session);
  const form = { spuRange: range(free, priced), typeid: 4, stdprice2: 0 };
  const { val: id } = boss.ask('vx-dres-spu-adjustPriceInBatch-saveByWhere', form);
  const rows = (shopId?: number): Form[] =>
    boss.ask('vx-dres-goodsPriceBatchModifyDetails', { id, shopId }).details;
  const causes = new Map(rows().map((row) => [row.id, row.execFailedCause]));
  expect([causes.get(free.id), causes.get(priced.id)]).toEqual(['没有采购价', '']);
  expect([rows(11).length, rows(12).length]).toEqual([2, 1]);
});

test('revoking leaves alone what was changed again since', () => {
  const [kept, changed] = [addStyle(), addStyle()];
  const change = (styles: Form[], val: number) =>
    boss.ask('vx-dres-branchSpu-updatePropByWhere', {
      spuRange: range(...styles),
      propName: 'discount',
      val,
    }).val;
  const discounts = () => [kept, changed].map(({ id }) => styleOf(id).discount);
  const revoke = (id: number) =>
    boss.post('vx-dres-spu-propAdjust-revoke', { propName: 'discount', id });
  const first = change([kept, changed], 0.8);
  const second = change([changed], 0.7);
  expect([revoke(first).data.stayedNum, discounts()]).toEqual([1, [1, 0.7]]);
  const { details } = boss.ask('vx-dres-goodsPropAdjustBatchModifyDetails', { id: first });
  expect(details.map(({ id }: Form) => id)).toEqual([changed.id]);
  expect([revoke(first).msg, discounts()]).toEqual([expect.stringContaining('较新'), [1, 0.7]]);
  expect([revoke(second).data.stayedNum, discounts()]).toEqual([0, [1, 0.8]]);
  expect([revoke(first).data.stayedNum, discounts()]).toEqual([0, [1, 1]]);
  expect(revoke(first).msg).toContain('已撤销');
});

test.each<[propName: string, val: unknown, fields: Form]>([
  ...['suppId', 'season', 'execStdId', 'safetyCatId', 'gradeId', 'inspecterId', 'originId'].map(
    (name): [string, number, Form] => [name, 2, { [name]: 2 }],
  ),
  ['inmaterial', 2, {}],
  ['ingredients', 2, {}],
  ['saleCycle', 30, { saleCycle: 30 }],
  ['saleCycle', '0', { saleCycle: 0 }],
  ['special', '1', { special: 1 }],
  ['spuInvWarning', '5,10', { invWarnMin: 5, invWarnMax: 10 }],
  ['spuInvWarning', ',7', { invWarnMin: '', invWarnMax: 7 }],
])('%s becomes %s', (propName, val, fields) => {
  const style = addStyle();
  const before = Object.fromEntries(Object.keys(fields).map((name) => [name, style[name] ?? '']));
  const form = { spuRange: range(style), propName, val };
  const { val: id } = boss.ask('vx-dres-branchSpu-updatePropByWhere', form);
  expect({ ...before, ...styleOf(style.id) }).toMatchObject(fields);
  boss.ask('vx-dres-spu-propAdjust-revoke', { propName, id });
  expect({ ...before, ...styleOf(style.id) }).toMatchObject(before);
});

test.each<[string, string, Form]>([
  ['stops goods', 'vx-dres-spu-disableByWhere', {}],
  ['deletes them', 'vx-dres-spu-deleteInBatch', {}],
  ['changes prices', 'vx-dres-spu-adjustPriceInBatch-saveByWhere', { typeid: 0, stdprice1: 1 }],
  ['reads what was done', 'vx-dres-spu-propAdjust-list', {}],
])('a clerk without the right neither %s', (_what, method, form) => {
  const reply = logIn(CLERK).post(method, { spuRange: range(list()[0]), ...form });
  expect(reply.msg).toContain('权限');
});

test('what was done is read in its own shop, by those who may see it', () => {
  const form = { spuRange: range(addStyle()), propName: 'suppId', val: 0 };
  const { val: id } = boss.ask('vx-dres-branchSpu-updatePropByWhere', form);
  const session = { ...boss.record, id: '', isBoss: true } as unknown as Session;
  const read = (who: Session) =>
    callAs(who, 'vx-dres-goodsPropAdjustBatchModifyDetails', { id }).msg;
  expect(read(session)).toBe('');
  expect(read({ ...session, shopId: 12 })).toContain('门店');

  const [role] = records('role', { code: 'manager' }, session);
  const cols = role.cols.filter(({ colAlias }: Form) => colAlias !== Generals.provider);
  update('role', role.id, { cols: [...cols, { colAlias: Generals.provider, mode: 0 }] }, session);
  const blind = logIn('13800000002').post('vx-dres-goodsPropAdjustBatchModifyDetails', { id });
  expect(blind.msg).toContain('权限');
});

test('no rate of profit tells the purchase price to who may not see it', () => {
  const form = { spuRange: range(addStyle()), typeid: 3, stdprice1: 0.35 };
  const method = 'vx-dres-spu-adjustPriceInBatch-saveByWhere';
  const { val: id } = boss.ask(method, form);
  const session = { ...boss.record, id: '', isBoss: true } as unknown as Session;
  const [role] = records('role', { code: 'manager' }, session);
  const cols = role.cols.filter(({ colAlias }: Form) => colAlias !== Generals.purprice);
  update('role', role.id, { cols }, session);
  const manager = logIn('13800000002');
  expect(manager.post(method, form).msg).toContain('权限');
  const { rows: done } = manager.ask('vx-dres-spu-adjustPriceInBatch-list2');
  for (const shown of [
    (done as Form[]).find((adjustment) => adjustment.id === id),
    manager.ask('vx-dres-goodsPriceBatchModifyDetails', { id }),
  ]) {
    expect(shown).toMatchObject({ id, typeid: 3 });
    expect(shown).not.toHaveProperty('stdprice1');
  }
});

test('nothing is changed without goods, conditions or a value', () => {
  const style = list()[0];
  const refused: [string, Form][] = [
    ['vx-dres-spu-disableByWhere', {}],
    ['vx-dres-spu-disableByWhere', { spuRange: { tenantSpuIds: '' } }],
    ['vx-dres-branchSpu-updatePropByWhere', { spuRange: range(style), propName: 'discount' }],
    ['vx-dres-branchSpu-updatePropByWhere', { spuRange: range(style), propName: 'code', val: 1 }],
    ['vx-dres-spu-adjustPriceInBatch-saveByWhere', { spuRange: range(style), typeid: 0 }],
  ];
  for (const [method, form] of refused) expect(boss.post(method, form).code).toBeLessThan(0);
  expect(styleOf(style.id)).toEqual(style);
});

test('the colours and sizes of one style are found without reading those of all others', () => {
  const [{ detail }] = rows(
    `EXPLAIN QUERY PLAN
     SELECT data FROM rec WHERE kind = ? AND json_extract(data, '$.tenantSpuId') = ? ORDER BY id`,
    'dres_style_detail',
    list()[0].id,
  );
  expect(detail).toContain('rec_of_style');
});
