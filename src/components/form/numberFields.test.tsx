// @vitest-environment jsdom
import { act, cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { OperationSounds } from '../../devices/OperationSounds';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { OverlayHost } from '../../platform/overlay';
import { Alert } from '../popup/Alert';
import { PopupHost } from '../popup/PopupHost';
import { PromptInputDialog } from '../popup/PromptInputDialog';
import { Toast } from '../popup/Toast';
import { AmountField } from './AmountField';
import { FormEditorCell } from './FormEditorCell';
import { NumberField } from './NumberField';

stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;

const ignore = () => undefined;
const numeric = { keyboardType: 'numeric', defaultText: '100', defaultInputValue: '100' } as const;
const prompt = { title: '', onConfirm: ignore, ...numeric };

async function open(field: ReactElement | (() => unknown)) {
  render(
    <SafeAreaProvider>
      <OverlayHost />
      {typeof field === 'function' ? null : field}
    </SafeAreaProvider>,
  );
  if (typeof field === 'function') await act(async () => void field());
  const input = screen.getByRole<HTMLInputElement>('textbox');
  act(() => input.focus());
  return input;
}

afterEach(async () => {
  await PopupHost.hide();
  cleanup();
  vi.restoreAllMocks();
});

test.each<[string, ReactElement | (() => unknown)]>([
  ['a row of a form', <FormEditorCell key="1" type="num" title="折扣" value={100} />],
  ['a number', <NumberField key="2" title="折扣" value={100} onChange={ignore} />],
  ['an amount', <AmountField key="3" title="金额" value={100} onChange={ignore} />],
  ['a prompt', () => PromptInputDialog.show(prompt)],
  ['an alert', () => Alert.alertInput(numeric)],
])(
  'typing replaces the old value of %s, and a code that is scanned there leaves it',
  async (_what, field) => {
    const say = vi.spyOn(Toast, 'show').mockImplementation(ignore as never);
    vi.spyOn(OperationSounds, 'playFailureSound').mockResolvedValue();
    SmartScannerSvc.addPdaReceiver();
    const input = await open(field);
    const now = performance.now();
    expect([input.selectionStart, input.selectionEnd]).toEqual([0, 3]);

    let typed = '';
    for (const key of [...'6901234567892', 'Enter']) {
      const press = createEvent.keyDown(input, { key });
      // As fast as a scanner, however busy this machine is.
      Object.defineProperty(press, 'timeStamp', { value: now });
      if (!fireEvent(input, press) || key === 'Enter') continue;
      typed += key;
      fireEvent.change(input, { target: { value: typed } });
    }
    expect(input.value).toBe('100');
    expect(say).toHaveBeenCalledOnce();
  },
);
