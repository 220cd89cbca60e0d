import { createContext, useContext } from 'react';

export interface DuoPortraitHeader {
  actionsLeft: number;
  actionsRight: number;
  statusClusterLeft: number;
  rowTop: number;
  rowHeight: number;
  headerHeight: number;
  homeHeaderHeight: number;
}

/** How the screens are laid out: on a phone one at a time, on a device with two panes side by side. */
export interface DuoDisplay {
  isDuoDevice: boolean;
  isDuo: boolean;
  isInner: boolean;
  mode: 'inner' | 'outer';
  railWidth: number;
  railSide?: 'left' | 'right';
  portraitHeader?: DuoPortraitHeader;
}

const phone: DuoDisplay = {
  isDuoDevice: false,
  isDuo: false,
  isInner: false,
  mode: 'outer',
  railWidth: 0,
};

export const DuoDisplayContext = createContext(phone);

export function useDuoDisplay(): DuoDisplay {
  return useContext(DuoDisplayContext);
}
