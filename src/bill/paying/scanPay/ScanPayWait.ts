import { reaction } from 'mobx';
import { clickThrottle } from '../../../components/form/clickThrottle';
import { Alert } from '../../../components/popup/Alert';
import type { AlertButton } from '../../../components/popup/AppAlert';
import type { ModalHandle } from '../../../components/popup/ModalContainer';
import { t } from '../../../core/texts/i18n';
import type { OnlinePayModel } from '../../payment/OnlinePayModel';
import { OnlinePayStep, OnlinePayStore } from './OnlinePayStore';

const CODE_INTERVAL_MS = 1000;
const LONG_WAIT_SEC = 60;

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

  /** Every scanner hands its codes over here; of several in quick succession only the last counts. */
  readonly takeCode = clickThrottle(
    async (code: string) => {
      const { store } = this;
      if (store.step !== OnlinePayStep.SCAN || store.payBlock || !code.trim()) return;
      try {
        await store.pay(code.trim());
      } catch (error) {
        this.ask((error as Error).message, [{ text: t('understood') }]);
      }
    },
    CODE_INTERVAL_MS,
    true,
  );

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
