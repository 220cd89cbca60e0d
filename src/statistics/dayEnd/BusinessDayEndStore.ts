import dayjs from 'dayjs';
import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { ShopDayEnd } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { ALL_SHOPS, shopIdsField } from '../shopFilter';

const ACCENT = '#cb361f';

export interface DayEnds {
  /** The day, such as "2026-03-05". */
  day: string;
  /** What each shop did. */
  rows: ShopDayEnd[];
}

/** Which days of a month have a record of their end, and what it says. */
export class BusinessDayEndStore {
  proDateGte = '';
  proDateLte = '';
  /** The records by their day. */
  listMap = new Map<string, ShopDayEnd[]>();
  todayDateData?: { dateString: string } = undefined;
  private readonly reads = new NewestRequest();

  constructor(readonly selectedShopIds = ALL_SHOPS) {
    makeObservable(this, {
      proDateGte: observable,
      proDateLte: observable,
      listMap: observableRef,
      todayDateData: observableRef,
      markedDatesData: computed,
      days: computed,
      setProDateGte: action,
      setProDateLte: action,
      setTodayDateData: action,
    });
  }

  setProDateGte(day: string) {
    this.proDateGte = day;
  }

  setProDateLte(day: string) {
    this.proDateLte = day;
  }

  setTodayDateData(day: { dateString: string }) {
    this.todayDateData = day;
  }

  getCommonParam() {
    return shopIdsField(this.selectedShopIds);
  }

  /** The records of some days take the place of those that were there. */
  loadDayEndList(proDateGte: string, proDateLte: string) {
    const form = { ...this.getCommonParam(), pageSize: 0, proDateGte, proDateLte };
    return this.reads.apply(StatisticsApi.fetchDayEndList(form), ({ data }) => {
      // Only of these days it is known which of them had no business.
      this.setProDateGte(proDateGte);
      this.setProDateLte(proDateLte);
      const isOther = ([day]: [string, ShopDayEnd[]]) => day < proDateGte || day > proDateLte;
      const listMap = new Map([...this.listMap].filter(isOther));
      for (const row of data.rows ?? []) {
        const [day] = String(row.proDate).split(' ');
        listMap.set(day, [...(listMap.get(day) ?? []), row]);
      }
      this.listMap = listMap;
    });
  }

  /** The days with a record, the newest first. */
  get days(): DayEnds[] {
    return [...this.listMap]
      .map(([day, rows]) => ({ day, rows }))
      .sort((a, b) => (a.day < b.day ? 1 : -1));
  }

  /** Days that are done are greyed, past ones without a record get a dot. */
  get markedDatesData() {
    const today = DateUtl.currentDate();
    const marks: Record<string, object> = {
      [today]: { customStyles: { text: { color: ACCENT } } },
    };
    const { proDateGte, proDateLte, todayDateData } = this;
    if (proDateGte && proDateLte) {
      const month = proDateLte.slice(0, 8);
      for (let number = 1; number <= Number(proDateLte.slice(8)); number += 1) {
        const day = month + String(number).padStart(2, '0');
        if (this.listMap.has(day)) marks[day] = { disabled: true, disableTouchEvent: false };
        else if (day < today) marks[day] = { marked: true, dotColor: ACCENT, activeOpacity: 0 };
      }
    }
    if (todayDateData) {
      marks[todayDateData.dateString] = { selected: true, selectedColor: ACCENT };
    }
    return marks;
  }

  loadMonth(month: string) {
    const first = dayjs(`${month}-01`);
    const last = first.endOf('month');
    return this.loadDayEndList(first.format('YYYY-MM-DD'), last.format('YYYY-MM-DD'));
  }
}
