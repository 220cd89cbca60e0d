// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { observer } from 'mobx-react-lite';
import { afterEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { Toast } from '../popup/Toast';
import { ListBaseStore, type ListParams } from './ListBaseStore';
import { Ticked } from './Ticked';
import { TickedBar } from './TickedBar';

afterEach(cleanup);

test('who ticks all rows hears why some stay without a tick; so does who goes on with none that could have one', () => {
  const said = vi.spyOn(Toast, 'show').mockReturnValue(undefined);
  const ticked = new Ticked<number>(
    (row) => row,
    (row) => row > 0,
  );
  const order = vi.fn();
  const whyNot = (row: number) => (row > 0 ? undefined : `no supplier for ${row}`);
  const bar = (rows: number[]) => (
    <TickedBar ticked={ticked} rows={rows} whyNot={whyNot} action="Order" onPress={order} />
  );
  const page = render(bar([-1, -2]));
  const pressAll = () => {
    said.mockClear();
    fireEvent.click(page.getByRole('checkbox', { name: t('selectAll') }));
    return [ticked.rows, said.mock.calls.flat()];
  };
  expect(pressAll()).toEqual([[], ['no supplier for -1']]);
  fireEvent.click(page.getByRole('button', { name: 'Order' }));
  expect([order.mock.calls.length, said.mock.lastCall]).toEqual([0, ['no supplier for -1']]);
  page.rerender(bar([3, -2]));
  expect(pressAll()).toEqual([[3], ['no supplier for -2']]);
  expect(pressAll()).toEqual([[], []]);
});

test('"select all" means those to which nobody has scrolled, too', async () => {
  class Numbers extends ListBaseStore<{ id: number }> {
    override pageSize = 2;
    async executeRequest({ pageNo, pageSize }: ListParams) {
      const rows = [1, 2, 3, 4, 5].map((id) => ({ id }));
      return { data: { rows: rows.slice((pageNo - 1) * pageSize, pageNo * pageSize), total: 5 } };
    }
  }
  Object.assign(stores, { commonStore: {}, userStore: {} });
  const list = new Numbers();
  await list.reload();
  const ticked = new Ticked<{ id: number }>(({ id }) => id);
  ticked.toggleAll(list.dataSource);
  const Bar = observer(() => (
    <TickedBar ticked={ticked} rows={list.dataSource} list={list} action="Go" onPress={vi.fn()} />
  ));
  const page = render(<Bar />);
  const pressAll = async () => {
    await act(async () => fireEvent.click(page.getByRole('checkbox', { name: t('selectAll') })));
    return ticked.keys;
  };
  expect(await pressAll()).toEqual(['1', '2', '3', '4', '5']);
  expect(await pressAll()).toEqual([]);
  // What an earlier search found stays beside "all that match".
  ticked.toggle({ id: 9 });
  const common = { ticked, list, rows: [], action: 'Go', onPress: vi.fn() };
  page.rerender(<TickedBar {...common} all="either" />);
  await act(async () => fireEvent.click(page.getByRole('checkbox', { name: t('allThatMatch') })));
  expect(ticked.keys).toEqual(['9', '1', '2', '3', '4', '5']);
  // Those that are among them anyway make no list of it.
  ticked.clear();
  ticked.toggle({ id: 1 });
  await act(async () => fireEvent.click(page.getByRole('checkbox', { name: t('allThatMatch') })));
  expect(ticked.isAllMatching).toBe(true);
});
