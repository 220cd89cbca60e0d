import { expect, test } from 'vitest';
import { labelsOf } from './labelsOf';

const line = (tenantSpuId: number, sizeId: number, num: number) => ({
  tenantSpuId,
  colorId: 1,
  sizeId,
  num,
});

test('two lines of one size add up, and what went back gets no label', () => {
  const lines = [line(7, 2, 2), line(8, 2, 1), line(7, 2, 3), line(7, 2, -1), line(9, 2, -4)];
  expect(labelsOf(lines)).toEqual({ SPUID: '7,8', details: { '7_1_2': 4, '8_1_2': 1 } });
  expect(labelsOf([line(9, 2, -4)]).SPUID).toBe('');
});
