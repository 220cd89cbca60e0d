import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { asSeen } from '../../core/saving/asSeen';
import type { BillType } from '../BillType';
import { type PendingBill, PendingBillSvc } from './PendingBillSvc';

/** The bills of one kind that were put aside in this shop. */
export class BillPendingStore {
  searchToken = '';
  showDataSource: PendingBill[] = [];

  private readonly loads = new NewestRequest();

  constructor(
    readonly billType: BillType,
    /** Only the bills of this customer. */
    readonly custId?: number,
  ) {
    makeAutoObservable<BillPendingStore, 'loads'>(this, {
      showDataSource: observableRef,
      loads: false,
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  /** Answers how many there are. */
  async loadPendingBill() {
    const request = PendingBillSvc.list(this.billType, this.searchToken.trim(), this.custId);
    await this.loads.apply(request, (bills) => {
      this.showDataSource = bills;
    });
    return (await request).length;
  }

  async remove(bill: PendingBill) {
    await asSeen(
      () => PendingBillSvc.remove(bill),
      () => this.loadPendingBill(),
    );
    runInAction(() => {
      this.showDataSource = this.showDataSource.filter(({ id }) => id !== bill.id);
    });
  }
}
