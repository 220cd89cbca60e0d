import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { connect as connectSecurely } from 'node:tls';

/*
 * What strangers in the shop's network do with its server, each of them from an address of his own. They are
 * a process of their own, so that the till beside them waits for the server alone, and end by themselves.
 */
const [port, securePort, lastingMs] = process.argv.slice(2).map(Number);

const get = (path: string, ...headers: string[]) =>
  [`GET ${path} HTTP/1.1`, 'Host: localhost', ...headers, '', ''].join('\r\n');
const post = (path: string, body: string, length = body.length) =>
  `POST ${path} HTTP/1.1\r\nHost: localhost\r\nContent-Length: ${length}\r\n\r\n${body}`;

const SCANNERS = get(
  '/mqtt',
  'Connection: Upgrade',
  'Upgrade: websocket',
  'Sec-WebSocket-Version: 13',
  `Sec-WebSocket-Key: ${btoa('0123456789abcdef')}`,
  'Sec-WebSocket-Protocol: mqtt',
);
const SCRIPT = get('/app.js');
const FILM = get('/web/helpCenter/scanner.mp4');
const REGIONS = post('/api.do', 'apiKey=vx-config-region-export');
const CHUNKED = 'Transfer-Encoding: chunked';

/** Each kind of connection, as it begins. */
const BEGINNINGS = [
  SCANNERS,
  SCRIPT,
  FILM,
  REGIONS,
  get('/web/coupon'),
  get('/push?cid=stranger'),
  get('/events', 'X-Session-Id: guessed'),
  get('/doc/stream/goods-dress-b6a2cc'),
  post('/api.do', 'apiKey=vx-mdm-session-valid&a=', 5_000),
  post('/doc/v2/upload.do', '--a\r\n', 5_000_000),
  `${get('/check.do', CHUNKED)}5\r\na`,
];

interface Line {
  socket: Socket;
  breakOff(): void;
}

/** Whoever is turned away goes on without a word. */
async function call(from: string, isSecure = false): Promise<Line> {
  const target = { host: '127.0.0.1', port: isSecure ? securePort : port, localAddress: from };
  const cable = connect(target);
  const socket = isSecure ? connectSecurely({ socket: cable, rejectUnauthorized: false }) : cable;
  for (const one of [cable, socket]) one.on('error', () => undefined);
  await Promise.race([
    new Promise((resolve) => socket.once(isSecure ? 'secureConnect' : 'connect', resolve)),
    new Promise((resolve) => socket.once('close', resolve)),
  ]);
  return { socket, breakOff: () => cable.resetAndDestroy() };
}

const times = (count: number, work: (index: number) => Promise<unknown>) =>
  Promise.all(Array.from({ length: count }, (_, index) => work(index)));

async function send({ socket }: Line, content: string | Uint8Array) {
  if (socket.destroyed || socket.write(content)) return;
  await once(socket, 'drain', { signal: AbortSignal.timeout(500) }).catch(() => undefined);
}

async function breakOff(from: string, isSecure: boolean) {
  await times(BEGINNINGS.length * 2, async (index) => {
    const whole = BEGINNINGS[index % BEGINNINGS.length];
    const line = await call(from, isSecure);
    await send(line, index % 2 ? whole : whole.slice(0, Math.random() * whole.length));
    await pause(Math.random() * 40);
    line.breakOff();
  });
}

async function breakOffAtGreeting(from: string) {
  await times(10, async () => {
    const cable = connect({ host: '127.0.0.1', port: securePort, localAddress: from });
    const socket = connectSecurely({ socket: cable, rejectUnauthorized: false });
    for (const one of [cable, socket]) one.on('error', () => undefined);
    await pause(Math.random() * 20);
    cable.resetAndDestroy();
  });
}

/** Begins on many connections what it never ends. */
async function begin(from: string, count: number, parts: (string | Uint8Array)[]) {
  await times(count, async () => {
    const line = await call(from);
    line.socket.resume();
    for (const part of parts) await send(line, part);
    for (let waits = 0; waits < 3 && !line.socket.destroyed; waits += 1) await pause(500);
    line.socket.destroy();
  });
}

