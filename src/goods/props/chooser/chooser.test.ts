/*
 * Tests the choice of goods properties, units and brands against a test shop that is opened once
 * for all tests. Changes made through ask stand for those of another device, and reading through
 * it shows what the server holds. The shop is shared, so a test that stops an entry leaves it
 * stopped for those after it unless it starts it again.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../../bill/testShop';
import { SaveKey } from '../../../core/saving/SaveKey';
import { DbSyncCore } from '../../../db/DbSyncCore';
import { DictType } from '../../../db/DictType';
import { BrandChoiceStore } from '../BrandChoiceStore';
import type { PropsEntry } from '../PropsEntry';
import { UnitStore } from '../UnitStore';
import { PropertyChoiceStore } from './PropertyChoiceStore';

beforeAll(async () => {
  await openTestShop();
});
beforeEach(() => {
  // Takes back the failing sync that one test puts in place, which would otherwise reach the tests
  // after it.
  vi.restoreAllMocks();
});

/**
 * Waits for the whole refresh, so the names include what the sync brought.
 */
async function openChooser(key: string) {
  const store = new PropertyChoiceStore(key);
  await store.refresh();
  return store;
}

const names = (store: PropertyChoiceStore) => store.items.map(({ codeName }) => codeName);

test.each([
  ['brandId', '木子衣橱'],
  ['season', '春季'],
  ['liningId', '亚麻'],
  ['ingredients', '棉100%'],
  ['servClass', '改衣服务'],
  ['class', '牛仔裤'],
])('%s can be chosen, also without a network', async (key, name) => {
  const store = await openChooser(key);
  expect(names(store)).toContain(name);
  // The second chooser is a new store, so it can get its names only from what the first one left
  // on the device.
  vi.spyOn(DbSyncCore, 'syncDataWithType').mockRejectedValue(new Error('没有网络'));
  expect(names(await openChooser(key))).toEqual(names(store));
});

test('an unknown property has nothing to choose', async () => {
  expect((await openChooser('nothing')).items).toEqual([]);
});

test('each letter narrows the list at once', async () => {
  const store = await openChooser('brandId');
  // SJ are the pinyin initials of the name.
  store.setFilterText('SJ');
  expect(names(store)).toContain('素锦');
  store.setFilterText('素锦');
  expect(names(store)).toEqual(['素锦']);
});

test('what another device added comes with the opening, and what it stopped is gone', async () => {
  const added = ask('vx-config-save-dict', {
    typeId: DictType.season,
    codeName: '雨季',
    hashKey: 'rain',
  });
  const store = await openChooser('season');
  expect(names(store)).toContain('雨季');
  const entry = store.items.find(({ codeName }) => codeName === '雨季');
  if (entry) await store.stop(entry);
  expect(names(store)).not.toContain('雨季');
  expect(ask('vx-config-list-dict', { id: added.val, flag: 0 }).rows).toHaveLength(1);
});

test.each(['season', 'gradeId', 'execStdId'])(
  'a stopped entry of %s starts again where it was stopped, and by its name',
  async (key) => {
    const store = await openChooser(key);
    const [entry] = store.items;
    // Gives a pair: whether the server has the entry in use, and whether the store lists it. Both
    // must change together.
    const isOffered = () => {
      const { rows } = ask('vx-config-list-dict', { typeId: store.typeId, flag: 1 });
      const isThere = rows.some(({ id }: PropsEntry) => id === entry.id);
      return [isThere, names(store).includes(entry.codeName)];
    };
    await store.stop(entry);
    expect(isOffered()).toEqual([false, false]);
    // Stopped entries are missing from the items until this is on.
    store.setShowsStopped(true);
    const [stopped] = store.items.filter(({ flag }) => flag !== 1);
    expect(stopped.codeName).toBe(entry.codeName);
    await store.start(stopped);
    store.setShowsStopped(false);
    expect(isOffered()).toEqual([true, true]);

    await store.stop(entry);
    // No entry is passed, so this counts as adding, and the equal name starts the stopped one.
    await store.saveEntry(entry.codeName, new SaveKey());
    expect(isOffered()).toEqual([true, true]);
  },
);

test('the last choices come first, the newest before the others', async () => {
  const store = await openChooser('brandId');
  const brands = store.items.slice(0, 10);
  // One after the other, since each choice reads the stored codes before writing them. After 0 to
  // 9 the eight kept are 9 down to 2; choosing 5 again moves it to the front.
  for (const brand of [...brands, brands[5]]) await store.choose(brand);
  // Choosing only writes to the storage; the recent items follow with the next read.
  await store.list();
  const expected = [5, 9, 8, 7, 6, 4, 3, 2].map((index) => brands[index].codeName);
  expect(store.commonItems.map(({ codeName }) => codeName)).toEqual(expected);
  await store.stop(brands[5]);
  // With 5 stopped, the next newest, 9, leads without another read.
  expect(store.commonItems[0].codeName).toBe(brands[9].codeName);
});

test('the lists of units and brands begin with the choice of none, if there is one', async () => {
  const units = new UnitStore();
  const brands = new BrandChoiceStore();
  await Promise.all([units.loadData(), brands.loadData('')]);
  expect(units.showData[0]).toEqual({ name: '', codeValue: 0 });
  expect(units.showData.length).toBeGreaterThan(2);
  expect(brands.showData.map(({ name }) => name)).not.toContain('');
});
