import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { BillRecordType } from '../../bill/BillRecordType';
import type { SaveReply } from '../../bill/editor/BillApiSvc';
import { staffsOf } from '../../bill/editor/billStaff';
import { asSeen } from '../../core/asSeen';
import { plus, times } from '../../core/DecimalMath';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import type { ServerResponse } from '../../net/NetClient';
import { DeliveryCounts } from '../../orders/delivery/DeliveryCounts';
import type { OrderRecord } from '../../orders/delivery/OrderDetailsStore';
import { OrderApi } from '../../orders/OrderApi';
import { PurchaseEditorStore } from '../PurchaseEditorStore';

/** A purchase of what an order brings: the order's lines at its prices, in the counted quantities. */
export class PurchaseOrderDeliveryStore extends PurchaseEditorStore {
  readonly counts = new DeliveryCounts();
  order?: OrderRecord = undefined;

  constructor(readonly orderId: number) {
    super();
    makeObservable<PurchaseOrderDeliveryStore, 'delivered'>(this, {
      order: observableRef,
      delivered: computed,
    });
  }

  /** The draft of a purchase that is being made beside it stays. */
  protected override get draftKind() {
    return `${super.draftKind}-order-${this.orderId}`;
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

  override get salesMoney() {
    const amounts = this.delivered.map(({ line, share }) => times(share, line.realPrice ?? 0));
    return this.toPrice(plus(0, ...amounts));
  }

  /** What was paid with the order and not yet used for other goods of it. */
  override get coveredMoney() {
    return Math.max(0, Math.min(Number(this.order?.main.prepaid) || 0, this.totalMoney));
  }

  private async fetchOrder() {
    const form = { id: this.orderId, wrapper: true, isPend: 0 };
    const { data: order } = await OrderApi.loadPurchaseUnDeliveryData(form);
    return order;
  }

  async loadUnDeliveryData() {
    const order = await this.fetchOrder();
    const { main, details = [] } = order;
    runInAction(() => {
      this.order = order;
      this.counts.load(details);
    });
    const [staffs, supplier] = await Promise.all([
      staffsOf({ ownerId: main.ownerId }),
      main.compId > 0 ? customerProviderLookup.fetchProviderItem(main.compId) : undefined,
    ]);
    runInAction(() => {
      [this.staff] = staffs;
      this.staffs = staffs;
      const { compId: id, vxCaption } = main;
      if (id > 0) {
        this.customer = supplier?.id ? { ...supplier } : { id, name: vxCaption?.compId ?? '' };
      }
    });
    // The goods can be received without it.
    this.counts.loadInventory().catch(() => undefined);
  }

  private async renewOrder() {
    const order = await this.fetchOrder();
    runInAction(() => {
      this.order = order;
      this.counts.renew(order.details ?? []);
    });
  }

  override save(verifyCode?: string) {
    return asSeen(
      () => super.save(verifyCode),
      () => this.renewOrder(),
    );
  }

  override formData(): Json {
    const form = super.formData();
    const { id: relBillId, billNo: relBillNo, ver: relBillVer } = this.order?.main ?? {};
    return this.withHiddenPrices({
      ...form,
      isPend: 0,
      main: {
        ...form.main,
        relBillId,
        relBillNo,
        relBillVer,
        srcType: BillRecordType.OrderBill,
        invId: stores.commonStore.shopId,
      },
      details: this.delivered.map(({ line, share }) => ({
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

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const totalNum = this.totalDeliveryNum;
    return Object.assign(super.billResult(response), {
      totalNum,
      printTag: totalNum > 0,
      isFinished: true,
      totalNumTitle: t('storageInNo'),
      // The next one begins with the order.
      enableBillAgain: false,
    });
  }

  /** What was counted is stored. Whoever comes back sees what is open then. */
  override reset() {
    super.reset();
    this.order = undefined;
    this.counts.load([]);
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    super.updateList(response);
    EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER_DETAILS);
    EventBus.emit(EventTypes.SYNC_PUR_ORDER_DELIVER);
  }
}
