import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { isDuoNavigatorCapableAtLaunch } from './isDuoNavigatorCapableAtLaunch';

/** How the screens are laid out: on a phone one at a time, on a wide window two side by side. */
export interface DuoDisplay {
  /** Whether this run can show panes at all. */
  isDuoDevice: boolean;
  /** Wide enough for the rail. */
  isDuo: boolean;
  /** Wide enough for two pages. */
  isInner: boolean;
  mode: 'inner' | 'outer';
  railWidth: number;
  railSide?: 'left' | 'right';
}

const RAIL_FROM = 600;
const TWO_PAGES_FROM = 840;
export const RAIL_WIDTH = 64;

export function duoDisplayOf(
  windowWidth: number,
  isDuoDevice = isDuoNavigatorCapableAtLaunch,
): DuoDisplay {
  const isDuo = isDuoDevice && windowWidth >= RAIL_FROM;
  const isInner = isDuo && windowWidth >= TWO_PAGES_FROM;
  return {
    isDuoDevice,
    isDuo,
    isInner,
    mode: isInner ? 'inner' : 'outer',
    railWidth: isDuo ? RAIL_WIDTH : 0,
    railSide: isDuo ? 'left' : undefined,
  };
}

export function useDuoDisplay(): DuoDisplay {
  const { width } = useWindowDimensions();
  return useMemo(() => duoDisplayOf(width), [width]);
}

/** Beside a single page the rail has room for the buttons of its header. */
export const shouldMoveDuoHeaderActions = ({ mode, railWidth }: DuoDisplay) =>
  mode === 'outer' && railWidth > 0;
