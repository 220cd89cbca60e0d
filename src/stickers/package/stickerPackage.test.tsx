// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { endEditing } from '../../components/form/endEditing';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { renderPages } from '../../navigation/renderPages';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DefaultConfig } from './DefaultConfig';
import { deepMerge } from './deepMerge';
import { WifiInfoView } from './editing/WifiInfoView';
import { StatItemCell } from './StatItemCell';
import { getDefaultTheme, TouchStickerThemeProvider, useTouchStickerTheme } from './stickerTheme';
import { defaultOther, TouchStickerContext } from './TouchStickerContext';
import { TouchStickerShare } from './TouchStickerShare';
import { defaultStyle } from './touchStickerStyles';
import { useTouchStickerThemedStyle } from './useTouchSticker';

// Its source is only for the bundler.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

// Takes the rendered pages away, so that queries on screen in the next test don't find leftovers.
afterEach(cleanup);

// Each row holds a rule, the override and the expected result. In the first, both values of a are
// records, so b becomes 2 while c and the list d stay.
test.each([
  ['a record is merged', { a: { b: 2 } }, { a: { b: 2, c: 1 }, d: [1, 2] }],
  ['a list replaces', { d: [3] }, { a: { b: 1, c: 1 }, d: [3] }],
  ['null, 0 and an empty text count', { a: null, d: 0, e: '' }, { a: null, d: 0, e: '' }],
  ['what is unset doesn’t', { a: undefined }, { a: { b: 1, c: 1 }, d: [1, 2] }],
  ['a record replaces what is none', { d: { x: 1 } }, { a: { b: 1, c: 1 }, d: { x: 1 } }],
  ['nothing changes nothing', undefined, { a: { b: 1, c: 1 }, d: [1, 2] }],
])('styles are laid over each other: %s', (_rule, override, merged) => {
  // Built anew for each row, so no case can affect another.
  const base = { a: { b: 1, c: 1 }, d: [1, 2] };
  expect(deepMerge(base, override)).toEqual(merged);
  // The merge must work on copies: the defaults would otherwise change for everyone who shares
  // them.
  expect(base).toEqual({ a: { b: 1, c: 1 }, d: [1, 2] });
});

interface Reader {
  read: () => void;
}

/**
 * Calls read while rendering, because hooks work only inside a component.
 */
function Page({ read }: Reader) {
  read();
  return null;
}

/** What a page of the package gets. */
function seen<Value>(read: () => Value, around = (page: ReactElement) => page) {
  const result: { current?: Value } = {};
  const page = (
    <Page
      read={() => {
        result.current = read();
      }}
    />
  );
  render(around(page));
  return result as { current: Value };
}

test('an override that changes one height changes nothing else', () => {
  const config = new DefaultConfig();
  // Only a leaf three levels down is given; everything beside it has to come from the default
  // style.
  config.style = { record: { itemContainer: { height: 130 } } };
  const style = seen(
    () => useTouchStickerThemedStyle(),
    (page) => (
      <TouchStickerContext value={{ config, other: defaultOther }}>{page}</TouchStickerContext>
    ),
  ).current;
  const usual = defaultStyle(getDefaultTheme('light'));
  expect(style.record.itemContainer).toEqual({ ...usual.record.itemContainer, height: 130 });
  // Setting record to 0 on both sides leaves it out, so this compares all the other parts.
  expect({ ...style, record: 0 }).toEqual({ ...usual, record: 0 });
});

