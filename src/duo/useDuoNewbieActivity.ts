import { NavigationContext, useRoute } from '@react-navigation/native';
import { useContext, useEffect, useMemo } from 'react';
import { captureSession } from '../core/loading/captureSession';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { getDuoRailActivePath, isDuoRailBusinessScope, readDuoRailRootState } from './DuoRailScope';
import { captureDuoSessionOwner, isDuoSessionOwnerValid } from './DuoSessionOwner';

interface Navigation {
  isFocused(): boolean;
  addListener(type: 'focus' | 'blur', listener: () => void): () => void;
}

type State = NonNullable<ReturnType<typeof readDuoRailRootState>>;

/** All that leads from the root to the route: navigators, routes and their parameters. */
function findPath(state: State | undefined, key: string): unknown[] | undefined {
  for (const route of state?.routes ?? []) {
    const step = [state?.key, route.key, route.params];
    if (route.key === key) return step;
    const rest = findPath(route.state, key);
    if (rest) return [...step, ...rest];
  }
  return undefined;
}

function readPlace(key: string) {
  const root = readDuoRailRootState(navigationRef.current as never);
  if (!root || !isDuoRailBusinessScope(root)) return undefined;
  const path = findPath(root, key);
  return path?.[1] === getDuoRailActivePath(root)?.[0].key ? path : undefined;
}

/** Begins with the login of this moment, and with the place where the route is first found. */
export function createDuoNewbieActivity(routeKey: string, navigation?: Navigation) {
  const owner = captureDuoSessionOwner(stores);
  const isSameSession = captureSession();
  let place: unknown[] | undefined;
  let isRetired = !owner?.user;
  const stops = new Set<() => void>();

  const activity = {
    /** Once false after the page was there, it stays so. */
    valid(): boolean {
      if (isRetired) return false;
      const now = readPlace(routeKey);
      const isSameLogin = isSameSession() && isDuoSessionOwnerValid(owner, stores);
      // The navigators report a page only after it has been drawn for the first time.
      if (!place && !now && isSameLogin) return false;
      place ??= now;
      const isSamePlace =
        now?.length === place?.length && now?.every((part, index) => part === place?.[index]);
      isRetired = !isSameLogin || !isSamePlace;
      return !isRetired;
    },
    /** Also in use, so that a place measured now is one that the user sees. */
    canMeasure: () => activity.valid() && navigation?.isFocused() !== false,
    /** Tells whenever one of the answers may have changed. Gives the end of it. */
    subscribe(listener: () => void): () => void {
      const removers = [
        navigationRef.current?.addListener('state', listener),
        navigation?.addListener('focus', listener),
        navigation?.addListener('blur', listener),
      ];
      function stop() {
        stops.delete(stop);
        for (const remove of removers.splice(0)) remove?.();
      }
      stops.add(stop);
      return stop;
    },
    dispose() {
      isRetired = true;
      for (const stop of stops) stop();
    },
  };
  return activity;
}

export type DuoNewbieActivity = ReturnType<typeof createDuoNewbieActivity>;

/**
 * Whether the page still stands where it stood, with the same parameters, login and shop. Asked
 * after a wait, before anything is done for the page:
 *
 *     const activity = useDuoNewbieActivity();
 *     const place = await measure(button);
 *     if (activity.valid()) showHint(place);
 *
 * `canMeasure()` asks besides whether the page is in use, in either pane. In a navigator inside a
 * page it watches that page as well.
 */
export function useDuoNewbieActivity() {
  const { key, params } = useRoute();
  const navigation = useContext(NavigationContext) as Navigation | undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: other parameters make it another page
  const activity = useMemo(
    () => createDuoNewbieActivity(key, navigation),
    [key, params, navigation],
  );
  useEffect(() => {
    activity.valid();
    return activity.dispose;
  }, [activity]);
  return activity;
}
