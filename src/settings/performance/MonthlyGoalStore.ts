import { makeAutoObservable, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';
import { goalsApi, type MonthGoals, type SavedGoals } from './goalsApi';

interface GoalForm {
  id?: number;
  ver?: number;
  /** By their numbers, since two people may set different ones. */
  months: Record<string, number | ''>;
}

const goalsIn = (form?: Pick<GoalForm, 'months'>) =>
  Object.values(form?.months ?? {}).map((goal) => (goal === '' ? null : goal));

/** What one person is to sell in each month of a year. */
export class MonthlyGoalStore {
  isLoaded = false;
  months: MonthGoals = [];
  private stored: MonthGoals = [];
  private seen: Pick<GoalForm, 'id' | 'ver'> = {};
  private readonly record = new SharedRecord<GoalForm, Awaited<ReturnType<typeof goalsApi.save>>>({
    send: ({ months, ...seen }) =>
      goalsApi.save(this.userId, this.shopId, this.year, {
        ...seen,
        months: goalsIn({ months }),
      }),
    readAnew: async () => this.formOf(await goalsApi.ofMonths(this.userId, this.year)),
    textOf: (month, { months }) =>
      month in months
        ? { name: writtenMonthOfYear(Number(month)), value: months[month] || '--' }
        : undefined,
  });

  constructor(
    private readonly userId: number,
    private readonly shopId: number,
    readonly year: number,
  ) {
    makeAutoObservable<MonthlyGoalStore, 'record' | 'seen'>(
      this,
      { year: false, record: false, seen: false },
      { autoBind: true },
    );
  }

  get yearGoal() {
    return this.months.reduce<number>((total, goal) => total + (goal ?? 0), 0);
  }

  get hasChanges() {
    return this.months.some((goal, index) => goal !== this.stored[index]);
  }

  async load() {
    const goals = await goalsApi.ofMonths(this.userId, this.year);
    runInAction(() => this.takeOver(goals));
  }

  private takeOver({ months, id, ver }: SavedGoals) {
    this.seen = { id, ver };
    this.record.opened(this.formOf({ id, ver, months }));
    this.months = months;
    this.stored = months;
    this.isLoaded = true;
  }

  private formOf({ months, ...seen }: SavedGoals): GoalForm {
    const byNumber = months.map((goal, index) => [String(index + 1), goal ?? '']);
    return { ...seen, months: Object.fromEntries(byNumber) };
  }

  setGoal(month: number, text: string) {
    this.months = this.months.with(month - 1, text ? Number(text) : null);
  }

  async save() {
    const { data } = await this.record.save(this.formOf({ ...this.seen, months: this.months }));
    const months = goalsIn(this.record.saved);
    runInAction(() => this.takeOver({ ...data, months }));
    EventBus.emit(EventTypes.PERFORMANCE_SETTING_CHANGE);
  }
}
