import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { FormDraft } from '../../core/saving/FormDraft';
import { SaveKey } from '../../core/saving/SaveKey';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import {
  type Coupon,
  CouponEffect,
  type CouponGoods,
  CouponKind,
  CouponSending,
  CouponValidity,
  PeriodUnit,
} from './Coupon';
import { CouponApi } from './CouponApi';
import { type CouponForm, couponForm, couponRecord, newCouponForm } from './CouponForm';
import { checkInput } from './checkInput';
import { couponFault } from './couponFault';
import { couponName } from './couponName';
import { type CouponField, couponSections } from './couponSections';
import type { CouponCustomersStore } from './giving/CouponCustomersStore';
import { tellCouponsChanged } from './tellCouponsChanged';

/** Who gets a coupon. */
export interface CouponReceivers {
  /** Those ticked one by one. */
  customers: { id: number; name: string }[];
  /** Everybody whom this finds, in place of them. */
  selectAll?: { selectParam?: ListParams; excludeIds?: string };
  /** How many they are. */
  count: number;
  /** Where they were chosen, for who looks at the choice again. */
  chooser?: CouponCustomersStore;
}

/** A new one, as a draft keeps it. */
type Typed = Pick<CouponsStore, 'couponsDetail' | 'receivers' | 'grantNum'>;

const NOBODY: CouponReceivers = { customers: [], count: 0 };

interface Opening {
  /** A `CouponKind`. */
  couponsType?: number;
  execType?: CouponEffect;
  /** One that is there already. */
  couponsId?: number;
}

/**
 * One kind of coupon, which its pages hand on in the route parameter `store` while it is shown, made,
 * copied or given to customers. Each of them begins with a store of its own.
 */
export class CouponsStore {
  couponsType: number;
  execType: CouponEffect;
  /** 0 while it is made. */
  couponsId: number;
  /** As it was loaded. */
  coupon?: Coupon = undefined;
  couponsDetail: CouponForm;
  /** How many customers hold it. */
  vipsNum = 0;
  dataHasEdit = false;

  /** How many of it each customer gets. */
  grantNum = 1;
  /** Who gets a new one when it is saved. */
  receivers = NOBODY;

  /** A copy has none: it is there again with two taps. */
  draft?: FormDraft<Typed> = new FormDraft(() => this.kind, {
    read: () => (this.dataHasEdit ? this.typed : undefined),
    write: (typed) => this.goOnWith(typed),
  });

  private readonly loads = new NewestRequest();
  private readonly saveKey = new SaveKey(() => this.kind);

  constructor({
    couponsType = CouponKind.ordinary,
    execType = CouponEffect.moneyOff,
    couponsId = 0,
  }: Opening = {}) {
    this.couponsType = couponsType;
    this.execType = execType;
    this.couponsId = couponsId;
    this.couponsDetail = newCouponForm(couponsType);
    makeAutoObservable(this, {
      draft: false,
      coupon: observableRef,
      couponsDetail: observableRef,
      receivers: observableRef,
    });
  }

  // --- One that is there

  async fetchCouponsDetails() {
    const id = this.couponsId;
    const holding = { couponId: id, haveCoupon: 1, flag: 1, searchToken: '' };
    const holders = { ...holding, pageNo: 1, pageSize: 1 };
    const answers = Promise.all([
      CouponApi.getByIdForSeller({ jsonParam: { id } }),
      CouponApi.fetchCustomersForCoupon({ jsonParam: holders }),
    ]);
    await this.loads.apply(answers, ([{ data }, customers]) => {
      this.takeOver(data);
      this.vipsNum = customers.data.total ?? 0;
    });
  }

  private takeOver(coupon: Coupon) {
    this.coupon = coupon;
    this.couponsType = coupon.bizType;
    this.execType = coupon.execDto?.execType ?? CouponEffect.moneyOff;
    this.couponsDetail = couponForm(coupon);
  }

  /** Only one that holds for chosen goods takes more. */
  addGoodsForCoupon(spuList: CouponGoods[]) {
    return CouponApi.addGoodsForCoupon({ jsonParam: { id: this.couponsId, spuList } });
  }

  disableCoups() {
    return CouponApi.disableCoups(String(this.couponsId));
  }

