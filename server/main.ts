import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import {
  createServer,
  type IncomingMessage,
  type RequestListener,
  type Server,
  type ServerResponse,
} from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { dirname, join } from 'node:path';
import { TLSSocket } from 'node:tls';
import { gzip } from 'node:zlib';
import { dropAnswers } from './ai/answerQuestion';
import { closeAssistantStreams, openAssistantStream } from './ai/assistantStreams';
import { call } from './call';
import { byContract } from './contract/contract';
import { allUnits, doAllDailyWork, doAtOnce } from './core/background/daily';
import { doLongWork } from './core/background/longWork';
import { decideOutside } from './core/background/outsideWork';
import { closeListeners, listen } from './core/background/push';
import { findFile } from './core/documents/files';
import { CONTROLS, script, withNonce } from './core/documents/html';
import { shownPicture, takePicture } from './core/documents/pictures';
import { param } from './core/params';
import { askedFrom } from './core/people/askedFrom';
import { ownCertificate } from './core/people/certificate';
import { sessionOfPage } from './core/people/pageTokens';
import { SECURITY_CODE } from './core/people/securityCode';
import { type Form, Refusal, refuse, refuseSession } from './core/people/session';
import { findSession } from './core/people/sessions';
import { suggestPlaces } from './core/places/places';
import { pictureVariants } from './core/records/captions';
import { closeDb, openDb, transaction, value, writeBackWhenQuiet } from './core/records/db';
import { testControl } from './core/testControl';
import { say, sayingIn } from './core/texts/say';
import { openTo } from './core/visitorAddress';
import { english } from './demo/english';
import { beginOwnShop, type OwnShop } from './demo/ownShop';
import { type DemoLanguage, demoLogins, prepareShop } from './demo/seed';
import { demoSecurityCode } from './demo/seedUnit';
import { acceptScannerLink, closeScannerLinks } from './devices/scanners';
import { sampleCardsPath } from './finance/sampleCards';
import { allStyles } from './goods/styleFilter';
import { hasLogin } from './login/accounts';
import { tellReaders } from './message/newMessages';
import { customerPages } from './pages/customerPages';
import { devicesPage } from './pages/devicesPage';
import { diaryReportPage, ownPagesPath, TO_OWN_PAGE } from './pages/diaryReportPage';
import { helpFilm, sendFilm } from './pages/helpFilms';
import { merchantServicePage } from './pages/merchantPages';
import { inLanguageOf } from './pages/pageInEnglish';
import { startPrintProgram } from './pages/printProgram';
import { marketPath, smsPage, smsPagesPath, TO_SMS_PAGE } from './pages/smsPages';
import { smsPayPage } from './pages/smsPayPage';
import { sendStatic } from './pages/staticFiles';
import { countTap, newStickersPage, stickerPage, stickerPagesPath } from './pages/stickerPages';
import { creditsPage } from './pages/tryOnPages';
import { wholesalerPage, wholesalerPath } from './pages/wholesalerPage';
import { paperPage } from './print/printedPapers';
import { readTicketPicture } from './purchase/ticketPictures';
import { newStickersPath } from './stickers/stickers';

/** Shows what the shop's printers have printed. */
export const paperPath = '/web/paper';

/** Lets the shop's cloud devices read, and go onto a network. */
export const devicesPath = '/web/devices';

export { SHOP_LANGUAGES } from './demo/ownShopNames';
export { demoLogins, demoSecurityCode, newStickersPath, sampleCardsPath, wholesalerPath };

/** Where the application looks for the program unless a shop says otherwise. */
export const PRINT_PORT = 22232;

const MAX_BYTES = 64 * 1024 * 1024;

const OPEN_TO_ALL = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': '*',
  'Cross-Origin-Resource-Policy': 'cross-origin',
};

const LARGE_CHARACTERS = 10_000;

