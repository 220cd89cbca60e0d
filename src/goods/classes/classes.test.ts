import '../../core/saving/watchChanges';
import { runInAction } from 'mobx';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { TextUtl } from '../../core/texts/TextUtl';
import { DbSyncCore } from '../../db/DbSyncCore';
import { GoodsCategoryApi } from '../props/GoodsCategoryApi';
import { askToStopClass } from './askToStopClass';
import { CategoryStore } from './CategoryStore';
import { type ClassOption, type ClassTreeNode, flatNodes, getTreeList } from './ClassTreeNode';
import { moveClass, showOrders } from './classOrder';
import { findClasses } from './findClasses';
import { possibleParents } from './possibleParents';
import { TreeListStore } from './TreeListStore';

beforeAll(async () => {
  await openTestShop();
  await DbSyncCore.syncDataWithType('dres_style_class');
});

let alert: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  vi.restoreAllMocks();
  alert = vi.spyOn(AppAlert, 'alert').mockReturnValue();
  for (const name of ['loading', 'success', 'dismiss'] as const) {
    vi.spyOn(Toast, name).mockReturnValue();
  }
});

const option = (id: number, deep: number, items: ClassOption[] = []): ClassOption => ({
  id,
  value: `class ${id}`,
  deep,
  flag: 1,
  items,
});
const nodes = getTreeList([option(1, 1, [option(5, 2, [option(9, 3)]), option(6, 2)])], '');
const all: ClassTreeNode = { ...nodes[0], key: '', title: 'all', child: undefined };
const find = (key: string) => flatNodes(nodes).find((node) => node.key === key) as ClassTreeNode;

test('a class knows the way to it', () => {
  expect(find('9')).toMatchObject({ parentKey: '1,5,', totalKey: '1,5,9,', level: 3 });
  expect(find('9')).not.toHaveProperty('child');
});

function openTree(supportMultiSelect = true) {
  const tree = new TreeListStore();
  tree.options = { isSelecting: true, supportMultiSelect };
  tree.setData([{ ...all, selected: true }, ...nodes]);
  return tree;
}

const picked = (tree: TreeListStore) => tree.picked.map(({ key }) => key);

test('a class is picked with all below it, and "all" stands alone', () => {
  const tree = openTree();
  const press = (key: string) => tree.onMultiSelectPress(key ? find(key) : all);
  const steps = ['1', '6', '', '5', '5'].map((key) => {
    press(key);
    return picked(tree);
  });
  expect(steps).toEqual([['1', '5', '6', '9'], ['1', '5', '9'], [''], ['5', '9'], []]);
  expect(tree.picked.some((node) => 'child' in node)).toBe(false);
  tree.onMultiSelectReset();
  expect(picked(tree)).toEqual(['']);
});

test('a tree that comes late keeps what was picked meanwhile', () => {
  const tree = openTree();
  tree.onMultiSelectPress(find('5'));
  tree.setData([all, ...nodes]);
  expect(picked(tree)).toEqual(['5', '9']);
});

test('what is picked stays so while classes are opened and closed', () => {
  const tree = openTree();
  tree.setData([{ ...all, selected: true }, ...nodes]);
  tree.changedExpandState(find('1'));
  expect(picked(tree)).toEqual(['']);
  tree.onMultiSelectPress(find('5'));
  tree.changedExpandState(find('1'));
  tree.changedExpandState(find('5'));
  expect(picked(tree)).toEqual(['5', '9']);
});

test('a closed class hides all below it, which stays as it was', () => {
  const tree = openTree(false);
  const shown = () => tree.rows.map(({ key }) => key);
  tree.changedExpandState(find('5'));
  tree.changedExpandState(find('1'));
  expect(shown()).toEqual(['', '1']);
  tree.changedExpandState(find('1'));
  expect(shown()).toEqual(['', '1', '5', '6']);
  expect(tree.didSelectedIcon(find('6'))).toMatchObject({ key: '6', selected: true });
});

test('a unit without classes is asked once', async () => {
  const request = vi
    .spyOn(GoodsCategoryApi, 'queryClassTree')
    .mockResolvedValue({ data: { options: [] } });
  const store = new CategoryStore();
  for (let reads = 0; reads < 3; reads += 1) {
    expect(store.categoryList).toEqual([]);
    await vi.waitFor(() => expect(store.refreshing).toBe(false));
  }
  expect(request).toHaveBeenCalledTimes(1);
  store.endSession();
  expect(store.categoryList).toEqual([]);
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(2));
});

test('without a network classes can be chosen all the same', async () => {
  const store = new CategoryStore();
  await store.getCategoryTree();
  const titles = flatNodes(store.list).map(({ title }) => title);
  vi.spyOn(GoodsCategoryApi, 'queryClassTree').mockRejectedValue(new Error('没有网络'));
  const offline = new CategoryStore();
  await offline.openForChoice();
  expect(flatNodes(offline.list).map(({ title }) => title)).toEqual(titles);
  expect(alert).not.toHaveBeenCalled();
  await offline.getCategoryTree();
  expect(alert).toHaveBeenCalledTimes(1);
  expect(offline.list.length).toBeGreaterThan(0);
});

test('who reads the classes after somebody saw stopped ones is offered those in use', async () => {
  const store = new CategoryStore();
  const { id } = ask('vx-dres-queryClassTree', {}).options.at(-1);
  ask('vx-dres-class-disable', { id });
  const isListed = () => store.list.some(({ key }) => key === String(id));
  await store.openForChoice(true);
  expect(isListed()).toBe(true);
  vi.spyOn(GoodsCategoryApi, 'queryClassTree').mockRejectedValue(new Error('没有网络'));
  store.showStopped(false);
  expect(isListed()).toBe(false);
  ask('vx-dres-class-enable', { id });
});

