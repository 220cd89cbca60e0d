import type { NavigationState } from '@react-navigation/native';
import { navigationRef } from './navigationRef';

/** The home page and what lies above it, while the shop's business is in front. */
export function getMainStackState() {
  const drawer = navigationRef.current?.getRootState()?.routes.at(-1)?.state;
  return drawer?.routes[0]?.state as NavigationState | undefined;
}
