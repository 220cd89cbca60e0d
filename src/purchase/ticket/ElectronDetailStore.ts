import { makeAutoObservable } from 'mobx';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { purchaseMoneyText as money } from '../purchasePrices';
import { type Receipt, type ReceiptLine, TicketApiSvc, type TraceInfo } from './TicketApiSvc';

/** Which receipt it is, as lists and codes on papers name it. */
export interface ReceiptParams {
  sn?: string;
  epid?: number | string;
  billId?: number | string;
  src?: string;
  /** "1" a sale, "2" an order, "3" goods that were ordered. */
  type?: string;
  from?: string;
  showTraceInfo?: boolean;
}

interface Figure {
  title: string;
  value: string;
}

/** One style with a row for each colour and a column for each size. */
function goodsOf(lines: ReceiptLine[]) {
  const [{ tenantSpuId, dresName, dresCode, vxCaption, vxDocCaptions }] = lines;
  // Bills list sizes as they were picked, tables from the smallest on.
  const names = (field: 'colorId' | 'sizeId') =>
    new Map(
      lines
        .map((line) => [line[field], line.vxCaption?.[field] ?? ''] as const)
        .sort(([one], [other]) => one - other),
    );
  const sizes = names('sizeId');
  const num = (colorId: number, sizeId: number) =>
    plus(
      0,
      ...lines
        .filter((line) => line.colorId === colorId && line.sizeId === sizeId)
        .map((line) => line.num),
    );
  return {
    id: String(tenantSpuId),
    name: dresName,
    code: dresCode,
    unit: vxCaption?.unit ?? '',
    imgUrl: getUrlFromAllByHeight.getCoverFormDocVxCaption(vxDocCaptions?.docId),
    urls: getUrlFromAllByHeight.getOrgFormDocVxCaption(vxDocCaptions?.docId),
    num: plus(0, ...lines.map((line) => line.num)),
    sizes: [...sizes.values()],
    tableData: Array.from(names('colorId'), ([colorId, name]) => [
      name,
      ...Array.from(sizes.keys(), (sizeId) => String(num(colorId, sizeId) || '')),
    ]),
  };
}

/** A supplier's bill as its buyer reads it, and the way of its parcel. */
export class ElectronDetailStore {
  receipt?: Receipt = undefined;
  traceInfo: TraceInfo = {};
  /** With it the carrier told where the parcel is. */
  private receiverPhone = '';
  private readonly loads = new NewestRequest();

  constructor(readonly params: ReceiptParams) {
    makeAutoObservable<ElectronDetailStore, 'loads'>(this, { params: false, loads: false });
  }

  get main(): Partial<Receipt['main']> {
    return this.receipt?.main ?? {};
  }

  get hasTrace() {
    return Object.keys(this.traceInfo).length > 0;
  }

  /** Some carriers tell the way of a parcel only to who knows the receiver's number. */
  get showTraceDetailBtn() {
    return Boolean(this.receipt) && !this.hasTrace;
  }

  get goodsList() {
    const styles = new Map<number, ReceiptLine[]>();
    for (const line of this.receipt?.details ?? []) {
      styles.set(line.tenantSpuId, [...(styles.get(line.tenantSpuId) ?? []), line]);
    }
    return Array.from(styles.values(), goodsOf);
  }

  get verifiedTexts(): string[][] {
    return (this.receipt?.settled ?? []).map(({ billNo, proDate, totalMoney, totalNum }) => [
      billNo,
      DateUtl.dateText(proDate),
      t('saleReceipt'),
      money(totalMoney),
      String(totalNum),
    ]);
  }

  get sellList(): Figure[] {
    const { salesNum = 0, salesMoney, backNum = 0, backMoney } = this.main;
    return [
      { title: t('soldPieces'), value: String(salesNum) },
      { title: t('soldAmount'), value: money(salesMoney) },
      { title: t('sentBackNum'), value: String(backNum) },
      { title: t('sentBackAmount'), value: money(backMoney) },
    ];
  }

  get payList(): Figure[] {
    const { totalMoney, payMoney } = this.main;
    const paid = new Map<string, number>();
    for (const { name, money: part } of this.receipt?.payways ?? []) {
      paid.set(name, plus(paid.get(name) ?? 0, part));
    }
    return [
      { title: t('shouldPaying'), value: money(totalMoney) },
      ...Array.from(paid, ([title, part]) => ({ title, value: moneyText(part) })),
      { title: t('actualPayingMoney'), value: money(payMoney) },
    ];
  }

  get accountDetail(): Figure[] {
    const { balance } = this.receipt ?? {};
    if (!balance) return [];
    return [
      { title: t('balanceBefore'), value: moneyText(balance.before) },
      { title: t('balanceOfBill'), value: moneyText(balance.own) },
      { title: t('balanceAfter'), value: moneyText(balance.now) },
    ];
  }

  /** Loads the receipt anew; with a phone number its parcel is looked for under that. */
  electronDetails(phone?: string) {
    const { sn, epid, billId, type, src, showTraceInfo } = this.params;
    const asked = { sn, epid, billId, type, src };
    const receiverPhone = phone ?? this.receiverPhone;
    const trace = showTraceInfo
      ? TicketApiSvc.fetchTraceInfo({ ...asked, receiverPhone })
      : undefined;
    const read = Promise.all([
      TicketApiSvc.fetchElectronDetail(asked),
      // The goods are shown without their parcel too, but who looks for it is told why it isn't found.
      phone ? trace : trace?.catch(() => undefined),
    ]);
    return this.loads.apply(read, ([{ data }, found]) => {
      this.receipt = data;
      if (found) this.traceInfo = found.data ?? {};
      if (this.hasTrace) this.receiverPhone = receiverPhone;
    });
  }

  close() {
    this.loads.drop();
  }
}
