import { NavigationContext } from '@react-navigation/native';
import { type ReactElement, useContext, useEffect, useRef } from 'react';
import { type OverlayHandle, overlay } from '../../platform/overlay';

/**
 * Draws an element above the screens as long as one is given; it changes with its owner. It belongs
 * to the page around it: while another one is in front it doesn't open, and it closes when the page
 * is left. Then `onLeave` is called, which must take the element away.
 */
export function useOverlay(element: ReactElement | undefined, onLeave: () => void) {
  const page = useContext(NavigationContext);
  const layer = useRef<OverlayHandle>(undefined);
  const leave = useRef(onLeave);
  leave.current = onLeave;

  useEffect(() => {
    if (!element) {
      layer.current?.destroy();
      layer.current = undefined;
    } else if (layer.current) {
      layer.current.update(element);
    } else if (page?.isFocused() === false) {
      // It comes after a wait, in which the user went on.
      leave.current();
    } else {
      layer.current = overlay.create(element);
    }
  });
  useEffect(() => page?.addListener('blur', () => layer.current && leave.current()), [page]);
  useEffect(() => () => layer.current?.destroy(), []);
}
