import {
  type NavigationAction,
  type ParamListBase,
  type Router,
  type RouterConfigOptions,
  StackActions,
  type StackActionType,
  type StackNavigationState,
  StackRouter,
  type StackRouterOptions,
} from '@react-navigation/native';
import { routeRegistry } from './routeRegistry';

type State = StackNavigationState<ParamListBase>;

export interface AppStackRouterOptions extends StackRouterOptions {
  /** Routes that begin anew: opening one closes everything else in this stack. */
  entrances?: string[];
}

/** They show whatever they are given, so opening one never means to return to another. */
const hosts = ['ModalScreen', 'SideModalScreen', 'FullModalScreen', 'MenuScreen', 'WebScreen'];

/** Only a web page that was opened with a key is used again, by who names the same one. */
const hostIds = { WebScreen: ({ params }: { params?: { key?: string } }) => params?.key };

const roleOf = (name: string) => routeRegistry[name]?.role;

/** From an open bill only home is returned to: other pages beneath it open anew, and the bill stays. */
function isBeneathBill({ routes }: State, name: string) {
  const bill = routes.findLastIndex((route) => roleOf(route.name) === 'bill_editor');
  const page = routes.findLastIndex((route) => route.name === name);
  return page >= 0 && page < bill && roleOf(name) !== 'home_root';
}

/** Which record a page is about: it gets that, or only its id. */
const recordOf = (params: object = {}) =>
  Object.entries(params)
    .map(([key, value]) => [key, /^(id|key)$|Id$/.test(key) ? value : value?.id])
    .filter(([, id]) => id !== undefined)
    .map(([key, id]) => `${key} ${id}`)
    .sort()
    .join();

/** A page stays with the record that it was opened for: another one's opens above it, and so does a new one. */
function isOfAnother({ routes }: State, name: string, params?: object) {
  const open = routes.findLast((route) => route.name === name);
  if (!open || !params) return false;
  const role = roleOf(name);
  // Whose money or goods it is about can be anywhere in what a form gets. Two quick taps open one.
  if (role === 'plain_editor') return open !== routes.at(-1);
  const isPage = role === 'business_detail' || role === 'business_list';
  return isPage && recordOf(open.params) !== recordOf(params);
}

/** To navigate means to return to the route if it is open: what lies above it is closed. */
export function AppStackRouter(options: AppStackRouterOptions) {
  const router = StackRouter(options) as Router<State, StackActionType | NavigationAction>;
  return {
    ...router,
    getStateForAction(state: State, action: NavigationAction, config: RouterConfigOptions) {
      if (leavesTooLate(state, action)) return state;
      const next = router.getStateForAction(state, returning(state, action), {
        ...config,
        routeGetIdList: { ...config.routeGetIdList, ...hostIds },
      });
      const top = next?.routes.at(-1);
      const isEntered =
        top && options.entrances?.includes(top.name) && !state.routes.includes(top as never);
      return isEntered ? { ...next, index: 0, routes: [top] } : next;
    },
  } as typeof router;
}

function returning(state: State, action: NavigationAction): NavigationAction {
  if (action.type !== 'NAVIGATE') return action;
  const { name, params, merge } = action.payload as {
    name: string;
    params?: { key?: string };
    merge?: boolean;
  };
  const isNew = (hosts.includes(name) && !params?.key) || isOfAnother(state, name, params);
  if (isNew || isBeneathBill(state, name)) return { ...action, ...StackActions.push(name, params) };
  // Without parameters of its own, the route keeps those that it has.
  return { ...action, payload: { ...action.payload, pop: true, merge: merge ?? !params } };
}

type Route = { key?: string; state?: { routes: Route[] } };

export function holds(route: Route, key: string): boolean {
  return route.key === key || Boolean(route.state?.routes.some((child) => holds(child, key)));
}

/**
 * When its form is saved, a page goes back or gives way to the result. If the user closed it before the
 * answer came, the page that is in front by now has to stay.
 */
export function leavesTooLate({ routes, routeNames }: State, action: NavigationAction) {
  const { type, source } = action;
  if (!source || !['GO_BACK', 'POP', 'REPLACE'].includes(type)) return false;
  // Pages of the navigators around this one are left through this one as well, and are none of its own.
  const isOwn = routeNames.some((name) => source.startsWith(`${name}-`));
  return isOwn && !routes.some((route) => holds(route as Route, source));
}
