import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { logIn } from '../../../server/testShop';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { DictSvc } from '../../db/DictSvc';
import { DictType } from '../../db/DictType';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import { ColorSizeEditStore } from './ColorSizeEditStore';
import { ColorSizeStore, type SpecEntry, type SpecGroup } from './ColorSizeStore';

beforeAll(async () => {
  await openTestShop();
});
beforeEach(() => {
  vi.restoreAllMocks();
});

async function openStore(kind: 'color' | 'size' = 'color') {
  const store = new ColorSizeStore(kind);
  await store.load();
  return store;
}

const names = (entries: { codeName: string }[]) => entries.map(({ codeName }) => codeName);
const groupNamed = (store: ColorSizeStore, name: string) =>
  store.listOriginal.find(({ group }) => group === name) as SpecGroup;
const serverNames = (typeId: number) => names(ask('vx-config-list-dict', { typeId, flag: 1 }).rows);

test('what was chosen before is marked, and nothing is chosen twice', async () => {
  const store = await openStore();
  const [black, white] = groupNamed(store, '常用色').color;
  const { codeValue, codeName } = white;
  store.setSelects([{ codeValue, codeName, name: codeName }]);
  await store.load();
  expect([store.isSelected(white), store.isSelected(black)]).toEqual([true, false]);
  store.addItem(white);
  store.toggleSelect(black);
  expect(names(store.selects)).toEqual(['白色', '黑色']);
  expect(names(store.orderedSelects)).toEqual(['黑色', '白色']);
});

test('a group whose save lost its answer is listed all the same', async () => {
  const store = await openStore();
  const { savePropsDict } = GoodsCategoryApi;
  vi.spyOn(GoodsCategoryApi, 'savePropsDict').mockImplementationOnce(async (form) => {
    await savePropsDict(form);
    throw new Error('没有网络');
  });
  await expect(store.saveGroup('荧光', 9)).rejects.toThrow('没有网络');
  await vi.waitFor(() => expect(groupNamed(store, '荧光')).toBeDefined());
});

test('a whole group is chosen at once, without what is stopped', async () => {
  const store = await openStore();
  store.toggleShowDisable();
  const group = groupNamed(store, '常用色');
  expect(names(group.color)).toContain('荧光绿');
  store.toggleSelect(group.color[3]);
  store.toggleGroup(group);
  const inUse = group.color.filter(({ enabled }) => enabled);
  expect(store.selects).toHaveLength(inUse.length);
  expect(store.selects[0]).toBe(group.color[3]);
  expect(store.isGroupSelected(group)).toBe(true);
  store.toggleGroup(group);
  expect(store.selects).toEqual([]);
});

test('a search finds by name and initials, but nothing of stopped groups', async () => {
  const store = await openStore();
  store.setSearchText('zq');
  expect(names(store.searchResults)).toEqual(['藏青']);
  const group = groupNamed(store, '常用色');
  await store.changeUseState(group.key, false);
  await vi.waitFor(() => expect(store.searchResults).toEqual([]));
  expect(groupNamed(store, '常用色')).toBeUndefined();
  await store.changeUseState(group.key, true);
  await vi.waitFor(() => expect(store.searchResults).toHaveLength(1));
});

test('a new size is stored once, stands last in its group and reaches the pickers', async () => {
  const store = await openStore('size');
  const { codeValue } = groupNamed(store, '字母码');
  const form = new ColorSizeEditStore(store, codeValue);
  form.checkName('XL');
  expect(form.canSave).toBe(false);
  form.checkName('4XL');
  const { savePropsDict } = GoodsCategoryApi;
  vi.spyOn(GoodsCategoryApi, 'savePropsDict').mockImplementationOnce(async (params) => {
    await savePropsDict(params);
    throw new Error('没有网络');
  });
  await expect(form.save()).rejects.toThrow('没有网络');
  await form.save();
  expect(serverNames(DictType.size).filter((name) => name === '4XL')).toHaveLength(1);
  await vi.waitFor(() => {
    expect(groupNamed(store, '字母码').color.at(-1)?.codeName).toBe('4XL');
  });
  expect(names(await DictSvc.getAllSizeItemsWithCache())).toContain('4XL');
  // Whoever adds it while choosing sizes wants it.
  await vi.waitFor(() => expect(names(store.orderedSelects)).toEqual(['4XL']));
});

test('who finds no size by its name adds it by that name, and then sees all groups again', async () => {
  const store = await openStore('size');
  store.setSearchText('75B ');
  expect(store.searchResults).toEqual([]);
  const form = new ColorSizeEditStore(store, groupNamed(store, '字母码').codeValue);
  expect(form.canSave).toBe(true);
  await form.save();
  await vi.waitFor(() => expect(names(store.selects)).toEqual(['75B']));
  expect(store.searchText).toBe('');
});

