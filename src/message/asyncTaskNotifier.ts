import type { MessageBody } from './messageApi';

type Listener = (body: MessageBody) => unknown;

const listeners = new Map<string, Set<Listener>>();

/** Says which of the server's tasks have ended, by their kind such as "batchEnableSpu". */
export const asyncTaskNotifier = {
  /** Gives back what removes this listener, and no other. */
  on(kind: string, listener: Listener) {
    const own = listeners.get(kind) ?? new Set();
    listeners.set(kind, own.add(listener));
    return () => {
      own.delete(listener);
    };
  },

  /** Removes all listeners of a kind. */
  off(kind: string) {
    listeners.delete(kind);
  },

  triggerMsg(body: MessageBody) {
    for (const listener of listeners.get(String(body.jobType)) ?? []) listener(body);
  },
};
