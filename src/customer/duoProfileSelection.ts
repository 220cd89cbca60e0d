type Callback = (...args: never[]) => unknown;

interface Registry {
  rejected: symbol;
  callbacks: WeakSet<Callback>;
}

// Kept by the process, so that code which is loaded a second time knows the same callbacks.
const shared = globalThis as unknown as Record<symbol, Registry | undefined>;
const REGISTRY = Symbol.for('quillo.duo.profile-selection-disposition.v1');

function registry() {
  shared[REGISTRY] ??= {
    rejected: Symbol.for('quillo.duo.profile-selection-rejected.v1'),
    callbacks: new WeakSet(),
  };
  return shared[REGISTRY];
}

/** What a step of the selection gives back when it refuses to act: the picker then stays open. */
export const rejectDuoProfileSelection = () => registry().rejected;

export const isDuoProfileSelectionRejected = (value: unknown) => value === registry().rejected;

/** Marks what a customer profile, on a screen with two panes, passes to the picker. */
export function markDuoProfileSelectionCallback<T extends Callback>(callback: T): T {
  registry().callbacks.add(callback);
  return callback;
}

export const isDuoProfileSelectionCallback = (callback?: Callback) =>
  Boolean(callback && registry().callbacks.has(callback));
