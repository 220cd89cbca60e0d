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

/** The changes of a saved sale, the newest first. */
export class SaleBillModifyRecordStore extends ListBaseStore<BillChange> {
  constructor(readonly id: number) {
    super();
  }

  override formData(): ListParams {
    return { ...super.formData(), jsonParam: { modelId: this.id, model: 'sales_bill' } };
  }

  executeRequest(params: ListParams) {
    return BillChangeSvc.page(params);
  }
}
