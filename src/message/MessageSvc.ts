import { atMostEvery } from '../core/loading/atMostEvery';
import { captureSession } from '../core/loading/captureSession';
import { loadAgain, loadInBackground } from '../core/loading/loadAgain';
import { stores } from '../core/stores';
import { AppLogger } from '../core/usage/AppLogger';
import { LogTypeEnum } from '../core/usage/LogTypeEnum';
import { lookForNewerPage } from '../navigation/renewPage';
import { sdnSvc } from '../net/sdnSvc';
import type { PushEvent } from '../platform/PushClient';
import { push } from '../platform/push';
import { systemNotices } from '../platform/systemNotices';
import { followDeliveries } from './chainPages';
import { KZMessageType } from './KZMessageType';
import { messageApi, type UserGuides } from './messageApi';
import { tellMissed } from './missedMessages';
import { readMessage } from './openMessage';
import { type PushMessage, pushMessageCenter } from './pushMessageCenter';
import { dropBanner, showBanner } from './showBanner';
import { tellOutside } from './tellOutside';

const log = (type: 'origin' | 'handle', message: unknown) =>
  AppLogger.log(LogTypeEnum.MessagePushLog, JSON.stringify({ type, message }));

/** On a bad line the connection breaks again and again. */
const BETWEEN_RENEWALS_MS = 60_000;

/** The server doesn't keep for ever what it couldn't tell. */
function catchUp() {
  loadInBackground(stores.catchUp);
  const bizType = KZMessageType.KZMessageQuilloIndexUpdate;
  pushMessageCenter.handleMessage({ msgBean: { bizType } });
}

const renewals = atMostEvery(BETWEEN_RENEWALS_MS, catchUp);

function refreshUnreadCount() {
  stores.messageCenterStore.syncUnreadMessageCount().catch(() => undefined);
  stores.unreadSuggestions.load();
}

/** The push client. It works for a session: who ends one stops it first. */
export const MessageSvc = {
  clientId: '',
  userInfo: {} as UserGuides,

  /** Called again, it begins anew and registers again. */
  start() {
    MessageSvc.clientId = '';
    push.start({
      serverUrl: () => sdnSvc.getCurrentUseLineByCode('base') ?? '',
      onEvent: handleEvent,
    });
  },

  stop() {
    push.stop();
    renewals.stop();
    dropBanner();
    systemNotices.closeAll();
  },

  async uploadClientId() {
    const isSameSession = captureSession();
    const jsonParam = { cid: MessageSvc.clientId };
    const { data } = await messageApi.registerForPush({ jsonParam });
    if (!isSameSession()) return;
    MessageSvc.userInfo = data;
    refreshUnreadCount();
    loadInBackground(tellMissed);
  },
};

function handleEvent(event: PushEvent) {
  if (event.type === 'payload') {
    handleMessage(event.payload);
    return;
  }
  // A session begins with all that is new; whoever was cut off may have missed something.
  if (MessageSvc.clientId) renewals.run();
  MessageSvc.clientId = event.cid;
  // The server can be reached again, perhaps with another version.
  loadAgain();
  lookForNewerPage();
  // Unknown to the server, the device would hear nothing although its connection stands.
  loadInBackground(MessageSvc.uploadClientId);
}

function handleMessage(payload: string) {
  log('origin', payload);
  try {
    const message: PushMessage = JSON.parse(payload);
    const guid = message.to?.guid;
    const { userEmbGuid, deviceEmbGuid } = MessageSvc.userInfo;
    if (!guid || (guid !== userEmbGuid && guid !== deviceEmbGuid)) return;
    log('handle', message);
    pushMessageCenter.handleMessage(message);
    if (Object.hasOwn(KZMessageType, String(message.msgBean?.bizType))) return;
    // Every other kind is something to read.
    refreshUnreadCount();
    const read = readMessage(message);
    followDeliveries(read.tagOne);
    showBanner(read);
    tellOutside(read, payload);
  } catch (error) {
    AppLogger.log(LogTypeEnum.CrashLog, (error as Error).message);
  }
}
