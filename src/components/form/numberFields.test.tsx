// @vitest-environment jsdom
import { act, cleanup, createEvent, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { NumberKeyboard } from '../../bill/paying/sheet/NumberKeyboard';
import { PadField } from '../../bill/paying/sheet/PadField';
import { stores } from '../../core/stores';
import { t, updateLanguage } from '../../core/texts/i18n';
import { OperationSounds } from '../../devices/OperationSounds';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { OverlayHost } from '../../platform/overlay';
import { Alert } from '../popup/Alert';
import { AppAlert } from '../popup/AppAlert';
import { PopupHost } from '../popup/PopupHost';
import { PromptInputDialog } from '../popup/PromptInputDialog';
import { Toast } from '../popup/Toast';
import { AmountField } from './AmountField';
import { endEditing } from './endEditing';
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
    const say = vi.spyOn(AppAlert, 'alert').mockImplementation(ignore);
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
      fireEvent.change(input, { target: { value: typed + key } });
      typed = input.value;
    }
    expect(input.value).toBe('100');
    expect(say).toHaveBeenCalledOnce();
  },
);

test('a tap beside a number selects it, one between its digits doesn’t', async () => {
  const input = await open(<AmountField title="收到" value={500} onChange={ignore} />);
  const tapAt = (place: number) => {
    input.setSelectionRange(place, place);
    fireEvent.click(input);
    return input.selectionEnd;
  };
  expect([tapAt(2), tapAt(0)]).toEqual([2, 3]);
});

test.each([
  { type: 'num', valSubfix: '%', value: 15, buttons: 0 },
  { type: undefined, valSubfix: undefined, value: '薄款', buttons: 1 },
])(
  'beside $value stand $buttons buttons while one types: a number stays where it was tapped',
  async ({ buttons, ...field }) => {
    await open(<FormEditorCell title="比例" {...field} />);
    expect(screen.queryAllByRole('button', { name: t('clear') })).toHaveLength(buttons);
  },
);

test('an amount with cents shows both of their digits', async () => {
  const input = await open(<AmountField title="金额" value={69.8} onChange={ignore} />);
  expect(input.value).toBe('69.80');
});

type Reported = (report: (amount: number | string) => void) => ReactElement;
const amount: Reported = (report) => <AmountField title="金额" value={95} onChange={report} />;
const row: Reported = (report) => (
  <FormEditorCell type="num" title="金额" value={95} onType={report} onValueChange={report} />
);

test.each<[string, string, Reported]>([
  ['an amount', '160*1.08', amount],
  ['a row of a form', '160*1.08', row],
  ['an amount', '8%', amount],
  ['a row of a form', '8 %', row],
])(
  'what is to be worked out is no number for %s (%s), nor is its beginning',
  async (_what, entry, field) => {
    const say = vi.spyOn(Toast, 'show').mockImplementation(ignore as never);
    const report = vi.fn();
    const input = await open(field(report));
    let typed = '';
    for (const key of entry) {
      typed += key;
      fireEvent.change(input, { target: { value: typed } });
    }
    expect(input.value).toBe(entry);
    await act(async () => input.blur());
    expect(say).toHaveBeenCalledWith('请输入数字');
    expect(report.mock.calls.filter(([amount]) => Number(amount) > 160)).toEqual([]);
    expect(Number(report.mock.lastCall?.[0])).toBe(95);
    expect(Number(input.value)).toBe(95);
  },
);

test('a share is typed with its sign, or without it', async () => {
  const report = vi.fn();
  const share = <FormEditorCell type="num" valSubfix="%" value={95} onValueChange={report} />;
  const input = await open(share);
  for (const value of ['8', '8%']) fireEvent.change(input, { target: { value } });
  await act(async () => input.blur());
  expect(report).toHaveBeenCalledWith('8');
});

