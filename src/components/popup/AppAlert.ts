import { t } from '../../core/texts/i18n';
import { device } from '../../platform/device';
import { keyboard } from '../../platform/keyboard';
import { Alert, type AlertOptions } from './Alert';
import type { AlertButton } from './AlertContainer';

export type { AlertButton } from './AlertContainer';

export interface AppAlertOptions
  extends Pick<AlertOptions, 'renderContent' | 'belongsTo' | 'askedWhile'> {
  /** A tap beside the alert closes it. */
  cancelable?: boolean;
  /** Only an alert of the same scope counts as a repetition. */
  dedupeScope?: string;
  /**
   * Nobody will answer: the alert has nothing to say or repeats the last one, so it isn't shown, or
   * its question closed since it had lost its reason.
   */
  onSuppressed?: () => void;
}

const REPETITION_MS = 500;
const CANCELLED_REQUEST = 'cancel request';

let last = { message: '', scope: '', time: Number.NEGATIVE_INFINITY };

function withCaptions(buttons: AlertButton[]): AlertButton[] {
  const defaults = [t('confirm'), t('cancel')];
  return buttons.map((button, index) => ({
    ...button,
    text: button.text || defaults[index] || '',
  }));
}

export const AppAlert = {
  /** With a single text this is the message. Repetitions and cancelled requests aren't shown. */
  alert(
    title?: string,
    message?: string,
    buttons: AlertButton[] = [{}],
    { cancelable = false, dedupeScope = '', onSuppressed, ...others }: AppAlertOptions = {},
  ): void {
    keyboard.dismiss();
    let shownTitle = title;
    let shownMessage = message;
    if (!message) {
      shownMessage = title === t('alertNoticeTitle') ? '' : title;
      shownTitle = t('hint');
    }
    shownMessage ??= '';

    // The clock on the wall can be set back; this one can't.
    const time = performance.now();
    const isRepeated =
      time - last.time < REPETITION_MS &&
      last.message === shownMessage &&
      last.scope === dedupeScope;
    if (!isRepeated) last = { message: shownMessage, scope: dedupeScope, time };
    if (isRepeated || !shownMessage || shownMessage === CANCELLED_REQUEST) {
      onSuppressed?.();
      return;
    }

    Alert.alert({
      title: shownTitle,
      message: shownMessage,
      messageStyle: { textAlign: device.os === 'android' ? 'left' : 'center' },
      buttons: withCaptions(buttons),
      ...others,
      unique: true,
      maskClosable: cancelable,
      onAbandoned: onSuppressed,
    });
  },
};
