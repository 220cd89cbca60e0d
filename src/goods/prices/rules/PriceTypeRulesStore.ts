import { action, computed, makeObservable, observableRef } from 'mobx';
import { t } from '../../../core/texts/i18n';
import type { PriceType } from '../PriceTypeStore';
import { PrecisionMode } from './PrecisionMode';
import {
  convertApiDataToUIData,
  convertUIDataToApiData,
  type PriceRule,
  type PriceTypeForm,
  readProps,
  toScreen,
} from './PriceRule';
import { PriceTypeState } from './PriceTypeState';
import { ruleInForce } from './storedRule';

/** A price type in a business of several shops: one rule is for all of them. */
export class PriceTypeRulesStore extends PriceTypeState {
  private ruleMap = new Map<string, PriceRule>();
  private readonly data: PriceTypeForm;

  constructor(record: PriceType) {
    super(record);
    this.data = convertApiDataToUIData(record);
    const { autoCountSalesPrice } = this.data.props;
    this.autoCountSalesPrice = Boolean(Number(autoCountSalesPrice));
    // One that is switched off stays known.
    const inForce = ruleInForce({ ...readProps(record), autoCountSalesPrice: 1 });
    const rules: PriceRule[] = inForce ? [{ ...toScreen(inForce), shopIds: 'all' }] : [];
    this.ruleMap = new Map(rules.map((rule) => [rule.ruleId, rule]));
    makeObservable<PriceTypeRulesStore, 'ruleMap'>(this, {
      ruleMap: observableRef,
      rules: computed,
      setAutoCount: action,
      updateRule: action,
      deleteRule: action,
    });
    this.opened();
  }

  /** In the order in which they were made. */
  get rules() {
    return [...this.ruleMap.values()];
  }

  setAutoCount(isOn: boolean) {
    this.isTouched = true;
    this.autoCountSalesPrice = isOn;
  }

  addRule(rule: PriceRule) {
    this.updateRule(rule.ruleId, rule);
  }

  /** A changed rule keeps its place. */
  updateRule(ruleId: string, rule: PriceRule) {
    this.isTouched = true;
    this.ruleMap = new Map(this.ruleMap).set(ruleId, rule);
  }

  deleteRule(ruleId: string) {
    this.isTouched = true;
    const rest = new Map(this.ruleMap);
    rest.delete(ruleId);
    this.ruleMap = rest;
  }

  protected get refusal() {
    const lacksDigit = this.rules.some(
      ({ precisionMode, mantissa }) =>
        precisionMode === PrecisionMode.Mantissa && mantissa === undefined,
    );
    return lacksDigit ? t('notSetMantissa') : undefined;
  }

  protected form() {
    const props = {
      ...this.data.props,
      autoCountSalesPrice: Number(this.autoCountSalesPrice),
      shopRules: this.rules,
    };
    const codeName = this.name.trim();
    return convertUIDataToApiData({ ...this.data, codeName, flag: this.isEnabled, props });
  }
}
