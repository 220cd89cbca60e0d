// @vitest-environment jsdom
import { fireEvent, render, screen, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { LunarDatePickerView } from './LunarDatePickerView';

test('no day after the last one can be chosen', () => {
  const onChange = vi.fn();
  const newYear = new Date(2026, 1, 20);
  render(<LunarDatePickerView value={newYear} maxDate={newYear} onChange={onChange} />);
  const press = (wheel: string, option: string) =>
    fireEvent.click(within(screen.getByTestId(`wheel-lunar-${wheel}`)).getByText(option));
  press('day', '初三');
  press('day', '初十');
  press('month', '三月');
  press('year', '2025');
  press('month', '三月');
  expect(onChange.mock.calls.map(([date]) => date)).toEqual([
    [2026, 1, 3],
    [2026, 1, 4],
    [2026, 1, 4],
    [2025, 1, 4],
    [2025, 3, 4],
  ]);
  expect(within(screen.getByTestId('wheel-lunar-year')).queryByText('2027')).toBeNull();
});
