/*
 * Checks how a paged list store behaves when answers come late, fail, overlap or no longer fit the
 * rows on show. `GoodsList` sends nothing: it records each request, and the test answers or fails
 * it by hand, which fixes the order of events. A test therefore starts a read without awaiting it,
 * settles the recorded request, and only then awaits the read. Indexes into `requests` count
 * failed and dropped requests too, so they also show whether the store asked once too often.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { loadAgain } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { ListBaseStore, type ListParams, type ListResponse } from './ListBaseStore';
import { adoptListReadInstance, isListReadSkipped, LIST_READ_SKIPPED } from './listRead';

interface Row {
  id?: number;
  name: string;
}

/**
 * A request stays pending until the test calls `answer` or `fail`; some are left so on purpose.
 */
interface Request {
  params: ListParams;
  answer(rows: Row[], total?: number): void;
  fail(error: Error): void;
}

/**
 * The smallest possible subclass: a page of two lets a handful of letters make several pages, and
 * `search` stands for what the user is typing.
 */
class GoodsList extends ListBaseStore<Row> {
  override pageSize = 2;
  search = '';
  requests: Request[] = [];

  /**
   * Reads `search` at the moment it is called, so a changed word shows up in whatever the store
   * builds from the form afterwards.
   */
  override formData() {
    return { ...super.formData(), jsonParam: { searchToken: this.search } };
  }

  /**
   * The function given to a promise runs at once, so the request is recorded before this returns.
   * That is why tests can look at it right after starting a read.
   */
  override executeRequest(params: ListParams) {
    return new Promise<ListResponse<Row>>((resolve, reject) => {
      const answer = (rows: Row[], total?: number) => resolve({ data: { rows, total } });
      this.requests.push({ params, answer, fail: reject });
    });
  }

  get names() {
    return this.dataSource.map((row) => row.name);
  }
}

// The stores are filled once for the whole file, with nobody logged in.
beforeAll(() => {
  Object.assign(stores, { commonStore: {}, userStore: {} });
});

/**
 * The id comes from the first letter, 97 for 'a', so the same letter is the same row in whichever
 * answer it comes.
 */
const rows = (...names: string[]) => names.map((name) => ({ id: name.charCodeAt(0), name }));

test('pages are added until the last one, and the list can begin again', async () => {
  const list = new GoodsList();
  const first = list.reload();
  expect(list.requests[0].params).toMatchObject({ pageNo: 1, pageSize: 2, wrapper: true });
  list.requests[0].answer(rows('a', 'b'), 3);
  await first;
  expect([list.names, list.isNoMoreData, list.total]).toEqual([['a', 'b'], false, 3]);

  // A failed page rejects for its caller but leaves the rows alone, and the page isn't counted as
  // read: the next try asks for page 2 again.
  const failed = list.loadMore();
  expect(list.isLoadingMore).toBe(true);
  list.requests[1].fail(new Error('offline'));
  await expect(failed).rejects.toThrow('offline');
  expect([list.names, list.isLoadingMore]).toEqual([['a', 'b'], false]);

  const second = list.loadMore();
  // While a page is under way a second call sends nothing and resolves to the skip mark at once.
  expect(await list.loadMore()).toBe(LIST_READ_SKIPPED);
  expect(list.requests[2].params.pageNo).toBe(2);
  list.requests[2].answer(rows('c'), 3);
  await second;
  expect([list.names, list.isNoMoreData]).toEqual([['a', 'b', 'c'], true]);

  // Rows are kept under their id as a string, here '97'. Beginning again replaces what is left of
  // them rather than adding to it.
  list.rowsByKey.delete(String('a'.charCodeAt(0)));
  const again = list.load(true);
  expect(list.requests[3].params.pageNo).toBe(1);
  list.requests[3].answer(rows('d', 'e'), 9);
  await again;
  expect([list.names, list.isNoMoreData]).toEqual([['d', 'e'], false]);
});

test('the newest search wins, whatever answer comes last', async () => {
  const list = new GoodsList();
  list.search = 'a';
  const older = list.reload();
  list.search = 'ab';
  const newer = list.reload();
  list.requests[1].answer(rows('n'));
  await newer;
  list.requests[0].answer(rows('o'));
  // The older read resolves to the skip mark instead of rejecting, and its row 'o' is not shown.
  expect(isListReadSkipped(await older)).toBe(true);
  expect(list.names).toEqual(['n']);
  expect(isListReadSkipped({ data: {} }) || isListReadSkipped(undefined)).toBe(false);
});

