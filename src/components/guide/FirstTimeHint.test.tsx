// @vitest-environment jsdom
import { NavigationContext } from '@react-navigation/native';
import { cleanup, render as draw, fireEvent, screen } from '@testing-library/react';
import type { ReactElement, ReactNode } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppStorage } from '../../core/AppStorage';
import { updateLanguage } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import { PopupHost } from '../popup/PopupHost';
import { DuoMeasuredLayoutContext } from '../theme/DuoMeasuredLayout';
import { ScreenScale } from '../theme/ScreenScale';
import { FirstTimeHint } from './FirstTimeHint';
import { bubbleTurns } from './newbie/bubbleTurns';

const frame = vi.hoisted(() => ({ x: 10, y: 10, width: 20, height: 20 }));
vi.mock('../../platform/measureInWindow', () => ({ measureInWindow: async () => frame }));

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
const Device = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={metrics}>{children}</SafeAreaProvider>
);
const render = (page: ReactElement) => draw(page, { wrapper: Device });

const TEXT = '这里是分析';

const page = (isReady: boolean) => (
  <>
    <OverlayHost />
    <FirstTimeHint storageKey="hint" text={TEXT} isReady={isReady}>
      <Text>分析</Text>
    </FirstTimeHint>
  </>
);

const asked = vi.spyOn(AppStorage, 'load');
const isLandscape = vi.spyOn(ScreenScale, 'isLandscape');

beforeEach(() => {
  isLandscape.mockReturnValue(false);
  asked.mockClear();
});
afterEach(async () => {
  cleanup();
  await updateLanguage('zh-Hans-CN');
});

test('the hint comes with the rows, goes with a tap and never comes again', async () => {
  const { rerender } = render(page(false));
  expect(asked).not.toHaveBeenCalled();
  rerender(page(true));
  fireEvent.click(await screen.findByText(TEXT));
  expect(screen.queryByText(TEXT)).toBe(null);
  cleanup();

  asked.mockClear();
  render(page(true));
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await expect(asked.mock.results.at(-1)?.value).resolves.toBe('1');
});

test.each([
  ['the head of a page', 340, 10],
  ['a row beneath it', 10, 150],
])(
  'a hint on %s has its words in place of the title, and leaves the page in use',
  async (_place, x, y) => {
    Object.assign(frame, { x, y });
    render(
      <>
        <OverlayHost />
        <DuoMeasuredLayoutContext value={{ left: 0, width: 390, height: 844 }}>
          <FirstTimeHint storageKey={`at ${y}`} text={TEXT} isReady>
            <Text>分析</Text>
          </FirstTimeHint>
        </DuoMeasuredLayoutContext>
      </>,
    );
    const head = (await screen.findByRole('button', { name: TEXT })).parentElement as HTMLElement;
    const { top, left, width, pointerEvents } = getComputedStyle(head);
    expect([top, left, pointerEvents]).toEqual(['0px', '48px', 'none']);
    expect(Number.parseFloat(width)).toBeLessThanOrEqual(Math.max(x, 390 - 48) - 48);
    expect(getComputedStyle(head.parentElement as HTMLElement).pointerEvents).toBe('none');
  },
);

test('two hints come one after the other', async () => {
  const hint = (text: string) => (
    <FirstTimeHint storageKey={text} text={text} isReady>
      <Text>分析</Text>
    </FirstTimeHint>
  );
  render(
    <>
      <OverlayHost />
      {hint('first')}
      {hint('second')}
    </>,
  );
  fireEvent.click(await screen.findByText('first'));
  expect(screen.queryByText('second')).toBe(null);
  fireEvent.click(await screen.findByText('second'));
});

test('what lay behind another page isn’t explained yet, nor counted', async () => {
  let isFront = false;
  let comeBack = () => {};
  const page = {
    isFocused: () => isFront,
    addListener(type: string, listener: () => void) {
      if (type === 'focus') comeBack = listener;
      return () => undefined;
    },
  };
  render(
    <NavigationContext.Provider value={page as never}>
      <OverlayHost />
      <FirstTimeHint storageKey="behind" text="behind" isReady>
        <Text>分析</Text>
      </FirstTimeHint>
    </NavigationContext.Provider>,
  );
  await new Promise((resolve) => setTimeout(resolve));
  await expect(AppStorage.load({ key: 'behind' })).rejects.toThrow('NotFoundError');
  isFront = true;
  comeBack();
  await screen.findByText('behind');
});

test('a hint that was left at once comes again', async () => {
  const hint = (
    <>
      <OverlayHost />
      <FirstTimeHint storageKey="left" text="left" isReady>
        <Text>分析</Text>
      </FirstTimeHint>
    </>
  );
  render(hint);
  await screen.findByText('left');
  cleanup();
  render(hint);
  fireEvent.click(await screen.findByText('left'));
  await vi.waitFor(() => expect(AppStorage.load({ key: 'left' })).resolves.toBe('1'));
});

test.each([
  [
    'what the user has opened meanwhile',
    () => PopupHost.show(<Text>选择</Text>, { animation: false }).close,
  ],
  [
    'a step that he is being shown',
    () => {
      bubbleTurns.isTurnOf('createSalesBillToPay');
      return () => bubbleTurns.leave('createSalesBillToPay');
    },
  ],
])('%s isn’t covered', async (what, show) => {
  const hint = (text: string) => (
    <FirstTimeHint storageKey={what + text} text={text} isReady>
      <Text>分析</Text>
    </FirstTimeHint>
  );
  const end = show();
  const { rerender } = render(
    <>
      <OverlayHost />
      {hint('under')}
    </>,
  );
  await new Promise((resolve) => setTimeout(resolve));
  await end();
  rerender(
    <>
      <OverlayHost />
      {hint('under')}
      {hint('after')}
    </>,
  );
  await screen.findByText('after');
  expect(screen.queryByText('under')).toBe(null);
});

test('there is none in other languages or on a wide screen, where things stand elsewhere', async () => {
  isLandscape.mockReturnValue(true);
  render(page(true));
  cleanup();
  isLandscape.mockReturnValue(false);
  await updateLanguage('en');
  render(page(true));
  expect(asked).not.toHaveBeenCalled();
});
