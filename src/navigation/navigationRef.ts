/*
 * Gives code outside of components a handle on the navigation container. Its navigating methods
 * build an action and send it through `dispatch`, while the getters read from the container and
 * fall back to undefined or an empty object. The route list and the last route name are held per
 * created reference and have to be set from outside.
 */
import {
  CommonActions,
  type NavigationAction,
  type NavigationContainerRef,
  type NavigationState,
  type PartialState,
  StackActions,
} from '@react-navigation/native';

// biome-ignore lint/suspicious/noExplicitAny: each route has parameters of its own
type Params = Record<string, any>;
type Container = NavigationContainerRef<Record<string, Params | undefined>>;
type State = NavigationState | PartialState<NavigationState>;

/** Navigates from anywhere. Before its container is there, its operations do nothing. */
export function createNavigationRef() {
  let allRoutes: string[] = [];
  let lastRouteName = '';
  const ref = {
    /** Set by the container that is given this object as its reference. */
    current: null as Container | null,

    navigate(name: string, params?: Params) {
      ref.dispatch(CommonActions.navigate(name, params));
    },
    push(name: string, params?: Params) {
      ref.dispatch(StackActions.push(name, params));
    },
    pop() {
      ref.dispatch(StackActions.pop());
    },
    // Sends the stack's pop and not the library's general `goBack` action, which a tab or drawer
    // router would answer, too.
    goBack() {
      ref.pop();
    },
    popToTop() {
      ref.dispatch(StackActions.popToTop());
    },
    // The navigator that takes this action keeps this one route, so nothing is left in it to go
    // back to.
    reset(name: string, params: Params = {}) {
      ref.dispatch(CommonActions.reset({ index: 0, routes: [{ name, params }] }));
    },
    dispatch(action: NavigationAction) {
      if (ref.current?.isReady()) ref.current.dispatch(action);
    },

    getCurrentRouteName: (): string | undefined => ref.current?.getCurrentRoute()?.name,
    getCurrentRouteParams: (): Params => ref.current?.getCurrentRoute()?.params ?? {},
    // Follows the nested states down to the innermost route. A partial state may lack its index,
    // and then the last route counts: of three routes, the one at 2.
    getActiveRoute(state?: State): State['routes'][number] | undefined {
      const route = state?.routes[state.index ?? state.routes.length - 1];
      return route?.state ? ref.getActiveRoute(route.state) : route;
    },

    get lastRouteName() {
      return lastRouteName;
    },
    setLastRouteName(name: string) {
      lastRouteName = name;
    },
    setAllRoutes(names: string[]) {
      allRoutes = names;
    },
    // Unknown names are ignored, and until `setAllRoutes` is called that means all of them.
    safeNavigate(name: string, params?: Params) {
      if (allRoutes.includes(name)) ref.navigate(name, params);
    },
  };
  return ref;
}

export const navigationRef = createNavigationRef();
