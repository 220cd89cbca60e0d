import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { RefreshState } from '../../components/list/RefreshState';
import type { BillType } from '../BillType';
import { type PendingBill, PendingBillSvc } from './PendingBillSvc';

/** The bills of one kind that were put aside in this shop. */
export class BillPendingStore {
  searchToken = '';
  refreshState = RefreshState.Idle;
  showDataSource: PendingBill[] = [];

  private newestLoad = 0;

  constructor(
    readonly billType: BillType,
    /** Only the bills of this customer. */
    readonly custId?: number,
  ) {
    makeAutoObservable<BillPendingStore, 'newestLoad'>(this, {
      showDataSource: observableRef,
      newestLoad: false,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  /** Answers how many there are. */
  async loadPendingBill() {
    this.newestLoad += 1;
    const load = this.newestLoad;
    this.refreshState = RefreshState.HeaderRefreshing;
    let bills = this.showDataSource;
    try {
      bills = await PendingBillSvc.list(this.billType, this.searchToken.trim(), this.custId);
    } finally {
      if (load === this.newestLoad) {
        runInAction(() => {
          this.showDataSource = bills;
          this.refreshState = RefreshState.Idle;
        });
      }
    }
    return bills.length;
  }

  async remove(bill: PendingBill) {
    await PendingBillSvc.remove(bill.id);
    runInAction(() => {
      this.showDataSource = this.showDataSource.filter(({ id }) => id !== bill.id);
    });
  }
}