test('a class whose answer was lost is stored once', async () => {
  const store = new CategoryStore();
  const { saveCategory } = GoodsCategoryApi;
  vi.spyOn(GoodsCategoryApi, 'saveCategory').mockImplementationOnce(async (form) => {
    await saveCategory(form);
    throw new Error('没有网络');
  });
  const done = vi.fn();
  store.categoryName = '马甲';
  await store.saveCategory(done);
  expect(alert).toHaveBeenCalledWith('没有网络');
  await store.saveCategory(done);
  expect(done).toHaveBeenCalledTimes(1);
  await store.getCategoryTree();
  expect(store.list.filter(({ title }) => title === '马甲')).toHaveLength(1);
});

test('who renames a class leaves the price factors that a colleague has just set', async () => {
  const { id } = ask('vx-dres-queryClassTree', {}).options[0];
  const [own, colleague] = [new CategoryStore(), new CategoryStore()];
  await Promise.all([own.openEditor(id), colleague.openEditor(id)]);
  colleague.setPriceRatio({ stdprice1: 1.3 });
  await colleague.saveCategory();
  runInAction(() => {
    own.categoryName = '改了名';
  });
  await own.saveCategory();
  const saved = ask('vx-dres-class-getById', { id });
  expect(saved.name).toBe('改了名');
  expect(JSON.parse(saved.calcPriceConfig)).toEqual({ stdprice1: 1.3 });
});

test.each([
  ['up', '6', ['6', '5']],
  ['top', '6', ['6', '5']],
  ['down', '5', ['6', '5']],
  ['bottom', '6', ['5', '6']],
  ['up', '5', ['5', '6']],
] as const)('a class moves %s within its level', (move, key, order) => {
  const tree = moveClass(nodes, find(key), move);
  expect(tree[0].child?.map((node) => node.key)).toEqual(order);
  expect(showOrders(tree)).toContainEqual({ id: Number(order[1]), showOrder: 2 });
  expect(showOrders(tree)).toHaveLength(4);
});

test('a class finds no place below itself, nor a fourth level', () => {
  const titles = (id?: number) => flatNodes(possibleParents(nodes, id)).map(({ key }) => key);
  expect(titles()).toEqual(['1', '5', '6']);
  expect(titles(5)).toEqual(['1', '6']);
});

test('classes are found by name, remark and initials, however deep', async () => {
  const store = new CategoryStore();
  await store.getCategoryTree();
  await TextUtl.loadPinyin();
  const found = (text: string) => findClasses(store.list, text).map(({ title }) => title);
  expect(found('t恤')).toEqual(['T恤', '短袖T恤', '长袖T恤']);
  expect(found('NZK')).toEqual(['牛仔裤']);
});

test('a class is saved with what was loaded, and not before', async () => {
  const store = new CategoryStore();
  const [{ id }] = ask('vx-dres-queryClassTree', {}).options;
  const loading = store.openEditor(id);
  expect([store.isEditorReady, store.hasUnsavedClass]).toEqual([false, false]);
  await loading;
  expect([store.isEditorReady, store.hasUnsavedClass]).toEqual([true, false]);
  runInAction(() => {
    store.rem = '春夏';
  });
  expect(store.hasUnsavedClass).toBe(true);
  const { categoryName } = store;
  await store.saveCategory();
  expect(store.hasUnsavedClass).toBe(false);
  expect(ask('vx-dres-class-getById', { id })).toMatchObject({ name: categoryName, rem: '春夏' });

  vi.spyOn(GoodsCategoryApi, 'disableCategory').mockRejectedValue(new Error('没有网络'));
  await store.switchClass(false);
  expect(store.flags).toBe('1');
  store.clearEditor();
  expect([store.categoryName, store.rem, store.parentsId]).toEqual(['', '', undefined]);
});

test.each([
  ['as text', JSON.stringify({ stdprice1: 1.5 })],
  ['as they are', { stdprice1: 1.5 }],
])('the price ratios of a class are read %s', async (_how, calcPriceConfig) => {
  const data = { id: 7, name: '上装', flag: 1, parentId: 0, calcPriceConfig };
  const reply = { code: 0, msg: '', data } as never;
  vi.spyOn(GoodsCategoryApi, 'getCategoryDetail').mockResolvedValue(reply);
  const store = new CategoryStore();
  await store.openEditor(7);
  expect(store).toMatchObject({ categoryName: '上装', priceRatio: { stdprice1: 1.5 } });
});

test('who stops a class hears how many go with it', async () => {
  const { options } = ask('vx-dres-queryClassTree', { flag: 1 });
  const [top] = options as ClassOption[];
  const leaf = top.items?.[0].items?.at(0) ?? (top.items?.[0] as ClassOption);
  const question = vi.mocked(AppAlert.alert);
  expect([await askToStopClass(leaf.id), question.mock.calls]).toEqual([true, []]);
  question.mockImplementation((_title, _message, buttons) => buttons?.[0].onPress?.());
  expect(await askToStopClass(top.id)).toBe(false);
  const below = flatNodes(getTreeList(top.items ?? [], '')).length;
  expect(question.mock.lastCall?.[1]).toContain(`下级的${below}个分类`);
});