interface Asking {
  count: number;
  isSecure?: boolean;
  /** Otherwise the answers stay where they are. */
  reads?: boolean;
}

async function ask(from: string, requests: string[], { count, isSecure, reads }: Asking) {
  await times(count, async (index) => {
    const line = await call(from, isSecure);
    const { socket } = line;
    if (reads) socket.resume();
    else socket.pause();
    await send(line, requests[index % requests.length]);
    let read = -1;
    while (!socket.destroyed && read < socket.bytesRead) {
      read = socket.bytesRead;
      await pause(reads ? 300 : 1_000);
    }
    socket.destroy();
  });
}

/** The beginning of a message of so many bytes, as browsers write it. */
function messageOf(length: number) {
  const header = Buffer.alloc(14);
  header.writeUInt16BE(0x82ff);
  header.writeBigUInt64BE(BigInt(length), 2);
  return header;
}

const MEGABYTE = Buffer.alloc(1024 * 1024);
const LOGIN_OF_256_MB = Buffer.from([0x10, 0xff, 0xff, 0xff, 0x7f]);
const partOf256MB = Buffer.concat([messageOf(60_000), MEGABYTE.subarray(0, 60_000)]);
const SINGLE_BYTES = '1\r\na\r\n'.repeat(60_000);
const SMALL_PARTS = Buffer.from(`\x02\x81aaaaa${'\x00\x81aaaaa'.repeat(15_000)}`, 'latin1');

const number = () => 13_000_000_000 + Math.floor(Math.random() * 1e9);
const logins = () =>
  Array.from({ length: 100 }, (_, index) =>
    index % 2
      ? post('/api.do', `apiKey=vx-mdm-rofa-loginByPassword&mobile=${number()}&password=wrong1`)
      : post('/api.do', `apiKey=vx-mdm-staff-sendCode&mobile=${number()}`),
  );
const drawings = () =>
  Array.from({ length: 200 }, () => get(`/doc/stream/goods-dress-${String(number()).slice(-6)}`));

const DEEDS: ((from: string) => Promise<unknown>)[] = [
  (from) => breakOff(from, false),
  (from) => breakOff(from, true),
  breakOffAtGreeting,
  // Messages and forms without an end, in large parts and in the smallest.
  (from) => begin(from, 20, [SCANNERS, messageOf(99e6), ...Array(98).fill(MEGABYTE)]),
  (from) =>
    begin(from, 200, [SCANNERS, messageOf(5), LOGIN_OF_256_MB, ...Array(60).fill(partOf256MB)]),
  (from) => begin(from, 200, [SCANNERS, SMALL_PARTS]),
  (from) => begin(from, 200, [post('/api.do', 'sessionId=guessed&', 60e6), MEGABYTE, MEGABYTE]),
  (from) => begin(from, 200, [get('/api.do', CHUNKED), SINGLE_BYTES]),
  (from) => begin(from, 300, []),
  // Everything at once, on one connection and on many.
  (from) => ask(from, [SCRIPT.repeat(720)], { count: 1 }),
  (from) => ask(from, [REGIONS.repeat(1_000)], { count: 1 }),
  (from) => ask(from, [SCRIPT], { count: 200, reads: true }),
  (from) => ask(from, [SCRIPT], { count: 200, reads: true, isSecure: true }),
  (from) => ask(from, [REGIONS], { count: 200, reads: true }),
  (from) => ask(from, logins(), { count: 100, reads: true }),
  (from) => ask(from, drawings(), { count: 200, reads: true }),
  // Slow readers.
  (from) => ask(from, [SCRIPT, REGIONS, FILM], { count: 200 }),
  (from) => ask(from, [SCRIPT, REGIONS, FILM], { count: 200, isSecure: true }),
];

let round = 0;

/** Two of them are there at the same time. */
async function visit() {
  for (;;) {
    const deed = round % DEEDS.length;
    const address = `127.0.${deed + 1}.${Math.floor(round / DEEDS.length) + 1}`;
    round += 1;
    await DEEDS[deed](address);
  }
}

visit();
visit();
// What isn't over by then ends with the process.
setTimeout(() => process.exit(), lastingMs);
