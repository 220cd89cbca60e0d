import { expect, test } from 'vitest';
import { ListBaseStore, type ListParams, type ListResponse } from './ListBaseStore';
import { adoptListReadInstance, isListReadSkipped, LIST_READ_SKIPPED } from './listRead';

interface Row {
  id?: number;
  name: string;
}

interface Request {
  params: ListParams;
  answer(rows: Row[], total?: number): void;
  fail(error: Error): void;
}

class GoodsList extends ListBaseStore<Row> {
  override pageSize = 2;
  search = '';
  requests: Request[] = [];

  override formData() {
    return { ...super.formData(), jsonParam: { searchToken: this.search } };
  }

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

const rows = (...names: string[]) => names.map((name) => ({ id: name.charCodeAt(0), name }));

test('pages are added until the last one, and a reload starts again', async () => {
  const list = new GoodsList();
  const first = list.reload();
  expect(list.requests[0].params).toMatchObject({ pageNo: 1, pageSize: 2, wrapper: true });
  list.requests[0].answer(rows('a', 'b'), 3);
  await first;
  expect([list.names, list.isNoMoreData, list.total]).toEqual([['a', 'b'], false, 3]);

  const failed = list.loadMore();
  expect(list.isLoadingMore).toBe(true);
  list.requests[1].fail(new Error('offline'));
  await expect(failed).rejects.toThrow('offline');
  expect([list.names, list.isLoadingMore]).toEqual([['a', 'b'], false]);

  const second = list.loadMore();
  expect(await list.loadMore()).toBe(LIST_READ_SKIPPED);
  expect(list.requests[2].params.pageNo).toBe(2);
  list.requests[2].answer(rows('c'), 3);
  await second;
  expect([list.names, list.isNoMoreData]).toEqual([['a', 'b', 'c'], true]);

  list.datas.delete(String('a'.charCodeAt(0)));
  const again = list.reload();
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
  expect(isListReadSkipped(await older)).toBe(true);
  expect(list.names).toEqual(['n']);
  expect(isListReadSkipped({ data: {} }) || isListReadSkipped(undefined)).toBe(false);
});

test('after a search that failed, trying again brings its first page, not its second', async () => {
  const list = new GoodsList();
  const first = list.reload();
  list.requests[0].answer(rows('a', 'b'), 9);
  await first;
  list.search = 'c';
  const failed = list.reload();
  list.requests[1].fail(new Error('offline'));
  await expect(failed).rejects.toThrow('offline');
  expect(list.names).toEqual(['a', 'b']);

  const again = list.loadMore();
  expect(list.requests[2].params.pageNo).toBe(1);
  list.requests[2].answer(rows('c', 'd'), 9);
  await again;
  expect(list.names).toEqual(['c', 'd']);
});

test('rows without a key stay apart', async () => {
  const list = new GoodsList();
  const load = list.reload();
  list.requests[0].answer([{ name: 'x' }, { name: 'y' }]);
  await load;
  expect(list.names).toEqual(['x', 'y']);
});

test('a new owner drops the read of the former one, and only the owner releases', async () => {
  const list = new GoodsList();
  const release = adoptListReadInstance(list, 'left pane');
  const read = list.reload();
  adoptListReadInstance(list, 'left pane');
  list.requests[0].answer(rows('a'));
  await read;
  expect(list.names).toEqual(['a']);

  const dropped = list.reload();
  const releaseRight = adoptListReadInstance(list, 'right pane');
  expect(await dropped).toBe(LIST_READ_SKIPPED);

  const kept = list.reload();
  release();
  list.requests[2].answer(rows('b'));
  await kept;
  expect(list.names).toEqual(['b']);

  const released = list.reload();
  releaseRight();
  releaseRight();
  expect(await released).toBe(LIST_READ_SKIPPED);
  expect([list.names, list.isLoadingMore]).toEqual([['b'], false]);
});

test('subclasses may replace the rows shown and the end of the list', async () => {
  class Sections extends GoodsList {
    ended = false;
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
  expect(list.ended).toBe(true);
  expect(list.dataSource).toEqual([{ title: 'all', data: rows('a') }]);
});
