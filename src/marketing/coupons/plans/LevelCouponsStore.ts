import { action, computed, makeObservable, observableRef } from 'mobx';
import { t } from '../../../core/texts/i18n';
import { spaced } from '../../../core/texts/punctuation';
import { couponName } from '../couponName';
import type { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';
import type { CouponPlan, PlannedCoupon } from './CouponPlan';
import { CouponRuleStore } from './CouponRuleStore';

export interface CouponLevel {
  /** Tells it apart while levels come and go. */
  key: number;
  /** From which amount on, as typed. */
  treshold: string;
  coupons: PlannedCoupon[];
}

const MOST_LEVELS = 20;

let lastKey = 0;

function newLevel(fields: Partial<CouponLevel> = {}): CouponLevel {
  lastKey += 1;
  return { treshold: '', coupons: [], ...fields, key: lastKey };
}

/** Coupons for sales or recharges, by the amount that they reach. */
export class LevelCouponsStore extends CouponRuleStore {
  /** Replaced as a whole with each change. */
  ruleList: CouponLevel[] = [newLevel()];

  constructor(
    readonly isForSales: boolean,
    plans: ConsumerToSendCouponsStore,
  ) {
    super(isForSales ? 'levels' : 'recharge', plans);
    makeObservable(this, {
      ruleList: observableRef,
      canAddMore: computed,
      addLevel: action,
      removeLevel: action,
      setThreshold: action,
      setCoupons: action,
    });
  }

  get thresholdTitle() {
    return t(this.isForSales ? 'saleAmountReached' : 'rechargeAmountReached');
  }

  protected takeOver({ rules }: CouponPlan) {
    if (!rules?.length) return;
    this.ruleList = rules.map(({ treshold, coupons }) =>
      newLevel({ treshold: String(treshold), coupons }),
    );
  }

  // --- Changing

  get canAddMore() {
    return this.ruleList.length < MOST_LEVELS;
  }

  addLevel() {
    if (this.canAddMore) this.replace([...this.ruleList, newLevel()]);
  }

  removeLevel(key: number) {
    this.replace(this.ruleList.filter((level) => level.key !== key));
  }

  /** Why a level can't begin there. */
  thresholdFault(key: number, text: string) {
    if (!/^\d+\.?\d{0,2}$/.test(text)) return t('inputLimitNumber');
    const index = this.ruleList.findIndex((level) => level.key === key);
    const before = this.ruleList[index - 1]?.treshold;
    const after = this.ruleList[index + 1]?.treshold;
    if (before && Number(before) >= Number(text)) return t('priceMustLargeLast');
    if (after && Number(after) <= Number(text)) return t('priceMustSmallNext');
  }

  setThreshold(key: number, treshold: string) {
    this.change(key, { treshold });
  }

  setCoupons(key: number, coupons: PlannedCoupon[]) {
    this.change(key, { coupons });
  }

  private change(key: number, fields: Partial<CouponLevel>) {
    this.replace(
      this.ruleList.map((level) => (level.key === key ? { ...level, ...fields } : level)),
    );
  }

  private replace(levels: CouponLevel[]) {
    this.ruleList = levels;
    this.dataHasEdit = true;
  }

  // --- Saving

  /** Why it can't be saved. Levels that were taken out may leave others in the wrong order. */
  findFault() {
    const { ruleList, thresholdTitle } = this;
    if (!ruleList.some(({ treshold, coupons }) => treshold || coupons.length)) {
      return t('infoCantBeNull');
    }
    const incomplete = ruleList.find(({ treshold, coupons }) => !treshold || !coupons.length);
    if (incomplete) {
      return incomplete.treshold ? t('pleaseSelCoupon') : spaced(t('pleaseInput'), thresholdTitle);
    }
    const isFalling = ruleList.some(
      ({ treshold }, index) => index && Number(treshold) <= Number(ruleList[index - 1].treshold),
    );
    return isFalling ? t('priceMustLargeLast') : undefined;
  }

  protected openAnew(plans: ConsumerToSendCouponsStore) {
    return new LevelCouponsStore(this.isForSales, plans);
  }

  protected formData() {
    return {
      ...(this.isForSales && { includeSpecial: true }),
      rules: this.ruleList.map(({ treshold, coupons }) => ({
        treshold,
        coupons: coupons.map((coupon) => ({
          id: coupon.id,
          num: coupon.num,
          caption: couponName(coupon),
        })),
      })),
    };
  }
}
