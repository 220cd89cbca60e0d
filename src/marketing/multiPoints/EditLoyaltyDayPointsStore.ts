import { action, makeObservable, observable, observableRef } from 'mobx';
import { t } from '../../core/texts/i18n';
import { AutoRuleEditStore } from './AutoRuleEditStore';
import type { AutoRule } from './multiPointsApi';

/** How loyalty days repeat. */
export const MemberDayType = { Monthly: 'monthly', Weekly: 'weekly' } as const;
export type MemberDayType = (typeof MemberDayType)[keyof typeof MemberDayType];

/** Days of the month from 1, days of the week from Monday as 1. */
export const DAY_COUNT = { monthly: 31, weekly: 7 } as const;

/** The multiple that everybody gets on the shop's own days. */
export class EditLoyaltyDayPointsStore extends AutoRuleEditStore {
  type: MemberDayType = MemberDayType.Monthly;
  /** Of both kinds, so that a look at the other one loses nothing. */
  private chosen: Record<MemberDayType, number[]> = { monthly: [], weekly: [] };

  constructor() {
    super('memberDay');
    makeObservable<EditLoyaltyDayPointsStore, 'chosen'>(this, {
      type: observable,
      chosen: observableRef,
      setType: action,
      toggleDay: action,
    });
  }

  get days() {
    return this.chosen[this.type];
  }

  protected get ownFields() {
    return { type: this.type, days: this.days };
  }

  protected fill({ type, days = [] }: AutoRule) {
    this.type = type === MemberDayType.Weekly ? MemberDayType.Weekly : MemberDayType.Monthly;
    this.chosen = { ...this.chosen, [this.type]: days };
  }

  protected openAnew() {
    return new EditLoyaltyDayPointsStore();
  }

  setType(type: MemberDayType) {
    this.type = type;
  }

  toggleDay(day: number) {
    const { days } = this;
    const others = days.filter((other) => other !== day);
    const next = others.length < days.length ? others : [...days, day].sort((a, b) => a - b);
    this.chosen = { ...this.chosen, [this.type]: next };
  }

  override findFault() {
    return super.findFault() ?? (this.days.length ? undefined : t('chooseLoyaltyDays'));
  }
}
