import { ScanAdaptor } from '../components/scan/ScanAdaptor';
import type { GoodsItem } from '../db/GoodsItem';
import { findScannedGoods } from './findScannedGoods';
import { OperationSounds } from './OperationSounds';
import { scannedGoods } from './scannedGoods';

/** Reads the codes of goods with the camera and hands the goods to a bill editor. */
export class ScanBillAdaptor extends ScanAdaptor<GoodsItem> {
  constructor() {
    super('barcode');
  }

  override async parse(code: string) {
    const goodsItem = await findScannedGoods(code);
    if (!goodsItem) {
      OperationSounds.playAddMatFailureSound();
      throw new Error(scannedGoods.notFound(code));
    }
    const goesOn = (await this.resultCb?.(goodsItem)) ?? false;
    scannedGoods.confirm(goodsItem);
    OperationSounds.playAddMatSuccessSound();
    return goesOn;
  }
}
