import { type RefObject, useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { measureInWindow, type WindowFrame } from '../../platform/measureInWindow';
import { useLayout } from '../theme/DuoMeasuredLayout';

/**
 * Where an element lies while something is open beside it, and the room between the edges of its pane.
 * Both follow when the window is turned or the page changes sides.
 */
export function useAnchor(element: RefObject<View | null>) {
  const { left = 0, width, height } = useLayout();
  const [frame, setFrame] = useState<WindowFrame>();
  const isOpen = useRef(false);

  async function measure() {
    const next = await measureInWindow(element.current);
    if (isOpen.current) setFrame(next);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another place needs another measure
  useEffect(() => {
    if (isOpen.current) measure();
  }, [left, width, height]);

  return {
    frame,
    room: { left, right: left + width },
    open() {
      isOpen.current = true;
      return measure();
    },
    close() {
      isOpen.current = false;
      setFrame(undefined);
    },
  };
}
