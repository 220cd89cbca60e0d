/*
 * Shows a question through AppAlert with cancel as the first button and confirm as the second, an
 * order that callers can rely on; an empty title becomes the hint text.
 */
import { AppAlert } from '../components/popup/AppAlert';
import { t } from '../core/texts/i18n';

type Options = Parameters<typeof AppAlert.alert>[3];

/** A question with the answers "cancel" and "confirm". */
export const DuoConfirmAlert = {
  alert(
    title: string,
    message: string,
    onConfirm?: () => void,
    onCancel?: () => void,
    options?: Options,
  ) {
    const buttons = [
      { text: t('cancel'), onPress: onCancel },
      { text: t('confirm'), onPress: onConfirm },
    ];
    AppAlert.alert(title || t('hint'), message, buttons, options);
  },
};
