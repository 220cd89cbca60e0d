// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { Toast } from '../../components/popup/Toast';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { CategoryScreen } from './CategoryScreen';
import { CategoryStore } from './CategoryStore';

const EditCategoryScreen = () => 'the editor';

beforeAll(async () => {
  measurePages();
  await openTestShop();
  stores.categoryStore = new CategoryStore();
});
afterEach(cleanup);

test('whoever puts classes in order after a search has all of them', async () => {
  await renderPages({ CategoryScreen });
  const tops = () => stores.categoryStore.list.filter(({ level }) => level === 1);
  await waitFor(() => expect(tops().length).toBeGreaterThan(1));
  const [first, second] = tops();
  const field = await screen.findByPlaceholderText(t('inputName'));
  fireEvent.change(field, { target: { value: first.title } });
  await waitFor(() => expect(screen.queryByText(second.title)).toBeNull());
  fireEvent.click(screen.getByText(t('sort')));
  expect(await screen.findByText(second.title)).toBeTruthy();
});

test('who misses a class while choosing one adds it there', async () => {
  const ref = await renderPages({ Home: null, CategoryScreen, EditCategoryScreen });
  act(() => ref.navigate('CategoryScreen', { mode: 2 }));
  fireEvent.click(await screen.findByText(t('addClass')));
  expect(await screen.findByText('the editor')).toBeTruthy();
});

test('who may not add one is told there who can', async () => {
  vi.spyOn(PermissionSvc, 'hasPermission').mockReturnValue(false);
  const say = vi.spyOn(Toast, 'show').mockReturnValue();
  const ref = await renderPages({ Home: null, CategoryScreen, EditCategoryScreen });
  act(() => ref.navigate('CategoryScreen', { mode: 2 }));
  fireEvent.click(await screen.findByText(t('addClass')));
  await waitFor(() => expect(say).toHaveBeenCalled());
});
