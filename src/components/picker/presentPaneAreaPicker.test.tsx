// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { observable, runInAction } from 'mobx';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppStorage } from '../../core/AppStorage';
import { STORAGE_REGION_KEY } from '../../core/parameters/systemLoaders';
import { t, updateLanguage } from '../../core/texts/i18n';
import { OverlayHost } from '../../platform/overlay';
import type { MeasuredLayout } from '../theme/DuoMeasuredLayout';
import { presentPaneAreaPicker } from './presentPaneAreaPicker';

/**
 * Only 江苏省 has a Latin name, so the English test can see both a place with letters and places
 * without. It stands second, which shows that the preselected province wins over the first one in
 * the list.
 */
const regions = [
  { label: '浙江省', children: [{ label: '杭州市', children: [{ label: '西湖区' }] }] },
  {
    label: '江苏省',
    latin: 'Jiangsu',
    children: [{ label: '苏州市', children: [{ label: '姑苏区' }] }],
  },
];
const metrics = {
  frame: { x: 0, y: 0, width: 1280, height: 800 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

/**
 * Stands in for the page that asks. tell holds the listener of the open picker, so a test changes
 * the flags first and then calls tell to announce the change.
 */
let page: { isThere: boolean; isInUse: boolean; tell: () => void };
let pane: { get(): MeasuredLayout; set(layout: MeasuredLayout): void };
const onConfirm = vi.fn();

/**
 * Names the province alone, so city and district fall to the first entries below it: 江苏省 gives 苏州市
 * and 姑苏区.
 */
function present() {
  presentPaneAreaPicker({
    pane,
    onConfirm,
    selectedValue: ['江苏省'],
    hideWithoutCity: true,
    owner: {
      valid: () => page.isThere,
      // Stricter than valid: a page that still exists but isn't in use fails here while valid
      // holds.
      canMeasure: () => page.isThere && page.isInUse,
      subscribe(listener) {
        page.tell = listener;
        return () => {
          page.tell = () => undefined;
        };
      },
    },
  });
}
/**
 * Presenting isn't awaited, so this runs one second of fake time inside act, letting promises and
 * timers finish and React render.
 */
const pass = () => act(() => vi.advanceTimersByTimeAsync(1000));
/**
 * The query form gives null for a missing sheet instead of throwing, so a test can assert its
 * absence.
 */
const sheet = () => screen.queryByTestId('pane-sheet');

beforeEach(async () => {
  // Saved before the clock is faked, so this await runs on real timers.
  await AppStorage.save({ key: STORAGE_REGION_KEY, data: regions });
  vi.useFakeTimers();
  onConfirm.mockReset();
  page = { isThere: true, isInUse: true, tell: () => undefined };
  // The right part of the 1280 wide window: 672 + 608 = 1280.
  pane = observable.box({ left: 672, width: 608, height: 800 });
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
    </SafeAreaProvider>,
  );
});

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('it stands in the pane that asked, moves with it, and gives all three names', async () => {
  present();
  await pass();
  expect(sheet()?.style).toMatchObject({ marginLeft: '672px', width: '608px' });
  // The box is changed while the sheet is open; the sheet has to follow without being presented
  // again.
  act(() => runInAction(() => pane.set({ left: 0, width: 800, height: 1280 })));
  expect(sheet()?.style).toMatchObject({ marginLeft: '0px', width: '800px' });
  fireEvent.click(screen.getByText('确定'));
  await pass();
  expect(onConfirm).toHaveBeenCalledExactlyOnceWith(['江苏省', '苏州市', '姑苏区']);
  expect(sheet()).toBeNull();
});

test('whoever reads no Chinese finds places by their letters, and parcels keep their names', async () => {
  await updateLanguage('en');
  present();
  await pass();
  expect(screen.getByText('Jiangsu 江苏省')).toBeTruthy();
  fireEvent.click(screen.getByText(t('confirm')));
  await pass();
  expect(onConfirm).toHaveBeenCalledExactlyOnceWith(['江苏省', '苏州市', '姑苏区']);
  // The language outlives a single test, so it is set back for those that follow.
  await updateLanguage('zh-Hans-CN');
});

// Both changes make canMeasure false, which closes the picker. In the second one valid stays true,
// so the closing can't depend on valid alone.
test.each([
  ['the page closes', () => Object.assign(page, { isThere: false })],
  ['the other pane is used', () => Object.assign(page, { isInUse: false })],
])('when %s it closes and answers nobody', async (_what, happen) => {
  present();
  await pass();
  happen();
  act(() => page.tell());
  await pass();
  expect(sheet()).toBeNull();
  expect(onConfirm).not.toHaveBeenCalled();
});

test('a page that is not in use shows nothing, and the back key only closes the picker', async () => {
  page.isInUse = false;
  present();
  await pass();
  expect(sheet()).toBeNull();

  // The same page in use again gets its picker, so the refusal above came from the flag.
  page.isInUse = true;
  present();
  await pass();
  fireEvent.keyDown(window, { key: 'Escape' });
  await pass();
  expect(sheet()).toBeNull();
  expect(onConfirm).not.toHaveBeenCalled();
});
