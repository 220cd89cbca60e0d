// @vitest-environment jsdom
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { runInAction } from 'mobx';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { acceptScannerLink, closeScannerLinks, readWith } from '../../../server/devices/scanners';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
import { timers } from '../../platform/timers';
import { CloudDeviceManager } from './CloudDeviceManager';
import { CloudDeviceStore, type MqttInfo } from './CloudDeviceStore';
import { MqttService } from './MqttService';

let http: Server;

/** The test shop has no port; its broker has one. */
class LocalMqtt extends MqttService {
  override start({ connectInfo }: MqttInfo, topic: string) {
    const url = `ws://127.0.0.1:${(http.address() as AddressInfo).port}/mqtt`;
    return super.start({ connectInfo: { ...connectInfo, url } }, topic);
  }
}

beforeAll(async () => {
  vi.stubGlobal('WebSocket', WebSocket);
  await openTestShop();
  runInAction(() => {
    stores.commonStore.thirdPartyServerUrl = { printerUrl: 'http://shop.test' };
  });
  http = createServer();
  http.on('upgrade', (...upgrade) => acceptScannerLink(...upgrade));
  await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve));
});

afterAll(async () => {
  closeScannerLinks();
  http.closeAllConnections();
  await new Promise((resolve) => http.close(resolve));
});

test('what the scanner reads comes to the one who works with it, and to nobody afterwards', async () => {
  const mqtt = new LocalMqtt();
  const manager = new CloudDeviceManager(mqtt);
  const codes: string[] = [];
  manager.onCode = (code) => codes.push(code);
  const { store } = manager;
  await store.bindPrinter('QS10001');
  await store.getDeviceList();
  const device = store.idleDevices.find(({ code }) => code === 'QS10001');
  const { userId, shopId } = store.currentScope;
  await manager.updateUserOccupiedDevice({ userId, shopId }, Number(device?.id));
  manager.listen(true);
  await vi.waitFor(() => expect(readWith('QS10001', '690001')).toBe(1), { timeout: 20_000 });
  await vi.waitFor(() => expect(codes).toContain('690001'), { timeout: 20_000 });

  manager.listen(false);
  expect(mqtt.isConnected()).toBe(false);
  await vi.waitFor(() => expect(readWith('QS10001', '690002')).toBe(0), { timeout: 20_000 });
  expect(codes).not.toContain('690002');
});

/** Waits between attempts are over at once; the longer ones, which end an attempt, are not. */
const hurry = () =>
  vi.spyOn(timers, 'start').mockImplementation((ms, callback) => {
    const timer = setTimeout(callback, ms < 15_000 ? 10 : ms);
    return () => clearTimeout(timer);
  });

test('a scanner works again by itself, and another page that waits for codes disturbs nothing', async () => {
  const clock = hurry();
  const mqtt = new LocalMqtt();
  const manager = new CloudDeviceManager(mqtt);
  const isConnected = () =>
    vi.waitFor(() => expect(mqtt.isConnected()).toBe(true), { timeout: 20_000 });
  const askWay = vi.spyOn(manager.store, 'getDeviceMqttInfo');
  // The network is gone for a moment.
  askWay.mockRejectedValueOnce(new Error('network'));
  manager.listen(true);
  await vi.waitFor(() => expect(askWay).toHaveBeenCalledTimes(2), { timeout: 20_000 });
  manager.listen(true);
  await isConnected();
  expect(askWay).toHaveBeenCalledTimes(2);

  // The server begins anew, and knows none of the ways that it gave out.
  closeScannerLinks();
  await vi.waitFor(() => expect(askWay).toHaveBeenCalledTimes(3), { timeout: 20_000 });
  await isConnected();

  manager.endSession();
  expect(mqtt.isConnected()).toBe(false);
  expect(manager.store.dataSource).toEqual([]);
  manager.listen(false);
  clock.mockRestore();
});

/** Locks as browsers have them, for the tabs of one. */
class TabLocks {
  private lose?: () => void;
  private waiting: (() => void)[] = [];

  request(_name: string, { steal, signal }: LockOptions, hold: () => Promise<void>) {
    return new Promise<void>((resolve, reject) => {
      const begin = () => {
        this.lose = reject;
        hold().then(() => {
          resolve();
          if (this.lose !== reject) return;
          this.lose = undefined;
          this.waiting.shift()?.();
        });
      };
      signal?.addEventListener('abort', () => {
        if (!this.waiting.includes(begin)) return;
        this.waiting = this.waiting.filter((other) => other !== begin);
        reject();
      });
      if (steal) this.lose?.();
      if (steal || !this.lose) begin();
      else this.waiting.push(begin);
    });
  }
}

/** Notes what has come, whoever takes it. */
class HeardMqtt extends LocalMqtt {
  heard = '';

  override setupCb(callbacks: Parameters<MqttService['setupCb']>[0]) {
    super.setupCb({
      ...callbacks,
      onReceivedMessage: (received) => {
        callbacks.onReceivedMessage(received);
        this.heard = received.message ?? '';
      },
    });
  }
}

test('of the tabs that wait for codes only the one touched last takes them', async () => {
  Object.assign(navigator, { locks: new TabLocks() });
  const touch = vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  const taken: string[] = [];
  const open = (name: string) => {
    const mqtt = new HeardMqtt();
    const manager = new CloudDeviceManager(mqtt);
    manager.onCode = (code) => taken.push(`${name} ${code}`);
    manager.listen(true);
    return { mqtt, close: () => manager.listen(false) };
  };
  const read = async (code: string, ...tabs: ReturnType<typeof open>[]) => {
    const isSent = () => expect(readWith('QS10001', '')).toBe(tabs.length);
    await vi.waitFor(isSent, { timeout: 20_000 });
    readWith('QS10001', code);
    const isHeard = () => expect(tabs.every(({ mqtt }) => mqtt.heard === code)).toBe(true);
    await vi.waitFor(isHeard, { timeout: 20_000 });
  };
  await read('');
  const first = open('first');
  await read('1', first);
  const second = open('second');
  await read('2', first, second);
  touch.mockReturnValue(false);
  const behind = open('behind');
  await read('3', first, second, behind);
  second.close();
  await read('4', first, behind);
  first.close();
  await read('5', behind);
  behind.close();
  expect(taken).toEqual(['first 1', 'second 2', 'second 3', 'first 4', 'behind 5']);
  touch.mockRestore();
  Object.assign(navigator, { locks: undefined });
});

test('a printer that the service lists among the scanners isn’t offered as one', async () => {
  const device = { flag: 1, name: '' };
  const rows = [
    { ...device, id: 1, code: 'QS1', deviceType: '2' },
    { ...device, id: 2, code: 'QP1', deviceType: 1 },
  ];
  const answer = vi.spyOn(NetClient, 'postFullUrl').mockResolvedValue({
    code: 0,
    msg: '',
    data: { rows, total: 2 },
  } as never);
  const store = new CloudDeviceStore();
  await store.getDeviceList();
  expect(store.idleDevices.map(({ code }) => code)).toEqual(['QS1']);
  answer.mockRestore();
});

test('nobody takes a scanner that somebody else works with', () => {
  const params = JSON.stringify({ userId: '999' });
  const [{ id }] = ask('vx-printer-device-config-list', {}).rows;
  expect(() => ask('vx-printer-device-config-save', { id, params })).toThrow('占用');
  expect(() => ask('vx-printer-getDeviceMqttInfo', { code: 'QS10002' })).toThrow('未被您占用');
});
