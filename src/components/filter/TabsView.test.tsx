// @vitest-environment jsdom
import { render, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { resizing } from '../../navigation/resizing';
import { TabsView } from './TabsView';

test('the tab that is shown stays in the middle when the window gets narrower, or another tab wider', async () => {
  const resize = resizing();
  const items = ['启用', '停用'].map((title) => ({ key: title, item: { title } }));
  render(<TabsView items={items} activeItemIndex={1} />);
  const tabs = screen.getByRole('tablist');
  const bar = tabs.parentElement as HTMLElement;
  const tab = screen.getByRole('tab', { selected: true });
  vi.spyOn(tab, 'offsetWidth', 'get').mockReturnValue(80);
  const width = vi.spyOn(bar, 'offsetWidth', 'get').mockReturnValue(800);
  const left = vi.spyOn(tab, 'offsetLeft', 'get').mockReturnValue(500);
  resize(bar, tab);
  await waitFor(() => expect(tabs.scrollLeft).toBe(140));
  width.mockReturnValue(390);
  left.mockReturnValue(300);
  resize(bar);
  await waitFor(() => expect(tabs.scrollLeft).toBe(145));
  const before = screen.getByRole('tab', { selected: false });
  vi.spyOn(before, 'offsetWidth', 'get').mockReturnValue(100);
  left.mockReturnValue(320);
  resize(before);
  await waitFor(() => expect(tabs.scrollLeft).toBe(165));
});
