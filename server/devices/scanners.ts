import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Aedes, Client } from 'aedes';
import type { WebSocketServer } from 'ws';
import type { Occupation } from '../../src/devices/cloud/scannerRules';
import { hearErrors } from '../core/background/connectionErrors';
import type { Session } from '../core/people/session';
import { findSession } from '../core/people/sessions';
import { rows } from '../core/records/db';
import { type Rec, records, update } from '../core/records/record';
import { isOnline, madeDevice } from './madeDevices';

export const SCANNER = 'cloudDevice';

/** On this topic every scanner sends what it reads; each reading goes to its holder alone. */
const TOPIC = 'DOZIDO';

interface Link {
  code: string;
  userId: string;
  /** It ends with the session that asked for it. */
  sessionId: string;
  password: string;
}

const links = new Map<string, Link>();
let broker: Aedes | undefined;
let sockets: WebSocketServer | undefined;

/** Who works with a scanner, by its record. */
export function holderOf({ params }: Partial<Rec<'cloudDevice'>>): Occupation {
  try {
    return JSON.parse(String(params || '{}')) ?? {};
  } catch {
    return {};
  }
}

/** The record of a scanner, whichever unit has it. */
export const scannerWithCode = (code: unknown) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = ? AND flag = 1 AND json_extract(data, '$.code') = ?`,
    SCANNER,
    String(code),
  ).map(({ data }) => JSON.parse(data) as Rec<'cloudDevice'>)[0];

/** How the holder of a scanner reaches what it reads. */
export function connectInfo(code: string, { id: sessionId, userId, origin }: Session) {
  const clientId = `scanner ${code} ${randomUUID()}`;
  const password = randomUUID();
  links.set(clientId, { code, userId: String(userId), sessionId, password });
  return { url: `${origin.replace(/^http/, 'ws')}/mqtt`, clientId, username: code, password };
}

/** The scanner was taken on another device, or given back: nobody else hears it any more. */
export function endFormerLinks(code: string, sessionId?: string) {
  for (const [id, link] of links) {
    if (link.code !== code || link.sessionId === sessionId) continue;
    clients.get(id)?.close();
    links.delete(id);
  }
}

/** Whoever leaves leaves his scanners to the others. */
export function releaseScannersOf(userId: number, session: Session) {
  for (const device of records(SCANNER, { flag: 1 }, session)) {
    const { userId: holder, shopId, shopName } = holderOf(device);
    if (holder !== String(userId)) continue;
    const params = shopId ? JSON.stringify({ shopId, shopName }) : '';
    update(SCANNER, device.id, { params }, session);
    endFormerLinks(device.code);
  }
}

const clients = new Map<string, Client>();

const isAlive = ({ sessionId }: Link) => Boolean(findSession(sessionId, ''));

async function openBroker() {
  const { Aedes: Broker } = await import('aedes');
  const opened = await Broker.createBroker();
  opened.authenticate = (client, _username, password, done) => {
    const link = links.get(client.id);
    done(null, link?.password === String(password) && isAlive(link));
  };
  // Only this server speaks; clients listen.
  opened.authorizePublish = (_client, _packet, done) => done(new Error('Not allowed'));
  opened.authorizeSubscribe = (_client, subscription, done) =>
    subscription.topic === TOPIC ? done(null, subscription) : done(new Error('Not allowed'));
  opened.on('clientReady', (client) => clients.set(client.id, client));
  opened.on('clientDisconnect', (client) => {
    if (clients.get(client.id) === client) clients.delete(client.id);
  });
  return opened;
}

/** Listeners log in and then only say that they are there: that is less in a year. */
const MOST_BYTES = 4 * 1024 * 1024;
const MOST_BEFORE_LOGIN = 16 * 1024;

/** An application wants to hear its scanner. */
export async function acceptScannerLink(request: IncomingMessage, socket: Duplex, head: Buffer) {
  if (!request.url?.startsWith('/mqtt')) return socket.destroy();
  const { createWebSocketStream, WebSocketServer: Sockets } = await import('ws');
  broker ??= await openBroker();
  sockets ??= new Sockets({
    noServer: true,
    // Otherwise they wait here, whole or in parts, for their end.
    maxPayload: 64 * 1024,
    maxFragments: 16,
  });
  const { handle } = broker;
  sockets.handleUpgrade(request, socket, head, (opened) => {
    const stream = createWebSocketStream(opened);
    hearErrors(stream);
    const client = handle(stream, request);
    let received = 0;
    opened.on('message', (data: Buffer) => {
      received += data.length;
      if (received > (client.connected ? MOST_BYTES : MOST_BEFORE_LOGIN)) opened.terminate();
    });
  });
}

export function closeScannerLinks() {
  for (const client of clients.values()) client.close();
  for (const socket of sockets?.clients ?? []) socket.terminate();
  clients.clear();
  links.clear();
}

/** A scanner reads a code; gives to how many devices it went. */
export function readWith(code: string, text: string) {
  const device = scannerWithCode(code);
  if (!device || !isOnline(madeDevice(code))) return 0;
  const { userId } = holderOf(device);
  for (const [id, link] of links) {
    if (isAlive(link)) continue;
    clients.get(id)?.close();
    links.delete(id);
  }
  const message = { message: text, paras: { serverTimestamp: Date.now() } };
  const listening = [...clients].filter(([id]) => {
    const link = links.get(id);
    return link?.code === code && link.userId === userId;
  });
  for (const [, client] of listening) {
    const packet = { cmd: 'publish', topic: TOPIC, qos: 0, retain: false, dup: false } as const;
    const payload = Buffer.from(JSON.stringify(message));
    // Who has gone meanwhile hears nothing.
    client.publish({ ...packet, payload }, () => undefined);
  }
  return listening.length;
}
