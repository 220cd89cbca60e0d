import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { BillFullLine, BillFullMain, BillFullRecord } from '../../bill/details/BillFullRecord';
import { cancelQuestion } from '../../bill/refund/cancelQuestion';
import { IconConfigs } from '../../components/icons/IconConfigs';
import type { IconFontProps } from '../../components/icons/IconFont';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKeys, type SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { OrderKind } from './orderKinds';

export interface OrderCell {
  /** What a press opens. */
  key?: 'party' | 'coupons' | 'ticket';
  title: string;
  value: string | number;
  type?: 'date';
  format?: string;
}

/** A line of an order with what has come of it. */
export interface OrderLine extends BillFullLine {
  deliverNum: number;
  /** The server's own, which a delivery gives back. */
  rowId?: number;
  /** The order's own line, on what is still to come of it. */
  relBillDetId?: number;
  /** What the shop has of it. */
  invNum?: number;
  notifyNum?: number;
}

export interface OrderMain extends BillFullMain {
  /** A value of `OrderState`. */
  doneFlag?: number;
  expectDate?: string;
  deliverNum?: number;
  /** What is still to come, and what it costs. */
  diffNum?: number;
  restMoney?: number;
  /** What of it is still to be paid, where the server takes more before they have come. */
  unpaid?: number;
  /** What was paid for it after its own day. */
  laterMoney?: { money: number; day: string }[];
  /** The order itself, on what is still to come of it. */
  relBillNo?: string;
  relBillVer?: number;
  /** The shop has goods by its books. Only our own server says so. */
  keepsStock?: boolean;
  belongCompId?: number;
  /** The warehouse. */
  invId?: number;
}

export interface OrderRecord extends BillFullRecord {
  main: OrderMain;
  details?: OrderLine[];
}

/** How much of an order has come. */
export const OrderState = { unknown: -99, open: 0, begun: 1, complete: 2, closed: 3 } as const;

export const FooterOptionType = {
  PRINT: 'print',
  DELIVERY: 'delivery',
  PAY: 'pay',
  EDIT: 'edit',
  CANCELLATION: 'cancellation',
  DONE: 'done',
} as const;

export type OrderAction = (typeof FooterOptionType)[keyof typeof FooterOptionType];

const DELETED = -1;

/** One saved order: what its page shows, and what its state allows. */
export abstract class OrderDetailsStore {
  orderOriginalData?: OrderRecord = undefined;
  doneFlag: number = OrderState.unknown;
  basicCells: OrderCell[] = [];
  paymentCells: OrderCell[] = [];
  otherCells: OrderCell[] = [];
  goodsLines: OrderLine[] = [];

  private readonly loads = new NewestRequest();
  private readonly saveKeys: SaveKeys;

  constructor(
    readonly billId: number,
    readonly kind: OrderKind,
  ) {
    this.saveKeys = new SaveKeys(kind.name);
    makeObservable(this, {
      orderOriginalData: observableRef,
      doneFlag: observable,
      basicCells: observableRef,
      paymentCells: observableRef,
      otherCells: observableRef,
      goodsLines: observableRef,
      footerOptions: computed,
      takeOver: action,
    });
  }

  get formData() {
    return { id: this.billId, isPend: 0, wrapper: true };
  }

  protected get main(): Partial<OrderMain> {
    return this.orderOriginalData?.main ?? {};
  }

  get totalNum(): number {
    return this.main.totalNum ?? 0;
  }

  /** Made elsewhere, and only read here. */
  get isMallBill() {
    return false;
  }

  abstract get totalMoney(): number | string;

  /** Asks before it is cancelled, with the deposit that has to go back. */
  get cancelQuestion() {
    const { payways } = this.orderOriginalData ?? {};
    return cancelQuestion('isSureCancelBill', { payways }, this.kind.deposit === 'pay');
  }

  /** What is left of a deposit that nobody known has paid, or got: there is no credit to add it to. */
  get moneyBack() {
    const { compId = 0, prepaid = 0 } = this.main;
    return compId > 0 ? 0 : prepaid;
  }

  get isCurrShopOrder() {
    return Boolean(this.orderOriginalData) && this.main.shopId === stores.commonStore.shopId;
  }

  /** Its customer can pay more of it before the goods have come. */
  get takesDeposit() {
    const { compId, unpaid = 0 } = this.main;
    return Number(compId) > 0 && unpaid > 0 && PermissionSvc.hasPermission(Features.sale.add);
  }

