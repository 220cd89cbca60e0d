import type { Session } from '../core/people/session';
import { annotate, type Rec, records } from '../core/records/record';
import { skuRecords } from './styleDetail';
import { styleOf } from './styles';

/** Records of a style, each of which says which shops have it: nothing where all of them do. */
const KINDS = ['dres_style', 'dres_style_detail', 'dres_shop_sku'] as const;

export type GoodsKind = (typeof KINDS)[number];

export const isGoods = (kind: string) => KINDS.some((one) => one === kind);

const shopsIn = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);

/** Goods that weren't shared are unknown in the other shops. */
export function isKnownIn(record: Readonly<Partial<Rec>>, shopId: number) {
  const shops = shopsIn(record.inShops);
  return !shops.length || shops.includes(shopId);
}

/** The shops of a goods group; without groups, or without a choice, all that the unit has. */
export const shopsOfGroup = (group: unknown, session: Session) =>
  records('shop', { flag: 1 }, session).filter(
    ({ spuGroups }) =>
      !Number(group) || !shopsIn(spuGroups).length || shopsIn(spuGroups).includes(Number(group)),
  );

/** Makes a style known in further shops, whose devices then get all of it. */
export function shareStyle(style: Rec<'dres_style'>, shopIds: number[], session: Session) {
  if (shopIds.every((id) => isKnownIn(style, id))) return;
  const inShops = [...new Set([...shopsIn(style.inShops), ...shopIds])].join();
  annotate('dres_style', style.id, { inShops }, session);
  for (const kind of ['dres_style_detail', 'dres_shop_sku'] as const) {
    for (const { id } of skuRecords(kind, style.id)) annotate(kind, id, { inShops }, session);
  }
}

/** Goods that a customer brings back to another shop would be in none of its lists. */
export function shareGoodsOf(lines: { tenantSpuId: number | string }[], session: Session) {
  for (const id of new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)))) {
    const style = styleOf(id, session);
    if (style) shareStyle(style, [session.shopId], session);
  }
}
