import { t } from '../../core/texts/i18n';
import { device } from '../../platform/device';
import { keyboard } from '../../platform/keyboard';
import { Alert, type AlertOptions } from './Alert';
import type { AlertButton } from './AlertContainer';
import type { ModalHandle } from './ModalContainer';
import { PopupHost } from './PopupHost';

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

interface Said {
  message: string;
  scope: string;
  time: number;
  dialogue?: ModalHandle;
}

let last: Said = { message: '', scope: '', time: Number.NEGATIVE_INFINITY };

/** The clock on the wall can be set back; this one can't. */
const isRecent = () => performance.now() - last.time < REPETITION_MS;

const isLast = (message: string, scope: string) => last.message === message && last.scope === scope;

/** Words change at their end. */
const stemOf = (word: string) => word.slice(0, 5).toLowerCase();

/**
 * Where something is cancelled, "cancel" could mean either answer: the way out says "no" there. It comes first, since in
 * some languages the deed is called the same.
 */
function withCaptions(buttons: AlertButton[], question: string): AlertButton[] {
  const cancel = t('cancel');
  const defaults = [t('confirm'), cancel];
  const texts = buttons.map(({ text }, index) => text || defaults[index] || '');
  const wayOut = texts.indexOf(cancel);
  const said = [question, ...texts.filter((_text, index) => index !== wayOut)].join('\n');
  const isCancelling = said.toLowerCase().includes(stemOf(cancel));
  return buttons.map((button, index) =>
    index === wayOut
      ? { ...button, text: isCancelling ? t('no') : cancel, style: 'cancel' }
      : { ...button, text: texts[index] },
  );
}

export const AppAlert = {
  /** The page says it in its own place: a dialogue that says the same in this moment is a repetition. */
  noteSaid(message: string) {
    if (isRecent() && isLast(message, '')) last.dialogue?.close();
    last = { message, scope: '', time: performance.now() };
  },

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

    // Who scans the same label three times has read of it once.
    const isStillSaid = buttons.length < 2 && PopupHost.isOpen(last.dialogue);
    const isRepetition = (isRecent() || isStillSaid) && isLast(shownMessage, dedupeScope);
    if (!isRepetition) {
      last = { message: shownMessage, scope: dedupeScope, time: performance.now() };
    }
    if (isRepetition || !shownMessage || shownMessage === CANCELLED_REQUEST) {
      onSuppressed?.();
      return;
    }

    last.dialogue = Alert.alert({
      title: shownTitle,
      message: shownMessage,
      messageStyle: { textAlign: device.os === 'android' ? 'left' : 'center' },
      buttons: withCaptions(buttons, `${shownTitle}\n${shownMessage}`),
      ...others,
      unique: true,
      maskClosable: cancelable,
      onAbandoned: onSuppressed,
    });
  },
};
