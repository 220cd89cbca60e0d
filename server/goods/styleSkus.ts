import {
  type GoodsDetail,
  PRICE_FIELDS,
  type Prices,
  type SkuId,
} from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import type { Fields } from '../core/forms/form';
import { toPrice } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { rows } from '../core/records/db';
import { stockOf } from '../core/records/ledger';
import { insert, type Rec, roundMoney, update } from '../core/records/record';
import { barcodeTaken } from './barcodeCarriers';
import { derivedPrices } from './goodsPrices';
import { newBarcode } from './newBarcode';
import { skuRecords } from './styleDetail';
import type { Style, StyleFields } from './styleFilter';
import { checkChange, ruledPrices } from './styleForm';

/** The answer to a save that would take stocked colours or sizes away. */
const LOSES_STOCK = -1102;

const codes = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);

/** Every colour in every size. Goods without sizes have the size 0. */
export function skusOf({ colorIds, sizeIds }: Pick<Style, 'colorIds' | 'sizeIds'>): SkuId[] {
  const sizes = codes(sizeIds);
  return codes(colorIds).flatMap((colorId) =>
    (sizes.length ? sizes : [0]).map((sizeId) => ({ colorId, sizeId })),
  );
}

/** No shop has goods in so many, and making them would keep the tills waiting. */
const MOST_SKUS = 20_000;

export function checkSkus(styles: Fields<'colorIds' | 'sizeIds'>[]) {
  const counts = styles.map(
    ({ colorIds, sizeIds }) => codes(colorIds).length * Math.max(1, codes(sizeIds).length),
  );
  if (sum(counts) > MOST_SKUS) refuse('提交的内容过多，请分批操作');
}

const byKey = <Row extends SkuId>(list: readonly Row[] = []) =>
  new Map(list.map((row) => [skuKey(row), row]));

/** Whoever carries a barcode; a deleted style gives it back. */
export const carrierOf = (barcode: string, { unitId }: Session) =>
  rows<{ id: number }>(
    `SELECT style.id FROM rec detail INDEXED BY rec_by_barcode
     JOIN rec style ON style.id = json_extract(detail.data, '$.tenantSpuId')
     WHERE detail.kind = 'dres_style_detail' AND detail.flag = 1 AND detail.unitId = ?
     AND style.flag >= 0 AND json_extract(detail.data, '$.barcode') = ?`,
    unitId,
    barcode,
  )[0]?.id;

function refuseLoss(style: Rec<'dres_style'>, removed: SkuId[], session: Session) {
  const gone = byKey(removed);
  const left = new Map<string, SkuId & { num: number }>();
  for (const sku of stockOf(style.id)) {
    const key = skuKey(sku);
    const known = left.get(key)?.num ?? 0;
    if (sku.num && gone.has(key)) left.set(key, { ...sku, num: roundMoney(known + sku.num) });
  }
  if (!left.size) return;
  const names = [...left.values()].map(({ colorId, sizeId, num }) => {
    const sku = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
    return `${sku.filter(Boolean).join('/')} ×${num}`;
  });
  const shown = names.slice(0, 5).join('，') + (names.length > 5 ? '…' : '');
  refuse(`要删除的颜色尺码还有库存（${shown}）`, -1, { subCode: LOSES_STOCK });
}

const changes = <Sku extends object>(old: Partial<Sku> | undefined, fields: Sku) =>
  (Object.keys(fields) as (keyof Sku)[]).some((name) => (old?.[name] ?? '') !== fields[name]);

/** What the editor says of the colours and sizes of a style. */
type SkuForm = Pick<GoodsDetail, 'spuBarcodes' | 'skuInvWarnings'> & {
  confirmDeleteHasStockSpec?: boolean;
};

