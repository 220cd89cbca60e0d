import type { BarcodeFormat } from 'barcode-detector';
import { Asset } from 'expo-asset';
import type { BarcodeType } from 'expo-camera';
// Of exactly the version that the reader was made with (package.json): another one ends in "Aborted".
import decoder from 'zxing-wasm/reader/zxing_reader.wasm';

const FORMATS: Partial<Record<BarcodeType, BarcodeFormat>> = {
  code39: 'code_39',
  code93: 'code_93',
  code128: 'code_128',
  ean8: 'ean_8',
  ean13: 'ean_13',
  upc_a: 'upc_a',
  upc_e: 'upc_e',
  qr: 'qr_code',
};

/** Finds codes of these types in pictures and films. */
export async function openCodeReader(types: BarcodeType[]) {
  const { BarcodeDetector, prepareZXingModule } = await import('barcode-detector');
  // Left alone, the reader fetches its decoder from a foreign host, and a shop without internet reads nothing.
  prepareZXingModule({ overrides: { locateFile: () => Asset.fromModule(decoder).uri } });
  return new BarcodeDetector({ formats: types.flatMap((type) => FORMATS[type] ?? []) });
}
