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
