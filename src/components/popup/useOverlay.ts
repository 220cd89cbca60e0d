import { type ReactElement, useEffect, useRef } from 'react';
import { type OverlayHandle, overlay } from '../../platform/overlay';

/** Draws an element above the screens as long as one is given; it changes with its owner. */
export function useOverlay(element: ReactElement | undefined) {
  const layer = useRef<OverlayHandle>(undefined);
  useEffect(() => {
    if (!element) {
      layer.current?.destroy();
      layer.current = undefined;
    } else if (layer.current) {
      layer.current.update(element);
    } else {
      layer.current = overlay.create(element);
    }
  });
  useEffect(() => () => layer.current?.destroy(), []);
}
