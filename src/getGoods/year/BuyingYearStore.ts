import { makeAutoObservable, observableRef } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';

/** What the shop got in a month. */
export interface MonthFigures {
  billCount?: number;
  totalCount?: number;
  totalSum?: number;
}

/** A year of getting goods, month by month. */
export class BuyingYearStore {
  currentYear = shopNow().getFullYear();
  /** The chosen month, such as "2026-03". */
  currentMonth = DateUtl.monthStr(shopNow());
  calendarData: ReadonlyMap<string, MonthFigures> = new Map();
  isRead = false;
  private readonly reads = new NewestRequest();

  constructor(private readonly platform: SupplierPlatformStore) {
    makeAutoObservable<BuyingYearStore, 'platform' | 'reads'>(this, {
      calendarData: observableRef,
      platform: false,
      reads: false,
    });
  }

  /** Year and figures change together, so that none ever stands under the wrong one. */
  load(year = this.currentYear) {
    const months = this.platform.ask<{ rows?: (MonthFigures & { month: string })[] }>(
      'vx-mp-buyMonthStat',
      { year },
    );
    return this.reads.apply(months, ({ data }) => {
      const figures = (data?.rows ?? []).map(
        ({ month, ...sums }) => [DateUtl.formatMonth(month), sums] as const,
      );
      this.currentYear = year;
      this.calendarData = new Map(figures);
      this.isRead = true;
    });
  }

  chooseMonth(month: string) {
    this.currentMonth = month;
  }
}
