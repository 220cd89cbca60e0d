import { ScanAdaptor } from '../components/scan/ScanAdaptor';
import type { GoodsItem } from '../db/GoodsItem';
import { findScannedGoods } from './findScannedGoods';
import { OperationSounds } from './OperationSounds';
import { inPlaceOf, openScannedBill } from './openScannedBill';
import { scannedGoods } from './scannedGoods';

/** Reads the codes of goods with the camera and hands the goods to a bill editor. */
export class ScanBillAdaptor extends ScanAdaptor<GoodsItem> {
  constructor() {
    super('barcode');
  }

  override async parse(code: string) {
    let goodsItem: GoodsItem | undefined;
    try {
      goodsItem = await findScannedGoods(code);
    } catch (error) {
      // Whoever declined something himself goes on scanning.
      if ((error as Error).message) throw error;
      return true;
    }
    if (!goodsItem) {
      if (await openScannedBill(code, inPlaceOf(this))) return false;
      OperationSounds.playAddMatFailureSound();
      throw new Error(scannedGoods.notFound(code));
    }
    const goesOn = (await this.resultCb?.(goodsItem)) ?? false;
    scannedGoods.confirm(goodsItem);
    OperationSounds.playAddMatSuccessSound();
    return goesOn;
  }
}
