import { beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { DbSyncCore } from '../../db/DbSyncCore';
import { GoodsCategoryApi } from '../../goods/props/GoodsCategoryApi';
import { CheckApi } from './CheckApi';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { CheckPlanEditorStore } from './CheckPlanEditorStore';
import { CheckPlanOptions, type CheckType } from './checkPlans';
import { type ScopeEntry, ScopeEntryStore } from './ScopeEntryStore';
import { startQuickCheck } from './startQuickCheck';

beforeAll(() => openTestShop());

/** Gives the plan that the server has made all the same. */
async function loseAnswer() {
  const save = CheckApi.saveCheckPlan;
  let made = 0;
  vi.spyOn(CheckApi, 'saveCheckPlan').mockImplementationOnce(async (params) => {
    made = (await save(params)).data.val;
    throw new Error('timeout');
  });
  await expect(startQuickCheck()).rejects.toThrow('timeout');
  return made;
}

function cancel(id: number) {
  const plan = new CheckPlanDetailStore(id);
  return plan.cancel(plan.seen);
}

test('a quick check that lost its answer goes on at once, but not after its plan has ended', async () => {
  const first = await loseAnswer();
  expect((await startQuickCheck()).val).toBe(first);
  const second = await loseAnswer();
  await cancel(second);
  expect((await startQuickCheck()).val).toBeGreaterThan(second);
});

test('an empty plan of the same person is used again', async () => {
  const { val } = await startQuickCheck();
  expect((await startQuickCheck()).val).toBe(val);
  await cancel(val);
  expect((await startQuickCheck()).val).toBeGreaterThan(val);
});

test('who plans a check of goods that are being counted is offered the open plan', async () => {
  const begin = (type: CheckType, ...classes: string[]) => {
    const store = new CheckPlanEditorStore();
    store.onCheckModelChanged(type);
    store.choose('class', new Map(classes.map((id) => [id, id])));
    return store;
  };
  const { byAll, byClass, byDressCode } = CheckPlanOptions;
  const { val } = await begin(byClass, '1', '2').save();
  const offered = async (store: CheckPlanEditorStore) => (await store.findOpen())?.id;
  expect(await offered(begin(byClass, '2'))).toBe(val);
  expect(await offered(begin(byClass, '2', '3'))).toBeUndefined();
  expect(await offered(begin(byAll))).toBeUndefined();
  expect(await offered(begin(byDressCode))).toBeUndefined();
  const { val: whole } = await begin(byAll).save();
  expect(await offered(begin(byClass, '3'))).toBe(whole);
  await cancel(whole);
  expect(await offered(begin(byClass, '3'))).toBeUndefined();
});

test('a check of a class takes in the goods of a stopped one below it', async () => {
  const { id, parentId } = ask('vx-syncdata', { table: 'dres_style_class', pageSize: 0 }).rows.find(
    (row: { parentId?: number }) => row.parentId,
  );
  await GoodsCategoryApi.disableCategory({ id });
  await DbSyncCore.syncDataWithType('dres_style_class');
  const store = new ScopeEntryStore('class', new Map());
  await store.reload();
  const above = store.dataSource.find((entry) => entry.id === String(parentId));
  store.toggle(above as ScopeEntry);
  expect([...store.chosen.keys()]).toContain(String(id));
});
