import { useState } from 'react';
import { useLayout } from '../components/theme/DuoMeasuredLayout';

interface Tiles {
  /** The narrowest that a tile can be. */
  least: number;
  gap: number;
  /** What the page keeps free at both sides together. */
  margins: number;
}

/**
 * Tiles share the width of their page, two in a row at least. Its scroll view tells what a scroll bar
 * leaves of it: `onContentSizeChange={measure}`.
 */
export function useTileWidth({ least, gap, margins }: Tiles) {
  const pane = useLayout().width;
  const [content, measure] = useState(pane);
  const width = Math.min(pane, content) - margins;
  const columns = Math.max(2, Math.floor((width + gap) / (least + gap)));
  return { width: Math.floor((width - gap * (columns - 1)) / columns), measure };
}
