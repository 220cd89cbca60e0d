// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { VxNavTabBar } from './VxNavTabBar';

test('a page that begins with its last tab shows the title of that one', () => {
  vi.spyOn(HTMLElement.prototype, 'offsetLeft', 'get').mockReturnValue(300);
  const tabs = ['Карточка товара', 'Показатели'].map((title) => ({ key: title, title }));
  render(
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <VxNavTabBar tabs={tabs} activeIndex={1} onSelect={vi.fn()} />
    </SafeAreaProvider>,
  );
  expect(screen.getByRole('tablist').scrollLeft).toBe(256);
});
