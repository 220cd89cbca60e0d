import { action, makeObservable, observable } from 'mobx';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { ChainDistBillDetailStore } from './ChainDistBillDetailStore';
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

  constructor(
    bill: DistributionBill,
    readonly isWrPreview = false,
  ) {
    super(bill);
    makeObservable(this, {
      wrIsPublic: observable,
      wrUseProviderBarCode: observable,
      updateWrIsPublic: action,
      updateWrUseProviderBarcodeState: action,
    });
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
    return {
      ...super.decidedLine(line),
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
