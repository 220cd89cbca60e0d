import { expect, test } from 'vitest';
import { parseCloudDeviceQr } from './parseCloudDeviceQr';
import {
  isCloudDeviceInScope,
  isCloudDeviceUnclaimed,
  isCloudDeviceVisible,
  pickConnectableDevice,
} from './scannerRules';

const apart = { shopId: '12', userId: '1', isolationEnabled: true };
const together = { ...apart, isolationEnabled: false };

test.each([
  ['its own shop, another person', apart, { userId: '2', shopId: '12' }, [true, true, false]],
  ['another shop', apart, { userId: '1', shopId: '13' }, [false, false, false]],
  ['no shop yet', apart, { userId: '2' }, [false, true, true]],
  ['nobody', apart, undefined, [false, true, false]],
  ['shared, his own', together, { userId: '1', shopId: '13' }, [true, true, false]],
  ['shared, another person', together, { userId: '2', shopId: '12' }, [false, true, false]],
])('a scanner of %s', (_who, scope, params, expected) => {
  const rules = [isCloudDeviceInScope, isCloudDeviceVisible, isCloudDeviceUnclaimed];
  expect(rules.map((rule) => rule(params, scope))).toEqual(expected);
});

test('of several scanners the last one is connected', () => {
  const rows = ['1', '2', '1'].map((userId, id) => ({ id, params: { userId } }));
  expect(pickConnectableDevice(rows, '1')?.id).toBe(2);
  expect(pickConnectableDevice(rows, '3')).toBeUndefined();
});

test.each([
  ['https://a.b/c?s=S1&m=M%201&d=%20D1&x=1#s=2', { serialNo: 'S1', model: 'M 1', deviceId: 'D1' }],
  ['https://a.b/c?s=S1&m=M1&d=D1&d=D2', undefined],
  ['https://a.b/c?s=S1&m=&d=D1', undefined],
  ['https://a.b/c?s=%E0%A4%A&m=M&d=D', undefined],
  ['6901234567892', undefined],
])('%s', (text, device) => expect(parseCloudDeviceQr(text)).toEqual(device));
