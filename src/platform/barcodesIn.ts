/*
 * Finds a barcode in a JPEG with JavaScript alone. The picture is decoded, reduced to one
 * brightness per point and searched by ZXing; only when that finds nothing is it turned by a
 * quarter and searched again. At most one code comes back, and a picture without a readable one
 * gives an empty list.
 */
import {
  BarcodeFormat,
  BinaryBitmap,
  DecodeHintType,
  HybridBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from '@zxing/library';
import type { BarcodeType } from 'expo-camera';
import { decode } from 'jpeg-js';

const FORMATS: Partial<Record<BarcodeType, BarcodeFormat>> = {
  code39: BarcodeFormat.CODE_39,
  code93: BarcodeFormat.CODE_93,
  code128: BarcodeFormat.CODE_128,
  ean8: BarcodeFormat.EAN_8,
  ean13: BarcodeFormat.EAN_13,
  upc_a: BarcodeFormat.UPC_A,
  upc_e: BarcodeFormat.UPC_E,
};

interface Grey {
  points: Uint8ClampedArray;
  width: number;
  height: number;
}

/** How bright each point of a JPEG is. */
function greyOf(jpeg: Uint8Array): Grey {
  // Without alpha a point takes three bytes, which the steps of `3 * at` below rely on.
  const { data, width, height } = decode(jpeg, { useTArray: true, formatAsRGBA: false });
  const points = new Uint8ClampedArray(width * height);
  for (let at = 0; at < points.length; at += 1) {
    // Green counts twice, as for the eye.
    points[at] = (data[3 * at] + 2 * data[3 * at + 1] + data[3 * at + 2]) / 4;
  }
  return { points, width, height };
}

/** Rows become columns: the readers only look along the rows. */
function turned({ points, width, height }: Grey): Grey {
  const columns = new Uint8ClampedArray(points.length);
  for (let at = 0; at < points.length; at += 1) {
    // In a picture 3 wide and 2 high, point 4 lies in column 1 of row 1 and moves to 1 * 2 + 1 =
    // 3.
    columns[(at % width) * height + Math.floor(at / width)] = points[at];
  }
  return { points: columns, width: height, height: width };
}

function read({ points, width, height }: Grey, types: BarcodeType[]) {
  const wanted = types.flatMap((type) => FORMATS[type] ?? []);
  const hints = new Map<DecodeHintType, unknown>([
    [DecodeHintType.POSSIBLE_FORMATS, wanted],
    [DecodeHintType.TRY_HARDER, true],
  ]);
  const picture = new HybridBinarizer(new RGBLuminanceSource(points, width, height));
  try {
    return new MultiFormatReader().decode(new BinaryBitmap(picture), hints).getText();
  } catch {
    // ZXing throws when it finds no code. That is an ordinary outcome here, and lets the caller
    // try the turned picture.
    return undefined;
  }
}

/** The barcode in a JPEG, where the device itself reads none. */
export function barcodesIn(jpeg: Uint8Array, types: BarcodeType[]): string[] {
  const grey = greyOf(jpeg);
  const code = read(grey, types) ?? read(turned(grey), types);
  return code ? [code] : [];
}
