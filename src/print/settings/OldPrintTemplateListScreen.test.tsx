// @vitest-environment jsdom
import { cleanup, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OldPrintTemplateListScreen } from './OldPrintTemplateListScreen';

beforeAll(() => openTestShop());
afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test.each([
  ['who prints with his device chooses templates for goods codes', '0', 1],
  ['who prints with the shop’s printers doesn’t: they go by others', '1', 0],
])('%s', (_who, print_userPrintMode, times) => {
  const { commonStore } = stores;
  Object.assign(commonStore, {
    makesGoodsCodeTemplates: true,
    userParams: { print_userPrintMode },
  });
  const navigation = { addListener: () => () => {} };
  const props = { navigation, route: { key: 'list', name: 'list', params: {} } };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OldPrintTemplateListScreen {...(props as unknown as ScreenProps)} />
    </SafeAreaProvider>,
  );
  expect(screen.getAllByText(t('labelTemplates'))).toHaveLength(1);
  expect(screen.queryAllByText(t('goodsCodeLabels'))).toHaveLength(times);
});
