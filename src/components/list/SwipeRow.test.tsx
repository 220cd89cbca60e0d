// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Text, TextInput } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { SwipeRow } from './SwipeRow';

const remove = { text: 'Delete', onPress: vi.fn() };
const Note = ({ disabled = false }) => (
  <SwipeRow rightActions={[remove]} disabled={disabled}>
    <Text>note</Text>
    <TextInput aria-label="pieces" />
  </SwipeRow>
);

const note = () => screen.getByText('note');
const place = () => note().parentElement?.style.transform;
const isCovered = () => expect(screen.queryByText('Delete')).toBeNull();

function point(type: string, clientX: number, buttons = 1, target = note()) {
  const event = new MouseEvent(type, { bubbles: true, clientX, buttons });
  fireEvent(target, Object.assign(event, { pointerId: 1, isPrimary: true, pointerType: 'mouse' }));
}

function push(way: number[], target = note()) {
  point('pointerdown', 300, 1, target);
  for (const x of way) point('pointermove', x, 1, target);
}

afterEach(cleanup);

test.each([
  ['taken over by the browser, which tells no place', 'pointercancel', 0],
  ['let go where nobody saw it', 'pointermove', 50],
])('a row stays closed when the push is %s', async (_end, type, x) => {
  render(<Note />);
  push([280, 270]);
  expect(place()).not.toBe('');
  point(type, x, 0);
  await waitFor(isCovered);
  point('pointermove', 20, 0);
  expect(place()).toBe('');
});

test('a row that was open when swipes ended is closed when they are back', async () => {
  const { rerender } = render(<Note />);
  push([280, 50]);
  point('pointerup', 50, 0);
  await waitFor(() => expect(getComputedStyle(note()).pointerEvents).toBe('none'));
  rerender(<Note disabled />);
  rerender(<Note />);
  isCovered();
  expect(getComputedStyle(note()).pointerEvents).not.toBe('none');
});

test('who marks text in a field of the row with a mouse doesn’t move it', () => {
  render(<Note />);
  push([280, 50], screen.getByLabelText('pieces'));
  expect(place()).toBe('');
  isCovered();
});
