// @vitest-environment jsdom
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { t } from '../../core/texts/i18n';
import { measurePages } from '../../navigation/measurePages';
import { renderPages } from '../../navigation/renderPages';
import { ConnectType } from '../PrintTemplate';
import { PrintTemplateEditScreen } from './PrintTemplateEditScreen';

beforeAll(async () => {
  measurePages();
  await openTestShop();
});

test('a tap that ends the code of a printer leaves its type as it is found, and the next one offers others', async () => {
  const offer = vi.spyOn(ActionSheet, 'showActionSheetWithOptions').mockReturnValue(undefined);
  const pages = await renderPages({ List: null, PrintTemplateEditScreen });
  const connectTypeId = ConnectType.cloudBox;
  act(() => pages.current?.navigate('PrintTemplateEditScreen', { connectTypeId }));
  const code = await screen.findByPlaceholderText(t('pleaseSetCloudBoxCode'));
  act(() => code.focus());
  fireEvent.change(code, { target: { value: 'QL30001' } });
  const row = screen.getByText(t('selPrinterType'));
  act(() => code.blur());
  fireEvent.click(row);
  await screen.findByText('云标签机');
  expect(offer).not.toHaveBeenCalled();
  fireEvent.click(row);
  await waitFor(() => expect(offer).toHaveBeenCalledOnce());
});
