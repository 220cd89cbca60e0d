import type { ServerResponse } from 'node:http';
import { openEventStream, sendEvent } from '../core/background/eventStream';
import { param, tenantOf } from '../core/params';
import type { Right } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { find } from '../core/records/record';

/** The window in which each login reads its answers. */
const streams = new Map<string, ServerResponse>();

/** The assistant tells all figures of the business. */
const mayAsk = (session: Session) =>
  session.isBoss && param('tenant', tenantOf(session), 'rofa_tenlo_enabled') === '1';

export const assistantRight: Right = (_form, session) =>
  mayAsk(session) ? [] : refuse('您当前暂无该权限');

/** Tells a login something, unless it has no window open; who has logged out meanwhile hears only that. */
export function tellAssistant(sessionId: string, name: string, event: object = {}) {
  const stream = streams.get(sessionId);
  if (!stream) return;
  const isOpen = Boolean(findSession(sessionId, ''));
  sendEvent(stream, JSON.stringify(isOpen ? event : {}), isOpen ? name : 'session_invalid');
  if (!isOpen) stream.end();
}

export const isListening = (sessionId: string) => streams.has(sessionId);

/** Keeps the connection open on which a login reads its answers. A newer window takes it over. */
export function openAssistantStream(sessionId: string, stream: ServerResponse) {
  const session = findSession(sessionId, '');
  if (!session || !mayAsk(session)) {
    tellAssistant(sessionId, 'session_invalid');
    stream.writeHead(session ? 403 : 401, { 'Access-Control-Allow-Origin': '*' }).end();
    return;
  }
  const at = new Date().toISOString();
  tellAssistant(sessionId, 'superseded', { at });
  streams.get(sessionId)?.end();
  streams.set(sessionId, stream);
  openEventStream(stream, {
    onBeat() {
      if (!findSession(sessionId, '')) tellAssistant(sessionId, 'session_invalid');
    },
    onClose() {
      if (streams.get(sessionId) === stream) streams.delete(sessionId);
    },
  });
  const displayName = find('hr_staff', session.userId, session)?.userName;
  tellAssistant(sessionId, 'connected', { displayName, at });
}

export function closeAssistantStreams() {
  for (const stream of streams.values()) stream.end();
  streams.clear();
}
