type Callback = (...args: never[]) => unknown;

/** Where a new customer goes who was added while a profile asked for one. */
export interface DuoProfileAddOrigin {
  /** The navigation as the profile sees it, or nothing. */
  read: () => unknown;
  /** The route of the picker. */
  selector: { key: string; params?: object };
  navigation: unknown;
  /** Whether no other customer was begun since. */
  isCurrent: () => boolean;
  /** The screen on which the customer is added. */
  child?: { key: string; params?: object; store: unknown };
}

interface Registry {
  rejected: symbol;
  callbacks: WeakSet<Callback>;
  readers: WeakMap<Callback, () => unknown>;
  addOrigins: WeakMap<Callback, DuoProfileAddOrigin>;
  completions: WeakSet<object>;
}

// Kept by the process, so that code which is loaded a second time knows the same callbacks.
const shared = globalThis as unknown as Record<symbol, Registry | undefined>;
const REGISTRY = Symbol.for('quillo.duo.profile-selection-disposition.v1');

function registry() {
  shared[REGISTRY] ??= {
    rejected: Symbol.for('quillo.duo.profile-selection-rejected.v1'),
    callbacks: new WeakSet(),
    readers: new WeakMap(),
    addOrigins: new WeakMap(),
    completions: new WeakSet(),
  };
  return shared[REGISTRY];
}

/** What a step of the selection gives back when it refuses to act: the picker then stays open. */
export const rejectDuoProfileSelection = () => registry().rejected;

export const isDuoProfileSelectionRejected = (value: unknown) => value === registry().rejected;

/** Marks what a customer profile, on a screen with two panes, passes to the picker. */
export function markDuoProfileSelectionCallback<T extends Callback>(
  callback: T,
  reader?: () => unknown,
): T {
  registry().callbacks.add(callback);
  if (reader) registry().readers.set(callback, reader);
  return callback;
}

export const isDuoProfileSelectionCallback = (callback?: Callback) =>
  Boolean(callback && registry().callbacks.has(callback));

export function registerDuoProfileAddOrigin<T extends Callback>(
  handler: T,
  selectionCallback: Callback,
  selector: DuoProfileAddOrigin['selector'],
  navigation: unknown,
  isCurrent: () => boolean,
): T {
  if (isDuoProfileSelectionCallback(selectionCallback)) {
    const read = registry().readers.get(selectionCallback) ?? (() => undefined);
    registry().addOrigins.set(handler, { read, selector, navigation, isCurrent });
  }
  return handler;
}

/** Closes the screens of the selection by itself. */
export interface DuoProfileCompletion {
  select(choose: () => unknown): unknown;
}

export const isDuoProfileCompletion = (value: unknown): value is DuoProfileCompletion =>
  typeof value === 'object' && value !== null && registry().completions.has(value);
