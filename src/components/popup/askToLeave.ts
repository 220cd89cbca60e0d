import { t } from '../../core/texts/i18n';
import { type AlertButton, AppAlert, type AppAlertOptions } from './AppAlert';

/** Whether the user lets go of what he hasn't saved. The question is the same on every page. */
export function askToLeave(options: AppAlertOptions, message = t('backEvenNotSave')) {
  return new Promise<boolean>((resolve) => {
    const stay = () => resolve(false);
    const buttons: AlertButton[] = [
      { text: t('keepEditing'), style: 'cancel', onPress: stay },
      { text: t('leaveAnyway'), onPress: () => resolve(true) },
    ];
    AppAlert.alert(t('leaveUnsaved'), message, buttons, { ...options, onSuppressed: stay });
  });
}
