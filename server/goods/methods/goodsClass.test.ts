import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

let boss: ReturnType<typeof logIn>;
let key = 0;

beforeAll(() => {
  openTestShop();
  boss = logIn();
});
afterAll(closeTestShop);

const tree = (form: Form = { flag: 1 }): Form[] => boss.ask('vx-dres-queryClassTree', form).options;
const flat = (options: Form[]): Form[] =>
  options.flatMap((option) => [option, ...flat(option.items ?? [])]);
const named = (name: string) => flat(tree({})).find(({ value }) => value === name) as Form;

function save(form: Form) {
  key += 1;
  return boss.post('vx-dres-class-save', { hashKey: `class ${key}`, ...form });
}

test('the tree has three levels, and a moved branch keeps its levels', () => {
  const shirts = named('T恤');
  expect(flat(tree()).map(({ deep }) => deep)).toContain(3);
  expect(shirts.items.map(({ value }: Form) => value)).toEqual(['短袖T恤', '长袖T恤']);

  expect(save({ id: shirts.id, name: 'T恤', parentId: 0 })).toMatchObject({ code: 0 });
  expect(named('T恤').deep).toBe(1);
  expect(named('短袖T恤').deep).toBe(2);
  const rows = boss.ask('vx-syncdata', { table: 'dres_style_class' }).rows;
  const row = (name: string) => rows.find((item: Form) => item.name === name);
  expect([row('T恤'), row('短袖T恤')]).toMatchObject([{ level: 1, hasChild: 1 }, { level: 2 }]);
  expect(save({ id: shirts.id, name: 'T恤', parentId: named('衬衫').id }).msg).toContain('最多');
});

test.each([
  ['below itself', () => ({ id: named('下装').id, name: '下装', parentId: named('牛仔裤').id })],
  ['with a name that its neighbour has', () => ({ name: '牛仔裤', parentId: named('下装').id })],
  ['without a name', () => ({ name: ' ' })],
  ['below a class that does not exist', () => ({ name: '新分类', parentId: 1 })],
])('no class is saved %s', (_reason, form) => {
  const before = tree({});
  expect(save(form()).code).not.toBe(0);
  expect(tree({})).toEqual(before);
});

test('a stopped class takes those below along, and one below brings it back', () => {
  const { id } = named('下装');
  expect(boss.post('vx-dres-class-disable', undefined, { id }).msg).toBe('已停用');
  expect(flat(tree()).map(({ value }) => value)).not.toContain('牛仔裤');
  boss.ask('vx-dres-class-enable', { id: named('牛仔裤').id });
  const names = flat(tree()).map(({ value }) => value);
  expect(names).toEqual(expect.arrayContaining(['下装', '牛仔裤']));
  expect(names).not.toContain('休闲裤');
});

test('a class that is started again brings back what went with it, and nothing else', () => {
  const inUse = () => flat(tree()).map(({ value }) => value);
  const { id } = named('T恤');
  save({ name: '无袖T恤', parentId: id });
  const before = inUse();
  boss.ask('vx-dres-class-disable', { id: named('长袖T恤').id });
  boss.ask('vx-dres-class-disable', { id });
  expect(inUse().filter((name) => name.endsWith('T恤'))).toEqual([]);
  boss.ask('vx-dres-class-enable', { id });
  expect(inUse()).toEqual(before.filter((name) => name !== '长袖T恤'));
  boss.ask('vx-dres-class-enable', { id: named('长袖T恤').id });
  expect(inUse()).toEqual(before);
  // One that went with its parent brings back its own ones as well.
  const { val: top } = save({ name: '泳装' }).data;
  const { val: middle } = save({ name: '女泳装', parentId: top }).data;
  save({ name: '连体泳装', parentId: middle });
  boss.ask('vx-dres-class-disable', { id: top });
  boss.ask('vx-dres-class-enable', { id: middle });
  expect(inUse()).toEqual(expect.arrayContaining(['泳装', '女泳装', '连体泳装']));
});

test('a standard class comes with those above it, and none comes twice', () => {
  const standard = flat(boss.ask('vx-config-spuStdClass-tree').options);
  const idOf = (name: string) => standard.find(({ value }) => value === name)?.id;
  const copy = (names: string[]) => {
    key += 1;
    return boss.ask('vx-dres-copyStdClass', { ids: names.map(idOf), hashKey: `copy ${key}` }).val;
  };
  expect(copy(['男士夹克', '衬衫'])).toBe(3);
  expect(copy(['男士夹克'])).toBe(0);
  expect(named('男士夹克').deep).toBe(3);
  boss.ask('vx-dres-class-disable', { id: named('男装').id });
  expect(copy(['男士羽绒服'])).toBe(1);
  expect(['男士羽绒服', '男装', '男士夹克'].map((name) => named(name).flag)).toEqual([1, 1, 0]);
});

test('who may not edit classes reads them only', () => {
  const clerk = logIn(CLERK);
  expect(clerk.ask('vx-dres-queryClassTree').options.length).toBeGreaterThan(0);
  expect(clerk.post('vx-dres-class-save', { name: '店员分类', hashKey: 'clerk' }).code).not.toBe(0);
  expect(clerk.post('vx-dres-class-disable', { id: named('外套').id }).code).not.toBe(0);
});
