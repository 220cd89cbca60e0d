import type { ScreenProps } from '../../navigation/ScreenProps';

type Navigation = ScreenProps['navigation'];
type FocusEvent = 'focus' | 'blur';

/**
 * Tells the screens of both panes whether they are in use. The library knows one focused page, and
 * everything that waits for it (scanners, reloading lists, buttons) would be dead on the left.
 */
export class PaneFocus {
  private readonly listeners = new Map<string, Set<(event: object) => void>>();
  private known: string[] = [];

  constructor(
    private readonly getInUse: () => string[],
    /** A goods picker beside its bill has no way back of its own. */
    private readonly isBesideBill: (key: string) => boolean,
  ) {}

  /** The page's own navigation object, focused while the page is in use. */
  wrap(navigation: Navigation, key: string): Navigation {
    const isOwn = (type: string): type is FocusEvent => type === 'focus' || type === 'blur';
    const wrapped = {
      ...navigation,
      canGoBack: () => !this.isBesideBill(key) && navigation.canGoBack(),
      isFocused: () =>
        this.getInUse().includes(key) && navigation.getParent()?.isFocused() !== false,
      addListener: (type: string, listener: (event: object) => void) => {
        if (!isOwn(type)) return navigation.addListener(type as never, listener as never);
        const listeners = this.listenersOf(type, key);
        listeners.add(listener);
        return () => {
          listeners.delete(listener);
        };
      },
      removeListener: (type: string, listener: (event: object) => void) => {
        if (isOwn(type)) this.listenersOf(type, key).delete(listener);
        else navigation.removeListener(type as never, listener as never);
      },
    };
    return wrapped as unknown as Navigation;
  }

  /** After each change. A page that is in use again after another one had its turn hears of it too. */
  update(returned: (string | undefined)[]) {
    const inUse = this.getInUse();
    const { known } = this;
    this.known = inUse;
    if (!known.length) return;
    const isStaying = (key: string) => !returned.includes(key);
    for (const key of known) if (!inUse.includes(key) || !isStaying(key)) this.emit('blur', key);
    for (const key of inUse) if (!known.includes(key) || !isStaying(key)) this.emit('focus', key);
  }

  /** The whole stack has been covered or uncovered. */
  emitToAll(type: FocusEvent) {
    for (const key of this.getInUse()) this.emit(type, key);
  }

  private emit(type: FocusEvent, key: string) {
    for (const listener of this.listenersOf(type, key)) listener({ type, target: key });
  }

  private listenersOf(type: FocusEvent, key: string) {
    const id = `${type} ${key}`;
    const listeners = this.listeners.get(id) ?? new Set();
    this.listeners.set(id, listeners);
    return listeners;
  }
}
