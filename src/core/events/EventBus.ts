import type { Json } from '../Json';

type Listener = (payload?: Json) => void;

const listeners = new Map<string, Listener[]>();

function on(name: string, listener: Listener) {
  listeners.set(name, [...(listeners.get(name) ?? []), listener]);
}

function off(name: string, listener: Listener) {
  const left = [...(listeners.get(name) ?? [])];
  const index = left.indexOf(listener);
  if (index >= 0) left.splice(index, 1);
  listeners.set(name, left);
}

/** Tells stores and screens that don't know each other what has changed. */
export const EventBus = {
  on,
  off,
  addListener: on,
  removeListener: off,
  emit(name: string, payload?: unknown) {
    for (const listener of listeners.get(name) ?? []) listener(payload);
  },
};
