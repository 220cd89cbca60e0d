// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { CommonActEditStore } from './CommonActEditStore';
import { RuleRow } from './RuleRow';

stores.commonStore = new CommonStore();

test('a discount that is deleted and typed anew is the new one', () => {
  const store = new CommonActEditStore();
  const [item] = store.ruleItems;
  render(<RuleRow store={store} item={item} words={['第', '件', '折']} isPart canRemove={false} />);
  const input = screen.getByRole<HTMLInputElement>('textbox', { name: '件…折' });
  act(() => input.focus());
  for (const [before, value] of [
    ['', '1'],
    ['1', '12'],
    ['12', '1'],
    ['1', ''],
    ['', '3'],
    ['3', '35'],
  ]) {
    expect(input.value).toBe(before);
    fireEvent.change(input, { target: { value } });
  }
  expect([input.value, item.value]).toEqual(['35', '3.5']);
  act(() => input.blur());
  expect(input.value).toBe('3.5');
});