  /** Nothing of it is still to come. */
  get isOver() {
    return this.doneFlag === OrderState.closed || this.main.flag === -1;
  }

  get hasDeletedGoods() {
    return this.goodsLines.some(({ shopSpuFlag }) => shopSpuFlag === DELETED);
  }

  async loadMallDetails() {
    await this.loads.apply(this.kind.load(this.formData), ({ data }) => this.takeOver(data));
  }

  readAnew = async () => {
    await this.loadMallDetails();
    return this.orderOriginalData;
  };

  takeOver(order: OrderRecord) {
    this.orderOriginalData = order;
    this.dealBasicInfo(order);
    this.dealGoodsInfo(order);
  }

  /** The cells of the head, which say what the kind of order has to say. */
  protected abstract dealBasicInfo(order: OrderRecord): void;

  protected dealGoodsInfo({ main, details = [] }: OrderRecord) {
    this.doneFlag = main.doneFlag ?? OrderState.open;
    this.goodsLines = details;
  }

  /** What was let off or came on top of it, if anything did. */
  protected changeCells({ favorMoney, otherCost }: OrderMain, textOf = moneyText): OrderCell[] {
    return [
      ...(favorMoney ? [{ title: t('eraseMoney'), value: textOf(favorMoney) }] : []),
      ...(otherCost ? [{ title: t('otherCost'), value: textOf(otherCost) }] : []),
    ];
  }

  protected dateCells({ proDate, createdDate, rem = '' }: OrderMain): OrderCell[] {
    return [
      {
        title: t('businessTime'),
        value: DateUtl.dateText(proDate),
        type: 'date',
        format: 'YY-MM-DD',
      },
      {
        title: t('createTime'),
        value: DateUtl.dateTimeText(createdDate),
        type: 'date',
        format: 'YY-MM-DD HH:mm',
      },
      { title: t('remark'), value: rem },
    ];
  }

  /** Asked before it ends: whoever hands over its last goods would take that for the same. */
  questionToEnd(question: string) {
    const { deliverInstead, deliverTitle } = this.kind;
    return this.isAwaited
      ? `${t(deliverInstead, { button: t(deliverTitle) })}\n${question}`
      : question;
  }

  /** Pieces of it are still to come, or to go out. */
  private get isAwaited() {
    return this.doneFlag === OrderState.open || this.doneFlag === OrderState.begun;
  }

  get footerOptions() {
    const { doneFlag, main, isAwaited } = this;
    if (doneFlag === OrderState.unknown || main.flag === -1 || this.isMallBill) return [];
    const { PRINT, DELIVERY, PAY, EDIT, CANCELLATION, DONE } = FooterOptionType;
    const { rights, deliverTitle } = this.kind;
    const may = PermissionSvc.hasPermission;
    const isOpen = doneFlag === OrderState.open;
    const { printRed, goPaying, delivery, billEditRed, billInvalidRed, billEnd } = IconConfigs;
    const all: [isOffered: boolean, type: OrderAction, title: string, icon: IconFontProps][] = [
      [true, PRINT, t('print'), printRed],
      [isAwaited && may(rights.delivery), DELIVERY, t(deliverTitle), delivery],
      [this.takesDeposit, PAY, t('receiveDeposit'), goPaying],
      [isOpen && may(rights.edit), EDIT, t('edit'), billEditRed],
      [isOpen && may(rights.invalidate), CANCELLATION, t('voidBill'), billInvalidRed],
      [doneFlag !== OrderState.closed && may(rights.done), DONE, t('orderDone'), billEnd],
    ];
    return all
      .filter(([isOffered]) => isOffered)
      .map(([, type, title, iconConfig]) => ({ type, title, iconConfig }));
  }

  /** What can't be done twice, whatever becomes of the answer. */
  private change(step: 'cancel' | 'finish', seen: SeenRecord, options?: object) {
    return this.saveKeys.save(seen, step, (form) =>
      this.kind[step]({ ...form, isPend: 0, ...options }),
    );
  }

  /** With what has gone out: a delivery leaves the order's version as it was. */
  get seen() {
    const { ver, deliverNum } = this.main;
    return { id: this.billId, ver, seen: { deliverNum } };
  }

  orderDone(seen: SeenRecord) {
    return this.change('finish', seen);
  }

  orderCancellation(seen: SeenRecord, options?: object) {
    return this.change('cancel', seen, options);
  }
}
