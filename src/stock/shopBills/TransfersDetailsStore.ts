import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { changedLines } from '../../bill/changedLines';
import { countedText } from '../../bill/history/transfers/countedText';
import type { ShopBillLine, Transfer } from '../../bill/history/transfers/ShopBill';
import { TransfersApi } from '../../bill/history/transfers/TransfersApi';
import type { TransfersHistoryStore } from '../../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { maySeeTransferPrices } from '../../bill/maySeeTransferPrices';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { DetailCell } from './ShopBillDetails';

/** By which prices a transfer is shown. */
export const TransferCalcBy = {
  TRANSFERS_PRICE: 'transfersPrice',
  PURCHASE_PRICE: 'purchasePrice',
} as const;

export type TransferCalcBy = (typeof TransferCalcBy)[keyof typeof TransferCalcBy];

const RECEIVED = 2;
const CANCELLED = -1;
const ROLLED_BACK = -2;

/** One transfer between the business's own shops, as its sender or its receiver sees it. */
export class TransfersDetailsStore {
  billDetails?: Transfer = undefined;
  calcBy: TransferCalcBy = TransferCalcBy.TRANSFERS_PRICE;
  readonly store?: TransfersHistoryStore;
  private readonly reads = new NewestRequest();

  constructor(
    readonly id: number | string,
    readonly type: TransfersTypes,
    readonly from?: string,
  ) {
    const { transfersInHistoryStore, transfersOutHistoryStore } = stores;
    this.store = type === TransfersTypes.IN ? transfersInHistoryStore : transfersOutHistoryStore;
    makeObservable(this, {
      billDetails: observableRef,
      calcBy: observable,
      enableShowPrice: computed,
      groups: computed,
      changeCalcBy: action,
    });
  }

  syncDetail() {
    const { id, type: inOutType, from } = this;
    const jsonParam = { id, inOutType, ...(from && { from }) };
    const request = TransfersApi.syncBillDetails({ wrapper: true, jsonParam });
    return this.reads.apply(request, ({ data }) => {
      this.billDetails = data;
    });
  }

  /** The bill as it is on the screen. */
  get seen() {
    return { id: this.id, ver: this.billDetails?.ver };
  }

  get lines(): ShopBillLine[] {
    return this.billDetails?.billDetails ?? [];
  }

  /** Shows it as it is by now, and tells which goods have another number. */
  async renew() {
    const { lines } = this;
    await this.syncDetail();
    return changedLines(lines, this.lines);
  }

  private get isIncoming() {
    return this.type === TransfersTypes.IN;
  }

  private get isByCosts() {
    return this.calcBy === TransferCalcBy.PURCHASE_PRICE;
  }

  changeCalcBy() {
    const { TRANSFERS_PRICE, PURCHASE_PRICE } = TransferCalcBy;
    this.calcBy = this.isByCosts ? TRANSFERS_PRICE : PURCHASE_PRICE;
  }

  get isCurrShopDocuments() {
    return this.billDetails?.shopId === stores.commonStore.shopId;
  }

  /** Only who knows both prices can choose. */
  get canChangeCalcBy() {
    const { commonStore } = stores;
    return (
      commonStore.hasPermission(Features.transferOut.showAndEditTransferPrice) &&
      commonStore.hasGeneralPermission(Generals.purprice)
    );
  }

  get enableShowPrice() {
    return this.isByCosts
      ? stores.commonStore.hasGeneralPermission(Generals.purprice)
      : maySeeTransferPrices();
  }

  get transfersNum() {
    return Number(this.billDetails?.totalNum) || 0;
  }

  get transfersSum() {
    if (!this.enableShowPrice) return undefined;
    const { purMoney, totalMoney } = this.billDetails ?? {};
    return Number(this.isByCosts ? purMoney : totalMoney) || 0;
  }

  moneyFields() {
    return this.isByCosts ? (['purPrice', 'purMoney'] as const) : (['price', 'money'] as const);
  }

  get groups(): DetailCell[][] {
    const { billDetails: bill, isIncoming } = this;
    if (!bill?.vxCaption) return [];
    const { shopId, otherShopId, deliver, receiver } = bill.vxCaption;
    const flag = Number(bill.flag);
    const states: Record<number, string> = {
      [ROLLED_BACK]: t('rolledBack'),
      [CANCELLED]: t('invalidated'),
    };
    const people: DetailCell[] = isIncoming
      ? flag === RECEIVED
        ? [['receiver', receiver]]
        : []
      : [['operator', deliver]];
    const counted = countedText(bill);
    return [
      [
        ['billNo', isIncoming ? bill.outBillNo : bill.billNo],
        ['transferOutShop', isIncoming ? otherShopId : shopId],
        ['transferInShop', isIncoming ? shopId : otherShopId],
        ...people,
        ...(counted ? [['transferNumber', counted] as DetailCell] : []),
      ],
      [
        ...(states[flag] ? [['orderState', states[flag]] as DetailCell] : []),
        ['businessTime', DateUtl.dateText(bill.bizDate)],
        ['createTime', DateUtl.dateTimeText(bill.createdDate)],
        ['remark', bill.rem],
      ],
    ];
  }
}
