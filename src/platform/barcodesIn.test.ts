/*
 * Checks the barcode reader with photos that it draws itself: generated bars are painted as grey
 * points, packed into a JPEG and handed to `barcodesIn`. The cases cover upright codes, one turned
 * by a quarter, and a kind that wasn't asked for, which must give an empty list and no error.
 */
import type { BarcodeType } from 'expo-camera';
import { encode } from 'jpeg-js';
import { barcode } from 'receiptline';
import { expect, test } from 'vitest';
import { barcodesIn } from './barcodesIn';

const MARGIN = 30;
const HEIGHT = 240;

/** A photo of a label: bars on grey paper, upright or turned by a quarter. */
function photo(type: 'code128' | 'ean' | 'code39', data: string, isTurned = false) {
  const { widths } = barcode.generate({ type, data, hri: false, width: 3, height: 60 });
  // Gaps and bars take turns, beginning with a gap: widths of 2 and 3 become two light points and
  // three dark ones.
  const bars = widths.flatMap((own, place) => new Array(own).fill(place % 2 === 1));
  const length = bars.length + 2 * MARGIN;
  const [width, height] = isTurned ? [HEIGHT, length] : [length, HEIGHT];
  const points = Buffer.alloc(width * height * 4);
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      const [along, across] = isTurned ? [y, x] : [x, y];
      // Beside the code the index falls outside `bars`, and the `undefined` found there counts as
      // paper.
      const isDark = across > MARGIN && across < HEIGHT - MARGIN && bars[along - MARGIN];
      points.fill(isDark ? 40 : 215, 4 * (y * width + x), 4 * (y * width + x) + 4);
    }
  }
  return encode({ data: points, width, height }, 80).data;
}

const ALL: BarcodeType[] = ['code39', 'code93', 'code128', 'ean8', 'ean13', 'upc_a', 'upc_e'];

test.each([
  ['a barcode of the shop', photo('code128', 'A1001-12-36'), ALL, ['A1001-12-36']],
  ['a national barcode', photo('ean', '6901234567892'), ALL, ['6901234567892']],
  ['a label held sideways', photo('code39', 'QL01', true), ALL, ['QL01']],
  ['a kind that isn’t wanted', photo('code128', 'A1001'), ['ean13'] as BarcodeType[], []],
])('%s', (_what, picture, types, codes) => {
  expect(barcodesIn(picture, types)).toEqual(codes);
});
