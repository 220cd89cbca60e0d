import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { NewestRequest } from '../../core/loading/NewestRequest';

/** A list that goes on while somebody reads it: he stays where he is. */
export abstract class CentreListStore<Row extends { id: number }> extends ListBaseStore<Row> {
  private readonly renewals = new NewestRequest();

  abstract override executeRequest(
    params: ListParams,
  ): Promise<{ data: { rows?: Row[]; total?: number } }>;

  /** Reads all rows on show again, with what has come above them. */
  renew() {
    const pageSize = Math.max(1, Math.ceil(this.rowsByKey.size / this.pageSize)) * this.pageSize;
    const answer = this.executeRequest({ pageNo: 1, pageSize });
    return this.renewals.apply(answer, ({ data }) => {
      const rows = new Map((data.rows ?? []).map((row) => [this.rowKey(row), row]));
      const below = [...this.rowsByKey].filter(([key]) => !rows.has(key));
      // What failed was the first page, which has come now.
      if (!this.rowsByKey.size) this.failure = undefined;
      this.rowsByKey = new Map([...rows, ...below]);
      this.total = data.total ?? 0;
    });
  }
}
