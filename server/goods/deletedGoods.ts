import type { SaleFormLine } from '../../src/bill/saleForm';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { askFirst } from '../core/records/consent';
import { stockOf } from '../core/records/ledger';
import { type Rec, update } from '../core/records/record';
import { barcodeTaken } from './barcodeCarriers';
import { skuRecords } from './styleDetail';
import { allStyles, type Style, type StyleFields } from './styleFilter';
import { carrierOf, saveDetails, saveSkuPrices } from './styleSkus';
import { styleOf } from './styles';

export const isDeleted = (style: StyleFields | undefined): style is Rec<'dres_style'> =>
  Number(style?.flag) < 0;

const isCodeTaken = ({ code }: Pick<Style, 'code'>, session: Session) =>
  allStyles(session)
    .withCode(code)
    .some(({ flag }) => flag >= 0);

/** The colours and sizes of a deleted style whose barcodes others have got since. */
const skusWithoutBarcode = (tenantSpuId: number, session: Session) =>
  skuRecords('dres_style_detail', tenantSpuId).flatMap(({ id, flag, barcode }) => {
    const carrier = flag === 1 && barcode && carrierOf(barcode, session);
    return carrier ? [{ id, barcode, carrier }] : [];
  });

/** Another style may have got the code or a barcode of a deleted one since. */
export function reasonsToStayDeleted(session: Session) {
  return (style: Pick<Style, 'id' | 'flag' | 'code'>) => {
    if (!isDeleted(style)) return undefined;
    if (isCodeTaken(style, session)) return `款号${style.code}已被其他货品使用`;
    const [sku] = skusWithoutBarcode(style.id, session);
    return sku && barcodeTaken(sku.barcode, sku.carrier, session);
  };
}

const deletedAmong = (ids: Iterable<unknown>, session: Session) =>
  [...new Set(ids)].map((id) => styleOf(id, session)).filter(isDeleted);

/** Whoever goes on with goods that somebody has deleted meanwhile decides whether they return. */
export function askToBringBack(ids: Iterable<unknown>, form: Fields<'consent'>, session: Session) {
  const deleted = deletedAmong(ids, session);
  if (!deleted.length) return;
  const reasonAgainst = reasonsToStayDeleted(session);
  const nameOf = ({ name, code }: Style) => `货品${name}(${code})已被删除`;
  for (const style of deleted) {
    const cause = reasonAgainst(style);
    if (cause) refuse(`${nameOf(style)}，且${cause}，请新建货品`);
  }
  askFirst(
    deleted.map((style) => `${nameOf(style)}，保存后将恢复使用`),
    form,
  );
}

type Sku = Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;

const codesOf = (codes: unknown) =>
  String(codes ?? '')
    .split(',')
    .filter(Boolean);

/** Nothing where the goods have it. */
function lacking(codes: unknown, code: unknown) {
  const known = codesOf(codes);
  return code && !known.includes(String(code)) ? [...known, code].join() : undefined;
}

/** Goods with all their colours and sizes, at the prices that these had. */
function restore(id: number, fields: Partial<Rec<'dres_style'>>, session: Session) {
  const style = update('dres_style', id, fields, session);
  saveDetails(style, { confirmDeleteHasStockSpec: true }, false, session);
  if (style.priceBySku) saveSkuPrices(style, {}, false, session);
}

/** Colours and sizes that were taken off goods while these were on order: no picker would find the pieces. */
function bringBackSkus(skus: Sku[], session: Session) {
  for (const { tenantSpuId, colorId, sizeId } of skus) {
    const style = styleOf(tenantSpuId, session);
    if (!style || isDeleted(style)) continue;
    const colorIds = lacking(style.colorIds, colorId);
    const sizeIds = lacking(style.sizeIds, sizeId);
    if (!colorIds && !sizeIds) continue;
    const isThere = stockOf(style.id).some(
      (stock) => stock.num && stock.colorId === Number(colorId) && stock.sizeId === Number(sizeId),
    );
    if (!isThere) continue;
    restore(style.id, { ...(colorIds && { colorIds }), ...(sizeIds && { sizeIds }) }, session);
  }
}

/** Deleted goods of which there are pieces again, or too few, would be in no list. */
export function bringBack(skus: Sku[], session: Session) {
  const ids = skus.map(({ tenantSpuId }) => Number(tenantSpuId));
  const deleted = deletedAmong(ids, session).filter(({ id }) => stockOf(id).some(({ num }) => num));
  for (const style of deleted) {
    if (isCodeTaken(style, session)) continue;
    // Whatever comes back without its barcode gets a new one.
    for (const { id } of skusWithoutBarcode(style.id, session)) {
      update('dres_style_detail', id, { flag: 0 }, session);
    }
    restore(style.id, { flag: 1 }, session);
  }
  bringBackSkus(skus, session);
}
