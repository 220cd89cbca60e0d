import { beforeAll, expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { SlideFilterChooseStore } from './SlideFilterChooseStore';

beforeAll(() => {
  Object.assign(stores, { commonStore: {}, userStore: {} });
});

test('values come page by page to their end, below "all" and "none", and a search finds any of them', async () => {
  const options = Array.from({ length: 120 }, (_, key) => ({ title: `Shelf ${key}`, key }));
  const store = new SlideFilterChooseStore({ key: 'shelf', options, showNoItem: true });
  const titles = () => store.dataSource.map(({ title }) => title);
  await store.reload();
  expect([titles().length, store.isNoMoreData]).toEqual([101, false]);
  await store.loadMore();
  expect([titles().length, store.isNoMoreData]).toEqual([121, true]);
  expect(titles().slice(-1)).toEqual(['Shelf 119']);
  await store.search('119');
  expect(titles()).toEqual(['', 'Shelf 119']);
});

test('what was ticked before is ticked again', async () => {
  const options = [1, 2, 3].map((key) => ({ title: `Shelf ${key}`, key }));
  const store = new SlideFilterChooseStore({ key: 'shelf', options, selected: [options[1]] });
  store.toggle(options[0]);
  store.toggle(options[1]);
  expect([...store.selected.values()]).toEqual([options[0]]);
});
