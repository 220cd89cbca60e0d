// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { t, updateLanguage } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { askDiscount } from '../popup/askDiscount';
import { PopupHost } from '../popup/PopupHost';
import { ConfirmButton } from './ConfirmButton';
import { DiscountCell } from './DiscountCell';
import { DiscountField } from './DiscountField';

stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;

const taken: string[] = [];
const take = (paid: number | string) => void taken.push(String(paid));
const question = { title: '', paid: 100, findFault: () => undefined, onConfirm: take };

afterEach(async () => {
  await PopupHost.hide();
  cleanup();
  taken.length = 0;
  await updateLanguage('zh-Hans-CN');
});

const KINDS: [string, ReactElement | (() => void)][] = [
  ['row of a form', <DiscountCell key="1" title="" value={100} onValueChange={take} />],
  ['row in tenths', <DiscountCell key="2" title="" isInTenths value={100} onValueChange={take} />],
  ['field', <DiscountField key="3" title="" value={100} onChange={take} />],
  ['question', () => askDiscount(question)],
  ['question in tenths', () => askDiscount({ ...question, isInTenths: true })],
];

const LANGUAGES: [string, string, string][] = [
  ['en', '10', 'pays 90%'],
  ['es', '10', 'paga 90%'],
  ['ja', '90', '10%引き'],
  ['zh-Hans-CN', '90', '减10%'],
  ['zh-Hans-CN', '9', '减10%'],
];

test.each(
  KINDS.flatMap(([kind, field]) =>
    LANGUAGES.map((language) => [kind, field, ...language] as const),
  ),
)(
  'a discount in a %s: %j in %s is %s, beside which stands %s',
  async (_kind, field, language, typed, note) => {
    await updateLanguage(language);
    render(
      <SafeAreaProvider>
        <OverlayHost />
        {typeof field === 'function' ? null : field}
      </SafeAreaProvider>,
    );
    if (typeof field === 'function') act(field);
    const input = screen.getByRole('textbox');
    act(() => input.focus());
    fireEvent.change(input, { target: { value: typed } });
    expect(screen.getByText(note, { exact: false })).toBeTruthy();
    if (typeof field === 'function') fireEvent.click(screen.getByText(t('confirm')));
    else act(() => input.blur());
    await vi.waitFor(() => expect(taken).toEqual(['90']));
  },
);

test.each([DiscountCell, DiscountField])(
  'a Chinese 8 is 80 percent, and reads so when typing ends, also where that stood there: %o',
  async (Field) => {
    const change = vi.fn();
    render(<Field title="" value={80} {...{ onValueChange: change, onChange: change }} />);
    const input = screen.getByRole<HTMLInputElement>('textbox');
    act(() => input.focus());
    fireEvent.change(input, { target: { value: '8' } });
    expect(screen.getByText('折（减20%）')).toBeTruthy();
    act(() => input.blur());
    await vi.waitFor(() => expect(change.mock.calls.map(String)).toEqual(['80']));
    await vi.waitFor(() => expect(input.value).toBe('80'));
  },
);

test.each([false, true])('8 percent stay 8 for who only confirms them', async (isInTenths) => {
  render(<OverlayHost />);
  act(() => askDiscount({ ...question, paid: 8, isInTenths }));
  fireEvent.click(screen.getByText(t('confirm')));
  await vi.waitFor(() => expect(taken).toEqual(['8']));
});

test('a tap on the words behind a discount opens its field', async () => {
  await updateLanguage('en');
  render(<DiscountCell title="" value={90} onValueChange={take} />);
  fireEvent.click(screen.getByText(/pays 90%/));
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});

test.each(KINDS)('more than the whole price never comes off in a %s', async (_kind, field) => {
  await updateLanguage('en');
  render(
    <SafeAreaProvider>
      <OverlayHost />
      {typeof field === 'function' ? null : field}
    </SafeAreaProvider>,
  );
  if (typeof field === 'function') act(field);
  const input = screen.getByRole('textbox');
  act(() => input.focus());
  for (const value of ['15', '150']) fireEvent.change(input, { target: { value } });
  if (typeof field === 'function') fireEvent.click(screen.getByText(t('confirm')));
  else act(() => input.blur());
  expect(await screen.findAllByText('At most 100% off')).toBeTruthy();
  expect([taken, screen.queryByText(/150% off|pays 85%/)]).toEqual([[], null]);
});

test.each([
  ['cancel', '90', [], 0, false],
  ['confirm', '80', ['20'], 1, false],
  ['confirm', '70', ['30'], 1, true],
] as const)(
  'more than half off is asked about, and "%s" decides for the save too',
  async (answer, typed, kept, saves, isInBrowser) => {
    await updateLanguage('en');
    const save = vi.fn();
    render(
      <SafeAreaProvider>
        <OverlayHost />
        <DiscountCell title="" value={100} onValueChange={take} />
        <ConfirmButton text="Save" onPress={save} />
      </SafeAreaProvider>,
    );
    const input = screen.getByRole<HTMLInputElement>('textbox');
    act(() => input.focus());
    fireEvent.change(input, { target: { value: typed } });
    const button = screen.getByLabelText('Save');
    // A tap leaves the focus in a phone's field. A browser takes it away first, and the question waits for the click.
    if (isInBrowser) {
      fireEvent.mouseDown(button);
      act(() => input.blur());
      expect(screen.queryByText(RegExp(`${typed}% off`))).toBeNull();
      fireEvent.mouseUp(button);
    }
    fireEvent.click(button);
    expect(await screen.findByText(RegExp(`${typed}% off`))).toBeTruthy();
    expect([taken, save.mock.calls]).toEqual([[], []]);
    fireEvent.click(screen.getByText(t(answer)));
    await vi.waitFor(() => expect(input.value).toBe(saves ? typed : '0'));
    await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(saves));
    expect(taken).toEqual(kept);
  },
);
