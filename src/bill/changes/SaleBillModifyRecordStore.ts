import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type BillChange, BillChangeSvc } from './BillChangeSvc';
import {
  mergeItemsByType,
  processEntries,
  processMain,
  type RecordLineGroup,
} from './RecordProcessor';

const INVALIDATED = 3;

/** What a change reads like. */
export function linesOfChange(change: BillChange): RecordLineGroup[] {
  if (change.typeId === INVALIDATED) return [{ type: 'invalidate', items: [[]] }];
  return mergeItemsByType([
    ...processMain(change.main),
    ...processEntries(change.payways),
    ...processEntries(change.details),
  ]);
}

/** The server's names of bills that keep their changes. */
export type ChangedModel = 'sales_bill' | 'pur_bill' | 'check_bill' | 'recharge_bill';

/** The changes of a saved bill, the newest first. */
export class SaleBillModifyRecordStore extends ListBaseStore<BillChange> {
  constructor(
    readonly id: number,
    private readonly model: ChangedModel = 'sales_bill',
  ) {
    super();
  }

  override formData(): ListParams {
    return { ...super.formData(), modelId: this.id, model: this.model };
  }

  executeRequest(params: ListParams) {
    return BillChangeSvc.page(params);
  }
}
