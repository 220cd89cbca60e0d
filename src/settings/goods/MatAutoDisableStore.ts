import { makeAutoObservable, runInAction } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { type AutoStopSetting, ruleSetApi } from '../ruleSetApi';

async function read(): Promise<AutoStopSetting> {
  const { flag, marketDay, stockZeroDay } = (await ruleSetApi.fetchMatAutoDisableSetting()).data;
  return {
    flag: flag === 1 ? 1 : 0,
    marketDay: marketDay || 0,
    stockZeroDay: stockZeroDay || 0,
  };
}

/** After how many days styles stop by themselves, while it is edited. */
export class MatAutoDisableStore {
  isLoaded = false;
  enable = false;
  bySaleDaysCount = 30;
  byStorageDiffDaysCount = 0;
  private readonly setting = new SharedSetting<AutoStopSetting>({
    readAnew: read,
    send: (form) =>
      ruleSetApi.saveMatAutoDisableSetting({ jsonParam: form.flag ? form : { flag: 0 } }),
    textOf: fieldTexts(
      { marketDay: 'byDaysOfLoading', stockZeroDay: 'byNoStockChange' },
      { flag: 'openDressCodeAutoStop' },
    ),
  });

  constructor() {
    makeAutoObservable<this, 'setting'>(this, { setting: false }, { autoBind: true });
  }

  private get form(): AutoStopSetting {
    const { enable, bySaleDaysCount: marketDay, byStorageDiffDaysCount: stockZeroDay } = this;
    return { flag: Number(enable), marketDay, stockZeroDay };
  }

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  async load() {
    const form = await read();
    runInAction(() => this.takeOver(form));
  }

  private takeOver(form: AutoStopSetting) {
    this.enable = form.flag === 1;
    this.bySaleDaysCount = form.marketDay ?? 0;
    this.byStorageDiffDaysCount = form.stockZeroDay ?? 0;
    this.isLoaded = true;
    this.setting.opened(form);
  }

  setEnabled(isOn: boolean) {
    this.enable = isOn;
  }

  /** Takes the whole number with which a text begins. Says whether there is one. */
  setDays(field: 'bySaleDaysCount' | 'byStorageDiffDaysCount', text: string): boolean {
    if (Number.isNaN(Number(text))) return false;
    this[field] = Number.parseInt(text, 10) || 0;
    return true;
  }

  async save() {
    if (!this.isLoaded) throw new Error(t('listFailed'));
    const { enable, bySaleDaysCount, byStorageDiffDaysCount } = this;
    if (enable && bySaleDaysCount <= 0) throw new Error(t('bySaleDaysThanZero'));
    if (enable && byStorageDiffDaysCount < 0) throw new Error(t('byNoStockChangeDaysThanZero'));
    await this.setting.save(this.form);
    // The page stays open, with what others have changed.
    this.takeOver(this.setting.saved ?? this.form);
  }
}
