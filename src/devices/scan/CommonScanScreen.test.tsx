// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AppAlert } from '../../components/popup/AppAlert';
import { ScanAdaptor } from '../../components/scan/ScanAdaptor';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { SmartScannerSvc } from '../SmartScannerSvc';
import { CommonScanScreen } from './CommonScanScreen';

test('a code that is scanned over the camera’s settings is refused aloud', async () => {
  // Replaced so that the message can be checked without a real popup.
  const said = vi.spyOn(AppAlert, 'alert').mockImplementation(() => {});
  const codes: string[] = [];
  const adaptor = new ScanAdaptor('barcode');
  // `push` returns the new length, so this callback stores a code and always answers true.
  adaptor.setResultCb((code) => codes.push(code) > 0);
  const pages = { Home: null, CommonScanScreen, CameraScanSettingScreen: null };
  const ref = await renderPages(pages as never, { keepsBeneath: true });
  act(() => ref.navigate('CommonScanScreen', { adaptor }));
  await screen.findByLabelText(t('back'));

  // The scan page now lies beneath another one, so the scanner's code has to be refused with a
  // message.
  act(() => ref.navigate('CameraScanSettingScreen'));
  SmartScannerSvc.dispatch('6901');
  expect(said).toHaveBeenCalledWith(t('codeNotTaken'));

  act(() => ref.goBack());
  SmartScannerSvc.dispatch('6902');
  // Exactly one code: this also proves that the refused 6901 wasn't kept and delivered after the
  // return. The waiting allows for delivery that isn't immediate.
  await vi.waitFor(() => expect(codes).toEqual(['6902']));
});
