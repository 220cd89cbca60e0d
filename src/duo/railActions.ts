/*
 * Holds header nodes in a module-level map by route key, outside React. One hook writes a page's
 * node from an effect, the other reads it through useSyncExternalStore, and each write calls the
 * listeners so that readers compare again.
 */
import { type ReactNode, useEffect, useSyncExternalStore } from 'react';

let actions = new Map<string, ReactNode>();
const listeners = new Set<() => void>();

function set(routeKey: string, node?: ReactNode) {
  const next = new Map(actions);
  if (node) next.set(routeKey, node);
  else next.delete(routeKey);
  actions = next;
  for (const listener of listeners) listener();
}

/** Shows a header's buttons in the rail, where the page has no room for them. */
export function useDuoPageActions(routeKey: string | undefined, node: ReactNode) {
  useEffect(() => {
    if (routeKey && node) set(routeKey, node);
  }, [routeKey, node]);
  // Separate from the effect above, so that a new node for the same route replaces the old one
  // without a removal in between.
  useEffect(() => {
    if (routeKey) return () => set(routeKey);
  }, [routeKey]);
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function useDuoRailActions(routeKey?: string): ReactNode {
  return useSyncExternalStore(subscribe, () => actions.get(routeKey ?? ''));
}
