/*
 * Counts reads of tenantSpuId over 1000 lines. One line of 100 is gone, so 50 of 150 remain, with
 * under 10 reads a line.
 */
import { expect, test } from 'vitest';
import { savedLetOffLeft } from './letOffLeft';

test('what is still let off a long bill is known without comparing each line with all others', () => {
  let reads = 0;
  const lines = Array.from({ length: 1000 }, (_, colorId) => ({
    get tenantSpuId() {
      reads += 1;
      return 1;
    },
    colorId,
    sizeId: 1,
    num: 1,
    realPrice: 100,
  }));
  expect(savedLetOffLeft(150, lines, lines.slice(1))).toBe(50);
  expect(reads).toBeLessThan(10 * lines.length);
});
