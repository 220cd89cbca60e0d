import {
  compareShallow,
  computed,
  makeObservable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { BillCustomPayModelType } from '../bill/BillCustomPayModelType';
import { BillRecordType } from '../bill/BillRecordType';
import type { SaveReply } from '../bill/editor/BillApiSvc';
import { staffsOf } from '../bill/editor/billStaff';
import { roundAmount } from '../bill/editor/roundAmount';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { asSeen } from '../core/asSeen';
import { minus, plus, times } from '../core/DecimalMath';
import { EventBus } from '../core/EventBus';
import { EventTypes } from '../core/EventTypes';
import { t } from '../core/i18n';
import type { Json } from '../core/Json';
import { moneyText } from '../core/moneyText';
import { stores } from '../core/stores';
import { customerProviderLookup } from '../customer/customerProviderLookup';
import type { ServerResponse } from '../net/NetClient';
import { DeliveryCounts, openNum } from './delivery/DeliveryCounts';
import type { OrderRecord } from './delivery/OrderDetailsStore';
import { OrderApi } from './OrderApi';
import { portionChange } from './portionChange';

/** A sale of what a customer has ordered: the order's lines at its prices, in the counted quantities. */
export class OrderDeliveryStore extends SaleEditorStore {
  readonly counts = new DeliveryCounts('out');
  order?: OrderRecord = undefined;
  /** What this delivery comes to by the order, whatever the cashier then changes. */
  private agreedMoney?: number;
  private stopFollowing?: () => void;

  constructor(readonly orderId: number) {
    super();
    makeObservable<OrderDeliveryStore, 'delivered'>(this, {
      order: observableRef,
      delivered: computed,
    });
  }

  /** The draft of a sale that is being made beside it stays. */
  protected override get draftKind() {
    return `${super.draftKind}-order-${this.orderId}`;
  }

  override get isDelivery() {
    return true;
  }

  override get hasContent() {
    return this.counts.hasCounted;
  }

  get totalDeliveryNum() {
    return this.counts.totalDeliveryNum;
  }

  override get totalNum() {
    return this.totalDeliveryNum;
  }

  override get isEmpty() {
    return this.totalDeliveryNum <= 0;
  }

  private get delivered() {
    return this.counts.shares.filter(({ share }) => share > 0);
  }

  /** Nothing stays open but goods that the shop doesn't have any more. */
  get isTotalDelivery() {
    return this.counts.shares.every(({ line, share }) => share === openNum(line));
  }

  override get salesMoney() {
    return this.toPrice(plus(0, ...this.delivered.map(({ line, share }) => moneyOf(line, share))));
  }

  protected override get signedMoney() {
    const { salesRoundoffMode, priceScale } = stores.commonStore;
    return roundAmount(this.salesMoney, salesRoundoffMode, priceScale);
  }

  // --- What was agreed with the order

  override autoFavor() {
    const { restMoney = 0, otherCost = 0 } = this.order?.main ?? {};
    const { gone, isTotalDelivery } = this;
    const change = portionChange({
      goodsMoney: this.signedMoney,
      restMoney: minus(restMoney, gone),
      otherCost,
      isLast: isTotalDelivery,
    });
    runInAction(() => Object.assign(this, change));
    this.agreedMoney = this.totalMoney;
  }

  /** On wide screens the counts stand beside the payment, and can still change. */
  override async preparePayment() {
    await super.preparePayment();
    this.stopFollowing ??= reaction(
      () => [this.signedMoney, this.isTotalDelivery],
      () => {
        this.autoFavor();
        this.cashBack.check();
      },
      { equals: compareShallow },
    );
  }

  override resetPay() {
    super.resetPay();
    this.stopFollowing?.();
    this.stopFollowing = undefined;
  }

  /** What was ordered of goods that the shop has deleted. */
  private get gone() {
    const { details = [] } = this.order ?? {};
    const deleted = details.filter((line) => !this.counts.lines.includes(line));
    return plus(0, ...deleted.map((line) => moneyOf(line, openNum(line))));
  }

  override get prepaid() {
    return Number(this.order?.main.prepaid) || 0;
  }

  /** The part of the deposit that no way to pay names. */
  override get coveredMoney() {
    const principal = this.storedPayment.moneyOf(BillCustomPayModelType.balancePay);
    const { depositMoney, isDebtApart } = this.buyer;
    const left = minus(depositMoney, isDebtApart ? 0 : principal);
    return this.toPrice(Math.max(0, Math.min(left, minus(this.totalMoney, this.storedMoney))));
  }

  // --- Loading

  private async fetchOrder() {
    const { orderId } = this;
    const { data: order } = await OrderApi.loadUnDeliveryData({
      id: orderId,
      orderId,
      wrapper: true,
      isPend: 0,
    });
    return order;
  }

  async loadUnDeliveryData() {
    const order = await this.fetchOrder();
    const { main, details = [] } = order;
    const [staffs, customer] = await Promise.all([
      staffsOf(main),
      main.compId > 0 ? customerProviderLookup.fetchCustomerItem(main.compId) : undefined,
    ]);
    runInAction(() => {
      [this.staff] = staffs;
      this.staffs = staffs;
      const { compId: id, vxCaption } = main;
      if (id > 0) {
        this.customer = customer?.id ? { ...customer } : { id, name: vxCaption?.compId ?? '' };
      }
      this.order = order;
      this.counts.load(details);
    });
    await this.buyer.load();
  }

  private async renewOrder() {
    const order = await this.fetchOrder();
    runInAction(() => {
      this.order = order;
      this.counts.renew(order.details ?? []);
    });
  }

  // --- Saving

  override save(verifyCode?: string) {
    return asSeen(
      () => super.save(verifyCode),
      () => this.renewOrder(),
    );
  }

  override formData(): Json {
    const form = super.formData();
    const { relBillId, relBillVer, relBillNo } = this.order?.main ?? {};
    return {
      ...form,
      main: {
        ...form.main,
        relBillId,
        relBillVer,
        relBillNo,
        srcType: BillRecordType.OrderBill,
        agreedMoney: this.agreedMoney,
      },
      details: this.delivered.map(({ line, share }) => ({
        relBillDetId: line.relBillDetId,
        typeId: line.typeId,
        tenantSpuId: line.tenantSpuId,
        colorId: line.colorId,
        sizeId: line.sizeId,
        spuCode: line.dresCode,
        unit: line.unit,
        num: share,
        price: line.price,
        realPrice: line.realPrice,
        money: moneyOf(line, share),
        rem: line.rem,
      })),
    };
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const { orderId, isTotalDelivery, coveredMoney } = this;
    const result = super.billResult(response);
    const deposit = coveredMoney > 0 ? `${t('paidByDeposit')} ${moneyText(coveredMoney)}` : '';
    const payway = [result.payway, deposit].filter(Boolean).join(', ');
    // The next one begins with the order.
    return Object.assign(result, { payway, orderId, isTotalDelivery, enableBillAgain: false });
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    super.updateList(response);
    EventBus.emit(EventTypes.SYNC_SALE_ORDER);
    EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
  }

  /** What was counted has gone out. Whoever comes back sees what is open then. */
  override reset() {
    super.reset();
    this.order = undefined;
    this.counts.load([]);
  }

  /** Its goods stay those of the order, whatever becomes of them. */
  override addUpdateObs() {}
}

const moneyOf = ({ realPrice = 0 }: { realPrice?: number }, num: number) => times(num, realPrice);
