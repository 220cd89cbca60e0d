import { useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';

const SMALLEST = 0.5;

function shrink(text: HTMLElement, lines: number) {
  text.style.zoom = '';
  text.style.paddingTop = '';
  // A word that is wider than its line reaches beyond it, instead of going on in the next one.
  if (lines > 1) text.style.overflowWrap = 'normal';
  const { clientHeight } = text;
  let scale = 1;
  const isTooLarge = () =>
    text.scrollWidth > text.clientWidth || (lines > 1 && text.scrollHeight > text.clientHeight + 2);
  // Smaller letters have other widths, and their lines break elsewhere: that is seen by trying.
  while (scale > SMALLEST && isTooLarge()) {
    const fitting = (scale * text.clientWidth) / text.scrollWidth;
    scale = Math.max(SMALLEST, Math.min(fitting, scale - 0.02));
    text.style.zoom = String(scale);
  }
  // Where it lacks a part of a point, which no measure tells, an ellipsis would take whole letters.
  text.style.textOverflow = isTooLarge() ? '' : 'clip';
  // One line stays level with its neighbours.
  if (lines === 1 && scale < 1) text.style.paddingTop = `${clientHeight * (1 / scale - 1)}px`;
}

/**
 * Browsers can't do it by themselves: the text is measured whenever it or its room changes. In a row
 * its style lets it shrink; its width is that of a view around it.
 */
export function FittingText({ numberOfLines = 1, ...props }: TextProps) {
  const text = useRef<Text & HTMLElement>(null);

  useLayoutEffect(() => {
    const element = text.current;
    if (!element?.parentElement) return;
    // A new observer reports once the page has been laid out, before it is painted: measuring here
    // and now would have it laid out twice.
    const observer = new ResizeObserver(() => shrink(element, numberOfLines));
    observer.observe(element.parentElement);
    return () => observer.disconnect();
  });

  return <Text ref={text} numberOfLines={numberOfLines} {...props} />;
}
