import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { type InExpType, inExpTypeNumber } from './InExpType';
import { type CategorySum, incomeExpenseApi } from './incomeExpenseApi';

/** How long a period is. */
export const DateMode = { year: 0, month: 1, day: 2 } as const;

export type DateMode = (typeof DateMode)[keyof typeof DateMode];

const COLORS = ['#FDA30F', '#FFC760', '#ABF07E', '#83DBFF', '#6F9EF2', '#FFBD52'];
const YEARS_BACK = 20;
const YEARS_AHEAD = 50;
/** Half of the entries that the strip shows stand before the chosen one. */
const BEFORE_CHOSEN = 2;

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => from + index);

/** How the money of a year, month or day splits over the categories of one kind. */
export class IncomeChartStore extends ListBaseStore<CategorySum> {
  dateType: DateMode = DateMode.year;
  year = shopNow().getFullYear();
  month = shopNow().getMonth() + 1;
  day = shopNow().getDate();
  categorySums: CategorySum[] = [];
  override cellKey = 'catId';

  private readonly startYear = this.year - YEARS_BACK;
  private readonly endYear = this.year + YEARS_AHEAD;
  private readonly charts = new NewestRequest();

  constructor(
    readonly inExpType: InExpType,
    period?: string,
  ) {
    super();
    if (period) this.show(period);
    makeObservable(this, {
      dateType: observable,
      year: observable,
      month: observable,
      day: observable,
      categorySums: observableRef,
      chartListData: computed,
      updateSelectState: action,
      updateDateSelectState: action,
    });
  }

  /** The chart and the list below it belong together. */
  override async reload() {
    const chart = loadInBackground(() => this.reqInExpChartData());
    const [answer] = await Promise.all([super.reload(), chart]);
    return answer;
  }

  /** A month such as "2026-03", or one day of it. */
  private show(period: string) {
    const [year, month, day] = period.split('-').map(Number);
    this.dateType = day ? DateMode.day : DateMode.month;
    Object.assign(this, { year, month, day: day || 1 });
  }

  updateSelectState(mode: DateMode) {
    this.dateType = mode;
  }

  /** Chooses an entry of the strip. A day that another month doesn't have becomes its last one. */
  updateDateSelectState(index: number) {
    const value = this.choices[index];
    if (value === undefined) return;
    if (this.dateType === DateMode.year) this.year = value;
    else if (this.dateType === DateMode.month) this.month = value;
    else this.day = value;
    this.day = Math.min(this.day, this.daysInMonth);
  }

  private get daysInMonth() {
    return new Date(this.year, this.month, 0).getDate();
  }

  /** The entries of the strip. */
  get choices(): number[] {
    if (this.dateType === DateMode.year) return range(this.startYear, this.endYear);
    return range(1, this.dateType === DateMode.month ? 12 : this.daysInMonth);
  }

  /** An entry of the strip as it is read: "2026", "2026-03" or "03-05". */
  textOf(choice: number) {
    const { dateType, year, month } = this;
    if (dateType === DateMode.year) return String(choice);
    if (dateType === DateMode.month) return DateUtl.monthStr(new Date(year, choice - 1));
    return DateUtl.monthDayStr(new Date(year, month - 1, choice));
  }

  get selected() {
    return [this.year, this.month, this.day][this.dateType];
  }

  /** The first entry that the strip shows, so that the chosen one stands in its middle. */
  get dateIndex() {
    return Math.max(0, this.choices.indexOf(this.selected) - BEFORE_CHOSEN);
  }

  get date() {
    return DateUtl.dateStr(new Date(this.year, this.month - 1, this.day));
  }

  get period() {
    const { date } = this;
    const periods = {
      [DateMode.year]: [DateUtl.yearStartDate(date), DateUtl.yearEndDate(date)],
      [DateMode.month]: [DateUtl.monthStartDate(date), DateUtl.monthEndDate(date)],
      [DateMode.day]: [date, date],
    };
    const [proDateGte, proDateLte] = periods[this.dateType];
    return { proDateGte, proDateLte };
  }

  get totalMoney(): number {
    return this.sumInfo.money ?? 0;
  }

  get isEmptyData() {
    return !this.categorySums.length;
  }

  /** The shares with their colours, which begin again after the last one. */
  get chartListData() {
    return this.categorySums.map((sum, index) => ({
      ...sum,
      color: COLORS[index % COLORS.length],
    }));
  }

  private get params() {
    return { ...this.period, flag: '1', inExpType: inExpTypeNumber(this.inExpType) };
  }

  override formData(): ListParams {
    return { jsonParam: this.params };
  }

  executeRequest(params: ListParams) {
    return incomeExpenseApi.fetchInExpBillClsSumList(params);
  }

  async reqInExpChartData() {
    const show = (sums: CategorySum[]) => {
      this.categorySums = sums;
    };
    const request = incomeExpenseApi.fetchInExpBillChart({ jsonParam: this.params, wrapper: true });
    try {
      await this.charts.apply(request, show);
    } catch (error) {
      // It may be another period's.
      runInAction(() => show([]));
      throw error;
    }
  }
}
