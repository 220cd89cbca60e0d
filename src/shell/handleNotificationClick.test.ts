/*
 * Checks what a tap on a notification leads to, before and after the login. Opening the report,
 * marking as read and navigating are spied on, while the storage is used for real. Each test
 * starts with an empty storage key and with screenInit false, and sets it to true where the login
 * is meant to be through.
 */
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppStorage } from '../core/AppStorage';
import { sessionName } from '../core/loading/captureSession';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { setupLogger } from '../core/usage/AppLogger';
import { messageApi } from '../message/messageApi';
import { QkH5Svc } from '../message/QkH5Svc';
import { navigationRef } from '../navigation/navigationRef';
import { device } from '../platform/device';
import { handleNotificationClick } from './handleNotificationClick';

const key = StorageKeys.CLICK_REMOTE_NOTI;
const report = { tagOne: 'salesDaily', date: '2026-12-21' };
/**
 * The content is JSON inside a string, as the handler parses it itself.
 */
const payload = { msgId: 7, payloadMsg: JSON.stringify({ apnsCustomMessage: report }) };

const open = vi.spyOn(QkH5Svc.getInstance(), 'jumpTo').mockResolvedValue();
const request = vi.spyOn(messageApi, 'updateUnreadMessageState').mockResolvedValue({} as never);
/**
 * Loading that is rejected counts as nothing kept.
 */
const kept = () => AppStorage.load({ key }).catch(() => undefined);

beforeEach(async () => {
  setupLogger();
  vi.clearAllMocks();
  await AppStorage.remove({ key });
  // On Android the handler returns at once, and no test would see anything.
  device.os = 'ios';
  stores.commonStore = { screenInit: false, hasPermission: () => true } as never;
});

test('a daily report tapped before the login waits for it', async () => {
  await handleNotificationClick(payload);
  expect(open).not.toHaveBeenCalled();
  // Only the inner report is kept, without the message around it.
  expect(await kept()).toEqual(report);

  stores.commonStore.screenInit = true;
  await handleNotificationClick(payload);
  expect(open.mock.calls[0][2]).toEqual(report);
});

// The last column counts the requests that mark as read. Broken content still has its msgId and
// makes one; a tap without content has none. The other message lacks metas, so the handler ends
// instead of waiting for a login that never comes here.
test.each([
  ['another message', { msgId: 7, payloadMsg: '{"apnsCustomMessage":{"tagOne":"order"}}' }, 1],
  ['a broken message', { msgId: 7, payloadMsg: '<html>' }, 1],
  ['a tap without content', undefined, 0],
])('%s is at most marked as read', async (_what, other, marks) => {
  await handleNotificationClick(other);
  expect(await kept()).toBeUndefined();
  expect(request).toHaveBeenCalledTimes(marks);
});

test('before the login is through a message waits for it, and is read by nobody else', async () => {
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  const message = { msgBean: { body: { billId: 5, type: 'in' } }, metas: { tagOne: '3700' } };
  const payloadMsg = JSON.stringify(message);
  stores.userStore = { user: { userId: 101 } } as never;
  // Has to be observable: the handler waits with when, which would never notice a change in a
  // plain object.
  const common = observable({
    screenInit: false,
    hasPermission: () => true,
    unitId: 1,
    shopId: 11,
  });
  stores.commonStore = common as never;
  const reader = sessionName();
  // Not awaited yet, as both taps hang until screenInit turns true.
  const tapped = [reader, 'somebody else'].map((one) =>
    handleNotificationClick({ msgId: 7, payloadMsg, reader: one }),
  );
  expect(navigate).not.toHaveBeenCalled();
  runInAction(() => {
    common.screenInit = true;
  });
  // Both calls end, but only the one whose reader is the current session navigates, hence exactly
  // once.
  await Promise.all(tapped);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('TransfersDetailsScreen', { id: 5, type: 'in' });
});

test('other notifications open what they are about', async () => {
  stores.commonStore.screenInit = true;
  const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();
  const message = { msgBean: { body: { billId: 5, type: 'in' } }, metas: { tagOne: '3700' } };
  await handleNotificationClick({ msgId: 7, payloadMsg: JSON.stringify(message) });
  expect(navigate).toHaveBeenCalledWith('TransfersDetailsScreen', { id: 5, type: 'in' });
  // Without its number servers take all messages for read.
  expect(request).toHaveBeenCalledExactlyOnceWith({ msgIds: 7 });
});
