import { action, computed, makeObservable, observableRef } from 'mobx';
import { t } from '../../../core/texts/i18n';
import type { PriceType } from '../PriceTypeStore';
import { PrecisionMode } from './PrecisionMode';
import {
  convertApiDataToUIData,
  convertUIDataToApiData,
  type PriceRule,
  type PriceTypeForm,
} from './PriceRule';
import { PriceTypeState } from './PriceTypeState';

/** A price type whose rules differ by shop. */
export class PriceTypeRulesStore extends PriceTypeState {
  private ruleMap = new Map<string, PriceRule>();
  private readonly data: PriceTypeForm;

  constructor(record: PriceType) {
    super(record);
    this.data = convertApiDataToUIData(record);
    const { autoCountSalesPrice } = this.data.props;
    const shopRules: PriceRule[] = this.data.props.shopRules;
    this.autoCountSalesPrice = Boolean(Number(autoCountSalesPrice));
    this.ruleMap = new Map(shopRules.map((rule) => [rule.ruleId, rule]));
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

  /** Beside it no shop is left for another one. */
  get ruleForAll() {
    return this.rules.find(({ shopIds }) => shopIds === 'all');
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

  /** The shops that other rules have taken. */
  shopsTakenBeside(ruleId: string): 'all' | number[] {
    const others = this.rules.filter((rule) => rule.ruleId !== ruleId);
    if (others.some(({ shopIds }) => shopIds === 'all')) return 'all';
    return others.flatMap(({ shopIds }) => (Array.isArray(shopIds) ? shopIds : []));
  }

  protected get refusal() {
    const hasShops = this.rules.every(({ shopIds }) => shopIds?.length);
    const lacksDigit = this.rules.some(
      ({ precisionMode, mantissa }) =>
        precisionMode === PrecisionMode.Mantissa && mantissa === undefined,
    );
    if (!hasShops) return t('pleaseSelShop');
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
