import { ListBaseStore, type ListParams, type ListResponse } from './ListBaseStore';

/** A list that needs no more than its request. */
export class PlainListStore<Row> extends ListBaseStore<Row> {
  constructor(readonly executeRequest: (params: ListParams) => Promise<ListResponse<Row>>) {
    super();
  }
}
