import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { KZError } from '../../net/KZError';
import { BarcodeRuleStore } from './BarcodeRuleStore';
import { type RuleItem, validateRule } from './barcodeRule';
import { saveErrorResult } from './barcodeTracking';

beforeAll(async () => {
  await openTestShop();
});

const all: RuleItem[] = [{ kind: 'STYLE' }, { kind: 'COLOR' }, { kind: 'SIZE' }];

test.each<[string, RuleItem[], object | null]>([
  ['style, colour and size', all, null],
  ['without the size', all.slice(0, 2), { message: 'ruleNotUnique' }],
  ['a running number', [{ kind: 'SERIAL' }], null],
  ['nothing', [], { message: 'ruleNotUnique' }],
  [
    'Chinese text',
    [...all, { kind: 'LITERAL', value: '衣' }],
    { index: 3, message: 'fixedTextRule' },
  ],
])('a rule with %s', (_what, items, fault) => {
  expect(validateRule(items)).toEqual(fault);
});

test.each([
  ['BusinessError', -5001, '失败'],
  ['BusinessError', undefined, '结果未知'],
  ['TimeOut', -5001, '结果未知'],
] as const)('a save that ends in %s with code %s: %s', (type, errorCode, result) => {
  expect(saveErrorResult(new KZError(type, '', { errorCode })).result).toBe(result);
});

test('an answer for another business changes nothing', async () => {
  const store = new BarcodeRuleStore();
  const { commonStore } = stores;
  const { unitId } = commonStore;
  const loading = store.load();
  runInAction(() => {
    commonStore.unitId = unitId + 1;
  });
  await loading;
  expect(store.isLoaded).toBe(false);
  runInAction(() => {
    commonStore.unitId = unitId;
  });
});

/** The barcodes of a new style in two colours and two sizes. */
function barcodesOfNew(code: string): string[] {
  const dict = (typeId: number) =>
    (
      ask('vx-config-list-dict', { typeId, flag: 1, pageSize: 40 }) as {
        rows: { codeValue: number }[];
      }
    ).rows
      .map(({ codeValue }) => codeValue)
      .filter((value) => value > 1)
      .slice(0, 2);
  const spuCommonDto = { code, name: code, colorIds: dict(630).join(), sizeIds: dict(603).join() };
  const { val } = ask('vx-dres-saveGoods', { spuCommonDto }) as { val: number };
  const { spuBarcodes } = ask('vx-dres-fetchGoodsDetails', { id: val }) as {
    spuBarcodes: { barcode: string }[];
  };
  return spuBarcodes.map(({ barcode }) => barcode);
}

test('the next new style gets its barcodes by the rule, each piece another one', async () => {
  const store = new BarcodeRuleStore();
  await store.load();
  store.put({ kind: 'LITERAL', value: 'Q' });
  await expect(store.saveRule()).rejects.toThrow('款号');
  for (const item of all) store.put(item);
  store.moveUp(1);
  store.moveUp(2);
  store.moveUp(1);
  await store.saveRule();
  await store.selectMode('0');
  expect([store.dirty, stores.commonStore.businessParams.rofa_barcode_mode]).toEqual([false, '0']);
  const codes = barcodesOfNew('TEST-77');
  expect(codes.length).toBeGreaterThan(1);
  expect(new Set(codes).size).toBe(codes.length);
  for (const code of codes) expect(code).toMatch(/TEST77/);
  await store.switchAutomatic(false);
  const again = new BarcodeRuleStore();
  await again.load();
  expect([again.isAutomatic, again.saved.length]).toEqual([false, 4]);
  expect(new Set(barcodesOfNew('TEST-78'))).toEqual(new Set(['']));
});
