// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { measurePages } from '../../navigation/measurePages';
import { RankingTable } from './RankingTable';
import { SortItem } from './SortItem';

beforeAll(measurePages);
afterEach(cleanup);

test.each([
  ['none', 'desc'],
  ['desc', 'asc'],
  ['asc', 'desc'],
] as const)('a column sorted "%s" asks for "%s"', (sort, sortOrder) => {
  const onSortChange = vi.fn();
  render(<SortItem title="销售额" sortKey="money" sort={sort} onSortChange={onSortChange} />);
  fireEvent.click(screen.getByText('销售额'));
  expect(onSortChange).toHaveBeenCalledExactlyOnceWith({ sortField: 'money', sortOrder });
});

test('a long table draws few rows, the first three with a badge', () => {
  const rows = Array.from({ length: 5000 }, (_, n) => ({ id: `A${n}`, sold: 5000 - n }));
  const onSortChange = vi.fn();
  render(
    <RankingTable
      rows={rows}
      rowKey={({ id }) => id}
      subject={{ key: 'id', title: '货品', cell: ({ id }) => id }}
      columns={[{ key: 'sold', title: '销量', isSortable: true, cell: ({ sold }) => sold }]}
      sort={{ sortField: 'sold', sortOrder: 'desc' }}
      onSortChange={onSortChange}
    />,
  );
  expect(screen.getAllByText(/^A\d+$/).length).toBeLessThan(50);
  expect([1, 2, 3].map((rank) => screen.getAllByLabelText(String(rank)).length)).toEqual([1, 1, 1]);
  expect(screen.queryByText('4')).not.toBeNull();
  fireEvent.click(screen.getByText('销量'));
  expect(onSortChange).toHaveBeenCalledWith({ sortField: 'sold', sortOrder: 'asc' });
});

test('nobody gets a cup for the least', () => {
  const column = { key: 'sold', title: '销量', cell: () => 0 };
  const sort = { sortField: 'sold', sortOrder: 'asc' } as const;
  const table = { rows: ['A1'], rowKey: String, subject: column, columns: [column], sort };
  render(<RankingTable {...table} />);
  expect(screen.queryByText('1')).not.toBeNull();
});

test('a column by which somebody sorts from elsewhere comes into sight', async () => {
  const sortedBy = (sortField: string) => (
    <RankingTable
      rows={[{ id: 'A1' }]}
      rowKey={({ id }) => id}
      subject={{ key: 'id', title: '营业员', cell: ({ id }) => id }}
      columns={['a', 'b', 'c', 'd', 'e'].map((key) => ({ key, title: key, cell: () => 1 }))}
      sort={{ sortField, sortOrder: 'desc' }}
    />
  );
  const { container, rerender } = render(sortedBy('a'));
  const movedBy = () =>
    Math.max(...Array.from(container.querySelectorAll('*'), ({ scrollLeft }) => scrollLeft));
  // Its size is told a moment later.
  await waitFor(() => {
    rerender(sortedBy('b'));
    expect(movedBy()).toBe(0);
    rerender(sortedBy('e'));
    expect(movedBy()).toBeGreaterThan(0);
  });
});
