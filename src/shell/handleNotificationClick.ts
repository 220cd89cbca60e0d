import { AppStorage } from '../core/AppStorage';
import type { Json } from '../core/Json';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { messageApi } from '../message/messageApi';
import { JumPages, QkH5Svc } from '../message/QkH5Svc';
import { navigationRef } from '../navigation/navigationRef';
import { device } from '../platform/device';

function parseMessage(text: string): Json {
  try {
    return JSON.parse(text)?.apnsCustomMessage;
  } catch {
    return undefined;
  }
}

/** Opens the daily report of which the user was notified, after the login where there was none. */
export async function handleNotificationClick(payload: Json) {
  kzlog(`--点击通知--${JSON.stringify(payload)}`);
  if (device.os !== 'ios') return;
  if (payload?.msgId) {
    messageApi
      .updateUnreadMessageState({ jsonParam: { msgIds: payload.msgId } })
      .catch(() => undefined);
  }
  const message = parseMessage(payload?.payloadMsg);
  if (message?.tagOne !== 'salesDaily') return;
  if (stores.commonStore.screenInit) {
    await QkH5Svc.getInstance().jumpTo(JumPages.DIARY_REPORT, navigationRef, message);
  } else {
    await AppStorage.save({ key: StorageKeys.CLICK_REMOTE_NOTI, data: message });
  }
}
