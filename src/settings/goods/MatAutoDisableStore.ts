import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/i18n';
import { ruleSetApi } from '../ruleSetApi';

/** After how many days styles stop by themselves, while it is edited. */
export class MatAutoDisableStore {
  isLoaded = false;
  hasChanges = false;
  enable = false;
  bySaleDaysCount = 30;
  byStorageDiffDaysCount = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async load() {
    const { data } = await ruleSetApi.fetchMatAutoDisableSetting();
    runInAction(() => {
      this.enable = data.flag === 1;
      this.bySaleDaysCount = data.marketDay || 0;
      this.byStorageDiffDaysCount = data.stockZeroDay || 0;
      this.isLoaded = true;
    });
  }

  setEnabled(isOn: boolean) {
    this.enable = isOn;
    this.hasChanges = true;
  }

  /** Takes the whole number with which a text begins. Says whether there is one. */
  setDays(field: 'bySaleDaysCount' | 'byStorageDiffDaysCount', text: string): boolean {
    if (Number.isNaN(Number(text))) return false;
    this[field] = Number.parseInt(text, 10) || 0;
    this.hasChanges = true;
    return true;
  }

  async save() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const { enable, bySaleDaysCount: marketDay, byStorageDiffDaysCount: stockZeroDay } = this;
    if (enable && marketDay <= 0) throw new Error(t('bySaleDaysThanZero'));
    if (enable && stockZeroDay < 0) throw new Error(t('byNoStockChangeDaysThanZero'));
    const jsonParam = enable ? { flag: 1, marketDay, stockZeroDay } : { flag: 0 };
    await ruleSetApi.saveMatAutoDisableSetting({ jsonParam });
    runInAction(() => {
      this.hasChanges = false;
    });
  }
}