test('whoever wants all rows while a search is under way gets all that it finds', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 9);
  await first;
  list.search = 'c';
  const search = list.reload();
  const all = list.loadAll();
  list.requests[1].answer(rows('c', 'd'), 3);
  await search;
  // `loadAll` waits for the running search before it sends its own request, so that one appears
  // only some promise steps later. Its page of 4 is two pages' worth, enough for the total of 3.
  await vi.waitFor(() => expect(list.requests).toHaveLength(3));
  expect(list.requests[2].params).toMatchObject({ pageSize: 4, jsonParam: { searchToken: 'c' } });
  list.requests[2].answer(rows('c', 'd', 'e'), 3);
  expect((await all).map(({ name }) => name)).toEqual(['c', 'd', 'e']);
});

test('after a search that failed nothing of the former one stays, and trying again brings its first page', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 9);
  await first;
  expect([list.total, list.isUnknown]).toEqual([9, false]);
  list.search = 'c';
  const failed = list.reload();
  list.requests[1].fail(new Error('offline'));
  await expect(failed).rejects.toThrow('offline');
  // The word had changed, so the rows of the former search go and the total falls to 0.
  // `isUnknown` tells this apart from a search that found nothing.
  expect([list.names, list.total, list.isUnknown, list.hasFailed]).toEqual([[], 0, true, true]);

  const again = list.loadMore();
  expect(list.requests[2].params.pageNo).toBe(1);
  list.requests[2].answer(rows('c', 'd'), 9);
  await again;
  expect([list.names, list.isUnknown]).toEqual([['c', 'd'], false]);
});

test('rows that stay on show after a lost reload are read again with the network', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a'), 1);
  await first;
  const lost = list.reload();
  list.requests[1].fail(new Error('offline'));
  await expect(lost).rejects.toThrow('offline');
  // Here the search was the same one, so its rows are still right and stay on show next to the
  // failure.
  expect([list.names, list.hasFailed]).toEqual([['a'], true]);

  const back = loadAgain();
  list.requests[2].answer(rows('n', 'a'), 2);
  await back;
  expect([list.names, list.hasFailed]).toEqual([['n', 'a'], false]);
  // Once the read has succeeded nothing is left to catch up on, and no fourth request is sent.
  await loadAgain();
  expect(list.requests).toHaveLength(3);
});

test('only a search goes by what is being typed: a list catches up, follows events and reads on by its own words', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 5);
  await first;
  const lost = list.reload();
  list.requests[1].fail(new Error('offline'));
  await expect(lost).rejects.toThrow('offline');
  list.search = 'x';
  // These three go on with the list on show, so each must send the empty word it was loaded with,
  // not the 'x' typed since, and none may count as reloading. Only the `reload` after them takes
  // up 'x'.
  const reads = [loadAgain, () => list.reloadShown(), () => list.loadMore()];
  for (const [index, read] of reads.entries()) {
    const news = read();
    const { params, answer } = list.requests[2 + index];
    expect([params.jsonParam.searchToken, list.isReloading]).toEqual(['', false]);
    answer(index < 2 ? rows('a', 'n') : rows('c', 'd'), 5);
    await news;
  }
  expect(list.names.join('')).toBe('ancd');
  const search = list.reload();
  expect(list.requests[5].params).toMatchObject({ pageSize: 2, jsonParam: { searchToken: 'x' } });
  list.requests[5].answer(rows('x'), 1);
  await search;
  expect(list.names).toEqual(['x']);
});

test.each(['searchToken', 'searchKey', 'styleName'])(
  'whoever scrolls on while he types gets no rows of another search, also where it is sent as %s',
  async (field) => {
    const list = new GoodsList();
    const jsonParam = { searchToken: '' };
    // The field stands beside `jsonParam`, and only when something is typed, since spreading an
    // empty string adds nothing. The next page must therefore leave out a field that the first
    // read didn't have.
    list.formData = () => ({ jsonParam, ...(list.search && { [field]: list.search }) });
    const first = list.reload();
    list.requests[0].answer(rows('a', 'b'), 3);
    await first;
    list.search = 'x';
    const next = list.loadMore();
    expect(list.requests[1].params[field]).toBeUndefined();
    list.requests[1].answer(rows('c'), 3);
    await next;
    expect(list.names).toEqual(['a', 'b', 'c']);
  },
);

