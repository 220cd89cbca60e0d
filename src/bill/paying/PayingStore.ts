import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { isSaleBill } from './isSaleBill';

/** What a page says about the payment of a bill. The bill itself belongs to its editor. */
export class PayingStore {
  constructor(readonly store: CoreBillEditorStore) {}

  get title() {
    return '';
  }

  get totalSumTitle() {
    return '';
  }

  /** Leaves all of it to be paid later. */
  get noPayTitle() {
    return t('noPay');
  }

  /** The step of a first job that this is. */
  get noPayStep(): ShownStep | undefined {
    return undefined;
  }

  get balanceTitle() {
    return '';
  }

  get balanceValue() {
    return '';
  }

  get storedBalanceTitle() {
    return '';
  }

  get storedBalanceValue() {
    return '';
  }

  /** What an order's deposit pays, beside the ways to pay. */
  get depositValue() {
    return '';
  }

  get confirmButtonTitle() {
    return '';
  }

  /** In its place where a changed bill costs less than was paid. */
  get backButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayment' : 'confirmRefund');
  }

  /** In its place while no money changes hands. */
  get laterButtonTitle() {
    const { isReturn, isOrder } = this.store;
    if (isReturn) return t('confirmRefundLater');
    // Nobody owes for goods that he hasn't got yet.
    return t(isOrder ? 'confirmToBePaid' : 'confirmOnCredit');
  }

  get givenCoupons(): GivenCoupon[] {
    return [];
  }

  /** The amount due. */
  get totalSum() {
    return String(this.store.totalMoney);
  }

  /** What is to be paid of it now. */
  get dueMoney(): number {
    return this.store.totalMoney;
  }

  /** What a changed bill was paid with before. Vouchers stay as they were. */
  get paidBefore(): number {
    const { type, originData, isReturn, coveredMoney } = this.store;
    if (type !== 'edit') return 0;
    const paid = (originData?.payways ?? []).filter(({ payFlag }) => payFlag !== 0);
    const money = plus(0, ...paid.map(({ money }) => Number(money) || 0));
    return plus(isReturn ? -money : money, coveredMoney);
  }

  /** What changes hands now, below 0 the other way. Stored money and vouchers pay too. */
  get takenMoney(): number {
    return minus(plus(this.store.totalMoney, this.store.balance), this.paidBefore);
  }

  get realBalancePay() {
    return this.paidWith(BillCustomPayModelType.balancePay);
  }

  get realStoredGiftPay() {
    return this.paidWith(BillCustomPayModelType.storedGiftPay);
  }

  /** The gift money with which an edited bill was paid before. */
  get beforeStoredGiftPay(): number {
    const payway = this.store.originData?.payways.find(
      ({ typeId, money }) => typeId === BillCustomPayModelType.storedGiftPay && money >= 0,
    );
    return payway?.money ?? 0;
  }

  /** What stays open after all payments; below 0 more is paid than due. */
  get owe() {
    const { totalMoney, totalSum, coveredMoney } = this.store;
    const paid = [totalSum, coveredMoney, this.realBalancePay, this.realStoredGiftPay];
    return NumberUtl.toFixed(minus(totalMoney, ...paid), stores.commonStore.priceScale);
  }

  private paidWith(type: BillCustomPayModelType) {
    const { store } = this;
    const value = isSaleBill(store) ? store.storedPayment.moneyOf(type) : 0;
    return NumberUtl.toFixed(value, stores.commonStore.priceScale);
  }
}
