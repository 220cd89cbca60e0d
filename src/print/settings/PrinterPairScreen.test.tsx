// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { dealPrintError } from '../dealPrintError';
import { PrinterPairScreen } from './PrinterPairScreen';
import { PrinterPairStore } from './PrinterPairStore';

vi.mock('../dealPrintError', () => ({ dealPrintError: vi.fn(async () => undefined) }));

afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test.each([
  ['who still waits for printers hears', true, 1],
  ['who has left isn’t told', false, 0],
])('%s that the search failed', async (_who, isFocused, times) => {
  vi.mocked(dealPrintError).mockClear();
  const search = vi.spyOn(PrinterPairStore.prototype, 'search').mockRejectedValue(new Error('off'));
  const navigation = { isFocused: () => isFocused, addListener: () => () => {} };
  const props = { navigation, route: { key: 'pair', name: 'PrinterPairScreen', params: {} } };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PrinterPairScreen {...(props as unknown as ScreenProps<never>)} />
    </SafeAreaProvider>,
  );
  await screen.findByText(t('printerPairTip'));
  await search.mock.results[0].value.catch(() => undefined);
  await new Promise((resolve) => setTimeout(resolve));
  expect(dealPrintError).toHaveBeenCalledTimes(times);
});
