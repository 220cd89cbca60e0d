import { type BarcodeType, scanFromURLAsync } from 'expo-camera';
import { File } from 'expo-file-system';
import { imageResizer } from './imageResizer';
import { localFile } from './localFile';
import { textOfCode } from './textOfCode';

/** Enough for a label that fills a quarter of the picture, and read within a second. */
const SIDE = 1200;

async function readBarcodes(uri: string, types: BarcodeType[]) {
  const limits = { maxWidth: SIDE, maxHeight: SIDE, quality: 90 };
  const [small, { barcodesIn }] = await Promise.all([
    imageResizer.resize(uri, limits),
    import('./barcodesIn'),
  ]);
  try {
    return barcodesIn(await new File(small.uri).bytes(), types);
  } finally {
    localFile.remove(small.uri);
  }
}

/** The codes in a picture of the device. The system itself finds QR codes only. */
export async function codesInPicture(uri: string, types: BarcodeType[]): Promise<string[]> {
  const found = types.includes('qr') ? (await scanFromURLAsync(uri, ['qr'])).map(textOfCode) : [];
  if (found.length || types.every((type) => type === 'qr')) return found;
  return readBarcodes(uri, types);
}
