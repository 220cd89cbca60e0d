// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useShopSelect } from './useShopSelect';

// The first redraw brings an equal list as a new array, which must not undo the tick. A list with
// another shop does replace it.
test('shops that are ticked stay while the page around them is drawn again', () => {
  const open = (value: string[]) => ({ initialProps: { value, multiple: true } });
  const { result, rerender } = renderHook(useShopSelect, open(['-1']));
  act(() => result.current.handleSelect('12'));
  rerender({ value: ['-1'], multiple: true });
  expect(result.current.selectedValue).toEqual(['12']);
  rerender({ value: ['11'], multiple: true });
  expect(result.current.selectedValue).toEqual(['11']);
});
