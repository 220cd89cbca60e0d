import { reaction } from 'mobx';
import { clickThrottle } from '../../../components/form/clickThrottle';
import { Alert } from '../../../components/popup/Alert';
import type { AlertButton } from '../../../components/popup/AppAlert';
import type { ModalHandle } from '../../../components/popup/ModalContainer';
import { t } from '../../../core/texts/i18n';
import type { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import type { OnlinePayModel } from '../../payment/OnlinePayModel';
import { OnlinePayStep, OnlinePayStore } from './OnlinePayStore';

const CODE_INTERVAL_MS = 1000;
const LONG_WAIT_SEC = 60;
/** Those of the wallets have at least 16 digits, those on goods 13. */
const PAY_CODE = /^\d{16,24}$/;

interface Outcome {
  /** Closes the dialog; settles when it has gone. */
  close(): Promise<void>;
  onSuccess(): void;
  onFail?(): void;
}

/** One wait for an online payment, from the opening of its dialog to the only outcome. */
export class ScanPayWait {
  readonly store: OnlinePayStore;

  private question?: ModalHandle;
  /** They can't be used again: the customer's phone shows another one soon. */
  private readonly refused = new Set<string>();
  /** A refusal is being read. */
  private isTelling = false;
  private isSettled = false;
  private readonly stopWatch: () => void;

  constructor(
    model: OnlinePayModel,
    private readonly outcome: Outcome,
  ) {
    this.store = new OnlinePayStore(
      model,
      () => this.settle(outcome.onSuccess),
      () => this.settle(outcome.onFail),
    );
    this.stopWatch = reaction(
      () => this.store.waitSec,
      (seconds) => seconds === LONG_WAIT_SEC && this.askAfterLongWait(),
    );
  }

  /**
   * Every scanner hands its codes over here, whatever they see. Of several in quick succession only the last
   * counts, and none while the customer hears that his was refused.
   */
  readonly takeCode = clickThrottle(
    async (text: string) => {
      const code = text.trim();
      if (!this.isTelling && PAY_CODE.test(code) && !this.refused.has(code)) await this.pay(code);
    },
    CODE_INTERVAL_MS,
    true,
  );

  /** Somebody has typed it, and means it. */
  readonly enterCode = async (text: string) => {
    if (text.trim()) await this.pay(text.trim());
  };

  private async pay(code: string) {
    const { store } = this;
    if (store.step !== OnlinePayStep.SCAN || store.payBlock) return;
    try {
      await store.pay(code);
    } catch (error) {
      const { type, message } = error as KZError;
      if (type === NetErrorType.BusinessError) this.refused.add(code);
      const goOn = () => {
        this.isTelling = false;
      };
      this.ask(message, [{ text: t('understood'), onPress: goOn }]);
      this.isTelling = true;
    }
  }

  askToLeave() {
    this.ask(t('leaveUnpaid'), [
      { text: t('back'), onPress: () => this.settle(this.outcome.onFail) },
      { text: t('waitOn') },
    ]);
  }

  private askAfterLongWait() {
    this.ask(t('payWaitTimeOut'), [
      { text: t('back'), onPress: () => this.settle(this.outcome.onFail) },
      {
        text: t('waitOn'),
        onPress: () => {
          if (this.isSettled) return;
          this.store.startCounter();
          this.store.pollPayStatus();
        },
      },
    ]);
  }

  /** The money may come while a question is open, so the last one can be taken back. */
  private ask(message: string, buttons: AlertButton[]) {
    if (this.isSettled) return;
    this.question?.close();
    this.isTelling = false;
    this.question = Alert.alert({ title: t('reminder'), message, buttons, maskClosable: false });
  }

  private async settle(tell?: () => void) {
    if (this.isSettled) return;
    this.end();
    await Promise.all([this.question?.close(), this.outcome.close()]);
    tell?.();
  }

  /** The dialog has gone. With the session it went by itself: the next one asks for the payment anew. */
  readonly end = () => {
    this.isSettled = true;
    this.stopWatch();
    this.takeCode.cancel();
    this.store.destroy();
  };
}
