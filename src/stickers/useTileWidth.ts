import { useLayout } from '../components/theme/DuoMeasuredLayout';

interface Tiles {
  /** The narrowest that a tile can be. */
  least: number;
  gap: number;
  /** What the page keeps free at both sides together. */
  margins: number;
}

/** Tiles share the width of their pane, two in a row at least. */
export function useTileWidth({ least, gap, margins }: Tiles) {
  const width = useLayout().width - margins;
  const columns = Math.max(2, Math.floor((width + gap) / (least + gap)));
  return Math.floor((width - gap * (columns - 1)) / columns);
}
