/** Whether the page of a pop-up still stands where it stood, and is in use. */
export interface ServiceActivity {
  subscribe(listener: () => void): () => void;
  valid(): boolean;
  canInteract(): boolean;
  /** It has ended for good. */
  terminal(): boolean;
}

type Phase = 'closed' | 'opening' | 'open' | 'closing' | 'waiting';

/**
 * One menu of a page that stands beside another one. Presses, the pop-up's own reports and changes of the
 * page come in any order; in the end it is open when it was last asked to be, and its page can be used.
 */
export function createServiceMenu(activity: ServiceActivity) {
  let isMounted = false;
  let phase: Phase = 'closed';
  let isWanted = false;
  const listeners = new Set<() => void>();
  const isVisible = () => phase === 'opening' || phase === 'open';

  function publish() {
    if (!isMounted) return;
    for (const listener of listeners) listener();
  }
  function go(next: Phase) {
    phase = next;
    publish();
  }

  const menu = {
    get visible() {
      return isVisible();
    },
    available: () => isMounted && activity.valid() && phase === 'closed' && !isWanted,

    request(isOpen: boolean) {
      if (!isMounted || (isOpen && !activity.canInteract())) return;
      isWanted = isOpen;
      if (phase === 'closed' && isOpen) phase = 'opening';
      else if (phase === 'open' && !isOpen) phase = 'closing';
      else if (phase === 'waiting' && !isOpen) phase = 'closed';
      publish();
    },
    toggle: () => menu.request(!isWanted),

    /** The pop-up has appeared. */
    onShow() {
      if (!isMounted || phase !== 'opening') return;
      // It may end the activity.
      activity.valid();
      go(isWanted && !activity.terminal() ? 'open' : 'closing');
    },
    /** It has gone. */
    onDismiss() {
      if (!isMounted || phase !== 'closing') return;
      if (isWanted && !activity.terminal()) {
        go(activity.canInteract() ? 'opening' : 'waiting');
        return;
      }
      isWanted = false;
      go('closed');
    },

    /** The page or its use may have changed. */
    refresh() {
      if (!isMounted) return;
      if (activity.terminal() && (isWanted || isVisible() || phase === 'waiting')) {
        isWanted = false;
        go(isVisible() ? 'closing' : 'closed');
      } else if (phase === 'waiting' && isWanted && activity.canInteract()) go('opening');
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    mount() {
      isMounted = true;
      return activity.subscribe(menu.refresh);
    },
    dispose() {
      isMounted = false;
      isWanted = false;
      listeners.clear();
    },
  };
  return menu;
}
