import type { NavigationState, PartialState } from '@react-navigation/native';
import { navigationRef } from './navigationRef';

type State = NavigationState | PartialState<NavigationState>;

const holds = (state: State | undefined, key: string): boolean =>
  Boolean(state?.routes.some((route) => route.key === key || holds(route.state, key)));

/**
 * Calls back once when the page that is in front now has closed; `session` waits until the whole side
 * of the application is left, as by a logout. Gives the end of the watch.
 */
export function whenPageCloses(callback: () => void, of: 'page' | 'session' = 'page'): () => void {
  const container = navigationRef.current;
  const state = container?.isReady() ? container.getRootState() : undefined;
  const route = of === 'session' ? state?.routes[state.index] : navigationRef.getActiveRoute(state);
  const key = route?.key;
  if (!container || !key) return () => undefined;
  const stop = container.addListener('state', () => {
    if (holds(container.getRootState(), key)) return;
    stop();
    callback();
  });
  return stop;
}
