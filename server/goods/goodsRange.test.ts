import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form, Session } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { goodsOfChoice, spuListOf } from './goodsRange';

let boss: ReturnType<typeof logIn>;
let session: Session;
let all: number[];

beforeAll(() => {
  openTestShop({ styles: 60 });
  boss = logIn();
  session = findSession(boss.record.sessionId, '') as Session;
  all = listed({ flags: '0,1' });
});
afterAll(closeTestShop);

const sorted = (ids: number[]) => [...ids].sort((a, b) => a - b);

const listed = (form: Form) =>
  sorted(boss.ask('vx-dres-spu-list', form).rows.map(({ id }: Form) => id));

const ids = (choice: Form) => sorted(goodsOfChoice(choice, session).map(({ id }) => id));

test.each<[string, () => Form]>([
  ['everything that is sold', () => ({ flag: 1, servFlag: -1, osmFlag: 0 })],
  ['a word', () => ({ flag: 1, searchToken: '衫' })],
  ['what is in stock', () => ({ flag: 1, hiddenZeroStockNum: 1 })],
  ['a page of the list stands for all of it', () => ({ flag: 1, pageNo: 2, pageSize: 5 })],
  ['goods of another offer are left out', () => ({ flag: 1, idNotIn: all.slice(0, 4).join() })],
])('a filter means the goods of the list: %s', (_name, query) => {
  const { pageNo: _pageNo, pageSize: _pageSize, ...conditions } = query();
  const expected = listed(conditions);
  expect(expected.length).toBeGreaterThan(0);
  expect(ids({ tenantSpuIds: '', spuQryParam: query() })).toEqual(expected);
  const excludeIds = expected.slice(0, 2).join();
  expect(ids({ spuQryParam: query(), excludeIds })).toEqual(expected.slice(2));
});

test('chosen goods count, whatever the list shows by now', () => {
  const some = all.slice(3, 6);
  expect(ids({ tenantSpuIds: some.join(), spuQryParam: { searchToken: 'nothing' } })).toEqual(some);
});

test('neither goods nor conditions mean everything', () => {
  expect(() => ids({ tenantSpuIds: '' })).toThrow('请选择货品');
  expect(() => ids({ spuQryParam: { sort: 1 } })).toThrow('没有这个查询条件');
  expect(() => spuListOf({ spuList: [{ spuId: 987654 }] }, session)).toThrow('没有符合条件的货品');
});

test('a record names its goods as the shop does', () => {
  const { id, name } = boss.ask('vx-dres-spu-list', { tenantSpuIds: String(all[0]) }).rows[0];
  const spuList = [{ spuId: String(id), spuName: '<b>' }];
  expect(spuListOf({ spuList }, session)).toEqual([{ spuId: id, spuName: name }]);
  const spuRangeParam = { spuQryParam: { tenantSpuIds: String(id) } };
  expect(spuListOf({ spuList: [], spuRangeParam }, session)).toEqual([
    { spuId: id, spuName: name },
  ]);
});
