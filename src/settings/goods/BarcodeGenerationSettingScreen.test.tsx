// @vitest-environment jsdom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop, setParameters } from '../../bill/testShop';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import { ruleSetApi } from '../ruleSetApi';
import { BarcodeGenerationSettingScreen } from './BarcodeGenerationSettingScreen';
import { BarcodeMode } from './BarcodeMode';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardToolbar: () => null };
});

beforeAll(() => openTestShop());
afterEach(cleanup);

test.each([
  [
    'with a part that only a newer version knows',
    { items: [{ kind: 'STYLE' }, { kind: 'CLASS' }] },
  ],
  ['in a form that only a newer version knows', { parts: 'STYLE' }],
])('a rule %s is left as it is', async (_what, rule) => {
  await setParameters({ rofa_barcode_mode: BarcodeMode.rule });
  vi.spyOn(ruleSetApi, 'fetchBarCodeRule').mockResolvedValue({ data: { rule } } as never);
  const ref = await renderPages({ Home: null, BarcodeGenerationSettingScreen } as never);
  act(() => ref.navigate('BarcodeGenerationSettingScreen'));
  expect(await screen.findByText(t('ruleNotKnownHere'))).toBeTruthy();
  expect(Boolean(screen.queryByText(`${t('codeOfStyle')} + CLASS`))).toBe('items' in rule);
  expect(screen.queryByText(t('save'))).toBeNull();
});
