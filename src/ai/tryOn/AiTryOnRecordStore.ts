/*
 * Holds the month, the search and the status together with the records loaded for them. The
 * setters load nothing: the caller changes month or search and then calls `load`, which reads
 * both. The status needs no loading, as `displayCards` filters what is there.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { AiTryOnApi, type RecordCard, type RecordStat } from './AiTryOnApi';
import { RECORD_STATUS, type RecordStatus } from './AiTryOnConstants';
import { canGoNextMonth, shiftYearMonth, thisMonth } from './aiTryOnUtils';
import { cardsWith } from './cardsWith';

/** Month by month what customers tried on, and whether they bought it. */
export class AiTryOnRecordStore {
  stat: RecordStat = {};
  rows: RecordCard[] = [];
  warnings: string[] = [];
  yearMonth = thisMonth();
  searchToken = '';
  status: RecordStatus = RECORD_STATUS.ALL;
  loading = false;
  failure: unknown = undefined;
  private readonly requests = new NewestRequest();

  constructor() {
    // The rows are watched as a whole: they must be replaced, since a change inside the array goes
    // unnoticed.
    makeAutoObservable(this, { rows: observableRef });
  }

  get canNext() {
    return canGoNextMonth(this.yearMonth);
  }

  get displayCards() {
    return cardsWith(this.status, this.rows);
  }

  setYearMonth(yearMonth: string) {
    this.yearMonth = yearMonth;
  }

  prevMonth() {
    this.yearMonth = shiftYearMonth(this.yearMonth, -1);
  }

  nextMonth() {
    // Keeps the month from running past the latest one allowed; going back has no such limit.
    if (this.canNext) this.yearMonth = shiftYearMonth(this.yearMonth, 1);
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setStatus(status: RecordStatus) {
    this.status = status;
  }

  /** A month that was left meanwhile changes nothing any more. */
  async load() {
    this.loading = true;
    this.failure = undefined;
    const { yearMonth, searchToken } = this;
    try {
      const request = AiTryOnApi.fetchRecordList({ yearMonth, searchToken });
      await this.requests.apply(request, ({ data }) => {
        this.stat = data.stat ?? {};
        this.rows = data.rows ?? [];
        this.warnings = data.warnings ?? [];
        if (data.yearMonth) this.yearMonth = data.yearMonth;
      });
    } catch (error) {
      runInAction(() => {
        this.failure = error;
        // Cards of an earlier month must not stand under the one that failed.
        this.rows = [];
      });
      throw error;
    } finally {
      // While a newer request runs, an overtaken one must not end the waiting.
      if (!this.requests.isRunning) {
        runInAction(() => {
          this.loading = false;
        });
      }
    }
  }
}