  /** A new one with the same terms, for nobody yet, whose days are to be set anew. */
  copy(): CouponsStore {
    const { couponsType, execType, couponsDetail, coupon } = this;
    // A name that only tells its terms would be wrong as soon as these change.
    const isNamedByTerms =
      couponsType !== CouponKind.ordinary && coupon && coupon.title === couponName(coupon);
    const copy = new CouponsStore({ couponsType, execType });
    copy.draft = undefined;
    const { after, totalQuantity, getLimit } = copy.couponsDetail;
    const today = DateUtl.dateStr();
    copy.couponsDetail = {
      ...couponsDetail,
      startTime: today,
      endTime: today,
      after,
      ...(couponsDetail.sendType === CouponSending.byShop && { totalQuantity, getLimit }),
      ...(isNamedByTerms && { name: '' }),
    };
    return copy;
  }

  // --- A new one

  get content() {
    return couponSections(this.couponsType, this.execType, Boolean(this.couponsId));
  }

  updateCouponsDetail(changes: Partial<CouponForm>) {
    this.dataHasEdit = true;
    this.couponsDetail = { ...this.couponsDetail, ...changes };
  }

  checkInput(key: CouponField, text: string) {
    return checkInput(this.couponsDetail, this.execType, key, text);
  }

  /** The first thing that keeps it from being saved. */
  get fault() {
    return couponFault(this.couponsDetail, this.couponsType, this.execType);
  }

  /** A radio row. What belonged to the other choice doesn't go along unseen. */
  choose(key: CouponField, value: number) {
    const { startTime, endTime } = this.couponsDetail;
    const today = DateUtl.dateStr();
    if (key === 'sendType' && value !== CouponSending.byShop) {
      this.receivers = NOBODY;
      this.grantNum = 1;
    }
    this.updateCouponsDetail({
      [key]: value,
      ...(key === 'effectPeriodType' && {
        receiveEffectPeriodUnit:
          value === CouponValidity.birthday ? PeriodUnit.month : PeriodUnit.day,
      }),
      ...(key === 'useDate' &&
        !value &&
        !startTime &&
        !endTime && {
          startTime: today,
          endTime: today,
        }),
      ...(key === 'sendType' &&
        value === CouponSending.byShop && {
          getLimit: '1',
          totalQuantity: '',
        }),
    });
  }

  /** A list and a filter end each other. */
  setGoods(
    goodsType: number,
    { goods = [], spuRangeParam }: Partial<Pick<CouponForm, 'goods' | 'spuRangeParam'>> = {},
  ) {
    this.updateCouponsDetail({ goodsType, goods, spuRangeParam });
  }

  /** Something was opened to be changed. */
  updateDataHasEdit(hasEdit: boolean) {
    this.dataHasEdit = hasEdit;
  }

  setGrantNum(count: number) {
    this.grantNum = count;
  }

  setReceivers(receivers: CouponReceivers) {
    this.dataHasEdit = true;
    this.receivers = receivers;
  }

  private get kind() {
    return `coupon ${this.couponsType} ${this.execType}`;
  }

  private get typed(): Typed {
    const { couponsDetail, receivers, grantNum } = this;
    return { couponsDetail, grantNum, receivers: { ...receivers, chooser: undefined } };
  }

  private goOnWith(typed: Typed) {
    Object.assign(this, typed, { dataHasEdit: true });
    return this.saveKey.resume();
  }

  async saveCoup(): Promise<number> {
    const { couponsDetail: form, receivers, grantNum } = this;
    const { customers, selectAll } = receivers;
    const record = {
      ...couponRecord(form, this.couponsType, this.execType),
      ...(this.couponsType === CouponKind.ordinary && { grantNum }),
      ...(customers.length && { custIds: customers.map(({ id }) => id).join() }),
      ...(selectAll && { custIds: '' }),
    };
    const { data } = await this.saveKey.save(async (hashKey, savedId) => {
      // An earlier form has arrived, and its coupon can't be changed. Another one might be too much.
      if (savedId) throw new Error(t('couponSavedBefore'));
      return CouponApi.saveCoup({
        jsonParam: { ...record, hashKey },
        ...(selectAll && { selectAll }),
        ...(form.spuRangeParam && { spuRangeParam: { spuQryParam: form.spuRangeParam } }),
      });
    });
    runInAction(() => {
      this.dataHasEdit = false;
    });
    track('UA_COUPON', {
      spuRange: form.goodsType,
      mkType: form.type ? '有' : '无',
      useDate: form.useDate ? '领后' : '固定',
    });
    if (customers.length || selectAll) tellCouponsChanged();
    return data.val;
  }

  async readSaved(id: number): Promise<Coupon> {
    const { data } = await CouponApi.getByIdForSeller({ jsonParam: { id } });
    return data;
  }
}
