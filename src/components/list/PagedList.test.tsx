// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { EmptyView } from './EmptyView';
import { List } from './List';
import { ListBaseStore, type ListParams, type ListResponse } from './ListBaseStore';
import { PagedList } from './PagedList';
import { RefreshState } from './RefreshState';

interface Note {
  id: number;
}

/**
 * Rejects while `isOffline` is set, so that a test can let a read fail and the next one succeed.
 */
class NoteListStore extends ListBaseStore<Note> {
  isOffline = true;
  notes = [1, 2, 3];
  /**
   * Three notes make a full page of 2 and a short one of 1, which ends the list.
   */
  override pageSize = 2;

  async executeRequest({ pageNo, pageSize }: ListParams): Promise<ListResponse<Note>> {
    if (this.isOffline) throw new Error('offline');
    // Page 2 by 2 is slice(2, 4): note 3 alone. Several pages read as one come as page 1 with a
    // larger size.
    const rows = this.notes.slice((pageNo - 1) * pageSize, pageNo * pageSize);
    return { data: { rows: rows.map((id) => ({ id })), total: this.notes.length } };
  }
}

const show = (store: NoteListStore) =>
  render(<PagedList store={store} renderItem={({ item }) => <Text>{`note ${item.id}`}</Text>} />);
const press = async (text: string) => fireEvent.click(await screen.findByText(text));

beforeAll(() => {
  Object.assign(stores, { commonStore: {}, userStore: {} });
});
afterEach(cleanup);

test('what failed can be tried again, the first page as well as a later one', async () => {
  const store = new NoteListStore();
  show(store);
  await screen.findByText(t('reload'));
  expect(screen.queryByText(t('listRetry'))).toBeNull();

  store.isOffline = false;
  await press(t('reload'));
  // Without a layout no row is drawn here; what stands around them is.
  await waitFor(() => expect(store.dataSource).toHaveLength(2));
  expect(screen.queryByText(t('reload'))).toBeNull();

  store.isOffline = true;
  // `load` rethrows once it has kept the error in `failure`; the catch lets the test go on.
  await store.loadMore().catch(() => undefined);
  store.isOffline = false;
  // The failed read left the loaded page at 1, so page 2 is asked for again: its single row, fewer
  // than 2, ends the list.
  await press(t('listRetry'));
  await screen.findByText(t('loadAllData'));
  expect(store.dataSource).toHaveLength(3);
});

test('a list that couldn’t be read anew doesn’t say that all is there', async () => {
  const store = new NoteListStore();
  Object.assign(store, { isOffline: false, notes: [1] });
  show(store);
  await screen.findByText(t('loadAllData'));
  store.isOffline = true;
  // The same conditions keep the row on show. `isNoMoreData` is still true from the first read, so
  // the paging state must look at the failure before it.
  await store.reload().catch(() => undefined);
  await screen.findByText(t('listRetry'));
  expect(screen.queryByText(t('loadAllData'))).toBeNull();
});

test('an empty list says so once it is known', async () => {
  const store = new NoteListStore();
  Object.assign(store, { isOffline: false, notes: [] });
  show(store);
  // Checked before the answer can arrive: `isNoMoreData` is still false, and an empty store alone
  // doesn't mean that there are no rows.
  expect(screen.queryByText(t('noData'))).toBeNull();
  await screen.findByText(t('noData'));
  expect(screen.queryByText(t('loadAllData'))).toBeNull();
});

// Draws `List` itself, which has to leave out the footer text without help from `PagedList`.
test('a list without rows doesn’t say as well that all of them are there', () => {
  const state = RefreshState.NoMoreData;
  render(
    <List data={[]} refreshState={state} ListEmptyComponent={EmptyView} renderItem={() => null} />,
  );
  expect(screen.queryByText(t('noData'))).not.toBeNull();
  expect(screen.queryByText(t('loadAllData'))).toBeNull();
});
