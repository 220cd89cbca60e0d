import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import { TicketApiSvc, type TicketRow } from './TicketApiSvc';

export interface TicketFilter {
  start?: string;
  end?: string;
  doneFlag?: number;
}

export interface TicketDay {
  key: string;
  data: TicketRow[];
}

/** What the lists of tickets call their days and their search. */
const FIELDS = {
  created: { start: 'createdDateGte', end: 'createdDateLte', search: 'searchToken' },
  business: { start: 'prodateGte', end: 'prodateLte', search: 'searchKey' },
} as const;

export type TicketFields = keyof typeof FIELDS;

const isSet = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Suppliers' receipts and photographed tickets, the newest day first. */
export class ETicketStore extends ListBaseStore<TicketRow> {
  searchToken = '';
  filterParams: TicketFilter;
  /** Receipts whose goods aren't in stock. */
  openCount = 0;

  /** It can begin with those that wait, or those that are in stock. */
  constructor(doneFlag?: number) {
    super();
    this.filterParams = { doneFlag };
    makeObservable(this, {
      searchToken: observable,
      filterParams: observableRef,
      openCount: observable,
      sections: computed,
      setSearchToken: action,
      setFilter: action,
      setOpenCount: action,
    });
  }

  get sections(): TicketDay[] {
    const days = new Map<string, TicketRow[]>();
    for (const row of this.dataSource) {
      days.set(row.proDate, [...(days.get(row.proDate) ?? []), row]);
    }
    return Array.from(days, ([key, data]) => ({ key, data }));
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  setFilter(filter: TicketFilter) {
    this.filterParams = filter;
  }

  setOpenCount(count: number) {
    this.openCount = count;
  }

  /** The days count only together. */
  protected filterForm(fields: TicketFields): ListParams {
    const { start, end, doneFlag } = this.filterParams;
    const names = FIELDS[fields];
    return {
      ...(isSet(start) && isSet(end) && { [names.start]: start, [names.end]: end }),
      ...(this.searchToken && { [names.search]: this.searchToken }),
      ...(isSet(doneFlag) && { doneFlag }),
    };
  }

  override formData(): ListParams {
    const { start, end } = this.filterParams;
    return {
      ...this.filterForm('business'),
      // Here one day is enough: all since then, or until then.
      ...(start && { [FIELDS.business.start]: start }),
      ...(end && { [FIELDS.business.end]: end }),
    };
  }

  executeRequest(params: ListParams) {
    if (params.pageNo === 1) loadInBackground(() => this.countOpen());
    return TicketApiSvc.fetchElectronReceiptList(params);
  }

  async countOpen() {
    const open = { doneFlag: 0, ignoreTicketAlbum: 1 };
    const { data } = await TicketApiSvc.fetchElectronFlagNum(open);
    this.setOpenCount(data.val);
  }

  /** All open receipts count as stored, and the stock stays as it is. */
  batchConfirm() {
    return CustomerApiSvc.ticketBatchConfirm();
  }
}
