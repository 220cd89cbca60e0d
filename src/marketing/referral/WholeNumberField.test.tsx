// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { WholeNumberField } from './WholeNumberField';

beforeAll(() => {
  stores.commonStore = new CommonStore();
});

function Percentage({ tell }: { tell: (value: number) => void }) {
  const [value, setValue] = useState(0);
  tell(value);
  return <WholeNumberField title="赠送金" isPercent value={value} onChange={setValue} />;
}

test.each([
  ['5.5', 5, '5'],
  ['.5', 0, ''],
  ['12', 12, '12'],
])('"%s", typed key by key, is %s', (keys, number, shown) => {
  const tell = vi.fn();
  const { unmount } = render(<Percentage tell={tell} />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  for (const key of keys) fireEvent.change(field, { target: { value: field.value + key } });
  expect(tell).toHaveBeenLastCalledWith(number);
  fireEvent.blur(field);
  expect(field.value).toBe(shown);
  unmount();
});
