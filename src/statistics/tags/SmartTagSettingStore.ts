import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { t } from '../../core/i18n';
import { saveParameter } from '../../core/saveParameter';
import { stores } from '../../core/stores';
import { SmartTagSvc } from './SmartTagSvc';
import { ruleFault, type SmartTagRule, standardRule } from './smartTagRule';

export const MOST_DAYS = 9999;

/** When goods get which tag, and how much of them is suggested for the next order. */
export class SmartTagSettingStore {
  rule: SmartTagRule = standardRule;
  unsalableWarningDays = 30;
  isLoaded = false;
  private stored = { rule: standardRule, days: 30 };

  constructor() {
    makeObservable<SmartTagSettingStore, 'stored'>(this, {
      rule: observableRef,
      unsalableWarningDays: observable,
      isLoaded: observable,
      stored: observableRef,
      hasChanges: computed,
    });
  }

  async load() {
    const rule = { ...standardRule, ...(await SmartTagSvc.rule()) };
    const days = Number(stores.commonStore.businessParams.unsalable_warning_days) || 30;
    runInAction(() => {
      this.rule = rule;
      this.unsalableWarningDays = days;
      this.stored = { rule, days };
      this.isLoaded = true;
    });
  }

  /** Takes a changed part over; one that can't be is refused. */
  change(part: Partial<SmartTagRule>) {
    const rule = { ...this.rule, ...part };
    const fault = ruleFault(rule);
    if (fault) throw new Error(t(fault));
    runInAction(() => {
      this.rule = rule;
    });
  }

  changeDays(days: number) {
    if (!(Number.isInteger(days) && days >= 1 && days <= MOST_DAYS)) {
      throw new Error(t('wholeDaysOnly'));
    }
    runInAction(() => {
      this.unsalableWarningDays = days;
    });
  }

  private get hasNewRule() {
    return JSON.stringify(this.rule) !== JSON.stringify(this.stored.rule);
  }

  get hasChanges() {
    return this.hasNewRule || this.unsalableWarningDays !== this.stored.days;
  }

  /** Only what was changed: each part asks for a right of its own. */
  async save() {
    const { rule, unsalableWarningDays: days } = this;
    if (days !== this.stored.days) {
      await saveParameter('unsalable_warning_days', days);
      runInAction(() => {
        this.stored = { ...this.stored, days };
      });
    }
    if (!this.hasNewRule) return;
    await SmartTagSvc.saveRule({ jsonParam: rule });
    runInAction(() => {
      this.stored = { ...this.stored, rule };
    });
  }
}
