import { AppAlert } from '../components/popup/AppAlert';
import { DateUtl } from '../core/DateUtl';
import { EventBus } from '../core/EventBus';
import { EventTypes } from '../core/EventTypes';
import { t } from '../core/i18n';
import { stores } from '../core/stores';
import {
  captureDuoSessionOwner,
  invalidateDuoSessionOwner,
  isDuoSessionOwnerCurrent,
} from '../duo/DuoSessionOwner';
import { forgetSession, stopSessionServices } from '../login/logOut';
import { navigationRef } from '../navigation/navigationRef';
import type { PushMessage } from './pushMessageCenter';

/** The account went on elsewhere, which ended this session: tells the user and leads to the login. */
export function loginInOtherDevice(messages: PushMessage[]) {
  const { text, data } = messages.at(-1)?.msgBean?.body ?? {};
  const { user } = stores.userStore;
  if (!data || !user || data.newSessionId === user.sessionId) return;
  if (!DateUtl.isBefore(user.loginTime, data.newLoginTime)) return;

  const owner = captureDuoSessionOwner(stores);
  if (!invalidateDuoSessionOwner(owner, stores)) return;
  stopSessionServices();
  EventBus.emit(EventTypes.STOP_BILL_TIMMER);

  function leave() {
    if (!isDuoSessionOwnerCurrent(owner, stores)) return;
    forgetSession();
    navigationRef.navigate('AuthStack');
  }
  AppAlert.alert(t('alertNoticeTitle'), text, [{ text: t('confirm'), onPress: leave }], {
    onSuppressed: leave,
  });
}
