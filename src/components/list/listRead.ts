/** What a list read answers when it was dropped: no change, and no error either. */
export const LIST_READ_SKIPPED = Symbol('list read skipped');

export function isListReadSkipped(value: unknown): boolean {
  return value === LIST_READ_SKIPPED;
}

interface Operation {
  cancel: () => void;
}

interface ReadState {
  registration?: unknown;
  operation?: Operation;
}

const readStates = new WeakMap<object, ReadState>();

function readStateOf(list: object): ReadState {
  let state = readStates.get(list);
  if (!state) {
    state = {};
    readStates.set(list, state);
  }
  return state;
}

export interface ListRead {
  /** The answer of the request, or the skip marker as soon as the read is dropped. */
  settle<T>(request: Promise<T>): Promise<T | typeof LIST_READ_SKIPPED>;
  /** Ends the read; true unless another one has taken over. */
  end(): boolean;
}

/**
 * Starts a read of the list. A first page drops the read under way; a next page waits for
 * nobody, so it isn't started (undefined) while another read runs.
 */
export function beginListRead(list: object, isRefresh: boolean): ListRead | undefined {
  const state = readStateOf(list);
  if (state.operation && !isRefresh) return undefined;
  state.operation?.cancel();
  let cancel = () => {};
  const cancelled = new Promise<typeof LIST_READ_SKIPPED>((resolve) => {
    cancel = () => resolve(LIST_READ_SKIPPED);
  });
  const operation: Operation = { cancel };
  state.operation = operation;
  return {
    async settle(request) {
      const answer = await Promise.race([cancelled, request]);
      return state.operation === operation ? answer : LIST_READ_SKIPPED;
    },
    end() {
      if (state.operation === operation) state.operation = undefined;
      return !state.operation;
    },
  };
}

/** Ties the reads of a list to one owner; a new owner drops the read of the former one. */
export function adoptListReadInstance(list: object, registration: unknown): () => void {
  const state = readStateOf(list);
  if (state.registration !== registration) {
    state.registration = registration;
    cancelOperation(state);
  }
  let released = false;
  return () => {
    if (released) return;
    released = true;
    if (state.registration !== registration) return;
    state.registration = undefined;
    cancelOperation(state);
  };
}

/** What is under way comes too late: the list stays as it is. */
export function dropListRead(list: object) {
  cancelOperation(readStateOf(list));
}

function cancelOperation(state: ReadState) {
  const operation = state.operation;
  state.operation = undefined;
  operation?.cancel();
}
