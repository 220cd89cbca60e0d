import { Asset } from 'expo-asset';
import { CameraView } from 'expo-camera';
import type { ComponentProps } from 'react';
import decoder from 'zxing-wasm/reader/zxing_reader.wasm';

let isPrepared = false;

/** Left alone, the reader fetches its decoder from a foreign host, and a shop without internet reads nothing. */
async function prepareDecoder() {
  if (isPrepared) return;
  isPrepared = true;
  const { prepareZXingModule } = await import('barcode-detector');
  const { uri } = Asset.fromModule(decoder);
  prepareZXingModule({ overrides: { locateFile: () => uri } });
}

/** The camera, reading codes. */
export function CodeCamera(props: ComponentProps<typeof CameraView>) {
  prepareDecoder();
  return <CameraView {...props} />;
}
