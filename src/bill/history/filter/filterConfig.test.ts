import { readFileSync } from 'node:fs';
import { beforeAll, expect, test } from 'vitest';
import { FilterType } from '../../../components/filter/FilterType';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import { NetClient } from '../../../net/NetClient';
import { ProfitStatStore } from '../../../statistics/profit/ProfitStatStore';
import { BillSubType } from '../../BillSubType';
import { openTestShop } from '../../testShop';
import { HistoryLists } from '../HistoryLists';
import { ChainTransfersHistoryStore } from '../transfers/ChainTransfersHistoryStore';
import { MoveGoodsHistoryStore, MoveGoodsTypes } from '../transfers/MoveGoodsHistoryStore';
import { TransfersHistoryStore } from '../transfers/TransfersHistoryStore';
import { TransfersTypes } from '../transfers/TransfersTypes';
import { filterRequest } from './filterRequest';

type AnyList = Pick<
  ReturnType<HistoryLists['getStore']>,
  'executeRequest' | 'filterDataSource' | 'formData' | 'setFilter'
>;

const promised = new Map<string, string[]>(
  readFileSync('server/contract/methods.jsonl', 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))
    .map(({ method, json, either = [] }) => [method, [...json, ...either]]),
);

/** The methods that lists have called, and what stood in their `jsonParam`. */
const sent: [method: string, conditions: object][] = [];

beforeAll(async () => {
  await openTestShop();
  NetClient.setRequestConfig({
    adapter: async (config) => {
      const { apiKey, jsonParam = '{}' } = Object.fromEntries(
        new URLSearchParams(String(config.data)),
      );
      sent.push([apiKey, JSON.parse(jsonParam)]);
      const data = { code: 0, data: { rows: [], total: 0 } };
      return data;
    },
  });
});

/** What somebody can choose of a filter, one after the other. */
function choicesOf({ filterType, options }: SlideFilterItem): unknown[] {
  if (filterType === FilterType.DateType) return [{ start: '2026-01-01', end: '2026-01-31' }];
  if (filterType === FilterType.CheckBoxType) return [true];
  return options?.length ? options.map(({ key }) => [key]) : [7];
}

/** No server promises to tell purchases from returns; another one lists both. */
const OWN = ['totalNumGt', 'totalNumLt'];

const KINDS = [
  BillSubType.SALE,
  BillSubType.SALE_RETURN,
  BillSubType.LINK,
  BillSubType.SALE_ORDER,
  BillSubType.SALE_DETAILS,
  BillSubType.RECHARGE_BILL,
  BillSubType.RECEIPT_BILL,
  BillSubType.PURCHASE,
  BillSubType.PURCHASE_ORDER,
  BillSubType.PAYMENT_BILL,
  BillSubType.PURCHASE_DETAILS,
];

test.each<[string, () => AnyList]>([
  ...KINDS.map((kind): [string, () => AnyList] => [
    kind,
    () => new HistoryLists({}).getStore(kind),
  ]),
  ['goods sent', () => new TransfersHistoryStore(TransfersTypes.OUT)],
  ['goods received', () => new TransfersHistoryStore(TransfersTypes.IN)],
  ['goods of the chain', () => new ChainTransfersHistoryStore(TransfersTypes.IN)],
  ['requests for goods', () => new MoveGoodsHistoryStore(MoveGoodsTypes.APPLY)],
])('each filter of the list "%s" is one that every server knows', async (_list, open) => {
  const store = open();
  const unknown = new Set<string>();
  for (const item of store.filterDataSource) {
    for (const choice of choicesOf(item)) {
      const chosen = { [item.key]: choice };
      store.setFilter(chosen);
      sent.length = 0;
      await store.executeRequest(store.formData());
      for (const [method, conditions] of sent) {
        const asked = Object.keys(filterRequest(chosen)).filter((name) => name in conditions);
        for (const name of asked) {
          if (!promised.get(method)?.includes(name)) unknown.add(name);
        }
      }
    }
  }
  expect([...unknown].filter((name) => !OWN.includes(name))).toEqual([]);
});

test('profits can be filtered however they are grouped', () => {
  const filters = new ProfitStatStore().filterDataSource.map(({ key }) => key);
  const methods = [...promised].filter(([method]) => method.startsWith('vx-rofa-fetchProfitBy'));
  expect(methods.length).toBeGreaterThan(5);
  for (const [, conditions] of methods) expect(conditions).toEqual(expect.arrayContaining(filters));
});
