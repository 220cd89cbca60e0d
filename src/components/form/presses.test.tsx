// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Text, TextInput } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { doubleTap } from '../../platform/doubleTap';
import { GestureRoot } from '../../platform/gestureRoot';
import { ConfirmButton } from './ConfirmButton';
import { clickThrottle } from './clickThrottle';
import { DebouncedTouchable } from './DebouncedTouchable';
import { FormEditorCell } from './FormEditorCell';

let start = 0;
let now = 0;

beforeEach(() => {
  stores.commonStore = new CommonStore();
  start += 100_000;
  vi.useFakeTimers();
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => now);
});

afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function at(ms: number, press: () => void) {
  now = start + ms;
  press();
}

/** Nothing has a place in these tests: what lies there is said. */
function lay(thing: Element) {
  document.elementFromPoint = () => thing;
}

test('a touchable drops presses soon after the last accepted one', () => {
  const onPress = vi.fn();
  render(
    <DebouncedTouchable onPress={onPress}>
      <Text>save</Text>
    </DebouncedTouchable>,
  );
  const accepted = [0, 500, 1001, 1500].map((ms) => {
    at(ms, () => fireEvent.click(screen.getByText('save')));
    return onPress.mock.calls.length;
  });
  expect(accepted).toEqual([1, 1, 2, 2]);
});

test.each([
  ['a double tap pays nothing', [350], {}, 0],
  ['nor does a triple tap', [300, 600], {}, 0],
  ['nor does one that slips a little', [350], { clientX: 210, clientY: 790 }, 0],
  ['nor does an impatient one, when the page has just come', [1600], {}, 0],
  ['who sells all day pays in the rhythm of his thumb', [1750], {}, 1],
  ['so does who drums on it', [1300, 1500, 1750], {}, 1],
  ['two thumbs reach two buttons', [350], { clientX: 60 }, 1],
  ['a key has no place', [350], { clientX: 0, clientY: 0 }, 1],
])('where a button has opened the one that pays: %s', (_why, taps, moved, times) => {
  const pay = vi.fn();
  const place = { clientX: 200, clientY: 800 };
  const page = (button: ReactNode) => <GestureRoot>{button}</GestureRoot>;
  const { rerender } = render(page(<ConfirmButton key="checkout" text="checkout" />));
  at(0, () => fireEvent.click(screen.getByText('checkout'), place));
  at(1200, doubleTap.noteNews);
  // No component needs to know of it.
  rerender(page(<Text onPress={pay}>pay</Text>));
  for (const ms of taps)
    at(ms, () => fireEvent.click(screen.getByText('pay'), { ...place, ...moved }));
  expect(pay).toHaveBeenCalledTimes(times);
});

test.each([
  ['pressed twice', 350, false, 0],
  ['held down', 800, true, 0],
  ['pressed by who has seen the page', 800, false, 1],
])('Enter that has opened a page, %s', (_how, ms, repeat, times) => {
  const pay = vi.fn();
  const page = (field: ReactNode) => <GestureRoot>{field}</GestureRoot>;
  const { rerender } = render(page(<TextInput key="bill" />));
  at(0, () => fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' }));
  at(200, doubleTap.noteNews);
  rerender(page(<TextInput key="amount" onSubmitEditing={pay} />));
  at(ms, () => fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', repeat }));
  expect(pay).toHaveBeenCalledTimes(times);
});

test('who goes back goes on from the page beneath, but not by a double tap', () => {
  const goBack = vi.fn();
  const arrow = (page: number) => (
    <GestureRoot>
      <Text key={page} onPress={goBack}>
        back
      </Text>
    </GestureRoot>
  );
  const { rerender } = render(arrow(3));
  for (const [page, ms] of [300, 600, 1200].entries()) {
    lay(screen.getByText('back'));
    at(ms, () => fireEvent.click(screen.getByText('back'), { clientX: 20, clientY: 20 }));
    at(ms + 10, doubleTap.noteNews);
    rerender(arrow(2 - page));
  }
  expect(goBack).toHaveBeenCalledTimes(2);
});

test.each([
  ['the next key of a pad counts', '1', 2],
  ['the row that has moved up does not', '2', 1],
])('quickly after one press: %s', (_why, thereNow, times) => {
  const press = vi.fn();
  render(
    <GestureRoot>
      <Text onPress={press}>1</Text>
      <Text onPress={press}>2</Text>
    </GestureRoot>,
  );
  at(0, () => fireEvent.click(screen.getByText('1'), { clientX: 50, clientY: 60 }));
  lay(screen.getByText(thereNow));
  at(200, () => fireEvent.click(screen.getByText('2'), { clientX: 50, clientY: 80 }));
  expect(press).toHaveBeenCalledTimes(times);
});

test.each([
  ['the first call of an interval runs', false, ['a', 'd']],
  ['the last one too, where it counts', true, ['a', 'c', 'd']],
])('%s', (_why, keepLast, expected) => {
  const ran: string[] = [];
  const search = clickThrottle((text: string) => ran.push(text), 800, keepLast);
  for (const text of ['a', 'b', 'c']) search(text);
  vi.advanceTimersByTime(1600);
  search('d');
  search('e');
  search.cancel();
  vi.advanceTimersByTime(1600);
  expect(ran).toEqual(expected);
});

test('a press on "save" that ends a refused entry leaves the page open, and the next one saves', () => {
  const save = vi.fn();
  render(
    <>
      <FormEditorCell title="price" type="num" value="70" onValueChangeCheck={() => 'too little'} />
      <ConfirmButton text="save" onPress={save} />
    </>,
  );
  const price = screen.getByRole('textbox');
  const press = (ms: number) =>
    at(ms, () => {
      const button = screen.getByText('save');
      fireEvent.mouseDown(button);
      price.blur();
      fireEvent.mouseUp(button);
      fireEvent.click(button);
    });
  price.focus();
  fireEvent.change(price, { target: { value: '-5' } });
  press(0);
  expect(save).not.toHaveBeenCalled();
  press(1001);
  expect(save).toHaveBeenCalledOnce();
});

test('a press on the name of a field goes into it', () => {
  render(<FormEditorCell title="discount" type="num" value={100} />);
  fireEvent.click(screen.getByText('discount'));
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});
