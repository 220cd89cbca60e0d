/*
 * Checks how the states of cloud printers are gathered and when they are thrown away. The tests
 * spy on `NetClient.postFullUrl`: at first the requests still reach the test shop, later they are
 * made to fail or get a fixed answer.
 */
import { runInAction } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { NetClient } from '../../net/NetClient';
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
  // B has a state that isn't known and the third row has no code, so neither gets an entry.
  expect([...buildCloudPrinterStatusMap(rows)]).toEqual([
    ['A', 'ONLINE'],
    ['C', 'OFFLINE'],
  ]);
});

test('the shop’s cloud printers are asked for once at a time, and nobody else’s answer counts', async () => {
  const states = new CloudPrinterStates();
  const ask = vi.spyOn(NetClient, 'postFullUrl');
  await Promise.all([states.load(), states.load()]);
  const asked = ask.mock.calls.map(([, { jsonParam }]) => JSON.parse(String(jsonParam)));
  // Two loads at once make two requests, one for each device type, and not four.
  expect(asked.map(({ deviceType }) => deviceType)).toEqual([2, 1]);
  expect(asked[0]).toMatchObject({ productCode: 'rederododaz' });
  expect(states.byCode.get('YH20260001')).toBe('ONLINE');

  // Not awaited, so that `leave` comes while it is under way.
  const late = states.load();
  states.leave();
  ask.mockRejectedValue(new Error('offline'));
  await states.load();
  // The state found above must be gone, although the new load brought nothing in its place.
  expect(states.byCode.size).toBe(0);
  // Awaited last: an answer that arrives after leaving must not fill the map again.
  await late;
  expect(states.byCode.size).toBe(0);
  ask.mockRestore();
});

test('a service that knows printers only among the scanners tells their state, too', async () => {
  const answer = { data: { rows: [{ code: 'A', mqttStatus: 'OFFLINE' }] } };
  const ask = vi.spyOn(NetClient, 'postFullUrl').mockImplementation(async (_url, form) => {
    // One device type fails, and the rows of the other still have to count.
    if (JSON.parse(String(form.jsonParam)).deviceType !== 2) throw new Error('unknown type');
    return answer as never;
  });
  const states = new CloudPrinterStates();
  await states.load();
  expect([...states.byCode]).toEqual([['A', 'OFFLINE']]);
  ask.mockRestore();
});