test('a comma stands before cents where people write one, in fields and on keys, and is read as such', async () => {
  await updateLanguage('es');
  const onChange = vi.fn();
  const input = await open(<AmountField title="Importe" value={1250.5} onChange={onChange} />);
  expect(input.value).toBe('1250,50');
  for (const [typed, amount] of [
    ['12,50', 12.5],
    ['1.250', 1250],
  ] as const) {
    fireEvent.change(input, { target: { value: typed } });
    expect(onChange).toHaveBeenLastCalledWith(amount, 1250.5);
  }
  const keys = { title: '', refusals: 0, onDelete: ignore, onClear: ignore, onConfirm: ignore };
  const press = vi.fn();
  render(<NumberKeyboard {...keys} onKey={press} />);
  fireEvent.click(screen.getByText(','));
  expect(press).toHaveBeenCalledWith('.');
  await updateLanguage('zh-Hans-CN');
});

test.each([
  ['12.500', 6, '12.50', 'EUR'],
  ['1.250.000', 9, '125000', 'EUR'],
  ['39.000', 6, '3900', 'VND', 0],
  ['1,250', 5, '125'],
  ['1，250', 5, '125'],
  ['1,250', 3, '150'],
  ['1,250.50', 3, '150.50'],
  ['1,250.50', 8, '1250.5'],
  ['12,50', 5, '12,5'],
  ['12.50', 5, '12.5'],
])(
  'of %s a digit is taken away, and nothing else: behind place %i',
  async (typed, at, left, abbr = 'CNY', priceScale = 2) => {
    Object.assign(stores.commonStore, { moneyUnitData: { abbr }, priceScale });
    const onChange = vi.fn();
    const input = await open(<AmountField title="金额" value={100} onChange={onChange} />);
    for (let end = 1; end <= typed.length; end += 1) {
      fireEvent.change(input, { target: { value: typed.slice(0, end) } });
    }
    const value = typed.slice(0, at - 1) + typed.slice(at);
    await act(async () => void fireEvent.change(input, { target: { value } }));
    expect(input.value).toBe(left);
    expect(onChange.mock.lastCall?.[0]).toBe(Number(left.replace(',', '.')));
    const removed = value.length - left.length;
    expect(input.selectionStart).toBe(at - 1 - removed);
  },
);

test.each([
  ['1,2500', '12500'],
  ['1，2500', '12500'],
  ['1、2500', '12500'],
  ['1,250,5', '1,250,5'],
  ['1,250,000', '1,250,000'],
  ['1,250.50', '1,250.50'],
  ['12,50', '12,50'],
])('a digit too many behind a thousand makes no cents of it: %s', async (typed, shown) => {
  const onChange = vi.fn();
  const input = await open(<AmountField title="金额" value={100} onChange={onChange} />);
  for (const key of typed) {
    fireEvent.change(input, { target: { value: key === typed[0] ? key : input.value + key } });
  }
  expect(input.value).toBe(shown);
});

test.each(['press', 'press that takes the focus', 'Enter'])(
  'a prompt that holds only a sign or a point stays open after a %s, and says why',
  async (how) => {
    const say = vi.spyOn(Toast, 'show').mockImplementation(ignore as never);
    const onConfirm = vi.fn();
    const input = await open(() => PromptInputDialog.show({ ...prompt, onConfirm }));
    const confirm = screen.getByRole('button', { name: t('confirm') });
    async function answer() {
      if (how === 'Enter') return act(async () => void fireEvent.keyDown(input, { key: 'Enter' }));
      fireEvent.mouseDown(confirm, { buttons: 1 });
      if (how !== 'press') act(() => input.blur());
      fireEvent.mouseUp(confirm);
      await act(async () => void fireEvent.click(confirm));
    }
    for (const text of ['-', '.']) {
      act(() => input.focus());
      fireEvent.change(input, { target: { value: text } });
      await answer();
      expect(say).toHaveBeenLastCalledWith(t('pleaseInputNumber'));
      expect([onConfirm.mock.calls, input.isConnected]).toEqual([[], true]);
    }
    act(() => input.focus());
    fireEvent.change(input, { target: { value: '-5' } });
    await answer();
    expect(onConfirm).toHaveBeenCalledWith('-5');
  },
);

