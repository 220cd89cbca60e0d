/**
 * Tracks open overlays as token objects, compared by identity, so that two overlays of one route
 * close separately. Opening and closing tell one set of listeners; a change of the active route
 * key tells another. One broker is made for the whole module, and the hook hands that same object
 * to all callers.
 */
interface Token {
  ownerKey: string;
  blocking: boolean;
}

/** Keeps the open menus, pickers and sheets, each of which belongs to one route. */
export function createDuoTransientOverlayBroker() {
  const open = new Set<Token>();
  const listeners = new Set<() => void>();
  const availabilityListeners = new Set<() => void>();
  let activeRouteKey: string | undefined;

  const subscribeTo = (set: Set<() => void>) => (listener: () => void) => {
    set.add(listener);
    return () => {
      set.delete(listener);
    };
  };
  const notify = (set: Set<() => void>) => {
    // Goes over a copy, so that a listener may subscribe or unsubscribe during the round without
    // changing who is told in it.
    for (const listener of [...set]) listener();
  };

  return {
    open(ownerKey: string, { blocking = false } = {}): Token | undefined {
      const token = { ownerKey, blocking };
      open.add(token);
      notify(listeners);
      return token;
    },
    isCurrent: (token: Token | undefined, ownerKey: string) =>
      Boolean(token && open.has(token) && token.ownerKey === ownerKey),
    close(token?: Token) {
      // delete() answers false for a token that is no longer open, so closing twice, or after
      // closeAll(), tells nobody.
      if (token && open.delete(token)) notify(listeners);
    },
    closeAll() {
      if (!open.size) return;
      open.clear();
      notify(listeners);
    },
    getBlockingCount: () => [...open].filter(({ blocking }) => blocking).length,
    subscribe: subscribeTo(listeners),

    setActiveRouteKey(key?: string) {
      if (key === activeRouteKey) return;
      activeRouteKey = key;
      notify(availabilityListeners);
    },
    getActiveRouteKey: () => activeRouteKey,
    /** On a phone the screen in front is the only one that can ask. */
    canOpen: (_routeKey: string) => true,
    subscribeAvailability: subscribeTo(availabilityListeners),
  };
}

const shared = { broker: createDuoTransientOverlayBroker(), active: false };

export function useDuoTransientOverlay() {
  return shared;
}
