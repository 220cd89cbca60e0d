// @vitest-environment jsdom
import { act, render } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { measurePages } from '../../navigation/measurePages';
import { Banner } from './Banner';
import '../../platform/measuring';

test('a banner goes on turning after a page has covered it, where nothing can be scrolled', async () => {
  measurePages();
  vi.useFakeTimers();
  render(<Banner data={['春装', '夏装']} renderItem={(name) => <Text>{name}</Text>} />);
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  await pass(0);
  const row = document.querySelector('[class*=overflowX]') as HTMLElement;
  await pass(3000);
  expect(row.scrollLeft).toBe(390);
  row.scrollLeft = 0;
  await pass(3000);
  expect(row.scrollLeft).toBe(390);
});
