import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { hearErrors } from '../core/background/connectionErrors';

/** A shop's browsers need some ten for each device, and behind a router all of them have one address. */
const MOST_OF_ADDRESS = { strangers: 128, shop: 512 };
const MOST_WRONG = 10;
const KEPT_OUT_MS = 60_000;

interface Address {
  connections: Set<Socket>;
  /** How often somebody there has asked as no browser does. */
  wrong: number;
  /** Somebody who has logged in works there, too. */
  isShops?: boolean;
}

const addresses = new Map<string, Address>();

function addressOf({ remoteAddress = '' }: Socket) {
  const address = addresses.get(remoteAddress) ?? { connections: new Set(), wrong: 0 };
  addresses.set(remoteAddress, address);
  return address;
}

/** Whatever a stranger beside them does, who works at this address goes on. */
export function worksFrom(connection: Socket) {
  addressOf(connection).isShops = true;
}

const isKeptOut = ({ wrong, isShops }: Address) => wrong >= MOST_WRONG && !isShops;

const lastAnswers = new WeakMap<Socket, ServerResponse>();

/**
 * Whether others wait before it on its connection, or it comes in parts of any size: no browser asks like
 * that. One may wait: an encrypted answer can be read, and the next request here, before we hear of it.
 */
export function isNoBrowsers({ socket, headers }: IncomingMessage, response: ServerResponse) {
  const last = lastAnswers.get(socket);
  lastAnswers.set(socket, response);
  return !(response.socket || last?.socket) || Boolean(headers['transfer-encoding']);
}

/** Ends what no browser does. An address that goes on like that has no connection for a minute. */
export function turnAway(request: IncomingMessage) {
  const { socket } = request;
  if (socket.destroyed) return;
  const address = addressOf(socket);
  // What has come with it isn't kept either.
  request.destroy();
  socket.destroy();
  address.wrong += 1;
  setTimeout(() => {
    address.wrong -= 1;
  }, KEPT_OUT_MS).unref();
  if (isKeptOut(address)) for (const other of address.connections) other.destroy();
}

/** One address can't take all connections: the tills always get theirs. */
export function admit(connection: Socket) {
  hearErrors(connection);
  const address = addressOf(connection);
  const { connections, isShops } = address;
  const most = MOST_OF_ADDRESS[isShops ? 'shop' : 'strangers'];
  if (connections.size >= most || isKeptOut(address)) return connection.destroy();
  connections.add(connection);
  connection.once('close', () => connections.delete(connection));
}
