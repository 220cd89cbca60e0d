/*
 * Remembers on an editor's route that its bill has been saved, by writing the route's own key into
 * one of its parameters. Marking first looks for the mark in the navigation state and dispatches
 * only when it is missing, while clearing dispatches null without looking. Both give false when
 * the route key or dispatch is absent.
 */
import { CommonActions, type NavigationAction } from '@react-navigation/native';

// On the parameters of another route, to which they were copied, the mark means nothing.
const MARK = 'duoDraftCompletedForKey';

interface MarkedRoute {
  key?: string;
  params?: object;
}

interface Navigation {
  getState?(): { routes: MarkedRoute[] } | undefined;
  dispatch?(action: NavigationAction): void;
}

/** Whether the bill that was edited on this route has been saved. */
export function isDuoBillDraftComplete({ key, params }: MarkedRoute): boolean {
  // Without the check of the key, a route with neither key nor mark would compare undefined with
  // undefined and count as complete.
  return Boolean(key) && (params as Record<string, unknown> | undefined)?.[MARK] === key;
}

export function markDuoBillDraftCompletion(navigation?: Navigation, routeKey?: string): boolean {
  return isMarked(navigation, routeKey) || setMark(navigation, routeKey, routeKey);
}

export function clearDuoBillDraftCompletion(navigation?: Navigation, routeKey?: string): boolean {
  return setMark(navigation, routeKey, null);
}

function isMarked(navigation?: Navigation, routeKey?: string) {
  if (!routeKey || !navigation?.dispatch) return false;
  try {
    const route = navigation.getState?.()?.routes.find(({ key }) => key === routeKey);
    return Boolean(route && isDuoBillDraftComplete(route));
  } catch {
    // A state that can't be read counts as unmarked, so the mark is dispatched again.
    return false;
  }
}

function setMark(navigation?: Navigation, routeKey?: string, value?: string | null) {
  if (!routeKey || !navigation?.dispatch) return false;
  // The source aims the action at this route; without it the focused route would receive the
  // parameter.
  navigation.dispatch({ ...CommonActions.setParams({ [MARK]: value }), source: routeKey });
  return true;
}
