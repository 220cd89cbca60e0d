import { PopupHost } from '../components/popup/PopupHost';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DbSyncCore } from '../db/DbSyncCore';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { DuoConfirmAlert } from '../duo/DuoConfirmAlert';
import { getCurrentDuoContextChangeBlocker } from '../duo/DuoContextDraft';
import { type DuoSessionOwner, isDuoSessionOwnerCurrent } from '../duo/DuoSessionOwner';
import { MessageSvc } from '../message/MessageSvc';
import { navigationRef } from '../navigation/navigationRef';
import { NetClient } from '../net/NetClient';
import { interactions } from '../platform/interactions';
import { applyDeviceLanguage } from './launch/applyDeviceLanguage';
import { userLogout } from './sessionSvc';

/** Nothing works for the session in the background any more. */
export function stopSessionServices() {
  MessageSvc.stop();
  DbSyncSvc.stopTimer();
  DbSyncCore.clearSyncQueues();
  NetClient.cancelAllRequest();
}

export function resumeSessionServices() {
  MessageSvc.start();
  DbSyncSvc.startTimer();
}

/** Nothing of the user and the shop stays on the device's screens. */
export function forgetSession() {
  PopupHost.hide();
  EventBus.emit(EventTypes.SESSION_LEFT);
  stores.userStore.clearCache();
  stores.reset();
  applyDeviceLanguage();
}

/** Unsaved work forbids to leave the session; then this says so and gives true. */
export function isLeavingForbidden() {
  const blocker = getCurrentDuoContextChangeBlocker();
  if (blocker) Toast.show(blocker.reason);
  return Boolean(blocker);
}

/**
 * Ends the session and returns to the login. Gives true when it did, false when another login has
 * taken the owner's place meanwhile, and nothing when the user stays, which he was told.
 */
export async function logOut(owner?: DuoSessionOwner): Promise<boolean | undefined> {
  const isOvertaken = () => owner !== undefined && !isDuoSessionOwnerCurrent(owner, stores);
  if (isOvertaken()) return false;
  if (isLeavingForbidden()) return;
  Toast.loading();
  stopSessionServices();
  try {
    await userLogout();
    if (isOvertaken()) return false;
    forgetSession();
    Toast.dismiss();
    navigationRef.navigate('AuthStack');
    return true;
  } catch (error) {
    if (isOvertaken()) return false;
    resumeSessionServices();
    Toast.dismiss();
    showError(error);
  }
}

/** The same for who can't wait for the server's answer, since nothing of it works for him. */
export function leaveAccount() {
  // Afterwards it would cancel the logout too.
  stopSessionServices();
  userLogout().catch(() => undefined);
  forgetSession();
  navigationRef.navigate('AuthStack');
}

/** Asks first. */
export function logout() {
  if (isLeavingForbidden()) return;
  DuoConfirmAlert.alert(t('hint'), t('isExitCurrentAccount'), () => interactions.after(logOut));
}
