import { AppAlert } from '../../components/popup/AppAlert';
import { PopupHost } from '../../components/popup/PopupHost';
import { t } from '../../core/texts/i18n';
import { USER_CANCEL_ERROR } from './cancelablePromise';
import { ErrorContainer } from './ErrorContainer';
import { lacksSomething } from './lacksSomething';

/** Tells why a printer or scan gun doesn't work, and how that can be helped. */
export class PeripheralsErrorDealSvc {
  private static readonly instance = new PeripheralsErrorDealSvc();

  static getInstance() {
    return PeripheralsErrorDealSvc.instance;
  }

  /** Several things that fail for the same reason say so once. */
  bleErrModalHasShow = false;

  /** Settles when the user has been told. */
  async dealError(error: Error): Promise<void> {
    if (error.message === USER_CANCEL_ERROR) return;
    if (!lacksSomething(error)) {
      AppAlert.alert(t('reminder'), error.message);
      return;
    }
    if (this.bleErrModalHasShow) return;
    this.bleErrModalHasShow = true;
    await new Promise<void>((resolve) => {
      PopupHost.show(<ErrorContainer />, {
        unique: true,
        // A tap beside a row isn't meant to hide what the phone lacks.
        maskClosable: false,
        onModalDidHidden: resolve,
      });
    });
    this.bleErrModalHasShow = false;
  }
}