test.each([
  ['whose page was left', (_list: GoodsList, leave: () => void) => leave()],
  [
    'of somebody who has logged out',
    () => Object.assign(stores, { userStore: { user: { userId: 2 } } }),
  ],
])('a list %s asks for nothing more', async (_which, end) => {
  // The end comes while the reload is still under way, so its failure arrives at a list that is no
  // longer in use and must not be kept for later.
  const list = new GoodsList();
  const leave = list.pageOpened();
  const first = list.reload();
  list.requests[0].answer(rows('a'), 1);
  await first;
  const lost = list.reload();
  end(list, leave);
  list.requests[1].fail(new Error('offline'));
  await expect(lost).rejects.toThrow('offline');
  const later = loadAgain();
  expect(list.requests).toHaveLength(2);
  await later;
});

test('who comes back to a tab finds read what got lost while he left it', async () => {
  const list = new GoodsList();
  const leave = list.pageOpened();
  const first = list.reload();
  list.requests[0].answer(rows('a'), 1);
  await first;
  const lost = list.reload();
  leave();
  list.requests[1].fail(new Error('offline'));
  await expect(lost).rejects.toThrow('offline');
  await loadAgain();
  // Opening the page again sends the third request by itself. It hands back the function for
  // leaving, not a promise of the read, so the rows are polled for.
  list.pageOpened();
  expect(list.requests).toHaveLength(3);
  list.requests[2].answer(rows('n'), 1);
  await expect.poll(() => list.names).toEqual(['n']);
});

test('who scrolls while others add and remove rows misses none and sees none twice', async () => {
  const letters = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'];
  const list = new GoodsList();
  // Answers the newest request and then whatever further ones the store sends because of it. The
  // wait lets the store's promises run before the loop looks for another request. Page 2 of size 2
  // gets the letters at places 2 and 3.
  async function load(load: Promise<unknown>) {
    for (let sent = list.requests.length - 1; sent < list.requests.length; sent += 1) {
      const { params, answer } = list.requests[sent];
      const end = params.pageNo * params.pageSize;
      answer(rows(...letters.slice(end - params.pageSize, end)), letters.length);
      await new Promise((resolve) => setImmediate(resolve));
    }
    await load;
  }
  await load(list.reload());
  await load(list.loadMore());
  // With a, b and c gone, page 3 would hold only 'h', and e, f and g would be passed over without
  // a word. The store has to notice and read further.
  letters.splice(0, 3);
  await load(list.loadMore());
  expect(list.names).toEqual(['d', 'e', 'f', 'g', 'h']);
  expect(list.isNoMoreData).toBe(true);
  letters.unshift('x', 'y', 'z');
  await load(list.load(true));
  // After x and y the next page would now be y and z: one row twice, and 'w' missing.
  letters.unshift('w');
  await load(list.loadMore());
  expect([list.names, list.isNoMoreData]).toEqual([['w', 'x', 'y', 'z'], false]);
  while (!list.isNoMoreData) await load(list.loadMore());
  expect(list.names).toEqual(letters);
});

test('what changed among the rows on show is read again without losing one’s place', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 5);
  await first;
  const second = list.loadMore();
  list.requests[1].answer(rows('c', 'd'), 5);
  await second;
  // Both pages are read as one page of 4, which drops 'd' and brings 'e'. Paging then goes on as
  // if they had been read singly, with page 3 of size 2.
  const again = list.reloadShown();
  expect(list.requests[2].params).toMatchObject({ pageNo: 1, pageSize: 4 });
  list.requests[2].answer(rows('a', 'b', 'c', 'e'), 5);
  await again;
  const last = list.loadMore();
  expect(list.requests[3].params).toMatchObject({ pageNo: 3, pageSize: 2 });
  list.requests[3].answer(rows('f'), 5);
  await last;
  expect([list.names.join(''), list.isNoMoreData]).toEqual(['abcef', true]);
});

test('after a change in a row whoever has scrolled on keeps his place; another search begins at the top', async () => {
  const list = new GoodsList();
  const letters = ['a', 'b', 'c', 'd', 'e', 'f', 'g'];
  async function load(load: Promise<unknown>) {
    const { params, answer } = list.requests[list.requests.length - 1];
    const end = params.pageNo * params.pageSize;
    answer(rows(...letters.slice(end - params.pageSize, end)), letters.length);
    await load;
  }
  await load(list.reload());
  await load(list.loadMore());
  await load(list.loadMore());
  // Six rows are on show when 'b' goes. The same search reads as many again, which brings 'g' up
  // into the last place.
  letters.splice(1, 1);
  await load(list.reload());
  expect([list.names.join(''), list.isReloading]).toEqual(['acdefg', false]);

  // The letters answered are the same for each word; what matters is that only the first two are
  // shown.
  list.search = 'x';
  const search = list.reload();
  expect(list.isReloading).toBe(true);
  await load(search);
  expect(list.names.join('')).toBe('ac');
});