function sendJson(response: ServerResponse, content: object) {
  const headers = { ...OPEN_TO_ALL, 'Content-Type': 'application/json; charset=utf-8' };
  const text = JSON.stringify(content);
  const isPacked =
    text.length > LARGE_CHARACTERS &&
    String(response.req.headers['accept-encoding']).includes('gzip');
  if (!isPacked) {
    response.writeHead(200, headers).end(text);
    return;
  }
  // The quickest level leaves a tenth of a page of goods; better ones take longer than they save.
  gzip(text, { level: 1 }, (_error, packed) => {
    response.writeHead(200, { ...headers, 'Content-Encoding': 'gzip' }).end(packed);
  });
}

/** Logins, and the forms of pages, need far less. */
const MOST_OF_STRANGERS = 64 * 1024;

/** The application's common fields stand before all others, in a form and beside a file. */
const SESSION_FIELD = /\bsessionId(?:=|"\r\n\r\n)([\w-]+)/;

function isLoggedIn(start: Buffer) {
  const [, id] = SESSION_FIELD.exec(start.toString('latin1')) ?? [];
  return Boolean(id && (findSession(id, '') ?? sessionOfPage(id, 'platform')));
}

/** What a stranger sends is neither kept nor taken apart beyond a few fields: tills would wait for it. */
async function readBody(request: IncomingMessage) {
  const chunks: Buffer[] = [];
  let size = 0;
  let isKnown: boolean | undefined;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > MAX_BYTES) throw new Error('The request is too large');
    if (isKnown !== false) chunks.push(chunk);
    if (size <= MOST_OF_STRANGERS || isKnown !== undefined) continue;
    isKnown = isLoggedIn(Buffer.concat(chunks));
    if (!isKnown) chunks.length = 0;
  }
  if (isKnown === false) refuseSession();
  return Buffer.concat(chunks);
}

/** No method and no page has as many; taking millions apart would keep the tills waiting. */
const MOST_FIELDS = 200;

async function readFields(request: IncomingMessage) {
  const body = await readBody(request);
  let place = -1;
  for (let count = 1; count <= MOST_FIELDS; count += 1) {
    place = body.indexOf('&', place + 1);
    if (place < 0) return new URLSearchParams(body.toString());
  }
  throw new Error('The form has too many fields');
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const LONG_MS = 5;
const LONGEST_PAUSE_MS = 100;
let nextTurn: Promise<unknown> = Promise.resolve();

/**
 * Whoever hasn't logged in waits for his turn. What takes long is followed by as long a pause, in which
 * tills are answered: strangers get half of the time at most, however many they are.
 */
function strangersTurn() {
  const turn = nextTurn;
  nextTurn = turn.then(async () => {
    const begun = performance.now();
    await new Promise(setImmediate);
    const took = performance.now() - begun;
    if (took > LONG_MS) await pause(Math.min(took, LONGEST_PAUSE_MS));
  });
  return turn;
}

/** `BY_CONTRACT=1` shows developers how the application gets on with a server that isn't this one. */
const answersAs = (form: Form, ask: () => Form) =>
  process.env.BY_CONTRACT
    ? byContract(form, ask, { tell: ({ text }) => console.error(text) })
    : ask();

async function answerCall(request: IncomingMessage, response: ServerResponse, url: URL) {
  // Some callers repeat their fields in the address.
  const form: Form = Object.fromEntries([...url.searchParams, ...(await readFields(request))]);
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
  if (!findSession(form.sessionId, '')) await strangersTurn();
  const ask = () =>
    askedFrom(request.socket.remoteAddress, () => call(form, url.origin, url.pathname));
  const reply = msg ? { code, msg, data: null } : answersAs(form, ask);
  if (drop === 'after') return response.destroy();
  sendJson(response, reply);
}

const OWN_FRAMES = "frame-ancestors 'self' http://localhost:*";

/** What a page brings itself runs, shows its pictures and asks this server; nothing that was typed does. */
const policyFor = (nonce: string) =>
  `${OWN_FRAMES}; default-src 'none'; style-src 'unsafe-inline'; script-src 'nonce-${nonce}'; connect-src 'self'; img-src 'self' data:`;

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

async function receivePicture(request: IncomingMessage, response: ServerResponse) {
  const body = await readBody(request);
  const headers = { 'Content-Type': String(request.headers['content-type']) };
  const form = await new Response(body, { headers }).formData();
  const [file, sessionId] = ['file', 'sessionId'].flatMap((name): unknown[] => form.getAll(name));
  if (!findSession(sessionId, '')) refuseSession();
  if (!(file instanceof Blob)) return refuse('没有收到文件');
  if (!/^(image|video)\//.test(file.type)) return refuse('只能上传图片和视频');
  const content = new Uint8Array(await file.arrayBuffer());
  const id = await takePicture(file.type, content);
  if (file.type.startsWith('image/')) await readTicketPicture(id, content);
  sendJson(response, { code: 0, msg: '', data: { val: id } });
}

async function sendPicture(response: ServerResponse, path: string) {
  const [id] = decodeURIComponent(path.split('/doc/stream/')[1]).split('!');
  const picture = await shownPicture(id);
  if (!picture) return response.writeHead(404, OPEN_TO_ALL).end();
  // A stored file can hold anything: no browser may run it as a page of this address.
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': /^(image|video)\//.test(picture.type)
      ? picture.type
      : 'application/octet-stream',
    'Content-Security-Policy': "default-src 'none'; media-src 'self'; style-src 'unsafe-inline'",
    'Cross-Origin-Embedder-Policy': 'require-corp',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'public, max-age=31536000, immutable',
  };
  response.writeHead(200, headers).end(picture.content);
}

function sendFile(response: ServerResponse, path: string) {
  const file = findFile(path);
  if (!file) return response.writeHead(404, OPEN_TO_ALL).end();
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': file.type,
    'Content-Disposition': file.type === 'application/pdf' ? 'inline' : 'attachment',
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'private, no-store',
  };
  response.writeHead(200, headers).end(file.content);
}

