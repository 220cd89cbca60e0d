import { makeAutoObservable, runInAction } from 'mobx';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import type { KZError } from '../../../net/KZError';

const CODE_LENGTH = 4;
const RESEND_SECONDS = 60;

/** Where the code went. Whoever may not see customers' numbers gets its end, for a customer who asks. */
export const receiverOf = (mobile: string) =>
  PermissionSvc.hasPermission(Features.customer.checkPhone) ? mobile : `***${mobile.slice(-4)}`;

/** The code that lets stored money pay, while it is typed. */
export class StoredPayCodeState {
  code = '';
  errMessage = '';
  errCode?: number = undefined;
  isCommitting = false;
  private secondsLeft = 0;
  private timer?: ReturnType<typeof setInterval>;

  constructor() {
    makeAutoObservable<this, 'timer'>(this, { timer: false });
    this.countDown();
  }

  get enableCommit() {
    return this.code.length === CODE_LENGTH;
  }

  get enableSend() {
    return this.secondsLeft === 0;
  }

  get sendBtnTitle() {
    return this.enableSend ? t('sendAgain') : t('sendAgainInSeconds', { n: this.secondsLeft });
  }

  setCode(text: string) {
    this.code = text.replace(/\D/g, '');
    if (this.code) this.errMessage = '';
  }

  /** Another code can be asked for after a while: the last one is perhaps still on its way. */
  countDown() {
    this.stop();
    this.secondsLeft = RESEND_SECONDS;
    this.timer = setInterval(() => {
      runInAction(() => {
        this.secondsLeft -= 1;
      });
      if (!this.secondsLeft) this.stop();
    }, 1000);
  }

  async send(onSendVerifyCode: () => Promise<unknown>) {
    this.countDown();
    try {
      await onSendVerifyCode();
    } catch (error) {
      this.fail(error as KZError);
      runInAction(() => {
        this.secondsLeft = 0;
      });
    }
  }

  /** Whether the code was accepted. */
  async commit(onConfirm: (code: string) => Promise<unknown>) {
    if (!this.enableCommit || this.isCommitting) return false;
    this.isCommitting = true;
    try {
      await onConfirm(this.code);
      return true;
    } catch (error) {
      this.fail(error as KZError);
      return false;
    } finally {
      runInAction(() => {
        this.isCommitting = false;
      });
    }
  }

  stop() {
    clearInterval(this.timer);
  }

  private fail({ message, errorCode }: KZError) {
    this.code = '';
    this.errMessage = message;
    this.errCode = errorCode;
  }
}
