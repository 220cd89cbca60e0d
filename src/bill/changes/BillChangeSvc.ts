import type { ListParams } from '../../components/list/ListBaseStore';
import { operation, type Rows } from '../../net/operation';
import type { ChangeMap, Changes } from './RecordProcessor';

/** Who changed what of a bill, at one time. */
export interface BillChange {
  id: number;
  createdDate: string;
  /** 3 when the bill was taken out of force. */
  typeId: number;
  vxCaption?: { createdBy?: string };
  main?: ChangeMap;
  payways?: Changes;
  details?: Changes;
}

const list = operation<Rows<BillChange>>('vx-rofa-getBillModifyRecord');

export const BillChangeSvc = {
  page: (params: ListParams) => list(params),
};
