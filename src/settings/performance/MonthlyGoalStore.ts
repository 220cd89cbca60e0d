import { makeAutoObservable, runInAction } from 'mobx';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { goalsApi, type MonthGoals } from './goalsApi';

/** What one person is to sell in each month of a year. */
export class MonthlyGoalStore {
  isLoaded = false;
  months: MonthGoals = [];
  private stored: MonthGoals = [];

  constructor(
    private readonly userId: number,
    private readonly shopId: number,
    readonly year: number,
  ) {
    makeAutoObservable(this, { year: false }, { autoBind: true });
  }

  get yearGoal() {
    return this.months.reduce<number>((total, goal) => total + (goal ?? 0), 0);
  }

  get hasChanges() {
    return this.months.some((goal, index) => goal !== this.stored[index]);
  }

  async load() {
    const months = await goalsApi.ofMonths(this.userId, this.year);
    runInAction(() => {
      this.months = months;
      this.stored = months;
      this.isLoaded = true;
    });
  }

  setGoal(month: number, text: string) {
    this.months = this.months.with(month - 1, text ? Number(text) : null);
  }

  async save() {
    const { months } = this;
    await goalsApi.save(this.userId, this.shopId, this.year, months);
    runInAction(() => {
      this.stored = months;
    });
    EventBus.emit(EventTypes.PERFORMANCE_SETTING_CHANGE);
  }
}
