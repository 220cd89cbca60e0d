import { action, makeObservable, observable } from 'mobx';
import { divide, times } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { CouponPlan } from './CouponPlan';
import { CouponRuleStore } from './CouponRuleStore';
import { percentText, withoutZeros } from './percentText';

/** How the amount of the coupon becomes whole; the server knows the same numbers. */
export const CouponRounding = { Round: '4', Ceil: '0', Floor: '1' } as const;

/** A share of each sale that comes back as a coupon. */
export class ConsumeRatioStore extends CouponRuleStore {
  percent = '';
  roundMode: string = CouponRounding.Round;

  constructor(plans: ConsumerToSendCouponsStore) {
    super('share', plans);
    makeObservable(this, {
      percent: observable,
      roundMode: observable,
      setPercent: action,
      setRoundMode: action,
    });
  }

  protected takeOver({ id, ratio, roundMode }: CouponPlan) {
    if (!id) return;
    this.percent = String(times(Number(ratio), 100));
    this.roundMode = String(roundMode);
  }

  setPercent(text: string) {
    this.percent = withoutZeros(percentText(text));
    this.dataHasEdit = true;
  }

  setRoundMode(mode: string) {
    this.roundMode = mode;
    this.dataHasEdit = true;
  }

  findFault() {
    return this.percent ? undefined : t('inputSendScale');
  }

  protected openAnew(plans: ConsumerToSendCouponsStore) {
    return new ConsumeRatioStore(plans);
  }

  protected formData() {
    return { ratio: divide(Number(this.percent), 100), roundMode: this.roundMode };
  }
}
