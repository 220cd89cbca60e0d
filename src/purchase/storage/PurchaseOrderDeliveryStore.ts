import { compareShallow, reaction, runInAction } from 'mobx';
import { BillRecordType } from '../../bill/BillRecordType';
import type { SaveReply } from '../../bill/editor/BillApiSvc';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ServerResponse } from '../../net/NetClient';
import { depositTexts } from '../../orders/delivery/depositTexts';
import { OrderDelivery } from '../../orders/delivery/OrderDelivery';
import { OrderApi } from '../../orders/OrderApi';
import { PurchaseEditorStore } from '../PurchaseEditorStore';

/** A purchase of what an order brings: the order's lines at its prices, in the counted quantities. */
export class PurchaseOrderDeliveryStore extends PurchaseEditorStore {
  readonly delivery = new OrderDelivery(this, {
    direction: 'in',
    read: () => OrderApi.loadPurchaseUnDeliveryData(this.orderId),
  });

  /** What was agreed with the order for these goods. */
  private agreedChange?: ReturnType<OrderDelivery['changeFor']>;
  private stopFollowing?: () => void;

  constructor(readonly orderId: number) {
    super();
  }

  /** The draft of a purchase that is being made beside it stays. */
  protected override get draftKind() {
    return `${super.draftKind}-order-${this.orderId}`;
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

  override get salesMoney() {
    const amounts = this.delivery.moved.map(({ line, share }) => times(share, line.realPrice ?? 0));
    return this.toPrice(plus(0, ...amounts));
  }

  override get laterCost() {
    return this.delivery.laterCost;
  }

  /** What was paid with the order and not yet used for other goods of it. */
  override get coveredMoney() {
    return Math.max(0, Math.min(this.delivery.prepaid, this.totalMoney));
  }

  /** What the user has changed of it stays for as long as the same goods come in. */
  private followOrder() {
    const change = this.delivery.changeFor(this.salesMoney);
    if (compareShallow(change, this.agreedChange)) return;
    this.agreedChange = change;
    runInAction(() => Object.assign(this, change));
  }

  /** On wide screens the counts stand beside the payment, and can still change. */
  override async preparePayment() {
    this.followOrder();
    await super.preparePayment();
    this.stopFollowing ??= reaction(
      () => [this.salesMoney, this.delivery.isTotal],
      () => this.followOrder(),
      { equals: compareShallow },
    );
  }

  override resetPay() {
    super.resetPay();
    this.stopFollowing?.();
    this.stopFollowing = undefined;
  }

  async openOrder() {
    await this.delivery.load();
    // The goods can be received without it.
    loadInBackground(() => this.delivery.counts.loadInventory());
  }

  override save(verifyCode?: string) {
    return this.delivery.save(() => super.save(verifyCode));
  }

  override formData() {
    const form = super.formData();
    const { id: relBillId, billNo: relBillNo, ver: relBillVer } = this.delivery.order?.main ?? {};
    return this.withHiddenPrices({
      ...form,
      isPend: 0 as const,
      main: {
        ...form.main,
        // Spelt so where an order's goods come in.
        hashkey: form.main.hashKey,
        relBillId,
        relBillNo,
        relBillVer,
        srcType: BillRecordType.OrderBill,
        invId: stores.commonStore.shopId,
      },
      details: this.delivery.moved.map(({ line, share }) => ({
        relBillDetId: line.id,
        typeId: 1,
        tenantSpuId: line.tenantSpuId,
        colorId: line.colorId,
        sizeId: line.sizeId,
        unit: line.unit,
        num: share,
        price: line.price,
        discount: line.discount,
        realPrice: line.realPrice,
        money: times(share, line.realPrice ?? 0),
        rowId: line.rowId,
        notifyNum: line.notifyNum,
        rem: line.rem,
      })),
    });
  }

  override get payTexts() {
    return [...super.payTexts, ...depositTexts(this.coveredMoney)];
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const { totalNum } = this;
    return Object.assign(super.billResult(response), {
      totalNum,
      printTag: totalNum > 0,
      isFinished: true,
      totalNumTitle: t('storageInNo'),
      // The next one begins with the order.
      enableBillAgain: false,
    });
  }

  override reset() {
    super.reset();
    this.delivery.end();
    this.agreedChange = undefined;
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    super.updateList(response);
    EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER_DETAILS);
    EventBus.emit(EventTypes.SYNC_PUR_ORDER_DELIVER);
  }
}
