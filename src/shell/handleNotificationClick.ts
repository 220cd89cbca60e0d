/*
 * Marks a tapped notification as read and opens its content. A daily report opens at once, or is
 * put into the storage if the screen is not ready. Any other message with metas waits in memory
 * until it is, and then opens only for the session that it names, if it names one.
 */
import { when } from 'mobx';
import { AppStorage } from '../core/AppStorage';
import { sessionName } from '../core/loading/captureSession';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { messageApi } from '../message/messageApi';
import { openMessage, readMessage } from '../message/openMessage';
import type { PushMessage } from '../message/pushMessageCenter';
import { JumPages, QkH5Svc } from '../message/QkH5Svc';
import { navigationRef } from '../navigation/navigationRef';
import { device } from '../platform/device';
import type { TappedNotification } from '../platform/push';

interface Notified extends PushMessage {
  /** Of a daily report: what its page needs. */
  apnsCustomMessage?: { tagOne?: string };
}

/**
 * Never throws: missing or broken text and a JSON null all give an empty object, whose fields can
 * be read without a check.
 */
function parsed(text = ''): Notified {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    return {};
  }
}

/** Opens what the user was notified of, after the login where there was none. */
export async function handleNotificationClick(payload?: TappedNotification) {
  kzlog(`--点击通知--${JSON.stringify(payload)}`);
  if (device.os === 'android') return;
  if (payload?.msgId) {
    // Neither awaited nor reported, so a failing request does not keep the message from opening.
    messageApi.updateUnreadMessageState({ msgIds: payload.msgId }).catch(() => undefined);
  }
  const message = parsed(payload?.payloadMsg);
  const report = message.apnsCustomMessage;
  const isReady = stores.commonStore.screenInit;
  if (report?.tagOne !== 'salesDaily') {
    if (!message.metas) return;
    await when(() => stores.commonStore.screenInit);
    // Compared after the wait, since somebody else may have logged in meanwhile.
    const reader = payload?.reader;
    if (!reader || reader === sessionName()) await openMessage(readMessage(message));
  } else if (isReady) {
    await QkH5Svc.getInstance().jumpTo(JumPages.DIARY_REPORT, navigationRef, report);
  } else {
    await AppStorage.save({ key: StorageKeys.CLICK_REMOTE_NOTI, data: report });
  }
}