/** One record for each colour and size, with its barcode and the numbers that the shop warns of. */
export function saveDetails(
  style: Rec<'dres_style'>,
  form: SkuForm,
  isNew: boolean,
  session: Session,
  promised?: ReadonlySet<string>,
) {
  const known = byKey(skuRecords('dres_style_detail', style.id));
  const wanted = skusOf(style);
  const isWanted = byKey(wanted);
  const removed = [...known.values()].filter((sku) => sku.flag === 1 && !isWanted.has(skuKey(sku)));
  if (!form.confirmDeleteHasStockSpec) refuseLoss(style, removed, session);
  for (const { id } of removed) update('dres_style_detail', id, { flag: 0 }, session);

  const barcodes = byKey(form.spuBarcodes);
  const warnings = byKey(form.skuInvWarnings);
  const used = new Set<string>();
  const isTaken = (barcode: string) =>
    used.has(barcode) || promised?.has(barcode) || carrierOf(barcode, session) > 0;
  const ownBarcode = (former: string | undefined, sku: SkuId) =>
    former && !isTaken(former) ? former : newBarcode(style, sku, isTaken, session);
  for (const sku of wanted) {
    const old = known.get(skuKey(sku));
    const given = barcodes.get(skuKey(sku))?.barcode;
    const typed = given === undefined ? undefined : String(given).trim();
    // Only what is there can be taken away: new ones get a code, and those that come back have theirs.
    const barcode =
      typed || (old?.flag === 1 ? (typed ?? old.barcode) : ownBarcode(old?.barcode, sku));
    if (old && barcode === typed && barcode !== old.barcode)
      checkChange('bacodeGroup', isNew, session);
    if (barcode && used.has(barcode)) refuse(`条码${barcode}重复`);
    used.add(barcode);
    const warning = warnings.get(skuKey(sku));
    const fields = {
      barcode,
      flag: 1,
      inShops: style.inShops ?? '',
      ...(form.skuInvWarnings && {
        invWarningLower: amount(warning?.invWarningLower),
        invWarningUpper: amount(warning?.invWarningUpper),
      }),
    };
    if (!changes(old, fields)) continue;
    if (barcode && (barcode !== old?.barcode || old?.flag !== 1)) {
      const carrier = carrierOf(barcode, session);
      if (carrier && carrier !== style.id) refuse(barcodeTaken(barcode, carrier, session));
    }
    if (old) update('dres_style_detail', old.id, fields, session);
    else insert('dres_style_detail', { tenantSpuId: style.id, ...sku, ...fields }, session);
  }
}

/** What colours and sizes cost that the style had before: they come back with their prices. */
const formerPrices = (tenantSpuId: number) =>
  byKey(
    rows<{ data: string }>(
      `SELECT data FROM rec WHERE kind = 'dres_shop_sku'
       AND json_extract(data, '$.tenantSpuId') = ? AND flag = -1 ORDER BY id`,
      tenantSpuId,
    ).map(({ data }) => JSON.parse(data) as Rec<'dres_shop_sku'> & SkuId),
  );

const changedPrices = (typed: Prices, before: Prices): Prices =>
  Object.fromEntries(
    PRICE_FIELDS.filter(
      (field) => field in typed && Number(typed[field]) !== Number(before[field]),
    ).map((field) => [field, typed[field]]),
  );

/** The prices of each colour and size. The lowest ones stand for the style in lists. */
export function saveSkuPrices(
  style: Rec<'dres_style'>,
  form: Pick<GoodsDetail, 'skuPrices'>,
  isNew: boolean,
  session: Session,
  changed: StyleFields = {},
) {
  const known = byKey(skuRecords('dres_shop_sku', style.id));
  const wanted = style.priceBySku ? skusOf(style) : [];
  const isWanted = byKey(wanted);
  if (!style.priceBySku) {
    // Without prices of their own all of them cost the same from now on.
    const change = PRICE_FIELDS.filter((field) =>
      [...known.values()].some((sku) => (Number(sku[field]) || 0) !== (Number(style[field]) || 0)),
    );
    for (const field of change) checkChange(field, isNew, session);
  }
  for (const [key, { id }] of known) {
    if (!isWanted.has(key)) update('dres_shop_sku', id, { flag: -1 }, session);
  }
  const given = byKey(form.skuPrices);
  const { suppId, brandId, classId, tagPrice } = style;
  const former = known.size ? formerPrices(style.id) : known;
  const lowest: Prices = {};
  // Each has its own prices, but one supplier, brand and class with the others.
  const { purPrice: _cost, stdprice1: _retail, ...common } = changed;
  for (const sku of wanted) {
    const old = known.get(skuKey(sku));
    const prices: Prices = {};
    const before = old ?? former.get(skuKey(sku));
    const typed: Prices = Object.fromEntries(
      Object.entries(given.get(skuKey(sku)) ?? {}).filter(
        ([, price]) => before || String(price) !== '',
      ),
    );
    // Of new ones the prices that nobody entered follow from those that somebody did.
    const source = { suppId, brandId, classId, tagPrice, ...typed };
    const derived = before
      ? ruledPrices(
          { ...common, ...changedPrices(typed, before) },
          { ...style, ...before },
          session,
        )
      : derivedPrices(source, session);
    for (const field of PRICE_FIELDS) {
      const usual = Number({ ...(before ?? style), ...derived }[field]) || 0;
      const price = field in typed ? toPrice(amount(typed[field] || 0), session) : usual;
      if (price < 0) refuse('价格不能小于0');
      if (price !== usual) checkChange(field, isNew, session);
      prices[field] = price;
      lowest[field] = Math.min(lowest[field] ?? price, price);
    }
    const { discount = 1, inShops = '' } = style;
    const fields = { ...prices, discount, inShops };
    if (old) {
      if (changes(old, fields)) update('dres_shop_sku', old.id, fields, session);
    } else insert('dres_shop_sku', { tenantSpuId: style.id, ...sku, ...fields }, session);
  }
  const isLowest = PRICE_FIELDS.every(
    (field) => !(field in lowest) || style[field] === lowest[field],
  );
  return isLowest ? style : update('dres_style', style.id, lowest, session);
}
