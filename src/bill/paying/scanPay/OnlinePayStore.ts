import { makeAutoObservable, runInAction } from 'mobx';
import type { OnlinePayModel } from '../../payment/OnlinePayModel';
import { MoneyGoesBack, OnlinePaySvc } from '../../payment/OnlinePaySvc';
import { prefetchForOnlinePay } from '../../payment/prefetchForOnlinePay';

export const OnlinePayStep = {
  /** The customer's payment code is awaited. */
  SCAN: 'scan',
  /** The customer is charged, or has to confirm it. */
  PAYING: 'paying',
  PAID: 'paid',
} as const;

type Step = (typeof OnlinePayStep)[keyof typeof OnlinePayStep];

/** Collects the online part of a saved bill with the code on the customer's phone. */
export class OnlinePayStore {
  step: Step = OnlinePayStep.SCAN;
  /** No code may be taken now. */
  payBlock = false;
  /** How long the result has been awaited. */
  waitSec = 0;

  private isOver = false;
  private counter?: ReturnType<typeof setInterval>;
  private pollingKey = '';
  private polls = 0;

  constructor(
    readonly model: OnlinePayModel,
    private readonly onPaid: () => void,
    private readonly onGone: () => void,
  ) {
    makeAutoObservable<this, 'onPaid' | 'onGone' | 'isOver' | 'counter' | 'pollingKey' | 'polls'>(
      this,
      {
        model: false,
        onPaid: false,
        onGone: false,
        isOver: false,
        counter: false,
        pollingKey: false,
        polls: false,
      },
    );
  }

  prefetchLocation() {
    prefetchForOnlinePay();
  }

  /** Rejects when the customer can't be charged with this code; another one may then be read. */
  async pay(code: string) {
    this.payBlock = true;
    this.step = OnlinePayStep.PAYING;
    this.startCounter();
    try {
      await OnlinePaySvc.launch(code, this.model);
    } catch (error) {
      if (this.isOver) return;
      this.stop();
      runInAction(() => {
        this.step = OnlinePayStep.SCAN;
        this.payBlock = false;
        this.waitSec = 0;
      });
      throw error;
    }
    this.pollPayStatus();
  }

  startCounter() {
    clearInterval(this.counter);
    this.waitSec = 0;
    this.counter = setInterval(
      () =>
        runInAction(() => {
          this.waitSec += 1;
        }),
      1000,
    );
  }

  /** Asks until the money is there or nobody waits for it any more. */
  async pollPayStatus() {
    if (this.isOver) return;
    OnlinePaySvc.taskFlag.delete(this.pollingKey);
    this.polls += 1;
    const key = `${this.model.billId}-wait-${this.polls}`;
    this.pollingKey = key;
    OnlinePaySvc.taskFlag.set(key, true);
    const hasEnded = await OnlinePaySvc.requestPayStatus(key, this.model).then(
      () => true,
      (error) => {
        if (error instanceof MoneyGoesBack && !this.isOver) this.onGone();
        return false;
      },
    );
    // The polling also ends when it is called off.
    if (!hasEnded || this.isOver || this.pollingKey !== key) return;
    this.destroy();
    runInAction(() => {
      this.step = OnlinePayStep.PAID;
    });
    OnlinePaySvc.dealPollingResult(this.model, true);
    this.onPaid();
  }

  destroy() {
    this.isOver = true;
    this.stop();
  }

  private stop() {
    clearInterval(this.counter);
    OnlinePaySvc.taskFlag.delete(this.pollingKey);
  }
}
