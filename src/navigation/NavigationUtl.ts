import { type NavigationState, StackActions } from '@react-navigation/native';

interface Navigation {
  getState(): NavigationState | undefined;
  dispatch(action: ReturnType<typeof StackActions.pop>): void;
}

const HOME = 'IndexTabScreen';

/** Finds the way back to the screen from which a task was started. */
export const NavigationUtl = {
  /** To be merged into the parameters of the route that is opened: what lies beneath it. */
  put(navigation: Navigation) {
    const routes = navigation.getState()?.routes ?? [];
    return {
      RouteKeys: routes.map(({ key, name, params }) => ({ key, routeName: name, params })),
    };
  },

  includesRouteName(routeName: string, navigation: Navigation): boolean {
    return Boolean(navigation.getState()?.routes.some((route) => route.name === routeName));
  },

  /** Closes what lies above the route. Without such a route beneath, it goes home. */
  goBackTo(routeName: string, navigation: Navigation) {
    const state = navigation.getState();
    if (!state) return;
    const beneath = state.routes.slice(0, state.index).map((route) => route.name);
    const target = beneath.lastIndexOf(beneath.includes(routeName) ? routeName : HOME);
    const home = target === -1 ? 0 : target;
    if (state.index > home) navigation.dispatch(StackActions.pop(state.index - home));
  },
};
