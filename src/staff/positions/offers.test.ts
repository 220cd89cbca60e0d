import { runInAction } from 'mobx';
import { beforeAll, expect, test } from 'vitest';
import { records, update } from '../../../server/core/records/record';
import { openTestShopAs } from '../../bill/testShop';
import { Features, type FunctionNode } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { PositionAddStore } from './PositionAddStore';
import { PositionManageStore } from './PositionManageStore';

const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const { wallet, position, sale } = Features;

/** A manager who may decide about positions, beside one for who holds the purse. */
beforeAll(async () => {
  await openTestShopAs('13800000002');
  const roleOf = (code: string) => records('role', { code }, BOSS)[0];
  const manager = roleOf('manager');
  const funcs = [...manager.funcs, ...Object.values(position).map((id) => ({ id }))];
  update('role', manager.id, { funcs }, BOSS);
  runInAction(() => {
    stores.commonStore.features = funcs;
  });
  update('role', roleOf('trainee').id, { funcs: [{ id: wallet.withdraw }] }, BOSS);
  stores.syncRequireData = async () => undefined;
});

const codesIn = (nodes: FunctionNode[]): string[] =>
  nodes.flatMap(({ code, items = [] }) => [code, ...codesIn(items)]);

test('who isn’t the owner is offered what he has himself, and takes nothing else away', async () => {
  const choice = new PositionManageStore(true);
  await choice.reload();
  const codes = choice.dataSource.map(({ code }) => code);
  expect(codes).toEqual(['manager', 'clerk', 'warehouse', 'seller', 'receiver', 'deputy']);

  const trainee = choice.positionManageList.find(({ code }) => code === 'trainee');
  const store = new PositionAddStore(choice, trainee);
  expect(store.maySwitchUse).toBe(false);
  await store.load();
  expect(codesIn(store.offeredFunctions)).not.toContain(wallet.withdraw);
  const sales = store.offeredFunctions[0];
  store.ticks.toggle(sales);
  expect(store.ticks.isTicked(sales)).toBe(true);
  await store.updateOrCreatePosition();
  const [saved] = records('role', { code: 'trainee' }, BOSS);
  const now = (saved.funcs as { id: string }[]).map(({ id }) => id);
  expect(now).toEqual(expect.arrayContaining([wallet.withdraw, sale.query]));
});
