import { expect, test } from 'vitest';
import { AppConfig } from '../../core/AppConfig';
import { describeWifiError } from './describeWifiError';
import { parseWifiQrCode } from './parseWifiQrCode';
import { resolvePrinterHotspotPassword } from './resolvePrinterHotspotPassword';
import {
  collect24GSSIDs,
  isUnknownSsid,
  isWifi5G,
  normalizeSsid,
  splitWifiList,
} from './wifiNames';

test.each([
  [' "Shop 1" ', 'Shop 1'],
  ['" Shop"', ' Shop'],
  [undefined, ''],
  ['"', '"'],
])('the name %s is %s', (text, ssid) => expect(normalizeSsid(text)).toBe(ssid));

test.each([
  ['', true],
  ['<Unknown ssid>', true],
  ['0x', true],
  [' WIFI ', true],
  ['0x1', false],
  ['wifi5', false],
])('%s is no network: %s', (ssid, isUnknown) => expect(isUnknownSsid(ssid)).toBe(isUnknown));

test.each([
  ['Shop-5G', 2412, false],
  ['Shop-5G', undefined, true],
  ['Shop', 5180, false],
])('%s at %s MHz is for 5 GHz only: %s', (SSID, frequency, is5G) =>
  expect(isWifi5G({ SSID, frequency })).toBe(is5G),
);

test('a network that a device can join in either band is offered once', () => {
  const networks = [
    { SSID: 'A_5g', frequency: 5180 },
    { SSID: 'A_5g', frequency: 2412 },
    { SSID: 'B_5g', frequency: 5180 },
    { SSID: 'C', frequency: 5180 },
    { SSID: '' },
  ];
  expect(collect24GSSIDs(networks)).toEqual(['A_5g']);
  const split = splitWifiList(networks, true);
  expect(split.available).toEqual([networks[1], networks[3]]);
  expect(split.unavailable).toEqual([networks[2]]);
  expect(splitWifiList(networks, true, ['B_5g']).unavailable).toEqual([]);
  expect(splitWifiList(networks, false).available).toHaveLength(3);
});

test.each([
  ['  WIFI:T:WPA;S:Shop;P:12345678;;', { ssid: 'Shop', password: '12345678' }],
  ['WIFI:S:a\\;b\\:c;P:x:y;;', { ssid: 'a;b:c', password: 'x:y' }],
  ['wifi:S:Shop;P:1;;', undefined],
  ['WIFI: S:Shop;P:1;;', undefined],
  ['WIFI:S:Shop;P:;;', undefined],
  ['WIFI:S:Shop;;', undefined],
  ['WIFI:S:Shop;S:Other;P:1;;', undefined],
  ['WIFI:S:Shop;P:1;x;;', undefined],
  ['WIFI:S:Sh\\op;P:1;;', undefined],
  ['WIFI:S:Shop;P:1\\', undefined],
  [12, undefined],
])('%s', (text, credentials) => expect(parseWifiQrCode(text)).toEqual(credentials));

test.each([
  [{ code: 'invalidPassphrase' }, 'auth-failed', true],
  [{ code: 'couldNotScan' }, 'scan-throttled', false],
  [{ code: 'couldNotScan', message: 'Missing Entitlement' }, 'unsupported', true],
  [new Error('?'), 'unknown', true],
])('%o is %s', (error, reason, recommendManual) =>
  expect(describeWifiError(error)).toMatchObject({ reason, recommendManual }),
);

test.each([
  [' VX-0815', AppConfig.printerHotspotPasswords.vx],
  ['jw', AppConfig.printerHotspotPasswords.jw],
  ['v', 'own'],
  ['QP-80-SETUP', 'own'],
])('the network %s of a printer takes %s', (ssid, password) =>
  expect(resolvePrinterHotspotPassword(ssid, 'own')).toBe(password),
);
