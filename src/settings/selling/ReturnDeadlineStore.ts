import { makeAutoObservable } from 'mobx';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';

const DAYS = 'sales_backmat_expiredays';
const LEVEL = 'sales_back_expiredays_level';
const BASIS = 'expiredays_sales_prodate';

/** The shop's deadline for returns, while it is edited. It is off with 0 days. */
export class ReturnDeadlineStore {
  private readonly parameters = new ParameterStore(
    [DAYS, LEVEL, BASIS],
    fieldTexts(
      { [DAYS]: 'returnDeadlineDays' },
      { [LEVEL]: 'lateReturns', [BASIS]: 'deadlineCountedFrom' },
    ),
  );
  /** Switched here; before that the days say it. */
  private switched?: boolean = undefined;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get isLoaded() {
    return this.parameters.isLoaded;
  }

  load() {
    return this.parameters.load();
  }

  get reminderDays() {
    return Number(this.parameters.value(DAYS)) || 0;
  }

  get enableReminder() {
    return this.switched ?? this.reminderDays > 0;
  }

  get level() {
    return this.parameters.value(LEVEL);
  }

  get expiredaysSalesProdateValue() {
    return Number(this.parameters.value(BASIS)) || 0;
  }

  get hasChanges() {
    const isSwitched = this.switched !== undefined && this.switched !== this.reminderDays > 0;
    return isSwitched || this.parameters.hasChanges;
  }

  setEnabled(isOn: boolean) {
    this.switched = isOn;
  }

  setDays(days: number) {
    this.parameters.change(DAYS, days);
  }

  setLevel(level: string) {
    this.parameters.change(LEVEL, level);
  }

  setBasis(basis: number) {
    this.parameters.change(BASIS, basis);
  }

  async save() {
    if (this.enableReminder && !(this.reminderDays > 0)) throw new Error(t('inputDays'));
    if (!this.enableReminder) this.setDays(0);
    await this.parameters.saveChanges();
    this.follow();
  }

  private follow() {
    this.switched = undefined;
  }
}
