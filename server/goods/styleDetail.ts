import {
  type GoodsDetail,
  PRICE_FIELDS,
  type SkuId,
  type SkuPrices,
} from '../../src/goods/editor/GoodsDetail';
import { CHOSEN, COMMON, MATERIALS, TYPED } from '../../src/goods/editor/goodsProperties';
import { generalOfRow, sightOfPrice } from '../../src/goods/editor/goodsRights';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { caption, seenCaption, withCaptions } from '../core/records/captions';
import { rows } from '../core/records/db';
import { stockOf } from '../core/records/ledger';
import type { Rec } from '../core/records/record';
import type { FieldOf } from '../core/records/recordFields';
import { chainGoods } from './chainGoods';
import type { Style } from './styleFilter';

/** What belongs to each colour and size of a style; removed ones have flag 0. */
export const skuRecords = <K extends 'dres_style_detail' | 'dres_shop_sku'>(
  kind: K,
  tenantSpuId: number,
) =>
  rows<{ data: string }>(
    `SELECT data FROM rec WHERE kind = ? AND json_extract(data, '$.tenantSpuId') = ?
     AND flag >= 0 ORDER BY id`,
    kind,
    tenantSpuId,
  ).map(({ data }) => JSON.parse(data) as Rec<K> & SkuId);

/** Whether the person sees what a row of the editor holds. */
export function maySeeRow(row: string, session: Session) {
  const general = generalOfRow[row];
  const feature = sightOfPrice[row];
  return (!general || maySee(general, session)) && (!feature || may(feature, session));
}

/** The server's field behind a row of the editor. */
export const fieldOf = (row: string) =>
  (row === 'orgSuppId' ? 'suppId' : row) as FieldOf<'dres_style'>;
/** The row of the editor for a field of the server. */
export const rowOf = (field: string) => (field === 'suppId' ? 'orgSuppId' : field);

const MEDIA = ['docId', 'videoId', 'videoUrl', 'coverUrl'];

function pick(style: Style, names: string[], session: Session) {
  const seen = names.filter((name) => maySeeRow(name, session) && fieldOf(name) in style);
  return Object.fromEntries(seen.map((name) => [name, style[fieldOf(name)]]));
}

const captionsOf = (style: Style, names: string[], session: Session) =>
  Object.fromEntries(
    names.map((name) => [name, seenCaption(fieldOf(name), style[fieldOf(name)], session)]),
  );

function priceRange(skuPrices: SkuPrices[]) {
  const ranges = PRICE_FIELDS.flatMap((field) => {
    const prices = skuPrices.flatMap((sku) => sku[field] ?? []);
    if (!prices.length) return [];
    return [[field, { minPrice: Math.min(...prices), maxPrice: Math.max(...prices) }]];
  });
  return Object.fromEntries(ranges);
}

/** Everything about a style that the person may see, with the stock of one shop. */
export function styleDetail(
  style: Rec<'dres_style'>,
  shopId: number,
  session: Session,
): GoodsDetail {
  const { id, colorIds, sizeIds, servFlag, servClass } = style;
  const details = skuRecords('dres_style_detail', id).filter(({ flag }) => flag === 1);
  const seenPrices = PRICE_FIELDS.filter((field) => maySeeRow(field, session));
  const skuPrices = style.priceBySku
    ? skuRecords('dres_shop_sku', id).map(
        (sku) =>
          Object.fromEntries(
            (['colorId', 'sizeId', ...seenPrices] as const).map((name) => [name, sku[name]]),
          ) as unknown as SkuPrices,
      )
    : [];
  const [media] = withCaptions([pick(style, MEDIA, session)], session);
  const spuProps: Required<GoodsDetail>['spuProps'] = style.spuProps ?? [];
  const named = ['colorIds', 'sizeIds', 'servClass'];
  const materials = Object.fromEntries(
    Object.entries(MATERIALS).map(([key, typeId]) => {
      const codes = spuProps.filter(({ propTypeId }) => Number(propTypeId) === typeId);
      return [key, caption(key, codes.map(({ propId }) => propId).join(), session)];
    }),
  );
  return {
    tenantSpuId: id,
    ver: style.ver,
    spuCommonDto: {
      ...pick(style, COMMON, session),
      id,
      code: style.code,
      name: style.name,
      flag: style.flag,
      colorIds,
      sizeIds,
      servFlag,
      servClass,
      vxCaption: captionsOf(style, named, session),
    },
    spuExtraDto: {
      ...pick(style, [...TYPED, ...CHOSEN], session),
      ...media,
      vxCaption: { ...captionsOf(style, CHOSEN, session), ...materials },
    },
    spuProps,
    spuBarcodes: details.map(({ colorId, sizeId, barcode }) => ({ colorId, sizeId, barcode })),
    spuStockNum: withCaptions(
      stockOf(id)
        .filter((sku) => sku.shopId === shopId)
        .map(({ colorId, sizeId, num }) => ({ invId: shopId, colorId, sizeId, stockNum: num })),
      session,
    ),
    skuPrices,
    skuInvWarnings: details.flatMap(({ colorId, sizeId, invWarningLower, invWarningUpper }) =>
      invWarningLower || invWarningUpper
        ? { colorId, sizeId, invWarningLower, invWarningUpper }
        : [],
    ),
    priceRange: priceRange(skuPrices),
    purprices: maySeeRow('purPrice', session) ? [{ purPrice: style.purPrice }] : [],
    isChain: chainGoods(session)(style),
  };
}
