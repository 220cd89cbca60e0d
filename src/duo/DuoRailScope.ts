/**
 * Decides from the navigation state whether the user is inside the business part of the
 * application. The root state is read from the container, the active route is followed down
 * through the nested states, and the path is judged by its first name, its length and the names
 * listed here, which exclude it at any depth. Whatever can't be read or is malformed becomes null
 * on the way and counts as not business.
 */
export const DUO_RAIL_AUTH_ROUTE_NAMES = [
  'AuthStack',
  'AuthLoadingScreen',
  'CodeStack',
  'PwdStack',
  'FaceIdStack',
  'LaunchStackScreen',
  'LaunchScreen',
  'IndustryScreen',
  'IndustrySeletionScreen',
  'IndustrySeletionCheckScreen',
  'NewFeatureScreen',
];

interface Route {
  key: string;
  name: string;
  params?: object;
  state?: State;
}

interface State {
  key?: string;
  routes: Route[];
  index?: number;
}

interface Container {
  isReady?(): boolean;
  getRootState?(): State | undefined;
  addListener?(type: 'state', listener: () => void): () => void;
}

/** The routes in front, from the root down to the screen; null when there is no sound state. */
export function getDuoRailActivePath(root?: State | null): Route[] | null {
  const path: Route[] = [];
  const seen = new Set<State>();
  for (let state = root; state; state = path.at(-1)?.state) {
    if (typeof state !== 'object' || seen.has(state) || !Array.isArray(state.routes)) return null;
    seen.add(state);
    // A missing index looks up -1, which finds nothing, so the state is refused rather than read
    // at its first route.
    const route = state.routes[state.index ?? -1];
    if (!route?.key || !route.name || typeof route.name !== 'string') return null;
    path.push(route);
  }
  return path.length ? path : null;
}

/** Whether the user is at the shop's business, not on the way into the application. */
export function isDuoRailBusinessScope(state?: State | null): boolean {
  const path = getDuoRailActivePath(state);
  // DrawerScreen with one route below it gives a length of 2 and isn't enough; a third level must
  // be open.
  if (!path || path.length < 3 || path[0].name !== 'DrawerScreen') return false;
  return !path.some(({ name }) => DUO_RAIL_AUTH_ROUTE_NAMES.includes(name));
}

export function readDuoRailRootState(container?: Container | null): State | null {
  try {
    // Only an explicit false stops here; a container without isReady is still asked for its state.
    if (!container || container.isReady?.() === false) return null;
    return container.getRootState?.() ?? null;
  } catch {
    return null;
  }
}

export function isDuoRailBusinessScopeCurrent(container?: Container | null): boolean {
  return isDuoRailBusinessScope(readDuoRailRootState(container));
}
