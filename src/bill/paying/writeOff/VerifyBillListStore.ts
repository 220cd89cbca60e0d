import { action, computed, makeObservable, observableShallow, runInAction } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../../components/list/ListBaseStore';
import { plus } from '../../../core/numbers/DecimalMath';
import { BillApiSvc } from '../../editor/BillApiSvc';
import type { SettledBills } from '../../editor/SettledBills';

export interface OpenBill {
  id: number;
  billNo: string;
  proDate: string;
  totalMoney: number;
  /** Below 0 the customer owes it, above 0 he has it to his credit. */
  balance: number;
}

export interface VerifyBillListParams {
  compId: number;
  /** The finance record of an edited bill, whose own settled bills may be chosen again. */
  verifyBillId?: number;
  /** The bills chosen before, joined by ",". */
  billIds?: string;
}

/** The bills of a customer that a sale can settle, and those that the cashier chose. */
export class VerifyBillListStore extends ListBaseStore<OpenBill> {
  selectedBill = new Map<string, OpenBill>();
  /** Chosen before, and not found among the rows yet. */
  private billIds: string[];

  constructor(private readonly params: VerifyBillListParams) {
    super();
    this.billIds = String(params.billIds ?? '')
      .split(',')
      .filter(Boolean);
    // They may lie anywhere, and are ticked before anybody can confirm the list without them.
    if (this.billIds.length) this.pageSize = 0;
    makeObservable(this, {
      selectedBill: observableShallow,
      isAllSelected: computed,
      balance: computed,
      toggle: action,
    });
  }

  get isAllSelected() {
    return this.total > 0 && this.selectedBill.size === this.total;
  }

  /** What the chosen bills leave together. */
  get balance() {
    return plus(0, ...[...this.selectedBill.values()].map(({ balance }) => balance));
  }

  executeRequest(params: ListParams): Promise<ListResponse<OpenBill>> {
    const { compId, verifyBillId } = this.params;
    return BillApiSvc.fetchOpenBills({
      jsonParam: { ...params, compId, verifyBillId },
    });
  }

  override dealResponse(response: ListResponse<OpenBill>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    for (const id of this.billIds) {
      const bill = this.rowsByKey.get(id);
      if (bill) this.selectedBill.set(id, bill);
    }
    this.billIds = [];
  }

  toggle(bill: OpenBill) {
    const id = String(bill.id);
    if (!this.selectedBill.delete(id)) this.selectedBill.set(id, bill);
  }

  /** All are also those further down that nobody has scrolled to. */
  async toggleAll() {
    const isWanted = !this.isAllSelected;
    if (isWanted) await this.loadRest();
    runInAction(() => {
      this.selectedBill = new Map(isWanted ? this.rowsByKey : []);
    });
  }

  finish(): SettledBills {
    const billIds = [...this.selectedBill.keys()].join();
    const newestId = Math.max(0, ...Array.from(this.rowsByKey.values(), ({ id }) => id));
    return { balance: this.balance, billIds, newestId };
  }

  private async loadRest() {
    if (this.isNoMoreData) return;
    const response = await this.executeRequest({ pageSize: 0 });
    runInAction(() => {
      this.dealResponse(response, true);
      this.isNoMoreData = true;
    });
  }
}
