import { useMemo } from 'react';
import { stickerOperations } from '../stickerOperations';
import { useTouchStickerHandler } from './useTouchSticker';

/** What the package asks, by the handler that its host has given it. */
export function useStickerOperations() {
  const handler = useTouchStickerHandler();
  return useMemo(() => stickerOperations(handler), [handler]);
}
