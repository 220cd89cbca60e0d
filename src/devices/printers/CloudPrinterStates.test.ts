import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { RequestSvc } from '../../net/RequestSvc';
import { buildCloudPrinterStatusMap, CloudPrinterStates } from './CloudPrinterStates';

beforeAll(async () => {
  await openTestShop();
  runInAction(() => {
    stores.commonStore.thirdPartyServerUrl = { printerUrl: 'http://shop.test' };
  });
});

test('a printer whose state nobody knows has none', () => {
  const rows = [
    { code: 'A', mqttStatus: 'ONLINE' },
    { code: 'B', mqttStatus: 'SLEEPING' },
    { mqttStatus: 'OFFLINE' },
    { code: 'C', mqttStatus: 'OFFLINE' },
  ];
  expect([...buildCloudPrinterStatusMap(rows)]).toEqual([
    ['A', 'ONLINE'],
    ['C', 'OFFLINE'],
  ]);
});

test('the shop’s cloud printers are asked for once at a time, and nobody else’s answer counts', async () => {
  const states = new CloudPrinterStates();
  const ask = vi.spyOn(RequestSvc, 'startFullUrlRequest');
  await Promise.all([states.load(), states.load()]);
  expect(ask).toHaveBeenCalledTimes(1);
  expect(states.byCode.get('YH20260001')).toBe('ONLINE');
  const [, { jsonParam }] = ask.mock.calls[0];
  expect(JSON.parse(jsonParam)).toMatchObject({ productCode: 'rederododaz' });

  const late = states.load();
  states.leave();
  ask.mockRejectedValueOnce(new Error('offline'));
  await states.load();
  expect(states.byCode.size).toBe(0);
  await late;
  expect(states.byCode.size).toBe(0);
});
