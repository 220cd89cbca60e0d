import type { SaleFormLine } from '../../src/bill/saleForm';
import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { askFirst } from '../core/records/consent';
import { stockOf } from '../core/records/ledger';
import { find, insert, type Rec, update } from '../core/records/record';
import { correctedSku } from './correctedSku';
import { stockKeeper } from './stockKeeper';
import { skuRecords } from './styleDetail';
import { allStyles, type Style, type StyleFields } from './styleFilter';
import type { StyleForm } from './styleForm';
import { carrierOf, saveDetails, saveSkuPrices } from './styleSkus';
import { styleOf } from './styles';

export const isDeleted = ({ flag }: StyleFields) => Number(flag) < 0;

/** The goods that have a code now. */
const holderOf = (code: string, session: Session) =>
  allStyles(session)
    .withCode(code)
    .find(({ flag }) => flag >= 0);

/** The code with which deleted goods come back: others may have got theirs since. */
function freeCode({ code }: Pick<Style, 'code'>, session: Session) {
  let free = code;
  for (let again = 2; holderOf(free, session); again += 1) free = `${code}-${again}`;
  return free;
}

/** Two suppliers may number their goods alike: then new ones get another code, if their owner agrees. */
export function withCodeOfItsOwn(form: StyleForm, session: Session): StyleForm {
  const { spuCommonDto: common } = form;
  const holder = common?.code && holderOf(common.code, session);
  if (!holder) return form;
  const code = freeCode({ code: common.code as string }, session);
  askFirst([`款号${holder.code}已存在（${holder.name}），新货品的款号将改为${code}。`], form);
  return { ...form, spuCommonDto: { ...common, code } };
}

/** The colours and sizes of a deleted style whose barcodes others have got since. */
const skusWithoutBarcode = (tenantSpuId: number, session: Session) =>
  skuRecords('dres_style_detail', tenantSpuId).filter(
    ({ flag, barcode }) => flag === 1 && barcode && carrierOf(barcode, session),
  );

/** What was stopped by itself is in use again by itself. */
const isStopped = ({ flag, ver, stoppedInVer }: Rec<'dres_style'>) =>
  flag === 0 && stoppedInVer !== ver;

/**
 * Whoever goes on with goods that somebody has deleted or stopped meanwhile decides whether they return.
 * Deleted ones do so with the save.
 */
export function askToBringBack(
  ids: Iterable<unknown>,
  form: Fields<'consent'>,
  session: Session,
  warnings: string[] = [],
) {
  const gone = [...new Set(ids)]
    .flatMap((id) => find('dres_style', id, session) ?? [])
    .filter((style) => isDeleted(style) || isStopped(style));
  const asked = gone.map((style) => {
    const { name, code } = style;
    if (!isDeleted(style)) return `货品${name}(${code})已停用，保存后将恢复使用`;
    const free = freeCode(style, session);
    const renamed = free === code ? '' : `，款号改为${free}`;
    return `货品${name}(${code})已被删除，保存后将恢复使用${renamed}`;
  });
  askFirst([...warnings, ...asked], form);
  for (const style of gone) {
    if (!isDeleted(style)) update('dres_style', style.id, { flag: 1 }, session);
  }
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

/** Pieces that an older bill moves under a colour or size that was corrected since are those of the right one. */
function moveToCorrected(style: Style, session: Session) {
  const pieces = stockOf(style.id).flatMap((sku) => {
    const correct = sku.num && correctedSku(sku, style);
    return correct ? { ...sku, tenantSpuId: style.id, correct } : [];
  });
  if (pieces.length) stockKeeper.rename(pieces, session);
}

/** Colours and sizes that were taken off goods while these were on order: no picker would find the pieces. */
function bringBackSkus(skus: Sku[], session: Session) {
  for (const { tenantSpuId, colorId, sizeId } of skus) {
    const style = styleOf(tenantSpuId, session);
    if (!style || isDeleted(style)) continue;
    if (style.corrections) moveToCorrected(style, session);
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

/**
 * Deleted goods are in use again. What others have got of them since, the code or a barcode, they get anew,
 * and whoever brings them back hears of it.
 */
export function restoreDeleted({ id, name, code }: Style, session: Session) {
  const taken = skusWithoutBarcode(id, session);
  const free = freeCode({ code }, session);
  for (const sku of taken) update('dres_style_detail', sku.id, { flag: 0 }, session);
  restore(id, { flag: 1, code: free }, session);
  if (session.userId && (taken.length || free !== code)) {
    const message = {
      title: '恢复使用的货品有新编码',
      content: `${name}（${code}）的款号或条码已被其他货品使用，现在款号为${free}，请重新打印标签`,
      tagOne: 'goodsRestored',
      body: { goods: [{ id, name }] },
    };
    insert('message', { ...message, readFlag: 0, userId: session.userId }, session);
  }
  return { code: free, taken: new Set(taken.map(({ barcode }) => barcode)) };
}

/** Deleted goods of which there are pieces again, or too few, would be in no list. */
export function bringBack(skus: Sku[], session: Session) {
  for (const id of new Set(skus.map(({ tenantSpuId }) => Number(tenantSpuId)))) {
    const style = styleOf(id, session);
    if (style && isDeleted(style) && stockOf(id).some(({ num }) => num))
      restoreDeleted(style, session);
  }
  bringBackSkus(skus, session);
}
