// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { WholeNumberField } from './WholeNumberField';

test.each([
  ['5.5', 5, '5'],
  ['.5', 0, ''],
  ['12', 12, '12'],
])('"%s", typed key by key, is %s', (keys, number, shown) => {
  const told = vi.fn();
  function Form() {
    const [value, setValue] = useState(0);
    told(value);
    return <WholeNumberField title="赠送金" isPercent value={value} onChange={setValue} />;
  }
  const { unmount } = render(<Form />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  for (const key of keys) fireEvent.change(field, { target: { value: field.value + key } });
  expect(told).toHaveBeenLastCalledWith(number);
  fireEvent.blur(field);
  expect(field.value).toBe(shown);
  unmount();
});
