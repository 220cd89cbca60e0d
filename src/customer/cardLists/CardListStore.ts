import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { ServerResponse } from '../../net/NetClient';
import type { Rows } from '../../net/operation';

type Request<Row> = (params: ListParams) => Promise<ServerResponse<Rows<Row>>>;

/** Cards, ranks or who has them: those in one state, found by a text. */
export class CardListStore<Row> extends ListBaseStore<Row> {
  flag?: number;
  searchToken = '';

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
      searchToken: observable,
      showState: action,
      setSearchToken: action,
    });
  }

  /** What another state listed is gone at once. */
  showState(flag: number) {
    if (flag === this.flag) return;
    this.flag = flag;
    this.clearRows();
  }

  setSearchToken(text: string) {
    this.searchToken = text;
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
