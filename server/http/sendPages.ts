import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { withNonce } from '../core/documents/html';
import { askedFrom } from '../core/people/askedFrom';
import { answerPhone } from '../core/people/phoneCookies';
import { transaction } from '../core/records/db';
import { sayingIn } from '../core/texts/say';
import { devicesPage } from '../pages/devicesPage';
import { inLanguageOf } from '../pages/inLanguageOf';
import { countTap, newStickersPage, stickerPage } from '../pages/stickerPages';
import { webPage } from '../pages/webPage';
import { paperPage } from '../print/printedPapers';
import { readFields } from './readRequest';
import { OPEN_TO_ALL } from './reply';

/** Shows what the shop's printers have printed. */
export const paperPath = '/web/paper';

/** Lets the shop's cloud devices read, and go onto a network. */
export const devicesPath = '/web/devices';

export const OWN_FRAMES = "frame-ancestors 'self' http://localhost:*";

/** What a page brings itself runs, shows its pictures and asks this server; nothing that was typed does. */
const policyFor = (nonce: string) =>
  `${OWN_FRAMES}; default-src 'none'; style-src 'unsafe-inline'; script-src 'nonce-${nonce}'; connect-src 'self'; img-src 'self' data:`;

const isFromHere = ({ socket }: IncomingMessage) =>
  /^(::1|(::ffff:)?127\.)/.test(socket.remoteAddress ?? '');

export async function sendWebPage(request: IncomingMessage, response: ServerResponse, url: URL) {
  const isSent = request.method === 'POST';
  const body = isSent ? await readFields(request) : undefined;
  const nonce = randomUUID();
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': 'text/html; charset=utf-8',
    'Content-Security-Policy': policyFor(nonce),
    'Cross-Origin-Embedder-Policy': 'require-corp',
  };
  const languages = request.headers['accept-language'];
  const page = await sayingIn(languages ?? 'zh', () =>
    webPage(url, isFromHere(request), body && Object.fromEntries(body)),
  );
  response.writeHead(200, headers).end(inLanguageOf(languages, withNonce(page, nonce)));
}

/** Nobody logs in to use them either. */
export async function sendDevices(request: IncomingMessage, response: ServerResponse) {
  if (!isFromHere(request)) return response.writeHead(403).end();
  const isSent = request.method === 'POST';
  const body = isSent ? await readFields(request) : undefined;
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' };
  const page = devicesPage(body && Object.fromEntries(body));
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}

/** Papers name customers, and nobody logs in to see them: they stay on this machine. */
export function sendPapers(request: IncomingMessage, response: ServerResponse, url: URL) {
  if (!isFromHere(request)) return response.writeHead(403).end();
  const nonce = randomUUID();
  const headers = {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
    // Whatever a program sends to be printed, it never runs here.
    'Content-Security-Policy': `${OWN_FRAMES}; default-src 'none'; style-src 'unsafe-inline'; script-src 'nonce-${nonce}'; connect-src 'self'; img-src data:`,
  };
  const page = paperPage(url.searchParams.has('part'), nonce);
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}

/** Tablets and computers may be the shop's own, on which one customer after the other types his number. */
const isPhone = ({ headers }: IncomingMessage) =>
  /^(?!.*iPad).*Mobile/.test(headers['user-agent'] ?? '');

/** Anybody opens them, and they lie on the application's own address: nothing that was typed may run. */
export function sendCustomerPage(
  request: IncomingMessage,
  response: ServerResponse,
  pageWith: (nonce: string) => string,
) {
  const nonce = randomUUID();
  const headers = {
    'Content-Type': 'text/html; charset=utf-8',
    'Cache-Control': 'no-store',
    'Content-Security-Policy': policyFor(nonce),
    // What an address opens is told to no other site.
    'Referrer-Policy': 'same-origin',
    'Cross-Origin-Embedder-Policy': 'require-corp',
    // The application shows it in a frame, in development from another port.
    'Cross-Origin-Resource-Policy': 'cross-origin',
  };
  const languages = request.headers['accept-language'];
  const page = () => sayingIn(languages ?? 'zh', () => pageWith(nonce));
  const { answer, kept } = askedFrom(request.socket.remoteAddress, () =>
    answerPhone(isPhone(request) ? (request.headers.cookie ?? '') : undefined, page),
  );
  // A phone is known for half a year after its last visit, under http, as the shop's links have it, and https.
  const terms = `Path=/web; Max-Age=${180 * 86_400}; HttpOnly; SameSite=Lax`;
  const cookies = Array.from(kept, ([name, value]) => `${name}=${value}; ${terms}`);
  response.writeHead(200, { ...headers, 'Set-Cookie': cookies });
  response.end(inLanguageOf(languages, answer));
}

export async function sendSticker(request: IncomingMessage, response: ServerResponse, url: URL) {
  if (request.method === 'POST') {
    const form = Object.fromEntries(await readFields(request));
    transaction(() => countTap(url, form));
    return response.writeHead(204).end();
  }
  sendCustomerPage(request, response, (nonce) => transaction(() => stickerPage(url, nonce)));
}

/** Whoever has a new sticker can bind it: they stay on this machine. */
export function sendNewStickers(request: IncomingMessage, response: ServerResponse, url: URL) {
  if (!isFromHere(request)) return response.writeHead(403).end();
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' };
  const page = newStickersPage(url);
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}
