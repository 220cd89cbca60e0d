/*
 * Tests the making of goods in batches, and the checks for taken codes and barcodes, through the
 * requests of a logged-in boss. The test shop is opened once for the whole run, so what one test
 * makes is there for the next. The refusals rely on this: they need the code PL-1 and the barcode
 * that the first test has used up.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;

let boss: ReturnType<typeof logIn>;
beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

/**
 * One colour in one size with 3 pieces. The fields go into spuExtraDto and can replace the colours
 * and sizes there.
 */
const style = (code: string, barcode = '', fields: Form = {}): Form => ({
  spuCommonDto: { name: `新款${code}`, code, purPrice: 50, stdprice1: 100 },
  spuExtraDto: { colorIds: '1', sizeIds: '8', ...fields },
  spuBarcodes: barcode ? [{ colorId: 1, sizeId: 8, barcode }] : [],
  stock: [{ colorId: 1, sizeId: 8, stockNum: 3 }],
});

/**
 * The hashKey falls back to the code of the first style, so posting the same styles twice is a
 * repeat of one request.
 */
const create = (spus: Form[], form: Form = {}) =>
  boss.post(
    'vx-dres-spu-createBatch',
    { spus, ...form },
    { hashKey: form.hashKey ?? spus[0].spuCommonDto.code },
  );

test('a batch is made once, with its stock, codes and barcodes', () => {
  const spus = [style('PL-1', '2990000000011'), style('PL-2')];
  const [first, again] = [create(spus), create(spus)];
  expect(again.data).toEqual(first.data);
  const ids = first.data.ids.split(',').map(Number);
  // 3 pieces each, not 6: the repeated post added no stock.
  expect(ids.map((id: number) => total('stock', SHOP, id, 1, 8))).toEqual([3, 3]);
  // Small letters and a trailing blank still have to match PL-2.
  const taken = boss.ask('vx-dres-spu-checkUqInBatch', [
    { checkType: 1, checkToken: 'pl-2 ' },
    { checkType: 1, checkToken: 'PL-3' },
  ]);
  expect(Object.values(taken)).toEqual([{ flag: 1 }, { flag: 0 }]);
  expect(boss.ask('vx-dres-spu-getBeanByCode', { code: 'PL-1' }).id).toBe(ids[0]);
  expect(boss.ask('vx-dres-spu-getBeanByCode', { code: 'PL-3' })).toEqual({});
  const barcodes = [{ barcode: '2990000000011' }, { barcode: '2990000000099' }];
  const { rows } = boss.ask('vx-dres-barcode-checkRepeatBatch', barcodes);
  expect(rows.map(({ flag }: Form) => flag)).toEqual([1, 0]);
});

test.each<[string, () => Form[]]>([
  ['code', () => [style('PL-10'), style('PL-1')]],
  ['code within the batch', () => [style('PL-11'), style('pl-11')]],
  ['barcode', () => [style('PL-12'), style('PL-13', '2990000000011')]],
])('with a %s that is taken nothing is made', (_what, spus) => {
  // Counted before and after, because the first style of each batch would be fine by itself and
  // must not remain when the second one is refused.
  const count = () => boss.ask('vx-dres-spu-list', {}).total;
  const before = count();
  expect(create(spus()).code).toBeLessThan(0);
  expect(count()).toBe(before);
});

test('stock that is still to come waits on one purchase for each supplier', () => {
  const session = { unitId: 1, shopId: SHOP, userId: 101, isBoss: true, id: '', origin: '' };
  const count = () => records('pend', { billKind: 'purchase' }, session).length;
  const before = count();
  const [a, b] = records('sc_org_supp', { flag: 1 }, session);
  // Three styles for two suppliers: the first two share a purchase, so the count goes up by 2 and
  // not by 3.
  const spus = [a, a, b].map(({ id }, index) => style(`PL-2${index}`, '', { orgSuppId: id }));
  const { ids } = create(spus, { directInv: 0 }).data;
  expect(count()).toBe(before + 2);
  expect(total('stock', SHOP, Number(ids.split(',')[0]), 1, 8)).toBe(0);
});

test('goods with a sale cycle end their sale, though nobody said when it begins', () => {
  const { ids } = create([style('PL-30', '', { saleCycle: 30 })]).data;
  const [{ saleEndDate }] = boss.ask('vx-dres-spu-list', { tenantSpuIds: ids }).rows;
  const days = (Date.parse(saleEndDate) - Date.now()) / 86_400_000;
  // The bound is 29 for a cycle of 30, which leaves room for the part of a day between the end
  // date and the present moment.
  expect(Math.ceil(days)).toBeGreaterThanOrEqual(29);
});
