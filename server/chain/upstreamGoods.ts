import { searchFor } from '../../src/core/texts/searchable';
import type { Fields, NamedSku, Paged } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { caption, withCaptions } from '../core/records/captions';
import { stockOf } from '../core/records/ledger';
import { pageOf, type Rec, records } from '../core/records/record';
import { barcodeCarriers } from '../goods/barcodeCarriers';
import { originsOf } from '../goods/originsOf';
import { allStyles, type Style, withChildren } from '../goods/styleFilter';
import { isKnownIn } from '../goods/styleShops';
import { styleOf } from '../goods/styles';
import { skuKey } from '../stock/openGoods';
import { skuCalledSame } from './chainPartners';
import { asUpstream, upstreamOfSupplier, upstreamsOf } from './upstreams';

// Whoever asks here sees the goods of another business: only what that offers, and nothing of its prices.

/** A colour and size by the upstream's own codes and names. */
export interface UpstreamSku {
  colorId: number;
  sizeId: number;
  colorName: string;
  sizeName: string;
}

/** The upstream that a form names by its supplier, and as whom its records are read. */
export function upstreamFor(suppId: unknown, session: Session) {
  const upstream = upstreamOfSupplier(suppId, session) ?? refuse('未与该上游建立关联');
  return { upstream, there: asUpstream(upstream, session) };
}

/** Goods outside the clothing trade have no sizes: theirs is 0. */
const codesIn = (ids: unknown) =>
  String(ids || 0)
    .split(',')
    .map(Number);

export const skusOf = ({ colorIds, sizeIds }: Style, there: Session): UpstreamSku[] =>
  codesIn(colorIds).flatMap((colorId) =>
    codesIn(sizeIds).map((sizeId) => ({
      colorId,
      sizeId,
      colorName: caption('colorId', colorId, there),
      sizeName: caption('sizeId', sizeId, there),
    })),
  );

const isOffered = (style: Style, there: Session) =>
  style.flag === 1 && !style.servFlag && isKnownIn(style, there.shopId);

/** A style that the upstream offers now. */
export function offeredStyle(id: unknown, there: Session) {
  const style = allStyles(there).get(Number(id));
  return style && isOffered(style, there) ? style : undefined;
}

/** What the upstream offers of the styles that the shop's goods are. */
export const offeredOrigins = (own: Style, there: Session) =>
  originsOf(own).flatMap((id) => offeredStyle(id, there) ?? []);

const shown = (style: Style, there: Session, skus = skusOf(style, there)) => {
  const { id, code, name, docId, unit } = style;
  return withCaptions([{ tenantSpuId: id, code, name, docId, unit, skus }], there)[0];
};

/** One upstream, or all wholesalers to whom the shop is linked. */
const askedUpstreams = ({ suppId }: Fields<'suppId'>, session: Session) =>
  suppId
    ? [upstreamFor(suppId, session)]
    : upstreamsOf(session, 'link').map((one) => upstreamFor(one.suppId, session));

/** The goods that an upstream offers, the newest first, and the classes in which they lie. */
export function listUpstreamGoods(
  form: Fields<'searchToken' | 'spuIds' | 'classId' | 'suppId'> & Paged,
  session: Session,
) {
  const { searchToken, spuIds, classId } = form;
  const isFound = searchFor(searchToken);
  const asked = askedUpstreams(form, session);
  const found = asked.flatMap(({ upstream, there }) => {
    const isOfClass = Number(classId) > 0 && new Set(withChildren([Number(classId)], there));
    return (spuIds ? codesIn(spuIds) : [...allStyles(there).keys()]).flatMap((id) => {
      const style = offeredStyle(id, there);
      if (!style || (isOfClass && !isOfClass.has(style.classId))) return [];
      return isFound(style.code, style.name, style.codepy) ? { style, upstream, there } : [];
    });
  });
  found.sort((a, b) => b.style.id - a.style.id);
  const rows = pageOf(found, form);
  return {
    rows: rows.map(({ style, upstream, there }) => ({
      ...shown(style, there),
      suppId: upstream.suppId,
      upstreamName: upstream.name,
    })),
    total: found.length,
    classes: asked.flatMap(({ there }) =>
      records('dres_style_class', { flag: 1, parentId: 0 }, there).map(({ id, name }) => ({
        id,
        name,
      })),
    ),
  };
}

type Detail = Rec<'dres_style_detail'>;

const labelledBy = (barcode: string, whose: Session): Detail | undefined =>
  records(
    'dres_style_detail',
    { tenantSpuId: barcodeCarriers([barcode], whose).get(barcode) ?? 0, barcode, flag: 1 },
    whose,
  )[0];

/** The shop's own label stands for what came from the upstream, whatever that has on his goods. */
function ownLabel(barcode: string, there: Session, session: Session) {
  const own = labelledBy(barcode, session);
  const style = own && styleOf(own.tenantSpuId, session);
  const [origin] = style ? offeredOrigins(style, there) : [];
  return origin && skuCalledSame(own as Detail & NamedSku, origin.id, there, session);
}

/** The style that a barcode stands for, with that colour and size before the others. */
export function findByBarcode({ suppId, barcode }: Fields<'suppId' | 'barcode'>, session: Session) {
  const { there } = upstreamFor(suppId, session);
  const code = String(barcode ?? '').trim();
  const sku = ownLabel(code, there, session) ?? labelledBy(code, there);
  const style = offeredStyle(sku?.tenantSpuId, there);
  const isScanned = ({ colorId, sizeId }: UpstreamSku) =>
    colorId === sku?.colorId && sizeId === sku.sizeId;
  const skus = style ? skusOf(style, there) : [];
  if (!style || !skus.some(isScanned)) return { rows: [] };
  const others = skus.filter((one) => !isScanned(one));
  return { rows: [shown(style, there, [...skus.filter(isScanned), ...others])] };
}

/** What the upstream has of each colour and size. What it owes others can't be had: that is 0. */
export function stockThere(styleIds: unknown[], there: Session) {
  return styleIds.flatMap((id) => {
    const style = offeredStyle(id, there);
    if (!style) return [];
    const own = stockOf(style.id).filter(({ shopId }) => shopId === there.shopId);
    const nums = new Map(own.map((sku) => [skuKey({ ...sku, tenantSpuId: style.id }), sku.num]));
    return skusOf(style, there).map((sku) => {
      const invKey = skuKey({ ...sku, tenantSpuId: style.id });
      return { tenantSpuId: style.id, invKey, stockNum: Math.max(0, nums.get(invKey) ?? 0) };
    });
  });
}
