import type { NavigationState } from '@react-navigation/native';
import type { ScreenProps } from '../navigation/ScreenProps';

/** These name the pane for which a screen acts. A phone shows one screen at a time and has none. */
export function useDuoPublicActionOwnedSource(): null {
  return null;
}

export function useDuoBillDetailPageSource(
  _route: ScreenProps['route'],
  _navigation: ScreenProps['navigation'],
): null {
  return null;
}

/** Why a quick function can't run beside what is open in the other pane. */
export function getDuoQuickFuncDisabledReason(
  _navigation: ScreenProps['navigation'],
  _id: number | string,
  _routeName?: string,
  _sourceKey?: string,
): string | undefined {
  return undefined;
}

export function isDuoBillHistoryBackgroundNavigationDisabled(
  _state: NavigationState,
  _routeKey: string,
  _isInner: boolean,
) {
  return false;
}
