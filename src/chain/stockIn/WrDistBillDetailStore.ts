import { action, makeObservable, observable } from 'mobx';
import { plus, times } from '../../core/numbers/DecimalMath';
import { supplierTotal } from '../../purchase/supplierTotal';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { ChainDistBillDetailStore, sumsOf } from './ChainDistBillDetailStore';
import { type DistributionBill, type DistributionLine, keysOf } from './DistributionBill';
import { DistributionSvc } from './DistributionSvc';

const USE_THEIRS = SettingKeys.WR_STORAGE_USE_PROVIDER_BARCODE;

/** The same for a bill of the linked wholesaler, who also says how new goods are made. */
export class WrDistBillDetailStore extends ChainDistBillDetailStore {
  override readonly isWr: boolean = true;
  /** Goods made from the bill are shared with the unit's other shops. */
  wrIsPublic?: boolean = undefined;
  /** They take the wholesaler's barcodes. */
  wrUseProviderBarCode = Boolean(LocalRequireSettingSvc.shared().settings.get(USE_THEIRS));
  /** Of these lines another number of pieces has come than the bill says. */
  private readonly counts = observable.map<number, number>();

  constructor(
    bill: DistributionBill,
    readonly isWrPreview = false,
  ) {
    super(bill);
    makeObservable(this, {
      wrIsPublic: observable,
      wrUseProviderBarCode: observable,
      count: action,
      updateWrIsPublic: action,
      updateWrUseProviderBarcodeState: action,
    });
  }

  protected override get hasEntries() {
    return super.hasEntries || this.counts.size > 0;
  }

  /** The bill as it comes into stock. */
  override get main() {
    const { main } = this.chainDistBillModel;
    if (!main || !this.counts.size) return main;
    const { details } = this;
    const goodsMoney = plus(0, ...details.map(({ money = 0 }) => money));
    const totalMoney = main.totalMoney === undefined ? undefined : supplierTotal(goodsMoney, main);
    return { ...main, ...sumsOf(details), totalMoney };
  }

  /** What only the shop has on its purchase is changed there, and what goes back has gone. */
  mayCount(line: DistributionLine) {
    return line.chainSpuId > 0 && this.sentNum(line) > 0;
  }

  sentNum({ id }: DistributionLine) {
    return this.chainDistBillModel.details.find((line) => line.id === id)?.num ?? 0;
  }

  /** So many pieces of a line have come. */
  count(line: DistributionLine, num: number) {
    if (num === this.sentNum(line)) this.counts.delete(line.id);
    else this.counts.set(line.id, num);
    this.dealResultData();
  }

  get purBillId() {
    return this.bill.purBillId;
  }

  updateWrIsPublic(value: boolean) {
    this.wrIsPublic = value;
  }

  updateWrUseProviderBarcodeState(value: boolean) {
    this.wrUseProviderBarCode = value;
    LocalRequireSettingSvc.shared()
      .update(USE_THEIRS, value)
      .catch(() => undefined);
  }

  protected override decidedLine(line: DistributionLine): DistributionLine {
    const { wrIsPublic, wrUseProviderBarCode } = this;
    const num = this.counts.get(line.id) ?? line.num;
    return {
      ...super.decidedLine(line),
      num,
      // Who may not see what goods cost has none.
      ...('price' in line && { money: times(num, line.price) }),
      ...(wrIsPublic !== undefined && { isPublic: wrIsPublic ? 1 : 0 }),
      useUpBarcode: wrUseProviderBarCode ? 1 : 0,
    };
  }

  protected override getDistBillDetail() {
    const { isWrPreview, purBillId } = this;
    const jsonParam = { ...keysOf(this.bill), ...(isWrPreview && { purBillId }) };
    return DistributionSvc.detail({ jsonParam });
  }
}
