import { expect, test } from 'vitest';
import { getDuoHomeTabBarLayout, getDuoHomeTabScrollLayout } from './duoTabBarLayout';

test.each([
  ['one tab takes all', 600, 1, 0, 600, 0],
  ['five tabs scroll', 600, 5, 1, 200, 200],
  ['a narrow strip scrolls no further than its end', 200, 3, 2, 96, 88],
  ['no index counts as the first', 200, 3, -1, 96, 0],
  ['not measured yet', 0, 3, 2, 96, 0],
  ['no number', Number.NaN, 3, 2, 96, 0],
])('%s', (_reason, width, count, index, itemWidth, offset) => {
  expect(getDuoHomeTabScrollLayout(width, count, index)).toEqual({ itemWidth, offset });
});

test.each([
  [{ isDuo: false, railWidth: 0 }, true, undefined],
  [{ isDuo: true, railWidth: 0 }, true, 108],
  [{ isDuo: true, railWidth: 72 }, false, 64],
])('%o', (input, showHeaderActions, containerHeight) => {
  expect(getDuoHomeTabBarLayout(input)).toMatchObject({ showHeaderActions });
  expect(getDuoHomeTabBarLayout(input).containerHeight).toBe(containerHeight);
});
