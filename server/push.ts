import type { ServerResponse } from 'node:http';

interface Listener {
  cid: string;
  userId: number;
  stream: ServerResponse;
}

const listeners = new Set<Listener>();

/** Keeps the connection open as an event stream of messages for one device. */
export function listen(cid: string, stream: ServerResponse) {
  const listener = { cid, userId: 0, stream };
  stream.writeHead(200, {
    'Content-Type': 'text/event-stream',
    'Cache-Control': 'no-cache',
    'Cross-Origin-Resource-Policy': 'cross-origin',
    'Access-Control-Allow-Origin': '*',
  });
  stream.write(': open\n\n');
  listeners.add(listener);
  stream.on('close', () => listeners.delete(listener));
}

/** From now on messages for this person reach the device. */
export function registerDevice(cid: string, userId: number) {
  for (const listener of listeners) if (listener.cid === cid) listener.userId = userId;
}

/** Sends a message to all devices of these people, or of everybody. */
export function push(message: object, userIds?: number[]) {
  for (const { userId, stream } of listeners) {
    if (userId && (!userIds || userIds.includes(userId))) {
      stream.write(`data: ${JSON.stringify(message)}\n\n`);
    }
  }
}

export function closeListeners() {
  for (const { stream } of listeners) stream.end();
}
