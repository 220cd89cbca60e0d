import type { BarcodeType } from 'expo-camera';
import { openCodeReader } from './openCodeReader.web';

/** The codes in a picture that the user picked. */
export async function codesInPicture(uri: string, types: BarcodeType[]): Promise<string[]> {
  const [reader, picture] = await Promise.all([
    openCodeReader(types),
    fetch(uri).then((response) => response.blob()),
  ]);
  return (await reader.detect(picture)).map(({ rawValue }) => rawValue);
}
