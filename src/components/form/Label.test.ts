import { expect, test } from 'vitest';
import { labelText } from './Label';

test.each([
  ['13912345678', '139****5678'],
  ['88123456', '****56'],
  ['110', '****'],
])('of the hidden number %s nobody can guess the rest: %s', (phone, shown) => {
  expect(labelText(phone, 'phone', true)).toBe(shown);
});
