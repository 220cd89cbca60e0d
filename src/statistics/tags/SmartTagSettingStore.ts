import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { reloadParameters } from '../../core/parameters/parameterLoaders';
import { saveParameter } from '../../core/parameters/saveParameter';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { SharedSetting } from '../../core/saving/SharedSetting';
import { t } from '../../core/texts/i18n';
import { UNSALABLE_DAYS, unsalableDays } from '../unsalableDays';
import { SmartTagSvc } from './SmartTagSvc';
import { ruleFault, type SmartTagRule, standardRule } from './smartTagRule';

const MOST_DAYS = 9999;

interface SettingForm extends Omit<SmartTagRule, 'hotRate' | 'popularRate'> {
  /** As one text, since the one has to be below the other: "20%～50%". */
  rates: string;
  days: number;
}

/** What two people may have changed of the way in which goods are ordered again. */
export const refillTexts = {
  type: 'replenish',
  refillBy: 'refillQuantity',
  refillNum: 'refillQuantity',
} as const;

/** When goods get which tag, and how much of them is suggested for the next order. */
export class SmartTagSettingStore {
  rule: SmartTagRule = standardRule;
  unsalableWarningDays = 30;
  isLoaded = false;
  private readonly setting = new SharedSetting<SettingForm>({
    async readAnew() {
      const now = new SmartTagSettingStore();
      await now.load();
      return now.form;
    },
    send: ({ rates, days, ...rule }, changes) => this.send({ ...rule, ...ratesIn(rates) }, changes),
    textOf: fieldTexts(
      { rates: 'smartTags', planDays: 'planDays', days: 'unsalableDays' },
      refillTexts,
    ),
  });

  constructor() {
    makeObservable(this, {
      rule: observableRef,
      unsalableWarningDays: observable,
      isLoaded: observable,
      hasChanges: computed,
    });
  }

  private get form(): SettingForm {
    const { hotRate, popularRate, ...rule } = this.rule;
    return { ...rule, rates: `${hotRate}%～${popularRate}%`, days: this.unsalableWarningDays };
  }

  async load() {
    const [stored] = await Promise.all([SmartTagSvc.rule(), reloadParameters([UNSALABLE_DAYS])]);
    const rule = { ...standardRule, ...stored };
    runInAction(() => {
      this.rule = rule;
      this.unsalableWarningDays = unsalableDays();
      this.isLoaded = true;
      this.setting.opened(this.form);
    });
  }

  /** Takes a changed part over; one that can't be is refused. */
  change(part: Partial<SmartTagRule>) {
    const rule = { ...this.rule, ...part };
    const { hotRate, popularRate } = this.rule;
    // The popular goods come after the hot ones: they make room.
    if (part.hotRate && part.hotRate >= popularRate) {
      rule.popularRate = Math.min(100, part.hotRate + popularRate - hotRate);
    }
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

  get hasChanges() {
    return this.setting.isChanged(this.form);
  }

  /** Only what was changed: each part asks for a right of its own. */
  private async send(rule: SmartTagRule, { days, ...others }: Partial<SettingForm>) {
    if (days) await saveParameter(UNSALABLE_DAYS, days);
    if (Object.keys(others).length) await SmartTagSvc.saveRule({ jsonParam: rule });
  }

  save() {
    return this.setting.save(this.form);
  }
}

function ratesIn(text: string) {
  const [hotRate, popularRate] = text.split('～').map((rate) => Number.parseInt(rate, 10));
  return { hotRate, popularRate };
}
