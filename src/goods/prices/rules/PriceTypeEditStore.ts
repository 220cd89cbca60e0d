import { action, computed, makeObservable, observable } from 'mobx';
import { Toast } from '../../../components/popup/Toast';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { t } from '../../../core/texts/i18n';
import { checkMantissa } from '../checkMantissa';
import { PriceIntegerMethod } from '../PriceIntegerMethod';
import type { PriceType } from '../PriceTypeStore';
import { flagsFor, methodOf, modeIn, modeOf } from './PrecisionMode';
import { mantissaOf, type PriceRule, percentOf, ratioOf, readProps } from './PriceRule';
import { PriceTypeState } from './PriceTypeState';
import { type PriceTypeProps, ruleInForce, type StoredRule } from './storedRule';

/** A price type with the one rule that holds in a business of one shop. */
export class PriceTypeEditStore extends PriceTypeState {
  srcPriceType = 0;
  /** In percent, or empty. */
  ratioInPercent = '';
  fixedNum = 0;
  priceIntegerMethod: PriceIntegerMethod = PriceIntegerMethod.Round;
  mantissa = '';
  private readonly props: PriceTypeProps;

  constructor(record: PriceType) {
    super(record);
    this.props = readProps(record);
    this.autoCountSalesPrice = Boolean(Number(this.props.autoCountSalesPrice));
    // A rule that is switched off stays known.
    const switchedOn = { ...this.props, autoCountSalesPrice: 1 };
    this.fill(ruleInForce(switchedOn) ?? this.props);
    makeObservable(this, {
      srcPriceType: observable,
      ratioInPercent: observable,
      fixedNum: observable,
      priceIntegerMethod: observable,
      mantissa: observable,
      previewRule: computed,
      setAutoCount: action,
      setSource: action,
      setFixedNum: action,
      setMethod: action,
      setRatio: action,
      setMantissa: action,
      adopt: action,
    });
    this.opened();
  }

  private fill(rule: StoredRule) {
    const { srcPriceType, discount, fixedNum, mantissa } = rule;
    this.srcPriceType = Number(srcPriceType) || 0;
    this.ratioInPercent = Number(discount) ? String(percentOf(discount)) : '';
    this.fixedNum = Number(fixedNum) || 0;
    this.priceIntegerMethod = methodOf(modeIn(rule));
    this.mantissa = String(mantissaOf(mantissa) ?? '');
  }

  setAutoCount(isOn: boolean) {
    this.isTouched = true;
    this.autoCountSalesPrice = isOn;
    this.priceIntegerMethod = PriceIntegerMethod.Round;
  }

  setSource(source: number | string) {
    this.isTouched = true;
    this.srcPriceType = Number(source);
  }

  setFixedNum(amount: number) {
    this.isTouched = true;
    this.fixedNum = amount;
  }

  setMethod(method: PriceIntegerMethod) {
    this.isTouched = true;
    this.priceIntegerMethod = method;
  }

  /** Takes the ratio over, or says why not. */
  setRatio(text: string) {
    const isNumber = NumberUtl.isNumber(text);
    if (text && (!isNumber || Number(text) < 1)) {
      Toast.show(t(isNumber ? 'lowestRatio' : 'pleaseInputNumber'));
      return false;
    }
    this.isTouched = true;
    this.ratioInPercent = text;
    return true;
  }

  setMantissa(text: string) {
    const { mantissa, refusal } = checkMantissa(text);
    if (refusal) Toast.show(t(refusal));
    this.isTouched = true;
    this.mantissa = mantissa;
  }

  adopt(ratio: number) {
    this.isTouched = true;
    this.ratioInPercent = String(ratio);
  }

  get previewRule(): PriceRule {
    return {
      ruleId: String(this.record.codeValue),
      shopIds: 'all',
      srcPriceType: String(this.srcPriceType),
      fixedNum: this.fixedNum,
      discount: Number(this.ratioInPercent) || 0,
      precisionMode: modeOf(this.priceIntegerMethod),
      mantissa: mantissaOf(this.mantissa),
    };
  }

  protected get refusal() {
    const lacksDigit =
      this.autoCountSalesPrice &&
      this.priceIntegerMethod === PriceIntegerMethod.Custom &&
      !this.mantissa;
    return lacksDigit ? t('notSetMantissa') : undefined;
  }

  protected form() {
    // Rules for single shops would go before the one that is edited here.
    const { shopRules: _replaced, ...props } = this.props;
    const flag = Number(this.isEnabled);
    const method = this.priceIntegerMethod;
    const rounding = {
      ...flagsFor(modeOf(method)),
      ...(method === PriceIntegerMethod.Custom && { mantissa: this.mantissa }),
    };
    return {
      ...this.record,
      codeName: this.name.trim(),
      flag,
      props: JSON.stringify({
        ...props,
        isShow: flag,
        autoCountSalesPrice: Number(this.autoCountSalesPrice),
        discount: Number(this.ratioInPercent) > 0 ? ratioOf(this.ratioInPercent) : '',
        srcPriceType: this.srcPriceType,
        fixedNum: this.fixedNum,
        ...(this.autoCountSalesPrice && rounding),
      }),
    };
  }
}
