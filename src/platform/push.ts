import { listenToServer } from './eventStream';
import type { PushClient } from './PushClient';
import { randomUuid } from './randomUuid';

/** What a notification of the device says of its message. */
export interface TappedNotification {
  msgId?: number | string;
  /** The message as JSON text. */
  payloadMsg?: string;
  /** Whom it was shown to, where that is known. */
  reader?: string;
}

type Listener = (payload: TappedNotification) => void;

const listeners = new Set<Listener>();

/** Stands in an address, so it says nothing about who is logged in. */
const cid = randomUuid();

let end = () => {};

/** What the business server tells the device while the application is open. */
export const push = {
  start({ serverUrl, onEvent }: PushClient) {
    end();
    end = listenToServer({
      address: () => new URL(`push?cid=${cid}`, serverUrl()),
      onOpen: () => onEvent({ type: 'cid', cid }),
      onEvent: ({ data }) => onEvent({ type: 'payload', payload: data }),
    });
  },
  stop: () => end(),

  /** Tells which notification the user has tapped. */
  onClick(listener: Listener): () => void {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  /** Called by the device's side. */
  click(payload: TappedNotification) {
    for (const listener of listeners) listener(payload);
  },
};
