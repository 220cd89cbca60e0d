import { useEffect, useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

const SMALLEST = 0.5;

function shrink(text: HTMLElement) {
  text.style.zoom = '';
  const { clientWidth, scrollWidth } = text;
  if (scrollWidth <= clientWidth) return;
  text.style.zoom = String(Math.max(SMALLEST, clientWidth / (scrollWidth + 1)));
}

/** Browsers can't do it by themselves: the text is measured whenever it or its room changes. */
export function FittingText({ style, ...props }: TextProps) {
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

  return <Text ref={text} numberOfLines={1} {...props} style={[styles.text, style]} />;
}

const styles = StyleSheet.create({ text: { flexShrink: 1 } });
