import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { daysByNow } from '../components/filter/quickSpans';
import type { PieEntry } from '../components/picture/PieView';
import { AppStorage } from '../core/AppStorage';
import { againLater } from '../core/loading/loadAgain';
import { NewestRequest } from '../core/loading/NewestRequest';
import { DateUtl } from '../core/numbers/DateUtl';
import { releaseRenewals } from '../core/renewals';
import type { KZError } from '../net/KZError';
import { pieEntries } from './cards/pieEntries';
import { HomeSvc } from './HomeSvc';

declare module '../core/stores' {
  interface Stores {
    homeFigures: HomeFiguresStore;
  }
}

/** The sales of one class of goods. */
export interface ClassSales {
  classId: number;
  name: string;
  salesNum: number;
  salesMoney: number;
}

const noFigures = {
  salesDiary: {
    salesBillNum: 0,
    maxSalesNum: 0,
    maxSalesMoney: 0,
    salesNum: 0,
    salesMoney: 0,
    totalMoney: 0,
  },
  clssDiarys: [] as ClassSales[],
  userCustSumDiary: { addNum: 0, sumNum: 0, recentBirthNum: 0 },
  invDiary: { stockNum: 0, stockMoney: 0, addNum: 0, purNum: 0, purMoney: 0, purBillNum: 0 },
};

export type HomeFigures = typeof noFigures & {
  /** Of this shop, of whichever day; not every server says it. */
  unpaidSales?: number;
  /** A day that is still to come, and has sales all the same. */
  soldAhead?: string | null;
};

const SHOWN_KEY = 'homeShowsFigures';

/** What the home screen shows of the shop's business. */
export class HomeFiguresStore {
  figures: HomeFigures = noFigures;
  showsNumbers = true;
  queryStartDate = DateUtl.currentDate();
  queryEndDate = DateUtl.currentDate();
  /** Why the figures couldn't be brought up to date. */
  loadError = '';
  private today = DateUtl.currentDate();
  private readonly loads = new NewestRequest();

  constructor() {
    makeAutoObservable<HomeFiguresStore, 'loads'>(
      this,
      { figures: observableRef, loads: false },
      { autoBind: true },
    );
    this.restoreShown();
  }

  /** Without an answer nobody knows whether nothing was sold. */
  get isUnknown() {
    return this.figures === noFigures;
  }

  private get isToday() {
    return this.queryStartDate === this.today && this.queryEndDate === this.today;
  }

  /** The days for a list that opens from here; nothing for today, with which every list begins. */
  get chosenDays() {
    return this.isToday ? undefined : { start: this.queryStartDate, end: this.queryEndDate };
  }

  /** Nothing where the shop has put none of what it sold into a class. */
  get pieData(): PieEntry[] | undefined {
    const { clssDiarys: classes } = this.figures;
    const isSorted = !classes.length || classes.some(({ classId }) => classId);
    return isSorted ? pieEntries(classes) : undefined;
  }

  /** A screen that stays open over night goes on with the new day. */
  private followToday() {
    const shown = { start: this.queryStartDate, end: this.queryEndDate };
    const today = DateUtl.currentDate();
    const { start, end } = daysByNow(shown, this.today, today);
    this.today = today;
    if (end === shown.end) return;
    this.queryStartDate = start;
    this.queryEndDate = end;
    this.figures = noFigures;
  }

  toggleNumbers() {
    this.showsNumbers = !this.showsNumbers;
    AppStorage.save({ key: SHOWN_KEY, data: this.showsNumbers }).catch(() => undefined);
  }

  /** Brings the figures of the chosen days up to date. */
  async load() {
    this.followToday();
    try {
      await this.loadDays(this.queryStartDate, this.queryEndDate);
    } catch (error) {
      againLater(this.load, error);
      runInAction(() => {
        this.loadError = (error as KZError).message;
      });
    } finally {
      releaseRenewals();
    }
  }

  /** Days and figures change together, so that no figure ever stands under the wrong day. */
  async loadDays(start: string, end: string) {
    const today = DateUtl.currentDate();
    await this.loads.apply(HomeSvc.figures(start, end), (figures) => {
      this.figures = figures;
      this.today = today;
      this.queryStartDate = start;
      this.queryEndDate = end;
      this.loadError = '';
    });
  }

  endSession() {
    this.loads.drop();
    this.figures = noFigures;
    this.today = DateUtl.currentDate();
    this.queryStartDate = this.today;
    this.queryEndDate = this.today;
    this.loadError = '';
  }

  private async restoreShown() {
    const isShown = await AppStorage.load<boolean>({ key: SHOWN_KEY }).catch(() => true);
    runInAction(() => {
      this.showsNumbers = isShown;
    });
  }
}