test('nobody sees the rows on show being read again, and the next page isn’t lost by it', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 5);
  await first;
  const next = list.loadMore();
  // Two rows on show and two being loaded make the page of 4. The request for the next page is
  // never answered, yet `next` settles once the larger read is done.
  const again = list.reloadShown();
  expect([list.isReloading, list.isLoadingMore]).toEqual([false, true]);
  expect(list.requests[2].params).toMatchObject({ pageNo: 1, pageSize: 4 });
  // Called during that read, it isn't skipped but waits and then asks for the page after it.
  const last = list.loadMore();
  list.requests[2].answer(rows('z', 'a', 'b', 'c'), 5);
  await Promise.all([next, again]);
  await vi.waitFor(() => expect(list.requests).toHaveLength(4));
  list.requests[3].answer(rows('d'), 5);
  await last;
  expect([list.names.join(''), list.isLoadingMore]).toEqual(['zabcd', false]);
});

test('whoever has scrolled on keeps his place also when reading the rows on show again has failed', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 5);
  await first;
  const second = list.loadMore();
  list.requests[1].answer(rows('c', 'd'), 5);
  await second;
  const lost = list.reloadShown();
  list.requests[2].fail(new Error('offline'));
  await expect(lost).rejects.toThrow('offline');
  const again = list.loadMore();
  // The answer is cut to the page size asked for, so 'zabc' comes out only if the store reads all
  // four places again; a page of two would lose the user's place.
  list.requests[3].answer(rows('z', 'a', 'b', 'c').slice(0, list.requests[3].params.pageSize), 6);
  await again;
  expect(list.names.join('')).toBe('zabc');
});

test('rows without a key stay apart', async () => {
  const list = new GoodsList();
  const load = list.reload();
  // Without an id these two would fall together if the missing key were used as one.
  list.requests[0].answer([{ name: 'x' }, { name: 'y' }]);
  await load;
  expect(list.names).toEqual(['x', 'y']);
});

test('a new owner drops the read of the former one, and only the owner releases', async () => {
  const list = new GoodsList();
  const release = adoptListReadInstance(list, 'left pane');
  const read = list.reload();
  // Adopting again under the same name is no change of owner, so the running read is kept.
  adoptListReadInstance(list, 'left pane');
  list.requests[0].answer(rows('a'));
  await read;
  expect(list.names).toEqual(['a']);

  const dropped = list.reload();
  // Another name ends the running read at once, though its request never gets an answer.
  const releaseRight = adoptListReadInstance(list, 'right pane');
  expect(await dropped).toBe(LIST_READ_SKIPPED);

  const kept = list.reload();
  // The left pane no longer owns the list, so its release must not touch the right pane's read.
  release();
  list.requests[2].answer(rows('b'));
  await kept;
  expect(list.names).toEqual(['b']);

  const released = list.reload();
  releaseRight();
  // Releasing twice does no more than releasing once; the rows stay and only the read is dropped.
  releaseRight();
  expect(await released).toBe(LIST_READ_SKIPPED);
  expect([list.names, list.isLoadingMore]).toEqual([['b'], false]);
});

test('subclasses may replace the rows shown and the end of the list', async () => {
  class Sections extends GoodsList {
    ended = false;
    /**
     * Getter and setter are replaced together, since a getter alone would hide the inherited
     * setter and the store could no longer write the end.
     */
    override get isNoMoreData() {
      return this.ended;
    }
    override set isNoMoreData(value: boolean) {
      this.ended = value;
    }
    // biome-ignore lint/suspicious/noExplicitAny: sections in place of rows
    override get dataSource(): any[] {
      return [{ title: 'all', data: super.dataSource }];
    }
  }
  const list = new Sections();
  const load = list.reload();
  list.requests[0].answer(rows('a'));
  await load;
  // One row on a page of two, with no total given, is the end, and the store must write it through
  // the setter for `ended` to change.
  expect(list.ended).toBe(true);
  expect(list.dataSource).toEqual([{ title: 'all', data: rows('a') }]);
});
