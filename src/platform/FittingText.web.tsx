import { useEffect, useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';

const SMALLEST = 0.5;

function shrink(text: HTMLElement) {
  text.style.zoom = '';
  text.style.paddingTop = '';
  const { clientWidth, scrollWidth, clientHeight } = text;
  if (scrollWidth <= clientWidth) return;
  const scale = Math.max(SMALLEST, clientWidth / (scrollWidth + 1));
  text.style.zoom = String(scale);
  // It stays on one line with its neighbours.
  text.style.paddingTop = `${clientHeight * (1 / scale - 1)}px`;
}

/**
 * Browsers can't do it by themselves: the text is measured whenever it or its room changes. In a row
 * its style lets it shrink.
 */
export function FittingText(props: TextProps) {
  const text = useRef<Text & HTMLElement>(null);

  useLayoutEffect(() => {
    if (text.current) shrink(text.current);
  });
  useEffect(() => {
    const element = text.current;
    if (!element?.parentElement) return;
    const observer = new ResizeObserver(() => shrink(element));
    observer.observe(element.parentElement);
    return () => observer.disconnect();
  }, []);

  return <Text ref={text} numberOfLines={1} {...props} />;
}
