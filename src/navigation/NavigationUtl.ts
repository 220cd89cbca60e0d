import type { NavigationState } from '@react-navigation/native';
import { closePagesAbove } from '../duo/closePagesAbove';

interface Navigation {
  getState(): NavigationState | undefined;
  dispatch: Parameters<typeof closePagesAbove>[0]['dispatch'];
}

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

  /**
   * Closes what lies above the route, but nothing that is half typed, such as an open sale. Without such a
   * route beneath, it goes home.
   */
  goBackTo(routeName: string, navigation: Navigation) {
    const state = navigation.getState();
    if (!state) return;
    const beneath = state.routes.slice(0, state.index);
    const place = beneath.findLast(({ name }) => name === routeName) ?? state.routes[0];
    closePagesAbove(navigation, place.key);
  },
};
