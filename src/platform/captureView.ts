import type { RefObject } from 'react';
import { Platform, type View } from 'react-native';

/** A view as it is laid out, as the address of a picture. Rejects when it can't be drawn. */
export async function captureView(view: RefObject<View | null>): Promise<string> {
  if (!view.current) throw new Error('The view isn’t there');
  // It brings a drawing library along, which nobody needs before the first picture.
  const { captureRef } = await import('react-native-view-shot');
  // A browser has no files.
  const result = Platform.OS === 'web' ? 'data-uri' : 'tmpfile';
  return captureRef(view.current, { format: 'png', quality: 1, result });
}
