import { compareShallow, reaction, runInAction } from 'mobx';
import { BillRecordType } from '../bill/BillRecordType';
import type { SaveReply } from '../bill/editor/BillApiSvc';
import { SaleEditorStore } from '../bill/sale/SaleEditorStore';
import { startSaleTracking } from '../bill/sale/screen/startSaleTracking';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { plus, times } from '../core/numbers/DecimalMath';
import { stores } from '../core/stores';
import type { ServerResponse } from '../net/NetClient';
import { depositTexts } from './delivery/depositTexts';
import { OrderDelivery } from './delivery/OrderDelivery';
import type { OrderMain } from './delivery/OrderDetailsStore';
import { OrderApi } from './OrderApi';
import { roundedSale } from './roundedSale';

/** A sale of what a customer has ordered: the order's lines at its prices, in the counted quantities. */
export class OrderDeliveryStore extends SaleEditorStore {
  readonly delivery = new OrderDelivery(this, {
    direction: 'out',
    read: () => OrderApi.loadUnDeliveryData(this.orderId),
  });
  /** What this delivery comes to by the order, whatever the cashier then changes. */
  private agreedMoney?: number;
  private agreedChange?: ReturnType<OrderDelivery['changeFor']>;
  private stopFollowing?: () => void;

  constructor(readonly orderId: number) {
    super();
  }

  /** The draft of a sale that is being made beside it stays. */
  protected override get draftKind() {
    return `${super.draftKind}-order-${this.orderId}`;
  }

  override get isDelivery() {
    return true;
  }

  override get hasContent() {
    return this.delivery.counts.hasCounted;
  }

  override get totalNum() {
    return this.delivery.counts.totalDeliveryNum;
  }

  override get isEmpty() {
    return this.totalNum <= 0;
  }

  get isTotalDelivery() {
    return this.delivery.isTotal;
  }

  override get salesMoney() {
    const amounts = this.delivery.moved.map(({ line, share }) => moneyOf(line, share));
    return this.toPrice(plus(0, ...amounts));
  }

  override get noReturnSalesMoney() {
    return this.salesMoney;
  }

  override get signedMoney() {
    return roundedSale(this.salesMoney);
  }

  // --- What was agreed with the order

  override wipeChangeOff() {
    const change = this.delivery.changeFor(this.signedMoney);
    // What the cashier has changed of it stays for as long as the same goods go out.
    if (compareShallow(change, this.agreedChange)) return;
    this.agreedChange = change;
    runInAction(() => Object.assign(this, change));
    this.agreedMoney = this.totalMoney;
  }

  /** On wide screens the counts stand beside the payment, and can still change. */
  override async preparePayment(asked = this.askForPayment()) {
    await super.preparePayment(asked);
    this.stopFollowing ??= reaction(
      () => [this.signedMoney, this.isTotalDelivery],
      () => {
        this.wipeChangeOff();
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

  override get laterCost() {
    return this.delivery.laterCost;
  }

  override get prepaid() {
    return this.delivery.prepaid;
  }

  override get coveredMoney() {
    return this.buyer.depositMoney;
  }

  async openOrder() {
    await this.delivery.load();
    await this.buyer.load();
    startSaleTracking(this, { mode: 'order_convert', entry: 'other' });
  }

  /** By what goes out, usage figures tell what kind of sale it is. */
  getSaleTrackingDetails() {
    return this.delivery.counts.shares.map(({ line, share }) => ({
      num: share,
      typeId: line.typeId,
    }));
  }

  // --- Saving

  override save(verifyCode?: string) {
    return this.delivery.save(() => super.save(verifyCode));
  }

  override formData() {
    const form = super.formData();
    const {
      restMoney: _rest,
      prepaid: _prepaid,
      keepsStock: _keepsStock,
      ...order
    }: Partial<OrderMain> = this.delivery.order?.main ?? {};
    return {
      ...form,
      main: {
        ...order,
        ...form.main,
        relBillId: order.relBillId ?? this.orderId,
        srcType: BillRecordType.OrderBill,
        agreedMoney: this.agreedMoney,
      },
      details: this.delivery.moved.map(({ line, share }) => ({
        ...line,
        spuCode: line.dresCode,
        num: share,
        money: moneyOf(line, share),
      })),
    };
  }

  override get payTexts() {
    return [...super.payTexts, ...depositTexts(this.coveredMoney)];
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const { orderId, isTotalDelivery } = this;
    const result = super.billResult(response);
    // The next one begins with the order.
    return Object.assign(result, { orderId, isTotalDelivery, enableBillAgain: false });
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    super.updateList(response);
    EventBus.emit(EventTypes.SYNC_SALE_ORDER);
    EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
    stores.saleEditorStore?.buyer.leave(this.customer?.id);
  }

  override reset() {
    super.reset();
    this.delivery.end();
    this.agreedChange = undefined;
  }

  /** Its goods stay those of the order, whatever becomes of them. */
  override followGoods() {}
}

const moneyOf = ({ realPrice = 0 }: { realPrice?: number }, num: number) => times(num, realPrice);
