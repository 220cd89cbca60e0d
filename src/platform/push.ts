import type { Json } from '../core/Json';
import type { PushClient } from './PushClient';

type Listener = (payload: Json) => void;

const listeners = new Set<Listener>();

/** Notifications from the push service, as far as the device has one. */
export const push = {
  /** No service is built in for phones, so nothing ever comes. */
  start(_client: PushClient) {},
  stop() {},

  /** Tells which notification the user has tapped. */
  onClick(listener: Listener): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  /** Called by the device's side. */
  click(payload: Json) {
    for (const listener of listeners) listener(payload);
  },
};
