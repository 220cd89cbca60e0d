import type { Edge } from 'react-native-safe-area-context';
import type { DuoDisplay, DuoPortraitHeader } from '../../duo/useDuoDisplay';

export const HEADER_HEIGHT = 44;

/** Where the search header's row stands; beside panes the display says so. */
export function getDuoSearchHeaderLayout(
  mode: DuoDisplay['mode'],
  railWidth: number,
  portraitHeader?: DuoPortraitHeader,
) {
  return {
    /** The rail beside the panes shows the actions. */
    transferActions: mode === 'outer' && railWidth > 0,
    compact: Boolean(portraitHeader),
    top: portraitHeader?.rowTop ?? 0,
    height: portraitHeader?.rowHeight ?? HEADER_HEIGHT,
    left: portraitHeader?.actionsLeft ?? 0,
    right: portraitHeader?.actionsRight ?? 0,
    headerHeight: portraitHeader?.headerHeight ?? HEADER_HEIGHT,
  };
}

/** The edges of the device that the header keeps clear: its own row may already lie below the top. */
export const getDuoSearchHeaderEdges = (isTopClear: boolean): Edge[] =>
  isTopClear ? ['left'] : ['top'];
