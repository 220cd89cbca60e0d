// @vitest-environment jsdom
import { render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { resizing } from '../../navigation/resizing';
import { TabBar } from './TabBar';

test('the mark follows its tab when the one before gets wider or leaves', async () => {
  const resize = resizing();
  const items = [
    { key: 'goods', title: 'Artículos' },
    { key: 'customers', title: 'Clientes y proveedores' },
  ];
  const { rerender } = render(<TabBar items={items} activeKey="customers" jumpTo={vi.fn()} />);
  const list = screen.getByRole('tablist');
  const bar = list.parentElement as HTMLElement;
  const [goods, customers] = screen.getAllByRole('tab');
  vi.spyOn(bar, 'offsetWidth', 'get').mockReturnValue(390);
  vi.spyOn(goods, 'offsetWidth', 'get').mockReturnValue(60);
  vi.spyOn(customers, 'offsetWidth', 'get').mockReturnValue(176);
  const left = vi.spyOn(customers, 'offsetLeft', 'get').mockReturnValue(60);
  resize(bar, goods, customers);
  const markedAt = (x: number) =>
    waitFor(() => {
      const mark = list.firstElementChild?.lastElementChild as HTMLElement;
      expect(mark.style.transform).toBe(`translateX(${x}px)`);
    });
  await markedAt(134);
  left.mockReturnValue(195);
  resize(goods);
  await markedAt(269);
  left.mockReturnValue(0);
  rerender(<TabBar items={items.slice(1)} activeKey="customers" jumpTo={vi.fn()} />);
  await markedAt(74);
});
