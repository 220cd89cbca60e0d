import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type ReceiptSupplier, ReceiptSuppSvc } from './ReceiptSuppSvc';

export type ReceiptSuppTab = 'subscribed' | 'unsubscribed' | 'all';

/** Suppliers who send receipts, and which of them the shop listens to. */
export class ElectronSuppStore extends ListBaseStore<ReceiptSupplier> {
  searchKey = '';
  /** Who is ticked to be subscribed to. */
  chosen: readonly number[] = [];

  constructor(public tab: ReceiptSuppTab) {
    super();
    makeObservable(this, {
      tab: observable,
      searchKey: observable,
      chosen: observableRef,
      setTab: action,
      setSearchKey: action,
      toggle: action,
    });
  }

  /** How many are behind a tab, as far as the server says it. */
  countOf(tab: ReceiptSuppTab): number {
    const { subCount = 0, unsubCount = 0 } = this.sumInfo;
    return tab === 'subscribed' ? subCount : unsubCount;
  }

  setTab(tab: ReceiptSuppTab) {
    this.tab = tab;
  }

  setSearchKey(text: string) {
    this.searchKey = text.trim();
  }

  toggle({ id }: Pick<ReceiptSupplier, 'id'>) {
    const { chosen } = this;
    this.chosen = chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id];
  }

  override formData(): ListParams {
    return { tab: this.tab, ...(this.searchKey && { searchKey: this.searchKey }) };
  }

  executeRequest(params: ListParams) {
    return ReceiptSuppSvc.list(params);
  }

  async subscribe(ids = this.chosen) {
    await ReceiptSuppSvc.subscribe({ jsonParam: { ids } });
    runInAction(() => {
      this.chosen = this.chosen.filter((id) => !ids.includes(id));
    });
  }

  cancel(id: number) {
    return ReceiptSuppSvc.cancel({ jsonParam: { id } });
  }

  bindLocal(id: number, suppId: number) {
    return ReceiptSuppSvc.bindLocal({ jsonParam: { id, suppId } });
  }
}
