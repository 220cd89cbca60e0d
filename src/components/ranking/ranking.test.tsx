// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { RankingTable } from './RankingTable';
import { SortItem } from './SortItem';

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
