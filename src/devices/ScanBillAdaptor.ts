import { ScanAdaptor } from '../components/scan/ScanAdaptor';
import type { GoodsItem } from '../db/GoodsItem';
import { OperationSounds } from './OperationSounds';
import { scannedGoods } from './scannedGoods';

const PAUSE_MS = 1000;

/** Reads the codes of goods with the camera and hands the goods to a bill editor. */
export class ScanBillAdaptor extends ScanAdaptor<GoodsItem> {
  constructor() {
    super('barcode');
  }

  override async parse(code: string) {
    const goodsItem = await scannedGoods.find(code);
    if (!goodsItem) {
      OperationSounds.playAddMatFailureSound();
      throw new Error(scannedGoods.notFound(code));
    }
    const goesOn = (await this.resultCb?.(goodsItem)) ?? false;
    scannedGoods.confirm(goodsItem);
    OperationSounds.playAddMatSuccessSound();
    // The same label still lies before the camera.
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    return goesOn;
  }
}
