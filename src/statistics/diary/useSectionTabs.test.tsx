// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useSectionTabs } from './useSectionTabs';

test('a press scrolls to where its section lies now, though only the one above has changed', () => {
  const { result } = renderHook(() => useSectionTabs({ keys: ['customer'], highlight: vi.fn() }));
  const { scrollView, header, content, section, press } = result.current;
  const scrollTo = vi.fn();
  const view = (size: object) => size as never;
  scrollView.current = view({ scrollTo });
  header.current = view({ offsetHeight: 130 });
  content.current = view({ offsetTop: 300 });
  const customer = { offsetTop: 900 };
  section('customer')(view(customer));
  press('customer');
  customer.offsetTop = 650;
  press('customer');
  expect(scrollTo.mock.calls.map(([{ y }]) => y)).toEqual([1070, 820]);
});
