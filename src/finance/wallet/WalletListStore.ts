import { action, makeObservable, observable } from 'mobx';
import { withBound } from '../../components/filter/dateBounds';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type WalletMove, type Withdrawal, walletApi } from './walletApi';

const FIRST_DAYS = 30;

/** What happened to the wallet in some days. */
export class WalletListStore<Row> extends ListBaseStore<Row> {
  start = DateUtl.daysAgo(FIRST_DAYS);
  end = DateUtl.dateStr();

  constructor(private readonly request: (params: ListParams) => Promise<ListResponse<Row>>) {
    super();
    makeObservable(this, { start: observable, end: observable, setBound: action });
  }

  setBound(end: 'start' | 'end', day: Date) {
    Object.assign(this, withBound({ start: this.start, end: this.end }, end, day, 'day'));
  }

  override formData(): ListParams {
    return { proDateGte: this.start, proDateLte: this.end };
  }

  executeRequest(params: ListParams) {
    return this.request(params);
  }
}

export const withDrawHistoryStore = () => new WalletListStore<Withdrawal>(walletApi.getRecordList);
export const walletBillStore = () => new WalletListStore<WalletMove>(walletApi.getBill);
