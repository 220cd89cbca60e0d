import type { Session } from '../core/people/session';
import { stockIn, total } from '../core/records/ledger';
import { annotate, records } from '../core/records/record';

/** Of some goods there is less than there should be, of some more, and of some enough. */
const BOUNDS = [
  (stock: number) => [stock + 12, stock + 60],
  (stock: number) => [5, Math.max(10, stock - 20)],
  (stock: number) => [1, stock + 40],
];

const boundsFor = (place: number, stock: number) =>
  BOUNDS[place % BOUNDS.length](Math.max(0, stock));

/** The numbers between which the stock of some goods should stay: by style, or by colour and size. */
export function seedStockWarnings(byStyle: Session, bySku: Session) {
  const stock = stockIn([byStyle.shopId]);
  const styles = records('dres_style', { flag: 1, servFlag: 0 }, byStyle).slice(4, 22);
  for (const [place, { id }] of styles.entries()) {
    const [invWarnMin, invWarnMax] = boundsFor(place, stock.get(id) ?? 0);
    annotate('dres_style', id, { invWarnMin, invWarnMax }, byStyle);
  }
  const skus = records('dres_style_detail', { flag: 1 }, bySku).slice(0, 24);
  for (const [place, { id, tenantSpuId, colorId, sizeId }] of skus.entries()) {
    const own = total('stock', bySku.shopId, tenantSpuId, colorId, sizeId);
    const [invWarningLower, invWarningUpper] = boundsFor(place, own);
    annotate('dres_style_detail', id, { invWarningLower, invWarningUpper }, bySku);
  }
}
