import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { NewestAnswer } from '../../core/loading/NewestAnswer';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { hasCard } from '../../customer/card/hasCard';
import type { Coupon } from '../../marketing/coupons/Coupon';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import { shopNames } from '../../marketing/coupons/shopNames';
import { askTwice } from '../../net/askTwice';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { PayingStore } from './PayingStore';

const CACHE_MS = 60_000;
const PATIENCE_MS = 3000;

type PromisedCoupon = Coupon & { key: string; shopNameTrans: string };

/** One row for each coupon that a plan promises. */
function couponRows(plan: Coupon): PromisedCoupon[] {
  const { id, num } = plan;
  const shopNameTrans = shopNames(plan.chainOrgs);
  return Array.from({ length: Number(num) || 0 }, (_, index) => ({
    ...plan,
    shopNameTrans,
    num: 1,
    key: `${id}-${index}`,
  }));
}

/** The payment of a sale, with the coupons that it will bring the customer. */
export class SalePayingStore extends PayingStore {
  /** The coupons that this bill will give. */
  giftCoupons: PromisedCoupon[] = [];

  private isGiftOpen?: boolean = undefined;
  private readonly giftModes = new NewestAnswer();
  private readonly couponChecks = new NewestRequest();
  private cached?: { key: string; time: number; rows: Promise<Coupon[]> };
  private readonly stopReaction: () => void;

  constructor(override readonly store: SaleEditorStore) {
    super(store);
    makeObservable<SalePayingStore, 'isGiftOpen'>(this, {
      giftCoupons: observableRef,
      isGiftOpen: observable,
      showGiftCoupon: computed,
    });
    this.stopReaction = reaction(
      () => [this.showGiftCoupon, store.noVerifyTotalMoney, store.date, store.customer?.id].join(),
      () => this.checkGiftCoupon().catch(() => undefined),
      { fireImmediately: true },
    );
    // Another till may have made a rule while this one had its bill open. Who is unknown gets no coupons.
    if (store.customer) stores.commonStore.renewCouponPlans();
  }

  get title() {
    const { isReturn, isOrder } = this.store;
    if (isReturn) return t('refundPayment');
    return t(isOrder ? 'depositPayment' : 'salePayment');
  }

  get totalSumTitle() {
    if (this.store.isReturn) return t('refundMoney');
    // Of what was paid nothing is due any more.
    return t(this.paidBefore ? 'shouldReceiveMoney' : 'dueMoney');
  }

  get confirmButtonTitle() {
    return t(this.store.isReturn ? 'confirmRefund' : 'confirmPayment');
  }

  /** Gift money pays, too: without it his balance would say less than he can spend, or hide what he overspent. */
  protected override get showsGift() {
    if (this.isGiftOpen === undefined) return undefined;
    return this.isGiftOpen || Boolean(Number(this.store.customer?.giftBalance));
  }

  /** What covers a sale are vouchers: they have a row of their own. */
  protected override get deposit() {
    return 0;
  }

  /** The customer pays what they leave open. */
  override get dueMoney() {
    return minus(super.dueMoney, this.store.vouchers.money);
  }

  /** What the earlier bills that are settled with this one leave. */
  get verifyBalance() {
    const { billIds, balance } = this.store.verifySaleInfo;
    if (!billIds) return '';
    const money = moneyText(Math.abs(balance));
    return t(balance >= 0 ? 'settledCredit' : 'settledDebt', { money });
  }

  /** What this bill comes to without them. */
  get billBalance() {
    const { verifySaleInfo, isNoVerifyReturn, noVerifyTotalMoney, favorMoney, otherCost } =
      this.store;
    if (!verifySaleInfo.billIds) return '';
    const goods = minus(plus(noVerifyTotalMoney, favorMoney), otherCost);
    return captioned(t(isNoVerifyReturn ? 'return' : 'getGoods'), moneyText(goods));
  }

  get showGiftCoupon(): boolean {
    const { type, customer, date, isNoVerifyReturn } = this.store;
    const { hasConsumeCouponRule, hasConsumeRatioCouponRule, businessParams } = stores.commonStore;
    const isForAll = businessParams.rofa_coupon_owner_mode === '1';
    return (
      type !== 'edit' &&
      (hasConsumeCouponRule || hasConsumeRatioCouponRule) &&
      Boolean(customer && (isForAll || hasCard(customer))) &&
      date === DateUtl.currentDate() &&
      !isNoVerifyReturn
    );
  }

  /** The coupons that an edited bill gave when it was first saved. */
  get givenCoupons(): GivenCoupon[] {
    return (this.store.type === 'edit' && this.store.billGivenCoupons) || [];
  }

  /** What is still owed of a sale brings nothing yet. */
  get couponsTitle() {
    const { giftCoupons, givenCoupons } = this;
    const num = giftCoupons.length + givenCoupons.length;
    if (!giftCoupons.length) return t('saleGaveCoupons', { num });
    return t(this.owe > 0 ? 'saleGivesCouponsOncePaid' : 'saleGivesCoupons', { num });
  }

  /** Learns how the customer's money is to be told, if there is one. */
  async loadStoredGiftDeductionRule() {
    if (!this.store.customer) return;
    const asked = askTwice(() => BillApiSvc.fetchGiftMoneyPayMode()).catch(() => undefined);
    await this.giftModes.apply(asked, (reply) => {
      // Unknown, it costs nobody the sight of his balance.
      this.isGiftOpen = Number(reply?.data?.opened) > 0;
    });
  }

  /** Finds out which coupons the bill as it stands will give. */
  async checkGiftCoupon() {
    const { store, showGiftCoupon } = this;
    const request = showGiftCoupon
      ? this.giftCouponsFor(store.noVerifyTotalMoney, store.date)
      : Promise.resolve([]);
    await this.couponChecks.apply(request, (plans) => {
      this.giftCoupons = plans.flatMap(couponRows);
      store.giveCoupons = this.giftCoupons.length > 0;
    });
  }

  /** The server knows the plans too: where they can't be learnt in time, it decides alone. */
  async decideGiveCoupons() {
    const limit = new Promise<never>((_resolve, reject) => {
      setTimeout(reject, PATIENCE_MS);
    });
    try {
      await Promise.race([this.checkGiftCoupon(), limit]);
    } catch {
      // A late answer must not change a bill that is on its way.
      this.couponChecks.drop();
      runInAction(() => {
        this.store.giveCoupons = this.showGiftCoupon;
      });
    }
  }

  /** The same question within a short time gets the same answer. */
  giftCouponsFor(amount: number, date: string): Promise<Coupon[]> {
    const key = [amount, date, this.store.customer?.id, stores.commonStore.shopId].join();
    const isFresh = this.cached?.key === key && Date.now() - this.cached.time < CACHE_MS;
    if (this.cached && isFresh) return this.cached.rows;
    const rows = BillApiSvc.getGiftCoupon(amount, date);
    this.cached = { key, time: Date.now(), rows };
    rows.catch(() => {
      if (this.cached?.rows === rows) this.cached = undefined;
    });
    return rows;
  }

  close() {
    this.stopReaction();
    // An answer that is still to come would mark the next bill.
    this.couponChecks.drop();
  }
}