const DOCUMENTS = new Map([
  ['/web/ipad/wqPrivacy.html', 'privacy'],
  ['/web/agreement/WqServiceAgreement.html', 'agreement'],
  ['/web/helpCenter', 'help'],
  ['/web/quilloH5/qk-webview/prod/index.html', 'help'],
  ['/web/helpCenter/device', 'device'],
]);

// The application shows this page without a header: as in any chat, its own button leads out. Whoever has
// scanned its code came from nowhere.
const SERVICE = `<h3>在线客服</h3><p>您好，请问有什么可以帮您？此演示服务器没有客服人员。</p>
<button data-back>返回</button>
${script("if (parent === self && !self.ReactNativeWebView) document.querySelector('button').remove()")}`;
// Nor this one, which the real mall fills.
const MALL_ORDER = `<h3>商城订单</h3><p>订单详情由线上商城提供，本机服务器没有商城。</p>
<button data-back>返回</button>`;
const NO_PAGE = '<p>此页面由联网服务提供，本机服务器没有它的内容。</p>';

function contentOf(url: URL, form?: Form) {
  if (url.pathname === '/web/service') return SERVICE;
  if (url.pathname.startsWith('/web/vip/')) return MALL_ORDER;
  if (url.pathname === ownPagesPath) return TO_OWN_PAGE;
  if (url.pathname === '/web/diaryReport') return diaryReportPage(url);
  if (url.pathname.startsWith(smsPagesPath)) return smsPage(url, form);
  if (url.pathname.startsWith(marketPath)) return TO_SMS_PAGE + NO_PAGE;
  if (url.pathname === '/web/wholesaler') return wholesalerPage(url, form ?? {});
  if (url.pathname.startsWith('/web/aigc/')) return creditsPage(url, form);
  const ofMerchantService = merchantServicePage(url, form);
  if (ofMerchantService) return ofMerchantService;
  if (url.pathname !== '/web/smsPay') return NO_PAGE;
  return smsPayPage(url.searchParams.get('token') ?? '', Boolean(form));
}

