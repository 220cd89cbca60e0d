import { makeObservable, observable } from 'mobx';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../components/list/ListBaseStore';

interface Owner<Row> {
  /** Everything but the order on which the rows depend. */
  readonly scope: string;
  /** The field that tells rows apart. */
  readonly rowKey: keyof Row;
  request(params: ListParams): Promise<ListResponse<Row>>;
}

/** The pages of a ranking, which know for what they were loaded. */
export class RankingPages<Row> extends ListBaseStore<Row> {
  private loadedFor = '';
  private askedFor = '';

  constructor(private readonly owner: Owner<Row>) {
    super();
    makeObservable<this, 'loadedFor'>(this, { loadedFor: observable });
  }

  /** Under other days or shops than their own the rows would be wrong. */
  get isCurrent() {
    return this.loadedFor === this.owner.scope;
  }

  executeRequest(params: ListParams) {
    this.askedFor = this.owner.scope;
    return this.owner.request(params);
  }

  override dealResponse(response: ListResponse<Row>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    this.loadedFor = this.askedFor;
  }

  /** Who moved up between two pages stands there once. */
  protected override rowKey(row: Row) {
    const id = row[this.owner.rowKey];
    return id === undefined ? super.rowKey(row) : String(id);
  }
}
