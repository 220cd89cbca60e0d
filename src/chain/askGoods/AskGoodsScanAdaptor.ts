/*
 * Looks a scanned barcode up at one upstream and passes the first colour and size of the first
 * match to `resultCb` as a line of one piece. A sound tells the user how it went, and errors are
 * shown here instead of reaching the caller.
 */
import type { AddedLine } from '../../bill/goodsPicker/kit/BillStoreContext';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { ScanAdaptor } from '../../components/scan/ScanAdaptor';
import { OperationSounds } from '../../devices/OperationSounds';
import { scannedGoods } from '../../devices/scannedGoods';
import { upstreamGoodsApi } from '../upstreamGoodsApi';

/** Finds scanned codes among the upstream's goods and hands on one piece for each. */
export class AskGoodsScanAdaptor extends ScanAdaptor<AddedLine> {
  constructor(private readonly suppId: number | string) {
    super('barcode');
  }

  /** The scan goes on, whatever came of the code. */
  override async parse(barcode: string) {
    try {
      const goods = await withLoading(async () => {
        const [found] = await upstreamGoodsApi.findByBarcode(this.suppId, barcode);
        const [sku] = found?.skus ?? [];
        if (!sku) return undefined;
        // Awaited before the success sound, so if adding the line fails, the user hears the
        // failure sound and sees the error.
        await this.resultCb?.({
          spuId: String(found.tenantSpuId),
          num: 1,
          colorId: String(sku.colorId),
          sizeId: String(sku.sizeId),
        });
        return { ...found, ...sku };
      });
      if (goods) {
        OperationSounds.playAddMatSuccessSound();
        scannedGoods.confirm(goods);
      } else OperationSounds.playAddMatFailureSound();
    } catch (error) {
      OperationSounds.playAddMatFailureSound();
      showError(error);
    }
    // Also reached after an unknown code or an error.
    return true;
  }
}
