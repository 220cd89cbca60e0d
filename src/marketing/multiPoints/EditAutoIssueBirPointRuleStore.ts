import { action, makeObservable, observable } from 'mobx';
import { t } from '../../core/texts/i18n';
import { AutoRuleEditStore } from './AutoRuleEditStore';
import type { AutoRule } from './multiPointsApi';

/** How long around a birthday points are multiplied. */
export const BirthdayRuleEffectType = { BirthDay: '0', BirthWeek: '1', BirthMonth: '2' } as const;

export const effectDayTypes = () => [
  { key: BirthdayRuleEffectType.BirthDay as string, title: t('onBirthday') },
  { key: BirthdayRuleEffectType.BirthWeek as string, title: t('inBirthdayWeek') },
  { key: BirthdayRuleEffectType.BirthMonth as string, title: t('inBirthdayMonth') },
];

/** The multiple that members get around their birthday. */
export class EditAutoIssueBirPointRuleStore extends AutoRuleEditStore {
  effectDayType: string = BirthdayRuleEffectType.BirthDay;

  constructor() {
    super('birthday');
    makeObservable(this, { effectDayType: observable, setEffectDayType: action });
  }

  get effectDayTypes() {
    return effectDayTypes();
  }

  protected get ownFields() {
    return { effectDayType: this.effectDayType };
  }

  protected fill({ effectDayType = BirthdayRuleEffectType.BirthDay }: AutoRule) {
    this.effectDayType = effectDayType;
  }

  protected openAnew() {
    return new EditAutoIssueBirPointRuleStore();
  }

  setEffectDayType(type: string) {
    this.effectDayType = type;
  }
}
