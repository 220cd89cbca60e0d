import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { type TextKey, t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { PrintLog } from '../../print/PrintLog';
import {
  type ExpressProvider,
  LogisticsApi,
  type ReceiverAddress,
  type ShippableBill,
} from './LogisticsApi';
import { isValidLogisWeight, parseLogisWeight } from './logisWeight';
import { isCompleteSender, ParcelSender, type Sender } from './ParcelSender';
import { userErr } from './shippingErrors';

export interface ShippedBill extends ShippableBill {
  quantity: number;
  productName: string;
  receiver?: ReceiverAddress;
  weight?: string;
  provider?: ExpressProvider;
}

interface Failure {
  billid: number;
  billNo?: string;
  reason: string;
  /** The server's code of the refusal. */
  errorCode?: number;
}

/** Some of the parcels were ordered. */
export class PartialSubmitError extends Error {
  constructor(
    readonly okBillIds: number[],
    failures: Failure[],
  ) {
    const title = t('parcelsOrdered', { done: okBillIds.length, failed: failures.length });
    const reasons = failures.map(({ billNo, reason }) =>
      [billNo, reason].filter(Boolean).join(' '),
    );
    super([title, ...reasons].join('\n'));
  }
}

const isOrdered = ({ code }: ServerResponse) => code === undefined || Number(code) === 0;

/** The sales whose goods go out as parcels: to whom, by whom and how heavy. */
export class LogisShippingStore {
  selected: ShippedBill[];
  readonly sender = new ParcelSender();
  submitting = false;
  /** Customers whose bills go out in parcels of their own. */
  private readonly divided = observable.set<number>();
  /** Bills that lie in the parcel of another one, and have its waybill. */
  private readonly inOthers = new Set<number>();
  printProgress?: { total: number; done: number; failedBillIds: number[] } = undefined;

  /** Why the last waybill wasn't printed. */
  printDiag = '';

  constructor(bills: readonly (ShippableBill & Partial<ShippedBill>)[]) {
    this.selected = bills.map((bill) => ({
      ...bill,
      quantity: bill.totalnum,
      productName: '商品',
    }));
    makeAutoObservable<LogisShippingStore, 'divided' | 'inOthers'>(this, {
      selected: observableRef,
      sender: false,
      printProgress: observableRef,
      divided: false,
      inOthers: false,
      printDiag: false,
    });
  }

  /** What the parcels wait for; nothing once all that they need has been said. */
  get missing(): TextKey | undefined {
    const { selected } = this;
    if (selected.some(({ weight }) => weight?.trim() && !isValidLogisWeight(weight))) {
      return 'weightIsWrong';
    }
    const isComplete = selected.every(
      ({ receiver, provider, weight }) => receiver && provider && weight?.trim(),
    );
    return isComplete ? undefined : 'completeParcels';
  }

  // --- Choices

  setReceiver(billid: number, receiver: ReceiverAddress) {
    this.setItemField(billid, 'receiver', receiver);
  }

  setItemField<Field extends keyof ShippedBill>(
    billid: number,
    field: Field,
    value: ShippedBill[Field],
  ) {
    this.change((bill) => bill.billid === billid, field, value);
  }

  /** One choice for all bills of a customer. */
  setByComp<Field extends keyof ShippedBill>(
    dwid: number,
    field: Field,
    value: ShippedBill[Field],
  ) {
    this.change((bill) => bill.dwid === dwid, field, value);
  }

  /**
   * Takes over a customer's addresses as they are now: the chosen one may just have been corrected. Who
   * has none yet gets his usual one, or the only one, which may come late.
   */
  renewReceivers(dwid: number, addresses: readonly ReceiverAddress[]) {
    const usual =
      addresses.length === 1
        ? addresses[0]
        : addresses.find(({ isDefault }) => Number(isDefault) === 1);
    this.selected = this.selected.map((bill) => {
      if (bill.dwid !== dwid) return bill;
      const renewed = addresses.find(({ id }) => id && id === bill.receiver?.id);
      return { ...bill, receiver: renewed ?? bill.receiver ?? usual };
    });
  }

  isDivided(dwid: number) {
    return this.divided.has(dwid);
  }

  /** Each bill of a customer gets a parcel of its own. */
  divide(dwid: number) {
    this.divided.add(dwid);
  }

  /** All bills of a customer go in one parcel, the way of the first, which is the only one shown from now on. */
  unite(dwid: number) {
    this.divided.delete(dwid);
    const first = this.selected.find((bill) => bill.dwid === dwid);
    this.setByComp(dwid, 'receiver', first?.receiver);
    this.setByComp(dwid, 'provider', first?.provider);
    this.setByComp(dwid, 'weight', first?.weight);
  }

  /** The first carrier that is chosen brings everything, until another one is chosen for a parcel. */
  private change<Field extends keyof ShippedBill>(
    isMeant: (bill: ShippedBill) => boolean,
    field: Field,
    value: ShippedBill[Field],
  ) {
    const isForAll = field === 'provider' && !this.selected.some(({ provider }) => provider);
    this.selected = this.selected.map((bill) =>
      isForAll || isMeant(bill) ? { ...bill, [field]: value } : bill,
    );
  }

  // --- Ordering

  private buildRequest(bill: ShippedBill, sender: Sender) {
    const { provider, receiver, productName, quantity, weight } = bill;
    return {
      providerId: provider?.id,
      providerName: provider?.name,
      ...(isCompleteSender(sender) && sender),
      receiverName: receiver?.contactName,
      receiverMobile: receiver?.contactPhone,
      receiverPhone: receiver?.contactPhone,
      receiverProvince: receiver?.province,
      receiverCity: receiver?.city,
      receiverArea: receiver?.district,
      receiverAddress: receiver?.detailAddress,
      productName,
      quantity,
      weight: parseLogisWeight(weight),
    };
  }

  /**
   * Orders the parcels one after the other, and gives the bills that have one now. These leave the
   * selection, so that another press orders only what is missing. Servers that know no common parcels
   * get an order for each bill.
   */
  async submit(): Promise<number[]> {
    this.submitting = true;
    try {
      if (!this.selected.every(({ weight }) => isValidLogisWeight(weight))) {
        throw new Error(t('enterValidNumber'));
      }
      const sender = await this.sender.load();
      const ordered: number[] = [];
      const refused: Failure[] = [];
      for (const bill of this.selected) {
        if (ordered.includes(bill.billid)) continue;
        const outcome = await this.order(bill, sender);
        if (Array.isArray(outcome)) ordered.push(...outcome);
        else refused.push({ billid: bill.billid, billNo: bill.billNo, ...outcome });
      }
      // Whose answer was lost may lie in the parcel of the next one.
      const failures = refused.filter(({ billid }) => !ordered.includes(billid));
      runInAction(() => {
        this.selected = this.selected.filter(({ billid }) => !ordered.includes(billid));
      });
      if (!ordered.length) {
        const { reason = t('noBillsToShip'), errorCode } = failures.at(-1) ?? {};
        throw Object.assign(new Error(reason), { errorCode });
      }
      if (failures.length) throw new PartialSubmitError(ordered, failures);
      return ordered;
    } finally {
      runInAction(() => {
        this.submitting = false;
      });
    }
  }

  /** Gives the bills that are in the parcel, or the reason why it wasn't ordered. */
  private async order(
    bill: ShippedBill,
    sender: Sender,
  ): Promise<number[] | Pick<Failure, 'reason' | 'errorCode'>> {
    const request = this.buildRequest(bill, sender);
    const others = this.selected.filter(({ billid }) => billid !== bill.billid);
    const along = others.filter(({ dwid }) => dwid === bill.dwid && !this.isDivided(dwid));
    try {
      const reply = await LogisticsApi.createOrder(bill.billid, {
        ...request,
        ...(along.length && { billIds: along.map(({ billid }) => billid).join() }),
      });
      if (isOrdered(reply)) {
        const inIt = others
          .map(({ billid }) => billid)
          .filter((id) => reply.data?.billIds?.includes(id));
        for (const id of inIt) this.inOthers.add(id);
        return [bill.billid, ...inIt];
      }
      PrintLog.log('[快递发货]下单失败', `billId=${bill.billid} code=${reply.code} ${reply.msg}`);
      return { reason: userErr(reply), errorCode: Number(reply.code) };
    } catch (error) {
      const empty = Object.entries(request).filter(
        ([, value]) => value === undefined || value === '',
      );
      PrintLog.log(
        '[快递发货]下单失败',
        `billId=${bill.billid} 错误=${(error as Error).message} 空字段=[${empty.map(([name]) => name).join()}] 寄件人=${this.sender.diag}`,
      );
      return { reason: userErr(error), errorCode: (error as Partial<KZError>).errorCode };
    }
  }

  // --- Waybills

  /** Of these bills those whose waybills are printed: there is one for each parcel. */
  waybillsOf(billIds: readonly number[]) {
    return billIds.filter((id) => !this.inOthers.has(id));
  }

  async printAll(billIds: readonly number[]) {
    const failedBillIds: number[] = [];
    const show = (done: number) =>
      runInAction(() => {
        this.printProgress = { total: billIds.length, done, failedBillIds: [...failedBillIds] };
      });
    show(0);
    for (const [index, id] of billIds.entries()) {
      try {
        await BillPrintSvc.printExpressInLoop({
          printType: 'express',
          id,
          extParams: { bizOrderType: 1 },
        });
      } catch (error) {
        this.printDiag = userErr(error, t('waybillPrintFailed'));
        PrintLog.log('[快递面单]连续打失败', `billId=${id} ${(error as Error).message}`);
        failedBillIds.push(id);
      }
      show(index + 1);
    }
  }

  async retryFailed() {
    const failed = this.printProgress?.failedBillIds ?? [];
    if (failed.length) await this.printAll([...failed]);
  }
}
