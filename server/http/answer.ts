import type { IncomingMessage, ServerResponse } from 'node:http';
import { TLSSocket } from 'node:tls';
import { openAssistantStream } from '../ai/assistantStreams';
import { tellOfError } from '../core/background/connectionErrors';
import { listen } from '../core/background/push';
import { suggestPlaces } from '../core/places/places';
import { pictureVariants } from '../core/records/captions';
import { say, sayingIn } from '../core/texts/say';
import { customerPages } from '../pages/customerPages';
import { helpFilm, sendFilm } from '../pages/helpFilms';
import { sendStatic } from '../pages/staticFiles';
import { stickerPagesPath } from '../pages/stickerPages';
import { newStickersPath } from '../stickers/stickers';
import { answerCall } from './answerCall';
import { receivePicture, sendFile, sendPicture } from './files';
import { readFields } from './readRequest';
import { OPEN_TO_ALL, sendJson } from './reply';
import {
  devicesPath,
  OWN_FRAMES,
  paperPath,
  sendCustomerPage,
  sendDevices,
  sendNewStickers,
  sendPapers,
  sendSticker,
  sendWebPage,
} from './sendPages';
import { strangersTurn } from './strangersTurn';

/** The maker of the application, as its about page names him. */
const COMPANY = {
  name: '演示软件有限公司',
  telephone: '400-000-0000',
  address: '杭州市西湖区文三路1号',
  caseNumber: '演示备案号 00000000',
};

async function answerOffice(request: IncomingMessage, response: ServerResponse, url: URL) {
  const body = await readFields(request);
  const asked = body.get('interfaceid') ?? url.searchParams.get('interfaceid');
  const company = sayingIn(request.headers['accept-language'] ?? 'zh', () =>
    Object.fromEntries(Object.entries(COMPANY).map(([name, text]) => [name, say(text)])),
  );
  sendJson(response, { code: 0, ...(asked === 'qf-1117' && { data: company }) });
}

/** This machine's own names are one. */
const plainName = (hostname: string) =>
  ['127.0.0.1', '[::1]'].includes(hostname) ? 'localhost' : hostname;

/**
 * Any web site that is open on this machine could send forms, or read pages under a name that it lets
 * point here.
 */
function isOwnRequest({ headers }: IncomingMessage, { hostname }: URL, hasName?: boolean) {
  const isOwnName = hasName || hostname === 'localhost' || /^[\d.]+$|^\[/.test(hostname);
  // The pages of the development server have another port.
  const from = headers.origin?.replace(/^https?:\/\/|:\d+$/g, '');
  return isOwnName && (!from || plainName(from) === plainName(hostname));
}

const LONGEST_PATH = 2_000;

/** What a request is about, unless no file and no page could be called that. */
function addressOf({ url = '/', headers, socket }: IncomingMessage) {
  const scheme = socket instanceof TLSSocket ? 'https' : 'http';
  try {
    const address = new URL(url, `${scheme}://${headers.host ?? 'localhost'}`);
    const path = decodeURIComponent(address.pathname);
    return path.length > LONGEST_PATH || path.includes('\0') ? undefined : address;
  } catch {
    return undefined;
  }
}

export interface Reach {
  /** The exported application. */
  staticDir?: string;
  /** Other devices of the network reach it too. */
  isOpen?: boolean;
}

/** Finds who answers a request, and lets nobody in who has no business here. */
export async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  { staticDir, isOpen }: Reach,
) {
  const url = addressOf(request);
  if (!url) {
    tellOfError(
      'no file can have such an address',
      `A request from ${request.socket.remoteAddress}`,
    );
    return response.writeHead(400, OPEN_TO_ALL).end();
  }
  const path = url.pathname.replace(/\/{2,}/g, '/');
  const isPage = path.startsWith('/web/');
  // Nobody logs in to the pages. The shop's data ask for a login, but everybody knows the demonstration's.
  const hasName = isOpen && !isPage;
  if ((isPage || path.endsWith('.do')) && !isOwnRequest(request, url, hasName)) {
    return response.writeHead(403).end();
  }
  if (isPage) {
    // The application shows some of them within its own.
    response.setHeader('Content-Security-Policy', `${OWN_FRAMES}; script-src 'none'`);
  }
  if (request.method === 'OPTIONS') return response.writeHead(204, OPEN_TO_ALL).end();
  if (path.endsWith('/api.do')) return answerCall(request, response, url);
  // Files and pictures are quickly found.
  const isUpload = path.endsWith('/upload.do');
  const isSearch = path === '/place/v2/suggestion';
  if ((isPage || path.endsWith('.do') || isSearch) && !isUpload) await strangersTurn(response);
  if (path.endsWith('/check.do')) return sendJson(response, { code: 0 });
  if (path.endsWith('/doc/batchMultiUrls.do')) {
    const ids = (url.searchParams.get('ids') ?? '').split(',').filter(Boolean);
    const data = Object.fromEntries(ids.map((id) => [id, pictureVariants(id, url)]));
    return sendJson(response, { code: 0, data });
  }
  if (isSearch) {
    return sendJson(response, suggestPlaces(url.searchParams.get('query') ?? ''));
  }
  if (path.startsWith('/file/')) return sendFile(response, path);
  if (isUpload) return receivePicture(request, response);
  if (path.includes('/doc/stream/')) return sendPicture(response, path);
  if (path === '/push') return listen(url.searchParams.get('cid') ?? '', response);
  if (path === '/events') {
    return openAssistantStream(String(request.headers['x-session-id'] ?? ''), response);
  }
  if (path.endsWith('/callInterface.do')) return answerOffice(request, response, url);
  // Usage statistics and log files have no reader here.
  if (path.endsWith('.do')) return sendJson(response, { code: 0 });
  const film = helpFilm(path);
  if (film) return sendFilm(film, request, response, OPEN_TO_ALL);
  if (path === paperPath) return sendPapers(request, response, url);
  if (path === devicesPath) return sendDevices(request, response);
  if (path === newStickersPath) return sendNewStickers(request, response, url);
  if (path.startsWith(stickerPagesPath)) return sendSticker(request, response, url);
  const customerPage = Object.hasOwn(customerPages, path) && customerPages[path];
  if (customerPage) {
    const form =
      request.method === 'POST' ? Object.fromEntries(await readFields(request)) : undefined;
    return sendCustomerPage(request, response, (nonce) => customerPage(url, nonce, form));
  }
  if (path.startsWith('/web/')) return sendWebPage(request, response, url);
  if (staticDir) return sendStatic(staticDir, decodeURIComponent(path), request, response);
  response.writeHead(404, OPEN_TO_ALL).end();
}
