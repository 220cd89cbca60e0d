import type { ServerResponse } from 'node:http';
import type { Session } from './session';

interface Listener {
  cid: string;
  userId: number;
  unitId: number;
  stream: ServerResponse;
}

/** `type` is a message kind of the application, `body` what its observer reads. */
interface Message {
  type: string;
  body?: object;
}

const listeners = new Set<Listener>();

/** Keeps the connection open as an event stream of messages for one device. */
export function listen(cid: string, stream: ServerResponse) {
  const listener = { cid, userId: 0, unitId: 0, stream };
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
export function registerDevice(
  cid: string,
  { userId, unitId }: Pick<Session, 'userId' | 'unitId'>,
) {
  for (const listener of listeners) {
    if (listener.cid === cid) Object.assign(listener, { userId, unitId });
  }
}

/** Sends a message to the devices of a unit's people, or only to those of one of them. */
export function push(message: Message, to: { unitId: number; userId?: number }) {
  for (const { userId, unitId, stream } of listeners) {
    if (unitId !== to.unitId || (to.userId && to.userId !== userId)) continue;
    stream.write(`data: ${JSON.stringify(message)}\n\n`);
  }
}

export function closeListeners() {
  for (const { stream } of listeners) stream.end();
}
