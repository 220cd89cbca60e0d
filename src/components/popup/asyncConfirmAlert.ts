import { t } from '../../core/texts/i18n';
import { AppAlert, type AppAlertOptions } from './AppAlert';

interface ConfirmOptions extends Pick<AppAlertOptions, 'askedWhile'> {
  message: string;
  title?: string;
  confirmBtnTxt?: string;
  cancelBtnTxt?: string;
  showCancelBtn?: boolean;
}

/** Shows an alert, and tells whether the user confirmed it. */
export function asyncConfirmAlert(options: ConfirmOptions): Promise<boolean> {
  const { message, title, confirmBtnTxt, cancelBtnTxt, showCancelBtn, askedWhile } = options;
  return new Promise((resolve) => {
    const confirm = { text: confirmBtnTxt || t('confirm'), onPress: () => resolve(true) };
    const cancel = { text: cancelBtnTxt || t('cancel'), onPress: () => resolve(false) };
    const buttons = showCancelBtn ? [cancel, confirm] : [confirm];
    AppAlert.alert(title || t('hint'), message, buttons, {
      onSuppressed: () => resolve(false),
      askedWhile,
    });
  });
}
