import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as pause } from 'node:timers/promises';
import { call, whole } from '../call';
import { byContract, type Sent } from '../contract/contract';
import { doAtOnce } from '../core/background/daily';
import { openEventStream, sendEvent } from '../core/background/eventStream';
import { decideOutside } from '../core/background/outsideWork';
import { askedFrom } from '../core/people/askedFrom';
import type { Reply } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { testControl } from '../core/testControl';
import { worksFrom } from './connections';
import { readFields } from './readRequest';
import { sendJson } from './reply';
import { strangersTurn } from './strangersTurn';

/** `BY_CONTRACT=1`, or a header of one request, shows how the application gets on with a server that isn't this one. */
const answersAs = (form: Sent, isByContract: boolean, ask: (read: Sent) => Reply) =>
  isByContract ? byContract(form, ask, { tell: ({ text }) => console.error(text) }) : ask(form);

/** Whoever reads a text as it grows gets it in one piece. */
function sendAsEvents(response: ServerResponse, data: object) {
  openEventStream(response, { onClose: () => undefined });
  sendEvent(response, JSON.stringify(data));
  sendEvent(response, '{}', 'done');
  response.end();
}

export async function answerCall(request: IncomingMessage, response: ServerResponse, url: URL) {
  // Some callers repeat their fields in the address.
  const form: Sent = Object.fromEntries([...url.searchParams, ...(await readFields(request))]);
  const apiKey = String(form.apiKey);
  if (apiKey === 'test-control' && testControl.isOn) {
    if (form.method === 'outside') decideOutside(Number.POSITIVE_INFINITY);
    if (/^(seller|shop)Report$/.test(form.method)) doAtOnce(form.method);
    testControl.set(form.method, JSON.parse(form.rule ?? '{}'));
    return sendJson(response, { code: 0, data: { calls: testControl.calls(form.method) } });
  }
  const { delayMs, drop, refuse: msg, code = -1 } = testControl.take(apiKey, form);
  if (delayMs) await pause(delayMs);
  if (drop === 'before') return response.destroy();
  if (findSession(form.sessionId, '')) worksFrom(request.socket);
  else await strangersTurn(response);
  const ask = (read: Sent) =>
    askedFrom(request.socket.remoteAddress, () => call(read, url.origin, url.pathname));
  const isByContract = Boolean(process.env.BY_CONTRACT || request.headers['by-contract']);
  const reply = msg
    ? { code, msg, data: null }
    : await whole(answersAs(form, isByContract, ask), form);
  // Whoever waited for an outside service may have gone: a stream to him would never end.
  if (drop === 'after' || response.destroyed) return response.destroy();
  if (request.headers.accept === 'text/event-stream' && reply.code === 0) {
    return sendAsEvents(response, reply.data);
  }
  sendJson(response, reply);
}
