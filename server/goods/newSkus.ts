import type { SkuBarcode } from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import { leaveWork, longWork } from '../core/longWork';
import { push } from '../core/push';
import { find } from '../core/record';
import type { Session } from '../core/session';
import { barcodeCarriers } from './barcodeCarriers';
import { skuRecords } from './styleDetail';
import { saveDetails } from './styleSkus';

/** A style whose colours and sizes have no records yet, with the barcodes that they are to get. */
export interface AwaitedSkus {
  id: number;
  spuBarcodes: SkuBarcode[];
}

const STYLES_AT_ONCE = 40;

/** Somebody may have entered a colour, or used a barcode, since the styles were made. */
function makeSkus(awaited: AwaitedSkus[], session: Session) {
  const barcodes = awaited.flatMap((style) => style.spuBarcodes.map(({ barcode }) => barcode));
  const carriers = barcodeCarriers(barcodes, session);
  for (const { id, spuBarcodes } of awaited) {
    const style = find('dres_style', id, session);
    if (!style) continue;
    const known = new Set(skuRecords('dres_style_detail', id).map((sku) => skuKey(sku as never)));
    const free = spuBarcodes.filter((sku) => !known.has(skuKey(sku)) && !carriers.has(sku.barcode));
    saveDetails(style, { spuBarcodes: free } as never, true, session);
  }
}

longWork<AwaitedSkus[]>('newSkus', (awaited, session) => {
  makeSkus(awaited || [], session);
  const { unitId } = session;
  queueMicrotask(() =>
    push({ type: 'KZMessageSyncTableData', body: { val: 'dres_style_detail' } }, { unitId }),
  );
  return 0;
});

/** The goods are there at once; thousands of colours and sizes follow while the tills go on selling. */
export function makeSkusSoon(awaited: AwaitedSkus[], session: Session) {
  const parts = Array.from({ length: Math.ceil(awaited.length / STYLES_AT_ONCE) }, (_part, index) =>
    awaited.slice(index * STYLES_AT_ONCE, (index + 1) * STYLES_AT_ONCE),
  );
  if (parts.length) leaveWork('newSkus', parts, session);
}
