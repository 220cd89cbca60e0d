import { AppAlert } from '../../components/popup/AppAlert';
import { t } from '../../core/texts/i18n';
import { getCurrentDuoContextChangeBlocker } from '../../duo/DuoContextDraft';
import { leaveAccount } from '../../login/logOut';

/** Asks first. Unsaved work beside it keeps the user logged in. */
export function askToLeaveAccount() {
  AppAlert.alert(t('isExitCurrentAccount'), '', [
    { text: t('cancel') },
    {
      text: t('confirm'),
      onPress: () => {
        const blocker = getCurrentDuoContextChangeBlocker();
        if (blocker) AppAlert.alert(t('reminder'), blocker.reason);
        else leaveAccount();
      },
    },
  ]);
}
