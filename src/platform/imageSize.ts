import { Image } from 'react-native';
import { timers } from './timers';

const LIMIT_MS = 15_000;

/** How large a remote picture is. */
export function imageSize(uri: string): Promise<{ width: number; height: number }> {
  return new Promise((resolve, reject) => {
    const stop = timers.start(LIMIT_MS, () => reject(new Error('Image timeout')));
    Image.getSize(
      uri,
      (width, height) => {
        stop();
        if (width > 0 && height > 0) resolve({ width, height });
        else reject(new Error('Invalid image'));
      },
      () => {
        stop();
        reject(new Error('Image unavailable'));
      },
    );
  });
}