/** The look of the application, light and dark. */
const STYLE = `<style>
:root { color-scheme: light dark }
body { font: 16px/1.6 system-ui; margin: 15vh 8vw; text-align: center; color: light-dark(#666, #aaa) }
h3, h4 { color: CanvasText } a { color: light-dark(#c9331c, #ff8a73) }
input, select, textarea { box-sizing: border-box; max-width: 100%; padding: 8px 10px; font: inherit;
  border: 1px solid #8886; border-radius: 6px }
button { padding: 8px 24px; font: inherit; border: 0; border-radius: 20px; color: #fff; background: #cc3520 }
</style>`;

/** Whoever works on this computer can start the server, which prints the passwords too. */
function loginsHere() {
  const logins = demoLogins.filter(({ account }) => hasLogin(account));
  if (!logins.length) return '';
  const rows = logins.map(({ who, account }) => `<li>${who}：${account}</li>`);
  return `<p>演示店铺的账号，密码在启动服务器时显示：</p><ul>${rows.join('')}</ul>`;
}

/** `form` is what a button of the page has sent. */
async function webPage(url: URL, isHere: boolean, form?: Form) {
  const document = DOCUMENTS.get(url.pathname);
  if (document) {
    const page = readFileSync(join(__dirname, 'pages', `${document}.html`), 'utf8').replace(
      '<!-- logins -->',
      isHere ? loginsHere() : '',
    );
    return page.replace(/<script>([\s\S]*?)<\/script>/g, (_whole, code) => script(code));
  }
  return `<!doctype html><html lang="zh"><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>Quillo</title>
${STYLE}
<body>${await contentOf(url, form)}${CONTROLS}`;
}

async function sendWebPage(request: IncomingMessage, response: ServerResponse, url: URL) {
  const isSent = request.method === 'POST';
  const body = isSent ? await readFields(request) : undefined;
  const nonce = randomUUID();
  const headers = {
    ...OPEN_TO_ALL,
    'Content-Type': 'text/html; charset=utf-8',
    'Content-Security-Policy': policyFor(nonce),
    'Cross-Origin-Embedder-Policy': 'require-corp',
  };
  const page = withNonce(
    await webPage(url, isFromHere(request), body && Object.fromEntries(body)),
    nonce,
  );
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}

const isFromHere = ({ socket }: IncomingMessage) =>
  /^(::1|(::ffff:)?127\.)/.test(socket.remoteAddress ?? '');

/** This machine's own names are one. */
const plainName = (hostname: string) =>
  ['127.0.0.1', '[::1]'].includes(hostname) ? 'localhost' : hostname;

/**
 * Any web site that is open on this machine could send forms, or read pages under a name that it lets
 * point here.
 */
