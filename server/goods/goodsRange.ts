import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { shopAskedFor } from './methods/goodsList';
import { allStyles, type GoodsQuery, type Style, stockNums, stylesFor } from './styleFilter';

/** Goods as somebody chose them in a list: some of its rows, or everything that it finds. */
export interface GoodsChoice {
  /** The chosen ones, separated by commas. */
  tenantSpuIds?: string;
  /** Without chosen ones: the conditions of the list. `idNotIn` leaves goods out. */
  spuQryParam?: GoodsQuery;
  /** Goods that were taken out again. */
  excludeIds?: string;
}

const idsIn = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter(Boolean);

/**
 * The goods of a choice: the very ones that the list shows, so that nothing else is changed or
 * offered. Another stock than that of the shop is passed as `stock`.
 */
export function goodsOfChoice(
  { tenantSpuIds, spuQryParam, excludeIds }: GoodsChoice,
  session: Session,
  stock?: () => Map<number, number>,
): Style[] {
  const ids = idsIn(tenantSpuIds);
  // Conditions that got lost would mean everything that the shop has.
  if (!ids.length && !(spuQryParam && typeof spuQryParam === 'object')) refuse('请选择货品');
  const asked = ids.length ? { tenantSpuIds: ids.join() } : { ...spuQryParam };
  const shopId = shopAskedFor(asked, session);
  const excluded = new Set(idsIn(excludeIds));
  return stylesFor(asked, session, stock ?? (() => stockNums(shopId))).filter(
    ({ id }) => !excluded.has(id),
  );
}

/** Goods for which a coupon or an activity holds. */
export type OfferedGoods = Fields<'spuId' | 'spuName'>;

/** The goods of an offer by the names that they have now. */
export function namedToday(spuList: OfferedGoods[] = [], session: Session) {
  const styles = allStyles(session);
  return spuList.map((entry) => ({
    ...entry,
    spuName: styles.get(Number(entry.spuId))?.name ?? entry.spuName,
  }));
}

interface Offer {
  spuList?: OfferedGoods[];
  spuRangeParam?: GoodsChoice;
}

/** The goods that a coupon or an activity holds for, as its record names them. */
export function spuListOf({ spuList, spuRangeParam }: Offer, session: Session) {
  const ids = (spuList ?? []).map(({ spuId }) => Number(spuId));
  const choice = spuRangeParam ?? { tenantSpuIds: ids.join() };
  const goods = goodsOfChoice(choice, session);
  if (!goods.length) refuse('没有符合条件的货品');
  return goods.map(({ id, name }) => ({ spuId: id, spuName: name }));
}
