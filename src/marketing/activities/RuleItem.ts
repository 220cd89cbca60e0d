import { makeAutoObservable, observableRef } from 'mobx';
import type { TextKey } from '../../core/texts/i18n';
import type { RuleStep } from './activityRule';
import type { StepField } from './stepFault';

let lastKey = 0;

/** A step of the rule as it is typed. Each is observed by itself: typing in one draws no other. */
export class RuleItem implements RuleStep {
  readonly key: string;
  num: string;
  value: string;
  faults: Partial<Record<StepField, TextKey>> = {};

  constructor({ num, value }: RuleStep = { num: '', value: '' }) {
    lastKey += 1;
    this.key = String(lastKey);
    this.num = num;
    this.value = value;
    makeAutoObservable(this, { key: false, faults: observableRef });
  }

  get isEmpty() {
    return !Number(this.num) && !Number(this.value);
  }

  type(field: StepField, text: string) {
    this[field] = text.trim();
    this.setFault(field);
  }

  setFault(field: StepField, fault?: TextKey) {
    if (this.faults[field] !== fault) this.faults = { ...this.faults, [field]: fault };
  }
}
