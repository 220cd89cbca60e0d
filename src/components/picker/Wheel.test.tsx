// @vitest-environment jsdom

import { fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Wheel } from './Wheel';

afterEach(() => {
  vi.useRealTimers();
});

test('who goes on while a wheel still turns keeps what was chosen', () => {
  vi.useFakeTimers();
  const options = [1, 2, 3].map((value) => ({ value, label: String(value) }));
  const onChange = vi.fn();
  const page = render(<Wheel testID="days" options={options} value={3} onChange={onChange} />);
  const [, column] = page.getByTestId('days').children;
  fireEvent.scroll(column);
  page.unmount();
  // In a browser, what is gone stands at its beginning, and the end of its turn is still told.
  column.scrollTop = 0;
  vi.advanceTimersByTime(1000);
  expect(onChange).not.toHaveBeenCalled();
});
