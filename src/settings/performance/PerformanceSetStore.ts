import { makeAutoObservable, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { againLater } from '../../core/loading/loadAgain';
import { shopNow } from '../../core/numbers/DateUtl';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { goalsApi, type YearGoal } from './goalsApi';

/** What counts as performance beside money that came in. */
export const COUNTED = [
  'performance_inc_store_value_cost',
  'performance_inc_gift_pay',
  'performance_inc_groupon_favor',
  'performance_inc_score_deduction',
] as const;

export type Counted = (typeof COUNTED)[number];

const GOALS = 'rofa_enable_achieve_goal';

const tellChange = () => EventBus.emit(EventTypes.PERFORMANCE_SETTING_CHANGE);

/** How the unit counts what its staff sell, and what they are to sell. */
export class PerformanceSetStore {
  isLoaded = false;
  counted: Record<Counted, boolean>;
  performanceSwitch = false;
  achieveGoalYearList: YearGoal[] = [];
  year = shopNow().getFullYear();

  constructor() {
    const { businessParams } = stores.commonStore;
    this.counted = Object.fromEntries(
      COUNTED.map((code) => [code, businessParams[code] === '1']),
    ) as Record<Counted, boolean>;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** "0" shares a bill among its salespeople, "1" gives each of them the whole. */
  get saleStatisticsType() {
    return stores.commonStore.businessParams.seller_achieve_stat_full_bill === '1' ? '1' : '0';
  }

  async load() {
    // Without the goals the rest can still be set.
    await Promise.all([this.loadParameters(), this.getYearGoal().catch(showError)]);
    runInAction(() => {
      this.isLoaded = true;
    });
  }

  private async loadParameters() {
    const { unitId: ownerId } = stores.commonStore;
    const { data } = await ParameterSvc.ofUnit({
      codes: [...COUNTED, GOALS].join(),
      ownerId,
    });
    runInAction(() => {
      for (const code of COUNTED) this.counted[code] = data?.[code] === '1';
      this.performanceSwitch = data?.[GOALS] === '1';
    });
  }

  /** The goals of a year are set before it begins. */
  async chooseYear(year: number) {
    this.year = year;
    this.achieveGoalYearList = [];
    await this.getYearGoal();
  }

  async getYearGoal() {
    const { year } = this;
    try {
      const goals = await goalsApi.ofYear(year);
      runInAction(() => {
        if (year === this.year) this.achieveGoalYearList = goals;
      });
    } catch (error) {
      againLater(this.getYearGoal, error);
      throw error;
    }
  }

  /** What was chosen stays on the screen, also when it couldn't be saved. */
  async toggle(code: Counted) {
    this.counted[code] = !this.counted[code];
    // Somebody else may have changed the others.
    await saveParameter(code, this.counted[code]);
    tellChange();
  }

  async chooseStatistics(type: '0' | '1') {
    await saveParameter('seller_achieve_stat_full_bill', type);
    tellChange();
  }

  async savePerformanceSwitch(value: boolean) {
    const before = this.performanceSwitch;
    this.performanceSwitch = value;
    try {
      await saveParameter(GOALS, value);
    } catch (error) {
      runInAction(() => {
        this.performanceSwitch = before;
      });
      throw error;
    }
    tellChange();
  }
}
