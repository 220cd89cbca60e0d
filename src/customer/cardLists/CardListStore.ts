import { action, makeObservable, observable } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';

type Request<Row> = (params: ListParams) => Promise<ServerResponse<Rows<Row>>>;

/** Cards, ranks or who has them: those in one state, found by a text. */
export class CardListStore<Row> extends SearchedListStore<Row> {
  flag?: number;

  /** Without `flag` the list has all of them. */
  constructor(
    private readonly request: Request<Row>,
    private readonly conditions: ListParams = {},
    flag?: number,
  ) {
    super();
    this.flag = flag;
    makeObservable(this, {
      flag: observable,
      showState: action,
    });
  }

  /** What another state listed is gone at once. */
  showState(flag: number) {
    if (flag === this.flag) return;
    this.flag = flag;
    this.clearRows();
  }

  override formData(): ListParams {
    const { pageNo, pageSize, flag, conditions } = this;
    const searchToken = this.searchToken.trim();
    return {
      jsonParam: {
        ...conditions,
        pageNo,
        pageSize,
        ...(flag !== undefined && { flag }),
        ...(searchToken && { searchToken }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return this.request(params);
  }
}
