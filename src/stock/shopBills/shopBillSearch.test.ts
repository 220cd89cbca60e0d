import { beforeAll, expect, test } from 'vitest';
import { run } from '../../../server/core/records/db';
import { dateText, insert, type Rec } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import type { HistoryListStore } from '../../bill/history/HistoryListStore';
import { ChainTransfersHistoryStore } from '../../bill/history/transfers/ChainTransfersHistoryStore';
import {
  MoveGoodsHistoryStore,
  MoveGoodsTypes,
} from '../../bill/history/transfers/MoveGoodsHistoryStore';
import { TransfersHistoryStore } from '../../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { ask, openTestShop } from '../../bill/testShop';
import { ApplyGoodsRecordStore } from '../requisition/ApplyGoodsRecordStore';

const boss = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
let styles: number[];
let codes: string[];

beforeAll(async () => {
  await openTestShop();
  const { rows } = ask('vx-dres-spu-list', { pageSize: 2 }) as { rows: Rec<'dres_style'>[] };
  styles = rows.map(({ id }) => id);
  codes = rows.map(({ code }) => code);
});

type State = Record<string, unknown>;

test.each<[Kind, string, () => HistoryListStore<{ billNo: string }>, State, State, State, State]>([
  [
    'chainTransfer',
    'LD',
    () => new ChainTransfersHistoryStore(TransfersTypes.OUT),
    { outShopId: 11, inShopId: 12, inOutFlag: 1 },
    { inOutFlag: 2 },
    { flag: -1 },
    { inOutFlag: [2] },
  ],
  [
    'requisition',
    'YH',
    () => new MoveGoodsHistoryStore(MoveGoodsTypes.APPLY),
    { targetShopId: 12, askFlag: 1 },
    { askFlag: 2 },
    { flag: 0 },
    { askFlags: [2] },
  ],
  [
    'askBill',
    'YH',
    () => new ApplyGoodsRecordStore(true),
    { targetShopId: 12, doneFlag: 1 },
    { doneFlag: 2 },
    { doneFlag: 3 },
    { doneFlags: [2] },
  ],
  [
    'transfer',
    'DB',
    () => new TransfersHistoryStore(TransfersTypes.OUT),
    { otherShopId: 12 },
    { flag: 2 },
    { flag: -1 },
    { status: [2] },
  ],
])('a search in the list of each %s', async (kind, letters, open, made, done, over, chosen) => {
  run('DELETE FROM rec WHERE kind = ?', kind);
  const numbers = [1, 2, 3].map((place) => `${letters}2612250000${place}`);
  for (const [place, state] of [{}, done, over].entries()) {
    const lines = [{ tenantSpuId: styles[place % 2], colorId: 0, sizeId: 0, commitNum: 1, num: 1 }];
    const goods = { details: lines, billDetails: lines, rem: 'for Lena' };
    const days = { bizDate: dateText(), proDate: dateText() };
    insert(kind, { ...days, ...goods, billNo: numbers[place], ...made, ...state }, boss);
  }
  const store = open();
  const found = async () => {
    await store.reload();
    return store.dataSource.map(({ billNo }) => numbers.indexOf(billNo)).sort();
  };
  const first = await found();

  store.onSearchChange({ searchToken: 'lena' });
  expect(await found()).toEqual(expect.arrayContaining([0, 1]));
  store.onSearchChange({ tenantSpuId: styles[1] });
  expect(await found()).toEqual([1]);
  store.onSearchChange({ searchToken: codes[1] });
  expect(await found()).toEqual([1]);
  // Whole, a number means its bill, whatever became of it.
  store.onSearchChange({ searchToken: numbers[2] });
  expect(await found()).toEqual([2]);
  store.onSearchChange({});
  expect(await found()).toEqual(first);

  // Who chooses a state means it, during a search and after it.
  store.onSearchChange({ searchToken: 'lena' });
  store.setFilter(chosen);
  expect(await found()).toEqual([1]);
  store.onSearchChange({});
  expect(await found()).toEqual([1]);
});
