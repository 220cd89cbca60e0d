// @vitest-environment jsdom
import { act, render, screen, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { DuoMeasuredLayoutContext } from '../../components/theme/DuoMeasuredLayout';
import { measurePages } from '../../navigation/measurePages';
import type { RefreshController } from './createRefreshController';
import { DuoLegacyRefreshNotice } from './DuoLegacyRefreshNotice';

// A notice that follows one with equally long text must keep the measured height, because the
// list's content size may not be reported again when it hasn't changed.
test('the next notice has as much room as the last one, whose text was as long', async () => {
  measurePages();
  const notices = [1, 2].map((id) => ({ id, message: '无法连接服务器' }));
  let tell = () => {};
  const controller = {
    notice: () => notices.at(-1),
    subscribe(listener: () => void) {
      tell = listener;
      return () => {};
    },
  } as RefreshController;
  render(
    <DuoMeasuredLayoutContext value={{ width: 390, height: 800 }}>
      <DuoLegacyRefreshNotice controller={controller} />
    </DuoMeasuredLayoutContext>,
  );
  // The pane is 800 high, and its share of 0.4 gives the 320 expected here.
  const height = () => parseInt(screen.getByTestId('duo-legacy-refresh-notice').style.height, 10);
  await waitFor(() => expect(height()).toBe(320));
  // Taking off notice 2 brings back notice 1 with the same message, as closing the newest one
  // would.
  notices.pop();
  act(() => tell());
  expect(height()).toBe(320);
});
