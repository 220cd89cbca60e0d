import { makeAutoObservable, observableRef } from 'mobx';
import { BillType } from '../../bill/BillType';
import { OnlinePaySvc, type RefundAnswers } from '../../bill/payment/OnlinePaySvc';
import { onlinePayApi } from '../../bill/payment/onlinePayApi';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { SeenRecord } from '../../core/saving/SaveKeys';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { MoneyKind } from '../../customer/pay/tellMoneyChanged';
import { operation } from '../../net/operation';
import { AccountRecordType } from './AccountRecordType';

interface PayWay {
  accountId?: number;
  money: number;
  payFlag: number;
  tallyType: number;
  vxCaption?: { accountId?: string };
}

/** A payment between the shop and somebody. */
export interface MoneyOrder {
  bizType: number;
  vxCaption?: { bizType?: string };
  main: {
    id: number;
    ver?: number;
    finIoId: number;
    compId: number;
    shopId?: number;
    flag?: number;
    billNo: string;
    proDate: string;
    createdDate?: string;
    rem?: string;
    vxCaption?: Record<string, string>;
  };
  payways: PayWay[];
}

export interface OrderRow {
  title: string;
  value: string;
  /** Leads to the customer or supplier. */
  isParty?: boolean;
}

const PAID = 1;
const REFUNDED = 2;

const mainDetails = operation<MoneyOrder>('vx-qtr-common-getMainDetails');

const KINDS: Record<number, { kind: MoneyKind; right: string }> = {
  [AccountRecordType.recharge]: { kind: 'recharge', right: Features.customer.chargeCancel },
  [AccountRecordType.purchasePay]: { kind: 'pay', right: Features.provider.payingMoney },
};
const COLLECTION = { kind: 'receipt', right: Features.customer.receiveMoney } as const;

/** One payment, by the money that it moved. */
export class OrderDetailStore {
  detailInfo?: MoneyOrder = undefined;

  constructor(
    readonly id: number,
    detailInfo?: MoneyOrder,
  ) {
    this.detailInfo = detailInfo;
    makeAutoObservable(this, { id: false, detailInfo: observableRef });
  }

  async loadOrderDetail() {
    const jsonParam = { finIoId: this.id, wrapper: true, viewId: 'mainDetailsCommon' };
    const { data } = await mainDetails({ jsonParam });
    this.setDetail(data);
    return data;
  }

  private setDetail(detail: MoneyOrder) {
    this.detailInfo = detail;
  }

  get kind(): MoneyKind {
    return this.traits.kind;
  }

  private get traits() {
    return KINDS[Number(this.detailInfo?.bizType)] ?? COLLECTION;
  }

  get hasScanPay() {
    return ScanPayGuard.hasScanPay(this.detailInfo?.payways);
  }

  /** The customer's money came in online, and goes back by itself. */
  get isPaidOnline() {
    const ways = this.detailInfo?.payways ?? [];
    return ways.some((way) => ScanPayGuard.hasScanPay([way]) && Number(way.payFlag) === PAID);
  }

  /** Not every server says whether it is in force. */
  get isCancelled() {
    return (this.detailInfo?.main.flag ?? 1) !== 1;
  }

  get canRefund() {
    const { main } = this.detailInfo ?? {};
    if (!main) return false;
    // A server that tells neither refuses what can't go back.
    const { shopId = stores.commonStore.shopId } = main;
    const isOwn = String(shopId) === String(stores.commonStore.shopId);
    return !this.isCancelled && isOwn && PermissionSvc.hasPermission(this.traits.right);
  }

  /** Gives all of it back and cancels it. The reply may say that the shop has to top up first. */
  refund(answers: RefundAnswers & { seen: SeenRecord }) {
    const isRecharge = this.kind === 'recharge';
    // Scan pay may be closed: that is no reason to keep what was paid in cash.
    if (!this.hasScanPay) return onlinePayApi.refund({ finIoId: this.id, ...answers }, isRecharge);
    const type = isRecharge ? BillType.RECHARGE : BillType.RECEIPT;
    return OnlinePaySvc.refund(undefined, this.id, type, answers);
  }

  /** The rows of the page, in groups. */
  get rows(): OrderRow[][] {
    if (!this.detailInfo) return [];
    const { main, payways, vxCaption } = this.detailInfo;
    const caption = main.vxCaption ?? {};
    const row = (title: string, value = ''): OrderRow => ({ title, value });
    return [
      [
        row(t('billKind'), vxCaption?.bizType),
        row(t('billno'), main.billNo),
        {
          ...row(t(this.kind === 'pay' ? 'provider' : 'customer'), caption.compId),
          isParty: Boolean(main.compId),
        },
      ],
      payways.map((way) => {
        const flag = Number(way.payFlag);
        const state = flag === PAID ? '' : ` (${t(flag === REFUNDED ? 'isRefund' : 'notPaidYet')})`;
        return row(way.vxCaption?.accountId ?? t('payway'), moneyText(Number(way.money)) + state);
      }),
      [
        row(t('shop'), caption.shopId),
        row(t('operator'), caption.ownerId),
        row(t('businessTime'), DateUtl.dateText(main.proDate)),
        row(t('createdTime'), DateUtl.dateTimeText(main.createdDate)),
        row(t('remark'), main.rem),
      ],
    ];
  }
}
