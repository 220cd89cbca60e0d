// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { spreadOverLines } from './DeliveryCounts';
import type { OrderLine } from './OrderDetailsStore';

const line = (colorId: number, num: number, deliverNum = 0) =>
  ({ tenantSpuId: 1, colorId, sizeId: 1, num, deliverNum }) as OrderLine;

test.each([
  ['earlier lines are filled first', [line(1, 3), line(1, 2)], 4, [3, 1]],
  ['a line takes no more than is still to come', [line(1, 5, 4), line(1, 5)], 6, [1, 5]],
  ['nothing is spread beyond the order', [line(1, 2)], 9, [2]],
  ['too much came before: later lines get no more for it', [line(1, 2, 3), line(1, 4)], 4, [0, 4]],
  ['another colour has a count of its own', [line(1, 2), line(2, 2)], 2, [2, 0]],
  ['nothing counted, nothing moved', [line(1, 2)], 0, [0]],
])('%s', (_reason, lines, count, shares) => {
  const spread = spreadOverLines(lines, (key) => (key === '1_1_1' ? count : 0));
  expect(spread.map(({ share }) => share)).toEqual(shares);
});
