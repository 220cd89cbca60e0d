/*
 * Runs the application's stack router by itself, so that tests can send actions and read the route
 * names without rendering. The state lives in a closure, and each handled action replaces it.
 */
import type {
  NavigationAction,
  ParamListBase,
  StackNavigationState,
} from '@react-navigation/native';
import { StackActions } from '@react-navigation/native';
import { AppStackRouter, type AppStackRouterOptions } from './AppStackRouter';

/** A stack without screens, for tests. */
export function testStack(routeNames: string[], options: AppStackRouterOptions = {}) {
  const router = AppStackRouter(options);
  const config = { routeNames, routeParamList: {}, routeGetIdList: {} };
  let state = router.getInitialState(config) as StackNavigationState<ParamListBase>;
  const stack = {
    getState: () => state,
    dispatch(given: NavigationAction | ((now: typeof state) => NavigationAction)) {
      // A function is given the present state, for actions that depend on it.
      const action = typeof given === 'function' ? given(state) : given;
      const next = router.getStateForAction(state, action, config);
      // The router answers null to an action it doesn't handle, and the state stays. Other results
      // may be partial, so they are completed before the next action builds on them.
      if (next) state = router.getRehydratedState(next, config);
    },
    navigate(name: string, params?: object) {
      stack.dispatch({ type: 'NAVIGATE', payload: { name, params } });
    },
    push(name: string, params?: object) {
      stack.dispatch(StackActions.push(name, params));
    },
    names: () => state.routes.map(({ name }) => name),
  };
  return stack;
}