function isOwnRequest({ headers }: IncomingMessage, { hostname }: URL) {
  const isOwnName = hostname === 'localhost' || /^[\d.]+$|^\[/.test(hostname);
  // The pages of the development server have another port.
  const from = headers.origin?.replace(/^https?:\/\/|:\d+$/g, '');
  return isOwnName && (!from || plainName(from) === plainName(hostname));
}

const isAddress = (path: string) => {
  try {
    return Boolean(decodeURIComponent(path));
  } catch {
    return false;
  }
};

/** Nobody logs in to use them either. */
async function sendDevices(request: IncomingMessage, response: ServerResponse) {
  if (!isFromHere(request)) return response.writeHead(403).end();
  const isSent = request.method === 'POST';
  const body = isSent ? await readFields(request) : undefined;
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' };
  const page = devicesPage(body && Object.fromEntries(body));
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}

/** Papers name customers, and nobody logs in to see them: they stay on this machine. */
function sendPapers(request: IncomingMessage, response: ServerResponse, url: URL) {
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

/** Anybody opens them, and they lie on the application's own address: nothing that was typed may run. */
function sendCustomerPage(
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
  const page = askedFrom(request.socket.remoteAddress, () =>
    sayingIn(languages ?? 'zh', () => pageWith(nonce)),
  );
  response.writeHead(200, headers).end(inLanguageOf(languages, page));
}

async function sendSticker(request: IncomingMessage, response: ServerResponse, url: URL) {
  if (request.method === 'POST') {
    const form = Object.fromEntries(await readFields(request));
    transaction(() => countTap(url, form));
    return response.writeHead(204).end();
  }
  sendCustomerPage(request, response, (nonce) => transaction(() => stickerPage(url, nonce)));
}

/** Whoever has a new sticker can bind it: they stay on this machine. */
function sendNewStickers(request: IncomingMessage, response: ServerResponse, url: URL) {
  if (!isFromHere(request)) return response.writeHead(403).end();
  const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' };
  const page = newStickersPage(url);
  response.writeHead(200, headers).end(inLanguageOf(request.headers['accept-language'], page));
}

async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  { staticDir, isOpen }: Pick<ServerOptions, 'staticDir' | 'isOpen'>,
) {
  const isEncrypted = request.socket instanceof TLSSocket;
  const scheme = isEncrypted ? 'https' : 'http';
  const url = new URL(request.url ?? '/', `${scheme}://${request.headers.host ?? 'localhost'}`);
  const path = url.pathname.replace(/\/{2,}/g, '/');
  if (!isAddress(path)) return response.writeHead(400, OPEN_TO_ALL).end();
  const isPage = path.startsWith('/web/');
  // Nobody logs in to the pages. The shop's data ask for a login, but everybody knows the demonstration's.
  if ((isPage || (path.endsWith('.do') && !isOpen)) && !isOwnRequest(request, url)) {
    return response.writeHead(403).end();
  }
  if (isPage) {
    // The application shows some of them within its own.
    response.setHeader('Content-Security-Policy', `${OWN_FRAMES}; script-src 'none'`);
  }
  if (request.method === 'OPTIONS') return response.writeHead(204, OPEN_TO_ALL).end();
  if (path.endsWith('/api.do')) return answerCall(request, response, url);
  // Files and pictures are quickly found.
  if (isPage || path.endsWith('.do')) await strangersTurn();
  if (path.endsWith('/check.do')) return sendJson(response, { code: 0 });
  if (path.endsWith('/doc/batchMultiUrls.do')) {
    const ids = (url.searchParams.get('ids') ?? '').split(',').filter(Boolean);
    const data = Object.fromEntries(ids.map((id) => [id, pictureVariants(id, url)]));
    return sendJson(response, { code: 0, data });
  }
  if (path === '/place/v2/suggestion') {
    return sendJson(response, suggestPlaces(url.searchParams.get('query') ?? ''));
  }
  if (path.startsWith('/file/')) return sendFile(response, path);
  if (path.endsWith('/upload.do')) return receivePicture(request, response);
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

interface ServerOptions {
  /** 0 takes a free one. */
  port: number;
  /** ":memory:" for a shop that ends with the process. */
  dbFile: string;
  /** The exported application. */
  staticDir?: string;
  /** Begins with a new demonstration shop. */
  reset?: boolean;
  /** What a new demonstration shop speaks; Chinese, unless it is said. */
  language?: DemoLanguage;
  /** A new file gets this shop, with nothing in it, in place of the demonstration. */
  own?: OwnShop;
  /** Other devices of the network reach it too. */
  isOpen?: boolean;
  /** This computer's name or number in that network. */
  networkAddress?: string;
  /** Where a program takes papers as one on the shop's PC does; without it there is none. */
  printPort?: number;
  /** Lets tests delay, cut or refuse calls. */
  testControl?: boolean;
}

/** A shop that was begun long ago can lack some of it. */
const whatIsThere = (language?: DemoLanguage) => ({
  logins: demoLogins
    .filter(({ account }) => hasLogin(account))
    .map(({ who, ...login }) => ({ ...login, who: language === 'en' ? english(who) : who })),
  hasSecurityCode: param('shop', 11, SECURITY_CODE) === demoSecurityCode,
  hasWholesaler: Boolean(value("SELECT 1 FROM rec WHERE kind = 'unit' AND unitId = 3")),
});

function listenAt(server: Server, port: number, isOpen?: boolean) {
  // A device that asks again after a while uses its connection; one that closes meanwhile loses the request.
  server.keepAliveTimeout = 65_000;
  server.on('upgrade', (request, socket, head) => {
    acceptScannerLink(request, socket, head).catch(() => socket.destroy());
  });
  return new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, isOpen ? '0.0.0.0' : '127.0.0.1', resolve);
  });
}

