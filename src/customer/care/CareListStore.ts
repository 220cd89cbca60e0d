import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { SaveKey } from '../../core/saving/SaveKey';
import type { CareApi, CareRecord } from './careRecords';

/** What is kept of one kind beside a customer's record. */
export class CareListStore<Row extends CareRecord> extends ListBaseStore<Row> {
  constructor(
    private readonly api: CareApi<Row>,
    readonly custId: number,
  ) {
    super();
  }

  executeRequest(params: ListParams) {
    return this.api.page(this.custId, params);
  }

  /** Takes what was changed of a record, or a new one. */
  async save(record: Partial<Row>, key: SaveKey): Promise<number> {
    try {
      return await this.api.save({ ...record, custId: this.custId }, key);
    } finally {
      // Without an answer it may have arrived all the same, and the user should see that.
      this.showChange();
    }
  }

  async softDelete({ id }: Row) {
    try {
      await this.api.remove(id as number);
    } finally {
      this.showChange();
    }
  }

  private showChange() {
    this.reload().catch((error: Error) => kzlog(`客户关怀列表: ${error.message}`));
  }
}
