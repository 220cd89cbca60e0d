import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stores } from '../../core/stores';
import { device } from '../../platform/device';
import { permissions } from '../../platform/permissions';
import { AppAlert } from '../popup/AppAlert';
import { checkAndShowReason, permissionSymbol } from './devicePermissions';
import { getUrlFromAllByHeight as urls } from './getUrlFromAllByHeight';
import { keepInBounds, unzoomed, zoomAt } from './zoom';

const onThisDevice = { ...device };

beforeEach(() => {
  stores.commonStore = { docURL: 'http://doc/' } as typeof stores.commonStore;
});
afterEach(() => {
  Object.assign(device, onThisDevice);
  vi.restoreAllMocks();
});

const front = { org: ['o1', 'o1b'], h120: ['s1'] };
const back = { org: ['o2'] };

test.each([
  ['a thumbnail', () => urls.docURL(7), 'http://doc/doc/stream/7!h120'],
  ['a size', () => urls.docURLWithWH('7', 90, 60), 'http://doc/doc/stream/7!90x60'],
  ['no picture', () => urls.docURL(''), ''],
  [
    'a list',
    () => urls.originDocURLs('7, 8'),
    ['http://doc/doc/stream/7!org', 'http://doc/doc/stream/8!org'],
  ],
  ['a cover', () => urls.getCoverFormDocVxCaption([front, back]), ['s1']],
  ['a cover without that height', () => urls.getCoverFormDocVxCaption([back]), ['o2']],
  ['no cover', () => urls.getCoverFormDocVxCaption([]), []],
  ['full size', () => urls.getOrgFormDocVxCaption([front, back]), ['o1', 'o2']],
])('the address of %s', (_what, address, expected) => {
  expect(address()).toEqual(expected);
});

test.each([
  ['31', 'android.permission.WRITE_EXTERNAL_STORAGE'],
  ['33', 'android.permission.READ_MEDIA_IMAGES'],
])('photos on Android %s', (systemVersion, name) => {
  Object.assign(device, { os: 'android', systemVersion });
  expect(permissionSymbol().PHOTO_LIBRARY).toBe(name);
});

test('Android explains first, and a refusal or a swallowed alert answers too', async () => {
  device.os = 'android';
  vi.spyOn(permissions, 'check').mockResolvedValue('denied');
  const request = vi.spyOn(permissions, 'request').mockResolvedValue('granted');
  const answers: ((...args: Parameters<typeof AppAlert.alert>) => void)[] = [
    (_title, _message, buttons) => buttons?.[1].onPress?.(),
    (_title, _message, buttons) => buttons?.[0].onPress?.(),
    (_title, _message, _buttons, options) => options?.onSuppressed?.(),
  ];
  const results = [];
  for (const answer of answers) {
    vi.spyOn(AppAlert, 'alert').mockImplementation(answer);
    results.push(await checkAndShowReason('camera', 'to scan'));
  }
  expect(results).toEqual(['granted', 'denied', 'denied']);
  expect(request).toHaveBeenCalledTimes(1);
});

const frame = { width: 400, height: 600 };
const corner = { x: 300, y: 200 };

test('the point under the fingers stays while a picture grows', () => {
  const once = zoomAt(unzoomed, 2, corner, frame);
  const twice = zoomAt(once, 1.5, corner, frame);
  for (const { scale, x, y } of [once, twice]) {
    // Where the point of the picture that lay there at first lies now.
    expect([200 + x + 100 * scale, 300 + y - 100 * scale]).toEqual([300, 200]);
  }
  expect(zoomAt(twice, 5, corner, frame)).toMatchObject({ scale: 4, isWithinLimits: false });
  expect(keepInBounds({ scale: 2, x: 500, y: -900 }, frame)).toEqual({ scale: 2, x: 200, y: -300 });
});
