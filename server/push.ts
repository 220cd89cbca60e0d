import type { ServerResponse } from 'node:http';
import { findSession } from './sessions';

interface Listener {
  cid: string;
  /** The login that the device goes with; empty until it has told it. */
  sessionId: string;
  stream: ServerResponse;
}

/** `type` is a message kind of the application, `body` what its observer reads. */
interface Message {
  type: string;
  body?: object;
}

/** Everybody in a unit, one of its people, or the one device that a login belongs to. */
type Receiver = { unitId: number; userId?: number } | { sessionId: string };

const listeners = new Set<Listener>();

/** Keeps the connection open as an event stream of messages for one device. */
export function listen(cid: string, stream: ServerResponse) {
  const listener = { cid, sessionId: '', stream };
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

/** From now on messages for this login reach the device. */
export function registerDevice(cid: string, sessionId: string) {
  for (const listener of listeners) {
    if (listener.cid === cid) listener.sessionId = sessionId;
  }
}

function isMeant(sessionId: string, to: Receiver) {
  if ('sessionId' in to) return sessionId === to.sessionId;
  // Whoever has logged out or changed the shop meanwhile hears nothing of the former one.
  const session = findSession(sessionId, '');
  return session?.unitId === to.unitId && (!to.userId || session.userId === to.userId);
}

export function push(message: Message, to: Receiver) {
  for (const { sessionId, stream } of listeners) {
    if (isMeant(sessionId, to)) stream.write(`data: ${JSON.stringify(message)}\n\n`);
  }
}

export function closeListeners() {
  for (const { stream } of listeners) stream.end();
}
