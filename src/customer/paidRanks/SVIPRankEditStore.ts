import { makeAutoObservable, observable, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { plus } from '../../core/numbers/DecimalMath';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import type { CouponChoice } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import { paidRankApi, type RankBenefits } from './paidRankApi';

interface Props {
  name: string;
  price: number;
  /** A fraction. */
  discount: number;
  effectiveMonths: number;
  score: number;
  giftMoney: number;
  coupons: NonNullable<RankBenefits['coupons']>;
  rem: string;
}

/** Makes a rank that customers can buy. */
export class SVIPRankEditStore {
  readonly propMap = observable.map<keyof Props, Props[keyof Props]>();
  /** The coupons as they were chosen, to go on choosing. */
  couponChoice: CouponChoice[] = [];
  private readonly saveKey = new SaveKey('paid rank');

  constructor() {
    makeAutoObservable<SVIPRankEditStore, 'saveKey'>(this, { propMap: false, saveKey: false });
  }

  private of<Key extends keyof Props>(key: Key) {
    return this.propMap.get(key) as Props[Key] | undefined;
  }

  get couponsNum() {
    return plus(0, ...(this.of('coupons') ?? []).map(({ num }) => num));
  }

  /** In tenths of the price. */
  get discount() {
    const discount = this.of('discount');
    return discount === undefined ? undefined : discountIn('tenths', discount);
  }

  setName(text: string) {
    this.propMap.set('name', text);
  }

  setRem(text: string) {
    this.propMap.set('rem', text);
  }

  setPrice(value: unknown) {
    this.setNumber('price', value);
  }

  setScore(value: unknown) {
    this.setNumber('score', value);
  }

  setGiftMoney(value: unknown) {
    this.setNumber('giftMoney', value);
  }

  setEffectiveMonths(value: unknown) {
    this.setNumber('effectiveMonths', value, Math.trunc);
  }

  setDiscount(value: unknown) {
    this.setNumber('discount', value, (tenths) => discountFrom('tenths', tenths));
  }

  setCoupons(items: CouponChoice[]) {
    this.couponChoice = items;
    if (!items.length) {
      this.propMap.delete('coupons');
      return;
    }
    this.propMap.set(
      'coupons',
      items.map(({ coupons, num }) => ({ couponId: coupons.id, num })),
    );
  }

  private setNumber(
    key: 'price' | 'score' | 'giftMoney' | 'effectiveMonths' | 'discount',
    value: unknown,
    convert = (number: number) => number,
  ) {
    if (NumberUtl.isNumber(value)) this.propMap.set(key, convert(Number(value)));
    else this.propMap.delete(key);
  }

  async check() {
    const [months, price, discount] = [
      this.of('effectiveMonths'),
      this.of('price'),
      this.of('discount'),
    ];
    if (!this.of('name')?.trim()) throw new Error(t('inputName'));
    if (months === undefined) throw new Error(t('inputRankMonths'));
    if (price === undefined) throw new Error(t('inputPrice'));
    if (months < 1) throw new Error(t('rankMonthsFrom1'));
    if (discount !== undefined && !(discount > 0 && discount <= 1)) {
      throw new Error(t('rankDiscountRange'));
    }
    const amounts = [price, this.of('score') ?? 0, this.of('giftMoney') ?? 0];
    if (amounts.some((amount) => amount < 0)) throw new Error(t('amountsFrom0'));
  }

  async submit() {
    await this.check();
    const { discount, score, coupons, giftMoney, ...others } = Object.fromEntries(this.propMap);
    const jsonParam = { ...others, benefits: { discount, score, coupons, giftMoney } };
    await this.saveKey.save((hashKey) =>
      paidRankApi.save({ jsonParam: { ...jsonParam, hashKey } }),
    );
    runInAction(() => this.propMap.clear());
    EventBus.emit(EventTypes.SYNC_SVIP_RANK_LIST);
  }
}
