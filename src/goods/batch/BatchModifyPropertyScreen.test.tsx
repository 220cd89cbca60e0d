// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { BatchModifyPropertyScreen } from './BatchModifyPropertyScreen';

// Vitest moves this call above the imports, so the factory has to import ScrollView itself.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

// One goods is named by its code, several by the first code and their number, and none by the 301
// that the list found.
test.each([
  [['K1001'], 'K1001'],
  [['K1001', 'K1008'], 'K1001等2款货品'],
  [[], '筛选出的全部301款货品'],
])('whose property changes: %s', async (codes, text) => {
  const pages = await renderPages({ List: null, BatchModifyPropertyScreen });
  const spus = codes.map((code, id) => ({ id, code }));
  // No `store` is passed, as the page uses it only when saving.
  act(() => pages.navigate('BatchModifyPropertyScreen', { spus, allNum: 301, queryParams: {} }));
  expect(await screen.findByText(text)).toBeTruthy();
});