test('the keys of a page confirm no amount of which only the point was typed', async () => {
  const say = vi.spyOn(Toast, 'show').mockImplementation(ignore as never);
  const onConfirm = vi.fn();
  const input = await open(
    <>
      <PadField title="金额" text="100" isNew onChangeText={ignore} />
      <NumberKeyboard
        title="金额"
        refusals={0}
        onKey={ignore}
        onDelete={ignore}
        onClear={ignore}
        onConfirm={onConfirm}
      />
    </>,
  );
  const confirm = screen.getByRole('button', { name: t('confirm') });
  fireEvent.change(input, { target: { value: '.' } });
  fireEvent.click(confirm);
  expect([say.mock.calls, onConfirm.mock.calls]).toEqual([[[t('pleaseInputNumber')]], []]);
  fireEvent.change(input, { target: { value: '' } });
  fireEvent.click(confirm);
  expect(onConfirm).toHaveBeenCalledOnce();
});

type Report = (value: number | string) => void;

const fields: [string, (value: number, report: Report) => ReactElement][] = [
  [
    'a row of a form',
    (value, report) => (
      <FormEditorCell type="num" title="金额" value={value} onValueChange={report} />
    ),
  ],
  ['a number', (value, report) => <NumberField title="金额" value={value} onChange={report} />],
  ['an amount', (value, report) => <AmountField title="金额" value={value} onChange={report} />],
];

type Step = 'tap' | 'leave' | 'type' | 'set';

/** Typed is 7, and 300 is set by something else. */
test.each<[steps: Step[], reported: number[], shown: string]>([
  [['tap', 'leave'], [], '200'],
  [['tap', 'set', 'leave'], [], '300'],
  [['set', 'tap', 'leave'], [], '300'],
  [['tap', 'type', 'leave', 'set'], [7], '300'],
  [['tap', 'type', 'leave', 'set', 'tap', 'leave'], [7], '300'],
  [['tap', 'set', 'type', 'leave'], [7], '7'],
])('of a field only what was typed counts: %j', async (steps, reported, shown) => {
  for (const [what, field] of fields) {
    let value = 200;
    const told: number[] = [];
    const draw = () =>
      field(value, (typed) => {
        value = Number(typed);
        told.push(value);
      });
    const { rerender, unmount } = render(draw());
    const input = screen.getByRole<HTMLInputElement>('textbox');
    for (const step of steps) {
      // Whatever came meanwhile, the first key replaces all of it.
      if (step === 'type') {
        expect([input.selectionStart, input.selectionEnd]).toEqual([0, input.value.length]);
      }
      await act(async () => {
        if (step === 'tap') input.focus();
        if (step === 'leave') input.blur();
        if (step === 'type') fireEvent.change(input, { target: { value: '7' } });
        if (step === 'set') value = 300;
      });
      await act(async () => rerender(draw()));
    }
    expect([what, told, input.value]).toEqual([what, reported, shown]);
    unmount();
  }
});

test('a field whose amount a save took over while it ended with a point follows its value again', async () => {
  for (const [what, field] of fields) {
    const { rerender, unmount } = render(field(200, ignore));
    const input = screen.getByRole<HTMLInputElement>('textbox');
    act(() => input.focus());
    fireEvent.change(input, { target: { value: '12.' } });
    await act(async () => rerender(field(12, ignore)));
    fireEvent.change(input, { target: { value: '12.' } });
    await act(async () => void endEditing());
    await act(async () => rerender(field(300, ignore)));
    expect([what, input.value]).toEqual([what, '300']);
    unmount();
  }
});

test.each<[string, ReactElement]>([
  ['a row of a form', <FormEditorCell key="1" type="num" title="折扣" value={100} />],
  ['a number', <NumberField key="2" title="折扣" value={100} onChange={ignore} />],
  ['an amount', <AmountField key="3" title="金额" value={100} onChange={ignore} />],
])('%s takes no more than any shop has, and says so of what is pasted', async (_what, field) => {
  const say = vi.spyOn(Toast, 'show').mockImplementation(ignore as never);
  const input = await open(field);
  fireEvent.change(input, { target: { value: '99999999999' } });
  fireEvent.change(input, { target: { value: '999999999999' } });
  expect([input.value, say.mock.calls]).toEqual(['99999999999', []]);
  fireEvent.change(input, { target: { value: '99999999999888' } });
  expect([input.value, say.mock.calls]).toEqual(['99999999999', [[t('amountTooLarge')]]]);
});
