import type { RouteRole } from '../../navigation/routeRegistry';

interface StackRoute {
  key: string;
  name: string;
}

/** The part of a stack's state that says which page stands where. */
export interface PaneStackState {
  index: number;
  routes: StackRoute[];
  /** From a route to the one whose action opened it. */
  duoRouteSourceKeys?: Record<string, string>;
}

export type RoleOf = (routeName: string) => RouteRole | undefined;

/** What lies in each place, the lowest first. */
export interface Panes {
  left: string[];
  right: string[];
  /** A page that has both sides for itself, with what lies over it. */
  over: string[];
  /** Covers the whole window: camera and pictures, with what they open. */
  window: string[];
  /** What is entered on the left, a bill or a delivery, is being paid or has been. */
  isLocked: boolean;
}

export const isPage = (role?: RouteRole) => Boolean(role) && role !== 'native_fullscreen';

const WINDOW = 'window';

/** For each route the page over which it lies, a page being its own; `WINDOW` covers them all. */
export function hostsOf({ routes, duoRouteSourceKeys = {} }: PaneStackState, roleOf: RoleOf) {
  const hosts = new Map<string, string>();
  // Where only one page has room nobody notes who opened what: it lies over whatever was in front.
  let beneath = routes[0].key;
  for (const { key, name } of routes) {
    const role = roleOf(name);
    if (isPage(role)) {
      beneath = key;
      hosts.set(key, key);
    } else if (role) {
      beneath = WINDOW;
      hosts.set(key, WINDOW);
    } else hosts.set(key, hosts.get(duoRouteSourceKeys[key]) ?? beneath);
  }
  return hosts;
}

const editors = ['bill_editor', 'plain_editor'];
const afterPayment = ['settlement', 'success'];

/** Which page stands where, beside which other one, and what lies over it. */
export function resolvePanes(state: PaneStackState, isSplit: boolean, roleOf: RoleOf): Panes {
  const routes = state.routes.slice(0, state.index + 1);
  const hosts = hostsOf({ ...state, routes }, roleOf);
  const pages = routes.filter(({ key, name }) => isPage(roleOf(name)) && hosts.get(key) === key);
  const lastPage = pages.at(-1) ?? routes[0];
  const above = routes.slice(routes.indexOf(lastPage) + 1).map(({ key }) => key);
  const isWindow = (key: string) => hosts.get(key) === WINDOW;
  const window = above.filter(isWindow);
  const nothing = { left: [], right: [], over: [], window, isLocked: false };
  if (!isSplit) {
    return { ...nothing, over: [lastPage.key, ...above.filter((key) => !isWindow(key))] };
  }

  const editor = pages.findLastIndex(({ name }) => roleOf(name) === 'bill_editor');
  const layers = ({ key }: StackRoute) => [
    key,
    ...routes
      .map((route) => route.key)
      .filter((other) => other !== key && hosts.get(other) === key),
  ];
  if (pages.length < 2 && editor < 0) return { ...nothing, over: layers(lastPage) };

  // A bill keeps its place for as long as it lasts, whatever is opened beside it.
  const left = editor < 0 ? pages[pages.length - 2] : pages[editor];
  const right = lastPage === left ? undefined : lastPage;
  const beside = pages.slice(pages.indexOf(left) + 1);
  const isAny = (roles: string[]) => (page: StackRoute) => roles.includes(roleOf(page.name) ?? '');
  return {
    ...nothing,
    left: layers(left),
    right: right ? layers(right) : [],
    // Also while something covers the payment: it may be on its way to the server.
    isLocked: isAny(editors)(left) && beside.some(isAny(afterPayment)),
  };
}

/** The pages and sheets that take touches: on top of their pane, not covered and not locked. */
export function routesInUse({ left, right, over, window, isLocked }: Panes): string[] {
  const top = window.at(-1) ?? over.at(-1);
  if (top) return [top];
  return [...(isLocked ? [] : left.slice(-1)), ...right.slice(-1)];
}

export type Place = 'left' | 'right' | 'over' | 'window';

/** Where the route is in sight. What lies under something opaque isn't. */
export function placeOf(
  key: string,
  panes: Panes,
  isTransparent: (key: string) => boolean,
): Place | undefined {
  const places = ['left', 'right', 'over', 'window'] as const;
  const place = places.find((name) => panes[name].includes(key));
  if (!place) return undefined;
  const above = panes[place].slice(panes[place].indexOf(key) + 1);
  if (place !== 'window') above.push(...panes.window);
  return above.every(isTransparent) ? place : undefined;
}
