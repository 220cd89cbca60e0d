// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { SlideFilterInputItem } from './SlideFilterInputItem';

beforeAll(() => {
  stores.commonStore = new CommonStore();
});
afterEach(cleanup);

test.each([
  ['abc', []],
  ['45', [['45']]],
])('a number of days takes %s for what it is', (text, changes) => {
  const change = vi.fn();
  render(<SlideFilterInputItem keyboardType="number-pad" onInputDidChanged={change} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: text } });
  expect(change.mock.calls).toEqual(changes);
});
