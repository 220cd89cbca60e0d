import {
  type NavigationAction,
  type NavigationState,
  StackActions,
} from '@react-navigation/native';

/** From where a scanned order was started: the user lands there again when it is done. */
export interface ScanOrderCompletion {
  navigatorKey: string;
  originKey: string;
}

interface Navigation {
  getState(): NavigationState | undefined;
  dispatch(action: NavigationAction): void;
  navigate(name: string, params?: object): void;
}

export function captureScanOrderCompletion(
  navigation: Navigation,
  routeKey: string,
): ScanOrderCompletion | undefined {
  const state = navigation.getState();
  const index = state?.routes.findIndex(({ key }) => key === routeKey) ?? -1;
  if (!state?.key || index < 1) return undefined;
  return { navigatorKey: state.key, originKey: state.routes[index - 1].key };
}

/** The stack of the flow, as long as the navigation still stands in it. */
function flowStack(navigation: Navigation, token?: ScanOrderCompletion) {
  if (!token?.navigatorKey || !token.originKey) return undefined;
  const state = navigation.getState();
  return state?.key === token.navigatorKey ? state : undefined;
}

export function isScanOrderOriginActive(navigation: Navigation, token?: ScanOrderCompletion) {
  const state = flowStack(navigation, token);
  return Boolean(state && state.routes[state.index]?.key === token?.originKey);
}

/** Closes all screens of the flow. False when its origin is gone: the caller goes back as usual. */
export function finishScanOrderCompletion(navigation: Navigation, token?: ScanOrderCompletion) {
  const state = flowStack(navigation, token);
  const origin = state?.routes.findIndex(({ key }) => key === token?.originKey) ?? -1;
  const focused = state?.routes[state.index];
  if (!state || !focused || origin < 0 || state.index < origin) return false;
  if (state.index > origin) {
    const pop = StackActions.pop(state.index - origin);
    navigation.dispatch({ ...pop, source: focused.key, target: state.key });
  }
  return true;
}

/** Opens a screen on top of the flow's own stack, also when one of that name is already open. */
export function pushScanOrderScreen(
  navigation: Navigation,
  name: string,
  params?: { scanOrderCompletion?: ScanOrderCompletion },
) {
  const state = flowStack(navigation, params?.scanOrderCompletion);
  if (!state) return navigation.navigate(name, params);
  const push = StackActions.push(name, params);
  navigation.dispatch({ ...push, source: state.routes[state.index].key, target: state.key });
}