const portOf = (server?: Server) => (server?.address() as AddressInfo | undefined)?.port;

export async function startServer(options: ServerOptions) {
  const answerAll: RequestListener = (request, response) => {
    answer(request, response, options).catch((error) => {
      if (error instanceof Refusal) {
        return sendJson(response, {
          code: error.code,
          msg: error.message,
          data: null,
          ...error.extra,
        });
      }
      console.error(request.url, error);
      if (!response.headersSent) response.writeHead(500, OPEN_TO_ALL);
      response.end();
    });
  };
  const server = createServer(answerAll);
  // Browsers let the application work only on this computer or behind an encrypted address.
  const secure = options.isOpen
    ? createSecureServer(await ownCertificate(dirname(options.dbFile)), answerAll)
    : undefined;
  // The port comes first: who can't have it must not touch the file of the server that has it.
  await listenAt(server, options.port, options.isOpen);
  if (secure) {
    await listenAt(secure, options.port && options.port + 1, true).catch((error) => {
      server.close();
      throw error;
    });
  }
  const clock = setInterval(doAllDailyWork, 10 * 60_000);
  const outside = setInterval(() => {
    decideOutside();
    doLongWork().catch((error) => console.error('Long work failed:', error));
    // The evening's reports wait for nobody's request.
    tellReaders({ id: '' });
    writeBackWhenQuiet();
  }, 5_000);
  const printProgram = options.printPort
    ? await startPrintProgram(options.printPort).catch(() =>
        console.error(
          `  Printing over a PC doesn't work now: port ${options.printPort} is in use. All else does.`,
        ),
      )
    : undefined;
  const close = async () => {
    clearInterval(clock);
    clearInterval(outside);
    closeListeners();
    dropAnswers();
    closeAssistantStreams();
    closeScannerLinks();
    await printProgram?.close();
    for (const one of secure ? [server, secure] : [server]) {
      one.closeAllConnections();
      await new Promise((resolve) => one.close(resolve));
    }
    closeDb();
  };
  let ownerPassword: string | undefined;
  try {
    openDb(options.dbFile, options.reset);
    if (options.own) ownerPassword = beginOwnShop(options.own);
    prepareShop({ language: options.language });
    // Otherwise the first one who asks for goods waits for all of them to be read.
    for (const unitId of allUnits()) allStyles({ unitId });
    testControl.start(Boolean(options.testControl));
    const { networkAddress } = options;
    openTo(
      networkAddress && `http://${networkAddress}:${portOf(server)}`,
      networkAddress && secure && `https://${networkAddress}:${portOf(secure)}`,
    );
  } catch (error) {
    await close();
    throw error;
  }
  const port = portOf(server) as number;
  return {
    port,
    securePort: portOf(secure),
    close,
    ownerPassword,
    ...whatIsThere(options.language),
  };
}

if (process.argv[1] === __filename) {
  const port = Number(process.env.PORT ?? 4000);
  startServer({ port, dbFile: process.env.DB ?? '.data/shop.db', printPort: PRINT_PORT }).then(
    (server) => {
      console.log(`The shop's server answers at http://localhost:${server.port}`);
      for (const { who, account, password } of demoLogins) {
        console.log(`  ${who}  ${account}  ${password}`);
      }
      console.log(`  Its printed papers: http://localhost:${server.port}${paperPath}`);
      console.log(
        `  Its cloud printers and scanners: http://localhost:${server.port}${devicesPath}`,
      );
      console.log(`  Its wholesaler: http://localhost:${server.port}${wholesalerPath}`);
      console.log(`  Cards that it can read: http://localhost:${server.port}${sampleCardsPath}`);
      console.log(`  New touch stickers: http://localhost:${server.port}${newStickersPath}`);
    },
    (error) => {
      console.error(error.code === 'EADDRINUSE' ? `Port ${port} is in use` : error.message);
      process.exit(1);
    },
  );
}
