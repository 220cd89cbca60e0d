import { type BarcodeType, scanFromURLAsync } from 'expo-camera';
import { textOfCode } from './textOfCode';

/** The codes in a picture of the device. */
export const codesInPicture = async (uri: string, types: BarcodeType[]): Promise<string[]> =>
  (await scanFromURLAsync(uri, types)).map(textOfCode);
