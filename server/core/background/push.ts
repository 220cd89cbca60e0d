import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { KZMessageType } from '../../../src/message/KZMessageType';
import { findSession, storedId } from '../people/sessions';
import { currencyOf } from '../places/currencies';
import { inWords, sayingIn, spokenNow } from '../texts/say';
import { openEventStream, sendEvent } from './eventStream';

interface Message {
  /** Of the record that people read. */
  id?: number;
  /** "message" for something that people read, "5000" when the operations assistant suggests it. */
  type: KZMessageType | 'message' | '5000';
  /** What the application reads of this kind. */
  body?: object;
  /** What a message for people is about, and what its page needs. */
  tagOne?: string;
  custom?: object;
}

/** Everybody in a unit, one of its people, or the one device that a login belongs to. */
type Receiver =
  | {
      unitId: number;
      userId?: number;
      /** Only while he works in this shop. */
      shopId?: number;
      /** The login that knows already. */
      except?: string;
    }
  /** As it is stored. */
  | { sessionId: string };

interface Device {
  /** Under which the device recognises what is meant for it. */
  guid: string;
  /** The login that the device goes with; empty until it has told it. */
  sessionId: string;
  /** In which it reads what comes. */
  language: string;
  stream?: ServerResponse;
  /** What it couldn't hear, each text once. For what people read it looks into their list. */
  missed: Map<string, Receiver>;
  forgetting?: NodeJS.Timeout;
}

/** Who closes a tablet in the evening still hears in the morning what it missed. */
const KEPT_MS = 24 * 60 * 60_000;

const devices = new Map<string, Device>();

function deviceOf(cid: string) {
  const device: Device = devices.get(cid) ?? {
    guid: randomUUID(),
    sessionId: '',
    language: spokenNow(),
    missed: new Map(),
  };
  devices.set(cid, device);
  return device;
}

function isMeant(sessionId: string, to: Receiver) {
  if ('sessionId' in to) return storedId(sessionId) === to.sessionId;
  // Whoever has logged out or changed the shop meanwhile hears nothing of the former one.
  const session = findSession(sessionId, '');
  if (session?.unitId !== to.unitId || session.id === to.except) return false;
  if (to.shopId && session.shopId !== to.shopId) return false;
  return !to.userId || session.userId === to.userId;
}

/** Keeps the connection open as an event stream of messages for one device. */
export function listen(cid: string, stream: ServerResponse) {
  const device = deviceOf(cid);
  clearTimeout(device.forgetting);
  device.stream?.end();
  device.stream = stream;
  openEventStream(stream, {
    onClose() {
      if (device.stream !== stream) return;
      device.stream = undefined;
      const keptMs = device.sessionId ? KEPT_MS : 0;
      device.forgetting = setTimeout(() => devices.delete(cid), keptMs).unref();
    },
  });
  for (const [text, to] of device.missed)
    if (isMeant(device.sessionId, to)) sendEvent(stream, text);
  device.missed.clear();
}

/** From now on messages for this login reach the device. */
export function registerDevice(cid: string, sessionId: string) {
  const device = deviceOf(cid);
  device.sessionId = sessionId;
  device.language = spokenNow();
  return device.guid;
}

export function push({ id, type, body, tagOne, custom }: Message, to: Receiver) {
  for (const { guid, sessionId, language, stream, missed } of devices.values()) {
    if (!isMeant(sessionId, to)) continue;
    const money = 'unitId' in to ? currencyOf(to) : undefined;
    const words = body && sayingIn(language, () => inWords(body), money);
    const msgBean = { id, bizType: type, body: words, apnsCustomMsg: custom };
    const text = JSON.stringify({ msgBean, metas: { tagOne }, to: { guid } });
    if (stream && !stream.writableEnded) sendEvent(stream, text);
    else if (type.startsWith('KZ')) missed.set(text, to);
  }
}

export function closeListeners() {
  for (const { stream } of devices.values()) stream?.end();
}
