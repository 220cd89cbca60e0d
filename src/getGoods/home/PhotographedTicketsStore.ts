/*
 * Lists photographed tickets within a range of days and groups them for display. The range and the
 * search token flow into `formData`, whose result is the kind of parameters that `executeRequest`
 * hands to the ticket service. The rows in `dataSource` then come out through `sections`, renamed,
 * highlighted and grouped by day.
 */
import { action, computed, makeObservable, observableRef } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { TicketFilter } from '../../purchase/ticket/ETicketStore';
import { type PhotographedTicket, TicketApiSvc } from '../../purchase/ticket/TicketApiSvc';
import { withHighlights } from '../highlights';

/**
 * Both ends of the range count: with 30, the start lies 29 days before today, which makes 30 dates
 * including today.
 */
const DAYS_SHOWN = 30;

/** The shop's photographed tickets of a period, by day. */
export class PhotographedTicketsStore extends SearchedListStore<PhotographedTicket> {
  /**
   * Observed by reference, so a filter must be replaced as a whole; changing a field inside it
   * would not renew what depends on it.
   */
  private chosen?: TicketFilter = undefined;

  constructor() {
    super();
    makeObservable<PhotographedTicketsStore, 'chosen'>(this, {
      chosen: observableRef,
      sections: computed,
      setFilter: action,
    });
  }

  setFilter(filter: TicketFilter) {
    this.chosen = filter;
  }

  /** Until somebody chooses others, the last days: a page that stays open over night goes on with the new one. */
  get filterParams(): TicketFilter {
    return (
      this.chosen ?? {
        start: DateUtl.daysAgo(DAYS_SHOWN - 1),
        end: DateUtl.currentDate(),
      }
    );
  }

  get sections() {
    // `totalMoney` becomes `totalSum`, the name by which the rows of got goods read the amount.
    const rows = this.dataSource.map(({ totalMoney: totalSum, ...row }) =>
      withHighlights({ ...row, totalSum }, this.searchToken),
    );
    return sectionsByDay(rows, ({ createdDate }) => createdDate);
  }

  override formData(): ListParams {
    const { start, end } = this.filterParams;
    // A token of spaces alone is trimmed to nothing, and spreading that adds no `searchToken` key
    // to the request.
    const searchToken = this.searchToken.trim();
    return {
      createdDateGte: start,
      createdDateLte: end,
      ...(searchToken && { searchToken }),
    };
  }

  executeRequest(params: ListParams) {
    return TicketApiSvc.fetchReceiptList(params);
  }
}
