import { makeAutoObservable, observable, runInAction } from 'mobx';
import { changedLines } from '../../bill/changedLines';
import type { BillFullRecord } from '../../bill/details/BillFullRecord';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import { withConsent } from '../../bill/refund/withConsent';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { moneyInWords } from '../../core/texts/moneyText';
import type { OrderLine, OrderRecord } from '../../orders/delivery/OrderDetailsStore';
import { OrderApi } from '../../orders/OrderApi';

const DELETED = -1;

export interface StorageLine {
  key: number;
  dresCode: string;
  image: { uri: string };
  urls: string[];
  title: string;
  color: string;
  size: string;
  /** The goods' unit. */
  number: string;
  price: string;
  totalPrice: string;
  rem: string;
  isReturn: boolean;
  tag: null;
  num: number;
  /** Still to be received, and received now. */
  unStorageNum: number;
  storageNum: number;
}

const money = (amount: number) => (seesCosts() ? moneyInWords(amount) : HIDDEN);

function storageLine(line: OrderLine): StorageLine {
  const { id, num, deliverNum, realPrice = 0, docId = '', vxCaption = {} } = line;
  const [picture] = docId.split(',');
  return {
    key: id,
    dresCode: line.dresCode ?? '',
    image: { uri: picture ? getUrlFromAllByHeight.docURL(picture) : '' },
    urls: getUrlFromAllByHeight.originDocURLs(docId),
    title: line.dresName ?? '',
    color: vxCaption.colorId ?? '',
    size: vxCaption.sizeId ?? '',
    number: stores.goodPropsStore.defUnit,
    price: money(realPrice),
    totalPrice: money(times(num, realPrice)),
    rem: line.rem ?? '',
    isReturn: false,
    tag: null,
    num,
    unStorageNum: minus(num, deliverNum),
    storageNum: 0,
  };
}

/** Stores what has come of an order in one step, as a purchase at the order's prices that is paid later. */
export class OrderBillStorageStore {
  order: OrderRecord;
  readonly storageList = observable.map<number, StorageLine>();
  /** More came than was ordered: so many of a line get a purchase of their own. */
  private readonly surplus = new Map<number, number>();
  private readonly saveKey = new SaveKey(
    () => `storage of ${this.order.main.id}`,
    () => this.tell(),
  );

  constructor(order: OrderRecord) {
    this.order = structuredClone(order);
    this.takeLines();
    makeAutoObservable<this, 'saveKey' | 'surplus'>(this, {
      order: false,
      storageList: false,
      saveKey: false,
      surplus: false,
    });
  }

  /** What was counted of a line stays, as far as it is still open. */
  private takeLines() {
    const counted = new Map(this.storageList);
    this.storageList.clear();
    for (const line of this.order.details ?? []) {
      const isOpen = line.deliverNum < line.num && line.shopSpuFlag !== DELETED;
      if (isOpen) this.storageList.set(line.id, storageLine(line));
      this.editStorageNum(line.id, counted.get(line.id)?.storageNum ?? 0);
    }
  }

  private async readAnew() {
    const { id } = this.order.main;
    const { data } = await OrderApi.loadPurchaseOrderDetails({ id, wrapper: true, isPend: 0 });
    const parts = changedLines(this.order.details ?? [], data.details ?? []);
    runInAction(() => {
      this.order = data;
      this.takeLines();
    });
    return parts;
  }

  get orderStorageInfo() {
    return [...this.storageList.values()];
  }

  get unStorageNum() {
    return this.sumOf('unStorageNum');
  }

  get totalStorageNum() {
    return this.sumOf('storageNum');
  }

  get isAllStorage() {
    return this.unStorageNum === this.totalStorageNum;
  }

  get canStorage() {
    return this.totalStorageNum > 0;
  }

  editStorageNum(key: number, num: number) {
    this.surplus.delete(key);
    const line = this.storageList.get(key);
    if (line) line.storageNum = Math.min(Math.max(0, num), line.unStorageNum);
  }

  /** All that was ordered has come, and some besides. */
  noteSurplus(key: number, num: number) {
    this.surplus.set(key, num);
  }

  /** The purchase that is still to be entered; nothing where no more came than was ordered. */
  get surplusBill() {
    const { main, details = [] } = this.order;
    const lines = details.flatMap((line) => {
      const num = this.surplus.get(line.id);
      return num ? [{ ...line, num }] : [];
    });
    return lines.length ? ({ main, details: lines } as unknown as BillFullRecord) : undefined;
  }

  storageAll() {
    const isAll = this.isAllStorage;
    if (isAll) this.surplus.clear();
    for (const line of this.storageList.values()) line.storageNum = isAll ? 0 : line.unStorageNum;
  }

  async commitOrderStorage() {
    const { main, details = [] } = this.order;
    const { data } = await BillQueryApi.loadOrderStorageInfo({ jsonParam: main.id });
    const known = new Map(data.details.map((line) => [line.relBillDetId, line.id]));
    const num = this.totalStorageNum;
    const { belongCompId, shopId, invId, ownerId, compId, rem } = main;
    const form = {
      main: {
        ...data.main,
        // As it was when its goods were counted.
        relBillVer: main.ver,
        totalNum: num,
        belongCompId,
        shopId,
        invId,
        ownerId,
        compId,
        rem,
        proDate: DateUtl.dateStr(),
      },
      details: details.map((line) => ({
        id: known.get(line.id) ?? '',
        relBillDetId: line.id,
        typeId: line.typeId,
        tenantSpuId: line.tenantSpuId,
        rem: line.rem,
        colorId: line.colorId,
        sizeId: line.sizeId,
        unit: line.unit,
        rowId: line.rowId,
        num: this.storageList.get(line.id)?.storageNum ?? 0,
      })),
    };
    const save = (consent?: string) =>
      this.saveKey.save((hashKey) => {
        const jsonParam = { ...form, main: { ...form.main, hashKey }, ...(consent && { consent }) };
        return BillQueryApi.orderStorage({ jsonParam });
      });
    await withConsent((consent) =>
      withLoading(() =>
        asSeen(
          () => save(consent),
          () => this.readAnew(),
        ),
      ),
    );
    return num;
  }

  private tell() {
    EventBus.emit(EventTypes.SYNC_PURCHASE);
    EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
    EventBus.emit(EventTypes.SYNC_PUR_ORDER_DELIVER);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
    EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER_DETAILS);
    const { compId } = this.order.main;
    stores.partyLists?.renewParty(compId, 'supplier');
  }

  private sumOf(field: 'storageNum' | 'unStorageNum') {
    const numbers = this.orderStorageInfo.map((line) => line[field]);
    return plus(0, ...numbers.filter((num) => !Number.isNaN(num)));
  }
}
