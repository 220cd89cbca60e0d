import type { SkuBarcode } from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import { hurryWork, leaveWork, longWork, waitingWork } from '../core/background/longWork';
import { push } from '../core/background/push';
import type { Session } from '../core/people/session';
import { find } from '../core/records/record';
import { barcodeCarriers } from './barcodeCarriers';
import { skuRecords } from './styleDetail';
import { saveDetails } from './styleSkus';

/** A style whose colours and sizes have no records yet, with the barcodes that they are to get. */
export interface AwaitedSkus {
  id: number;
  spuBarcodes: SkuBarcode[];
}

const STYLES_AT_ONCE = 40;

const barcodesOf = (awaited: AwaitedSkus[]) =>
  awaited.flatMap(({ spuBarcodes }) => spuBarcodes.map(({ barcode }) => barcode));

const waitingSkus = (session: Session) =>
  waitingWork('newSkus', session).map(({ after }) => after as AwaitedSkus[]);

/** Somebody may have entered a colour, or used a barcode, since the styles were made. */
function makeSkus(awaited: AwaitedSkus[], session: Session) {
  const carriers = barcodeCarriers(barcodesOf(awaited), session);
  // They stand on labels already: none of them becomes the running number of other goods.
  const promised = new Set(waitingSkus(session).flatMap(barcodesOf));
  for (const { id, spuBarcodes } of awaited) {
    const style = find('dres_style', id, session);
    if (!style) continue;
    const skus = skuRecords('dres_style_detail', id).filter(({ flag }) => flag === 1);
    const known = new Set(skus.map((sku) => skuKey(sku)));
    const free = spuBarcodes.filter((sku) => !known.has(skuKey(sku)) && !carriers.has(sku.barcode));
    saveDetails(style, { spuBarcodes: free }, true, session, promised);
  }
}

longWork<AwaitedSkus[]>('newSkus', (awaited, session) => {
  makeSkus(awaited || [], session);
  const { unitId } = session;
  // The devices fetch all of them at once.
  if (waitingSkus(session).length > 1) return 0;
  queueMicrotask(() =>
    push({ type: 'KZMessageSyncTableData', body: { val: 'dres_style_detail' } }, { unitId }),
  );
  return 0;
});

/** Whoever opens, changes or labels some of the styles doesn't wait for their turn. */
export function makeSkusNow(styleIds: unknown[], session: Session) {
  const wanted = new Set(styleIds.map(Number));
  const isNeeded = (awaited: AwaitedSkus[]) => awaited.some(({ id }) => wanted.has(id));
  hurryWork('newSkus', isNeeded, session);
}

/** The goods are there at once; thousands of colours and sizes follow while the tills go on selling. */
export function makeSkusSoon(awaited: AwaitedSkus[], session: Session) {
  const parts = Array.from({ length: Math.ceil(awaited.length / STYLES_AT_ONCE) }, (_part, index) =>
    awaited.slice(index * STYLES_AT_ONCE, (index + 1) * STYLES_AT_ONCE),
  );
  if (parts.length) leaveWork('newSkus', parts, session);
}