test('a new size with a number stands before the next greater one, wherever sizes are shown', async () => {
  const store = await openStore('size');
  await store.saveGroup('女鞋', 50);
  await vi.waitFor(() => expect(groupNamed(store, '女鞋')).toBeDefined());
  const { codeValue } = groupNamed(store, '女鞋');
  for (const name of ['36', '37', '38', '37.5', '36.5', '35', '均码', '39']) {
    const form = new ColorSizeEditStore(store, codeValue);
    form.checkName(name);
    await form.save();
    await store.sync();
  }
  const inOrder = ['35', '36', '36.5', '37', '37.5', '38', '均码', '39'];
  expect(names(groupNamed(store, '女鞋').color)).toEqual(inOrder);
  const isOwn = ({ parentCode }: { parentCode: number }) => parentCode === codeValue;
  expect(names((await DictSvc.getAllSizeItemsWithCache()).filter(isOwn))).toEqual(inOrder);
  const { rows } = ask('vx-config-list-dict', { typeId: DictType.size, parentCode: codeValue });
  expect(names(rows)).toEqual(inOrder);
});

test('two people change a colour at once, and both changes stay', async () => {
  const store = await openStore();
  const { codeValue, color } = groupNamed(store, '常用色');
  const [first, second] = [1, 2].map(() => new ColorSizeEditStore(store, codeValue, color[2]));
  first.checkBizCode('WHT');
  second.checkName('象牙白');
  await first.save();
  await second.save();
  const [{ codeName, bizCode }] = ask('vx-config-list-dict', { id: color[2].key }).rows;
  expect([codeName, bizCode]).toEqual(['象牙白', 'WHT']);
});

test('groups keep the order in which they were put', async () => {
  const store = await openStore('size');
  const before = store.listOriginal.map(({ group }) => group);
  const sync = store.sync();
  store.setIsSorting(true);
  store.moveGroup(store.listOriginal[2], 'top');
  await sync;
  const moved = [before[2], before[0], before[1], ...before.slice(3)];
  const shown = (list: ColorSizeStore) => list.listOriginal.map(({ group }) => group);
  expect(shown(store)).toEqual(moved);
  await store.saveShowOrder();
  await store.sync();
  expect(shown(await openStore('size'))).toEqual(moved);
  // Pickers and grids show the sizes in the same order.
  const sizes = names(await DictSvc.getAllSizeItemsWithCache());
  const expected = store.listOriginal.flatMap(({ color }) => names(color));
  expect(sizes.filter((name) => expected.includes(name))).toEqual(expected);
});

test('who may not edit sizes is refused by the server too', () => {
  const clerk = logIn('13800000003');
  const { post } = clerk;
  const [size] = clerk.ask('vx-config-list-dict', { typeId: DictType.size }).rows;
  const form = { typeId: DictType.size, codeName: '5XL', hashKey: 'clerk' };
  for (const reply of [
    post('vx-config-save-dict', form),
    post('vx-config-disable-dict', { id: size.id }),
    post('vx-config-batchUpdateDictShowOrder', [{ id: size.id, showOrder: 9 }]),
  ]) {
    expect(reply.msg).toContain('权限');
  }
});

test('sizes of two groups are told apart', async () => {
  const store = await openStore('size');
  const [first, second] = store.listOriginal;
  store.setSelects([first.color[0], first.color[1]]);
  expect(store.selectedGroupCount).toBe(1);
  store.toggleSelect(second.color[0]);
  expect(store.selectedGroupCount).toBe(2);
});

test('a form that was closed by mistake is there again, but not for another entry', async () => {
  const store = await openStore();
  const group = groupNamed(store, '常用色');
  const open = (entry?: SpecEntry) => new ColorSizeEditStore(store, group.codeValue, entry);
  const form = open(group.color[0]);
  form.checkName('墨黑');
  form.keep();
  expect(open(group.color[0]).name).toBe('墨黑');
  expect(open(group.color[0]).name).toBe('黑色');
  form.keep();
  expect(open(group.color[1]).name).toBe('白色');
  form.keep();
  expect(open().name).toBe('');

  // Nor for who logs in after him.
  form.keep();
  const { commonStore } = stores;
  stores.commonStore = Object.create(commonStore, { unitId: { value: 2 } });
  const later = open(group.color[0]);
  stores.commonStore = commonStore;
  expect(later.name).toBe('黑色');
});
