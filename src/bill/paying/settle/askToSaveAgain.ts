import { AppAlert } from '../../../components/popup/AppAlert';
import { t } from '../../../core/texts/i18n';

/** Nobody knows what became of the bill. Sent once more, it is stored once all the same. */
export const askToSaveAgain = () =>
  new Promise<boolean>((resolve) => {
    const later = () => resolve(false);
    const buttons = [
      { text: t('cancel'), onPress: later },
      { text: t('confirmAgain'), onPress: () => resolve(true) },
    ];
    AppAlert.alert(t('saveUnclearTitle'), t('saveUnclearMessage'), buttons, {
      onSuppressed: later,
    });
  });
