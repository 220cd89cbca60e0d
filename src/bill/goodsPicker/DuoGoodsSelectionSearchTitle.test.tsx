// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { terminalScanner } from '../../platform/terminalScanner';
import { testKey } from '../../platform/testKey';
import { DuoGoodsSelectionSearchTitle } from './DuoGoodsSelectionSearchTitle';

vi.mock('../../duo/useDuoDisplay', () => ({ useDuoDisplay: () => ({ isInner: true }) }));

stores.commonStore = new CommonStore();
afterEach(cleanup);

const Picker = () => <DuoGoodsSelectionSearchTitle historyKey="goods" onTextChange={() => {}} />;

test('beside its bill the search takes nothing that is scanned for it', async () => {
  const pages = await renderPages({ Picker });
  expect(document.activeElement).not.toBe(screen.getByRole('textbox'));
  // Who wants to choose goods while they stand there goes on to type.
  act(() => pages.navigate('Picker', { billType: 'sale' }));
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});

test('on a page of its own the search can be typed in at once', async () => {
  const pages = await renderPages({ Bill: null, Picker });
  act(() => pages.navigate('Picker'));
  expect(document.activeElement).toBe(await screen.findByRole('textbox'));
});

test('what is scanned into the search on a page of its own is for the bill below', async () => {
  const codes: string[] = [];
  const stop = terminalScanner.subscribe((code) => codes.push(code));
  const pages = await renderPages({ Bill: null, Picker });
  act(() => pages.navigate('Picker'));
  const search = await screen.findByRole('textbox');
  for (const key of [...'6901', 'Enter']) search.dispatchEvent(testKey(key));
  stop();
  expect(codes).toEqual(['6901']);
});
