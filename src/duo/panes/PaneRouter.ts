import type {
  NavigationAction,
  ParamListBase,
  Router,
  RouterConfigOptions,
  StackActionType,
  StackNavigationState,
} from '@react-navigation/native';
import {
  AppStackRouter,
  type AppStackRouterOptions,
  holds,
  leavesTooLate,
} from '../../navigation/AppStackRouter';
import { hostsOf, isPage, type RoleOf, resolvePanes, routesInUse } from './resolvePanes';

export type PaneState = StackNavigationState<ParamListBase> & {
  duoRouteSourceKeys?: Record<string, string>;
};
type Action = NavigationAction & {
  payload?: { name?: string; count?: number };
  /** The source is only where the user happens to be, as for one without any. */
  isFromOutside?: boolean;
};
type Route = PaneState['routes'][number];

export interface PaneRouterOptions extends AppStackRouterOptions {
  roleOf: RoleOf;
  isSplit(): boolean;
  /** The route whose pane was touched last. It stands for calls that come from no page. */
  getTouched(): string | undefined;
  /** A page that nobody sees wants to come forward: what lies above it closes, after its questions. */
  onReturn(firstAbove: string): void;
}

/**
 * One history for both panes. What a page does happens as on a phone, where that page would be in
 * front: what was opened beside it closes first, unless the new screen only lies over it.
 */
export function PaneRouter(options: PaneRouterOptions) {
  const { roleOf, isSplit, getTouched, onReturn } = options;
  const phone = AppStackRouter(options) as Router<PaneState, StackActionType | NavigationAction>;

  function sourceOf(state: PaneState, { source }: Action): Route {
    const holder = source && state.routes.find((route) => holds(route, source));
    if (holder) return holder;
    const touched = getTouched();
    const panes = resolvePanes(state, isSplit(), roleOf);
    const pane = [panes.left, panes.right].find((keys) => touched && keys.includes(touched));
    const inUse = routesInUse(panes).find((key) => pane?.includes(key));
    return state.routes.find(({ key }) => key === inUse) ?? state.routes[state.index];
  }

  /** Closes the route and all that was opened from it or beside it. */
  function close(state: PaneState, { key, name }: Route): PaneState | null {
    const index = state.routes.findIndex((route) => route.key === key);
    if (index < 1) return null;
    const hosts = hostsOf(state, roleOf);
    const sources = state.duoRouteSourceKeys ?? {};
    const closesPages = isPage(roleOf(name));
    const closed = new Set([key]);
    for (const route of state.routes.slice(index + 1)) {
      const isBeside = closesPages && isPage(roleOf(route.name));
      const isOver = closed.has(hosts.get(route.key) ?? '') || closed.has(sources[route.key]);
      if (isBeside || isOver) closed.add(route.key);
    }
    return keep(state, (route) => !closed.has(route.key));
  }

  /** The stack as it would be if the page were in front. A bill that stays keeps its goods picker. */
  function inFront(state: PaneState, source: Route, stays: boolean): PaneState {
    const hosts = hostsOf(state, roleOf);
    const page = state.routes.find(({ key }) => key === hosts.get(source.key));
    if (!page) return state;
    const isBill = stays && roleOf(page.name) === 'bill_editor';
    const above = state.routes.slice(state.routes.indexOf(page) + 1);
    const first = above.find(({ name }) => {
      const role = roleOf(name);
      return isPage(role) && !(isBill && role === 'bill_picker');
    });
    return (first && close(state, first)) ?? state;
  }

  function openPage(state: PaneState, action: Action, source: Route, config: RouterConfigOptions) {
    const exact = action.type === 'REPLACE' && { source: source.key, target: state.key };
    return phone.getStateForAction(inFront(state, source, !exact), { ...action, ...exact }, config);
  }

  /** What lies over a page has a stack of its own there: the other side doesn't notice. */
  function openOver(state: PaneState, action: Action, source: Route, config: RouterConfigOptions) {
    const hosts = hostsOf(state, roleOf);
    const host = hosts.get(source.key);
    const isHere = (route: Route) => route === source || hosts.get(route.key) === host;
    const here = keep(state, isHere);
    const exact = action.type === 'REPLACE' && { source: source.key, target: state.key };
    const result = phone.getStateForAction(here, { ...action, ...exact }, config);
    if (!result) return null;
    const after = new Map(result.routes.map((route) => [route.key, route as Route]));
    const staying = state.routes.flatMap((route) => {
      const kept = isHere(route) ? after.get(route.key) : route;
      after.delete(route.key);
      return kept ?? [];
    });
    return keep({ ...state, routes: [...staying, ...after.values()] }, () => true);
  }

  function next(state: PaneState, action: Action, config: RouterConfigOptions) {
    if (leavesTooLate(state, action)) return state;
    const { type, payload } = action;
    if (type === 'GO_BACK' && !action.source) return close(state, backKeyTarget(state));
    const source = sourceOf(state, action);
    if (type === 'GO_BACK' || (type === 'POP' && payload?.count === 1)) return close(state, source);
    if (!['NAVIGATE', 'PUSH', 'REPLACE'].includes(type)) {
      return phone.getStateForAction(state, action, config);
    }

    const isForPage = isPage(roleOf(payload?.name ?? ''));
    const open = isForPage ? openPage : openOver;
    const result = open(state, action, source, config) as PaneState | null;
    const opened = result?.routes.find(({ key }) => !state.routes.some((old) => old.key === key));
    if (!opened) return result;
    const sources = state.duoRouteSourceKeys ?? {};
    // What the rail or a message opens stays when a picker that was in front closes.
    const isOnItsOwn = isForPage && (action.isFromOutside || !action.source);
    const opener =
      (type === 'REPLACE' && sources[source.key]) ||
      (isOnItsOwn && hostsOf(state, roleOf).get(source.key)) ||
      source.key;
    return { ...result, duoRouteSourceKeys: { ...sources, [opened.key]: opener } };
  }

  /** The page opened last; a goods picker beside its bill is no step of its own. */
  function backKeyTarget(state: PaneState): Route {
    const front = state.routes[state.index];
    const { left } = resolvePanes(state, true, roleOf);
    const beside = state.routes.find(({ key }) => key === left[0]);
    const isPicker = roleOf(front.name) === 'bill_picker' && roleOf(beside?.name ?? '');
    return beside && isPicker === 'bill_editor' ? beside : front;
  }

  return {
    ...phone,
    getStateForAction(state: PaneState, action: Action, config: RouterConfigOptions) {
      return isSplit()
        ? next(state, action, config)
        : phone.getStateForAction(state, action, config);
    },
    getStateForRouteFocus(state: PaneState, key: string) {
      const { left, right, over } = resolvePanes(state, isSplit(), roleOf);
      const index = state.routes.findIndex((route) => route.key === key);
      const isInSight = [left[0], right[0], over[0]].includes(key);
      if (!isInSight && state.routes[index + 1]) onReturn(state.routes[index + 1].key);
      return state;
    },
  } as typeof phone;
}

function keep(state: PaneState, test: (route: Route) => boolean): PaneState {
  const routes = state.routes.filter(test);
  return { ...state, routes, index: routes.length - 1 };
}
