// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { endEditing } from './endEditing';
import { FieldEdit, type FieldEditProps } from './FieldEdit';
import { KeyboardToolsBarStore } from './KeyboardToolsBarStore';

const toolbar = KeyboardToolsBarStore.shared();

beforeEach(() => {
  stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;
});

interface Case {
  why: string;
  props?: FieldEditProps;
  typed: string[];
  /** What the screen gets; nothing when the text is refused or unchanged. */
  reported?: string;
  shown: string;
  isDuoDevice?: boolean;
}

const positive = (text: string) => (Number(text) > 0 ? null : 'must be positive');
const echo = () => ({ errorMessage: 'too much', echoValue: 99 });

test.each<Case>([
  { why: 'a plain text', typed: ['a', 'ab'], reported: 'ab', shown: 'ab' },
  { why: 'a word that a keyboard completed', typed: ['ab '], reported: 'ab', shown: 'ab' },
  {
    why: 'a price is rounded',
    props: { type: 'number', needRound: true },
    typed: ['3.456'],
    reported: '3.46',
    shown: '3.46',
  },
  {
    why: 'money shows its cents',
    props: { type: 'number', needRound: true, isMoney: true },
    typed: ['79.9'],
    reported: '79.9',
    shown: '79.90',
  },
  {
    why: 'a number is kept',
    props: { type: 'number' },
    typed: ['3.456'],
    reported: '3.456',
    shown: '3.456',
  },
  {
    why: 'what is no number is not rounded',
    props: { type: 'num', needRound: true },
    typed: ['abc'],
    reported: 'abc',
    shown: 'abc',
  },
  {
    why: 'a refused text gives way to what the form has, not to a part of what was typed',
    props: { value: 5, onValueChangeCheck: positive },
    typed: ['7', '-7'],
    shown: '5',
  },
  {
    why: 'an emptied field that needs a text shows none that was typed before',
    props: { clearShouldCheckVal: true, onValueChangeCheck: positive },
    typed: ['300', ''],
    shown: '',
  },
  {
    why: 'a refusal may bring the text to show',
    props: { value: 5, onValueChangeCheck: echo },
    typed: ['200'],
    shown: '99',
  },
  {
    why: 'a field emptied by its focus keeps its value',
    props: { value: 'old', clearTextOnFocus: true },
    typed: [],
    shown: 'old',
  },
  {
    why: 'two panes clean a phone number',
    props: { type: 'phone' },
    isDuoDevice: true,
    typed: ['138 0013 8000'],
    reported: '13800138000',
    shown: '13800138000',
  },
])('$why', async ({ props, typed, reported, shown, isDuoDevice = false }) => {
  const onValueChange = vi.fn();
  const edit = new FieldEdit({ showErrorToast: false, onValueChange, ...props });
  edit.isDuoDevice = isDuoDevice;
  edit.begin();
  for (const text of typed) edit.change(text);
  await edit.finish();
  await edit.finish();
  expect(onValueChange.mock.calls).toEqual(reported === undefined ? [] : [[reported]]);
  expect(edit.text).toBe(shown);
  expect(toolbar.text).toBe('');
});

test('a save takes over what was typed last, though the field keeps the focus', () => {
  const onValueChange = vi.fn();
  const edit = new FieldEdit({ onValueChange });
  edit.begin();
  edit.change('new');
  endEditing();
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith('new');
});

test('a save on the next screen leaves alone what was typed into a field that has gone', () => {
  const onValueChange = vi.fn();
  const edit = new FieldEdit({ title: '价格', onValueChange });
  edit.begin();
  edit.change('new');
  edit.leave();
  endEditing();
  expect(onValueChange).not.toHaveBeenCalled();
  expect(toolbar.text).toBe('');
});

test('the bar above the keyboard repeats the field', () => {
  const edit = new FieldEdit({ title: '价格', valSubfix: '元', placeholder: '请输入', value: 12 });
  edit.begin();
  expect(toolbar.text).toBe('价格:12元');
  edit.change('');
  expect(toolbar.text).toBe('请输入');
});

test('a value that the screen refuses later gives way, and a failed save reaches the caller', async () => {
  const onDuoDraftEndEditing = vi.fn();
  const props = { value: 'old', showErrorToast: false, onDuoDraftEndEditing };
  const edit = new FieldEdit({ ...props, onValueChange: async () => ({ errorMessage: 'taken' }) });
  edit.isDuoDevice = true;
  edit.begin();
  edit.change('new');
  await edit.finish();
  expect(edit.text).toBe('old');
  expect(edit.notTaken).toBe('“new”未采用：taken');
  expect(onDuoDraftEndEditing).toHaveBeenLastCalledWith(true);

  edit.props = { ...props, onValueChange: () => Promise.reject(new Error('offline')) };
  edit.begin();
  edit.change('new');
  await expect(edit.finish()).rejects.toThrow('offline');
  expect(onDuoDraftEndEditing).toHaveBeenLastCalledWith(false);
});

test.each([{ errorMessage: 'taken' }, { errorMessage: '', echoValue: 'old' }])(
  'a late answer leaves alone what is typed by then: %j',
  async (answer) => {
    let tell = (_answer: typeof answer) => {};
    const onValueChange = vi.fn(() => new Promise((resolve) => (tell = resolve)));
    const edit = new FieldEdit({ value: 'old', showErrorToast: false, onValueChange });
    edit.begin();
    edit.change('first');
    const first = edit.finish();
    edit.begin();
    edit.change('second');
    tell(answer);
    await first;
    expect(edit.text).toBe('second');
    edit.finish();
    expect(onValueChange).toHaveBeenLastCalledWith('second');
  },
);
