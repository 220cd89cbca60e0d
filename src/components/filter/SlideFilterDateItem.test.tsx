// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { SlideFilterDateItem } from './SlideFilterDateItem';

const chosen = { start: '2027-01-02', end: '2027-01-05' };
const usual = { start: '2027-01-03', end: '2027-01-03' };

test.each([
  ['its own day alone, where a list has all days', undefined, { ...chosen, end: '' }],
  ['what was chosen, where a list has days of its own', usual, usual],
])('the cross beside the last day takes away %s', (_what, usual, then) => {
  stores.commonStore = new CommonStore();
  const change = vi.fn();
  const { start: dateStart, end: dateEnd } = chosen;
  render(<SlideFilterDateItem {...{ dateStart, dateEnd, usual }} onDateSelectChanged={change} />);
  fireEvent.click(screen.getAllByTestId('date-clear')[1]);
  expect(change.mock.calls).toEqual([[then]]);
  cleanup();
});
