import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { operation, type Rows } from '../../net/operation';

export interface PayFlow {
  tradeTime: string;
  amount: number | string;
  shopName: string;
}

const list = operation<Rows<PayFlow>>('vx-rofa-viceScanPayFlow');

/** The payments of the last minutes, for those who don't see the wallet. */
export class OnlinePayFlowStore extends ListBaseStore<PayFlow, PayFlow & { key: string }> {
  constructor(private readonly payFlowQryPreMinutes: number) {
    super();
  }

  /** Payments have no id, and two can come in the same second. */
  override get dataSource() {
    return Array.from(this.rowsByKey.values(), (row, index) => ({
      ...row,
      key: `${row.tradeTime}_${index}`,
    }));
  }

  executeRequest(params: ListParams) {
    return list({ ...params, payFlowQryPreMinutes: this.payFlowQryPreMinutes });
  }
}
