import { makeAutoObservable, observableRef, runInAction } from 'mobx';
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
  private newestTrial = 0;

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'newestTrial'>(this, {
      bill: false,
      newestTrial: false,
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
    this.newestTrial += 1;
    if (!this.isOffered) return;
    const { bill, newestTrial } = this;
    const { storedPayment } = bill;
    const jsonParam = await bill.saleForm();
    try {
      const { data } = await BillApiSvc.fetchCashBack({ jsonParam });
      // The next payment has another one.
      if (storedPayment !== bill.storedPayment || newestTrial !== this.newestTrial) return;
      const plan = data ?? {};
      runInAction(() => {
        this.isOpen = Object.keys(plan).length > 0;
        this.amount = plan.billedCashAmount ?? 0;
        this.digest = plan.calcProcessDigest ?? [];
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
