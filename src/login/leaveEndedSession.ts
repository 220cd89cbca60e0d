/*
 * Shuts down a session that the server has ended and goes to the login once the message is
 * confirmed or suppressed.
 */
import { AppAlert } from '../components/popup/AppAlert';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import {
  captureDuoSessionOwner,
  invalidateDuoSessionOwner,
  isDuoSessionOwnerCurrent,
} from '../duo/DuoSessionOwner';
import { navigationRef } from '../navigation/navigationRef';
import { forgetSession, stopSessionServices } from './logOut';

/** The server has ended the session: everything stands still, and one message leads to the login. */
export function leaveEndedSession(reason: string) {
  const owner = captureDuoSessionOwner(stores);
  if (!invalidateDuoSessionOwner(owner, stores)) return;
  // Stops before the message appears, while the user's data stays until leave runs.
  stopSessionServices();

  function leave() {
    // Another login may have taken over while the message was open; its data mustn't be cleared.
    if (!isDuoSessionOwnerCurrent(owner, stores)) return;
    forgetSession();
    navigationRef.navigate('AuthStack');
  }
  AppAlert.alert(t('alertNoticeTitle'), reason, [{ text: t('confirm'), onPress: leave }], {
    onSuppressed: leave,
  });
}
