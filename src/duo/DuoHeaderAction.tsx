import type { ReactNode } from 'react';
import type { GestureResponderEvent } from 'react-native';
import type { DuoDisplay } from './useDuoDisplay';

type PressHandler = (event: GestureResponderEvent) => void;

/** The press properties of an action in a screen's header. */
export function useDuoHeaderAction(onPress?: PressHandler) {
  return { onPress, disabled: false };
}

/** Wraps a touchable in a screen's header. */
export function DuoHeaderActionTouchable({ children }: { children: ReactNode }) {
  return children;
}

/** Whether the header's actions stand in the rail beside the panes. A phone has none. */
export function shouldMoveDuoHeaderActions(_platform: string, _moves: true, _display: DuoDisplay) {
  return false;
}

interface ActionRoute {
  ownerId: string;
  routeName: string;
}

export function getDuoHeaderActionRoute(
  _ownerRoute?: { key: string; name: string },
  _ownerId?: string,
): ActionRoute | undefined {
  return undefined;
}
