import { makeAutoObservable, observableRef } from 'mobx';
import { t } from '../../../core/texts/i18n';
import { ratioFault } from '../ratioFault';
import { PrecisionMode } from './PrecisionMode';
import type { PriceRule } from './PriceRule';
import { isValidMantissa } from './priceRulePreview';

/** One rule while it is edited. What was typed last counts at once, also for the save that ends the typing. */
export class PriceRuleEditStore {
  rule: PriceRule;

  constructor(private kept: PriceRule) {
    this.rule = kept;
    makeAutoObservable<PriceRuleEditStore, 'kept'>(this, {
      rule: observableRef,
      kept: observableRef,
    });
  }

  get hasChanges() {
    return this.rule !== this.kept;
  }

  /** Why the rule can't be kept as it stands. */
  get fault() {
    const { shopIds, precisionMode, mantissa, discount } = this.rule;
    if (!shopIds?.length) return t('pleaseSelShop');
    const lacksDigit = precisionMode === PrecisionMode.Mantissa && !isValidMantissa(mantissa);
    return ratioFault(discount) ?? (lacksDigit ? t('notSetMantissa') : undefined);
  }

  updateRule(fields: Partial<PriceRule>) {
    this.rule = { ...this.rule, ...fields };
  }

  keep(onSave: (rule: PriceRule) => void) {
    onSave(this.rule);
    this.kept = this.rule;
  }
}
