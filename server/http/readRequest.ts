import type { IncomingMessage } from 'node:http';
import { sessionOfPage } from '../core/people/pageTokens';
import { refuse, refuseSession } from '../core/people/session';
import { findSession } from '../core/people/sessions';

const MAX_BYTES = 64 * 1024 * 1024;

/** The largest bill of a wholesaler needs less, and to read more of a form takes the time of all tills. */
const MOST_OF_FORMS = 4 * 1024 * 1024;

/** Logins, and the forms of pages, need far less. */
const MOST_OF_STRANGERS = 64 * 1024;

const MOST_CHUNKS = 100;

/** The application's common fields stand before all others, in a form and beside a file. */
const SESSION_FIELD = /\bsessionId(?:=|"\r\n\r\n)([\w-]+)/;

function isLoggedIn(start: Buffer) {
  const [, id] = SESSION_FIELD.exec(start.toString('latin1')) ?? [];
  return Boolean(id && (findSession(id, '') ?? sessionOfPage(id, 'platform')));
}

/** What a stranger sends is neither kept nor taken apart beyond a few fields: tills would wait for it. */
export async function readBody(request: IncomingMessage, most = MAX_BYTES) {
  const chunks: Buffer[] = [];
  let size = 0;
  let isKnown: boolean | undefined;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > MAX_BYTES) throw new Error('The request is too large');
    if (size > most) chunks.length = 0;
    else if (isKnown !== false) chunks.push(chunk);
    // Each byte can come by itself, and kept so it takes hundreds.
    if (isKnown === undefined && chunks.length > MOST_CHUNKS) {
      chunks.splice(0, chunks.length, Buffer.concat(chunks));
    }
    if (size <= MOST_OF_STRANGERS || isKnown !== undefined) continue;
    isKnown = isLoggedIn(Buffer.concat(chunks));
    if (!isKnown) chunks.length = 0;
  }
  if (isKnown === false) refuseSession();
  if (size > most) refuse('提交的内容过多，请分批操作');
  return Buffer.concat(chunks);
}

/** No method and no page has as many; taking millions apart would keep the tills waiting. */
const MOST_FIELDS = 200;

const [PLUS, BLANK] = Buffer.from('+ ');

/** A long text takes a second where the fields have to be rid of it. */
function withBlanks(body: Buffer) {
  for (let place = 0; place < body.length; place += 1)
    if (body[place] === PLUS) body[place] = BLANK;
  return body;
}

export async function readFields(request: IncomingMessage) {
  const body = await readBody(request, MOST_OF_FORMS);
  let place = -1;
  for (let count = 1; count <= MOST_FIELDS; count += 1) {
    place = body.indexOf('&', place + 1);
    if (place < 0) return new URLSearchParams(withBlanks(body).toString());
  }
  throw new Error('The form has too many fields');
}