test('a change of the theme’s type drops single colours, but not the host’s own', () => {
  const [onThemeChange, onThemeTypeChange] = [vi.fn(), vi.fn()];
  // Declared outside the wrapper, so the provider gets the same object at every render and has no
  // reason to rebuild its theme.
  const own = { redColor: '#f00000' };
  const result = seen(
    () => useTouchStickerTheme('dark'),
    (page) => (
      <TouchStickerThemeProvider theme={own} {...{ onThemeChange, onThemeTypeChange }}>
        {page}
      </TouchStickerThemeProvider>
    ),
  );
  // The hook asked for dark, but the provider's light theme wins over the argument.
  expect(result.current).toMatchObject({ themeType: 'light', theme: own });
  act(() => result.current.setTheme?.({ primaryColor: '#123456' }));
  expect(result.current.theme.primaryColor).toBe('#123456');
  act(() => result.current.setThemeType?.('dark'));
  // The primaryColor set before is gone, while redColor from the prop lies over the dark defaults.
  expect(result.current.theme).toEqual({ ...getDefaultTheme('dark'), ...own });
  // One call each: changing the type doesn't also report a change of the theme.
  expect([onThemeChange, onThemeTypeChange].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('alone, the package has its texts and colours; with an empty provider it says what is missing', () => {
  // toBe asks for the very same object, so without a provider no copy is made.
  expect(seen(() => useTouchStickerTheme('dark')).current.theme).toBe(getDefaultTheme('dark'));
  render(<StatItemCell width={100} item={{ title: '连 Wi-Fi', totalCnt: 7, yesterdayCnt: 5 }} />);
  render(<StatItemCell width={100} item={{ title: '领券', totalCnt: 3 }} />);
  // The first cell shows its 5 from yesterday with a plus sign; the second has no yesterdayCnt and
  // shows 0.
  for (const text of ['+5', '0']) expect(screen.getByText(text)).toBeTruthy();
  // Both cells are still mounted, hence two labels.
  expect(screen.getAllByText('昨日')).toHaveLength(2);
  // React logs errors thrown while rendering; the expected one is kept out of the output.
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  // A value of undefined, given outright, hides the context's default, which a missing provider
  // would not.
  const nobody = (page: ReactElement) => (
    <TouchStickerContext value={undefined}>{page}</TouchStickerContext>
  );
  expect(() => seen(() => useTouchStickerThemedStyle(), nobody)).toThrow('TouchTickerProvider');
  complain.mockRestore();
});

test('what is typed last is there when the form is saved at once', async () => {
  const change = vi.fn();
  const wifiInfo = { wifiName: 'Muzi', wifiPassword: '' };
  render(<WifiInfoView wifiInfo={wifiInfo} onValueChange={change} />);
  const field = screen.getByLabelText<HTMLInputElement>('Wi-Fi 密码');
  act(() => field.focus());
  const { fireEvent } = await import('@testing-library/react');
  fireEvent.change(field, { target: { value: 'abc' } });
  // Typing alone reports nothing; the text is handed over when editing ends.
  expect(change).not.toHaveBeenCalled();
  // Ends the editing without a blur from the test, as a save does that follows the last letter
  // directly. The result keeps wifiName from the props.
  await act(async () => endEditing());
  expect(change).toHaveBeenCalledExactlyOnceWith({ wifiName: 'Muzi', wifiPassword: 'abc' });
});

/**
 * Gives the page the context that it reads, so that it can be registered as a plain screen.
 */
const Share = (props: ScreenProps<{ code: string; shopName?: string }>) => (
  <TouchStickerContext value={{ config: new DefaultConfig(), other: defaultOther }}>
    <TouchStickerShare {...props} />
  </TouchStickerContext>
);

test('a sticker’s code goes the ways that the device has, and none that it lacks', async () => {
  stores.commonStore = new CommonStore();
  const pages = await renderPages({ IndexTabScreen: null, Share });
  act(() => pages.navigate('Share', { code: 'VT250001', shopName: '木子服饰' }));
  expect(await screen.findByRole('button', { name: t('copyLink') })).toBeTruthy();
  // The shop's customers read its name, not that of the application.
  expect(screen.getByText('木子服饰')).toBeTruthy();
  // The queryBy form returns null for what is absent, where getBy would throw.
  expect(screen.queryByText('Quillo')).toBeNull();
  expect(screen.queryByText(t('wechatChat'))).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: t('cancel') }));
  // Going back takes time, so the route is asked for again until it is the page below.
  await vi.waitFor(() => expect(pages.current?.getCurrentRoute()?.name).toBe('IndexTabScreen'));
});
