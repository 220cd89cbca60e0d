import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { AppLogger } from '../../core/usage/AppLogger';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { SaleEditorStore } from './SaleEditorStore';

/** The cash that a sale brings its customer back, as the server works it out. */
export class SaleCashBack {
  /** The cashier lets him have it. */
  isGiven = true;
  amount = 0;
  /** How it comes to that. */
  digest: string[] = [];

  /** The shop may have a plan for this bill. */
  private isOpen = true;
  private readonly trials = new NewestRequest();

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'trials'>(this, {
      bill: false,
      trials: false,
      digest: observableRef,
    });
  }

  get isOffered() {
    const { customer, isOrder, type } = this.bill;
    return Boolean(customer && this.isOpen) && !isOrder && type !== 'edit';
  }

  give(isOn: boolean) {
    this.isGiven = isOn;
  }

  /** Asks how much this sale would bring. */
  async check() {
    this.trials.drop();
    if (!this.isOffered) return;
    const { bill } = this;
    const { storedPayment } = bill;
    try {
      await this.trials.run(async (isNewest) => {
        const jsonParam = await bill.saleForm();
        const { data } = await BillApiSvc.fetchCashBack({ jsonParam });
        // The next payment has another one.
        if (!isNewest() || storedPayment !== bill.storedPayment) return;
        const plan = data ?? {};
        runInAction(() => {
          this.isOpen = Object.keys(plan).length > 0;
          this.amount = plan.billedCashAmount ?? 0;
          this.digest = plan.calcProcessDigest ?? [];
        });
      });
    } catch (error) {
      AppLogger.logDefault(`消费返现试算:${(error as Error).message}`);
    }
  }

  reset() {
    this.isGiven = true;
    this.isOpen = true;
    this.amount = 0;
    this.digest = [];
  }
}
