import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { goodsUnderWay } from '../goods/underWay';
import type { OrderKind } from '../orders/deliveries';

export interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/** Pieces that no shop has yet, or that it only has until they are fetched. */
export interface OpenSku extends Sku {
  shopId: number;
  /** Ordered from suppliers and still to come. */
  puringNum: number;
  /** Ordered by customers and still to go out. */
  orderNum: number;
  /** Sent by another shop and not yet received. */
  movingNum: number;
}

export const skuKey = ({ tenantSpuId, colorId, sizeId }: Sku) =>
  [tenantSpuId, colorId, sizeId].join('_');

/** The same of a form's line, which may have no colour or size. */
export const lineKey = ({ tenantSpuId, colorId, sizeId }: NamedSku) =>
  skuKey({ tenantSpuId, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 });

const NOTHING = { puringNum: 0, orderNum: 0, movingNum: 0 };

/** The lines of orders that somebody still waits for, less what was delivered of them; on wish only of these styles. */
const ordered = (kind: OrderKind, { unitId }: Session, styles?: number[]) =>
  rows<Sku & { shopId: number; num: number }>(
    `SELECT line.shopId, line.tenantSpuId, line.colorId, line.sizeId,
       line.num - abs(ifnull((SELECT sum(done.num) FROM line done
         WHERE done.relId > 0 AND done.relId = line.id AND done.flag = 1), 0)) num
     FROM rec JOIN line ON line.bill = rec.id
     WHERE rec.kind = ? AND rec.unitId = ? AND rec.flag = 1
     AND ifnull(json_extract(rec.data, '$.doneFlag'), 0) IN (0, 1)
     ${styles ? 'AND line.tenantSpuId IN (SELECT value FROM json_each(?))' : ''}`,
    kind,
    unitId,
    ...(styles ? [JSON.stringify(styles)] : []),
  ).filter(({ num }) => num > 0);

/** What customers still wait for of these styles, from one shop. */
export const promisedGoods = (shop: number, styles: number[], session: Session): OpenSku[] =>
  ordered('order', session, styles).flatMap(({ num, ...sku }) =>
    sku.shopId === shop ? { ...NOTHING, ...sku, orderNum: num } : [],
  );

/** What is open in these shops, one row for each order line or transfer. */
export function openGoods(shops: number[], session: Session): OpenSku[] {
  const moving = goodsUnderWay(session).map(({ toShop, tenantSpuId, ...line }) => ({
    ...NOTHING,
    shopId: toShop,
    tenantSpuId,
    movingNum: Number(line.commitNum),
    colorId: Number(line.colorId) || 0,
    sizeId: Number(line.sizeId) || 0,
  }));
  return [
    ...ordered('purchaseOrder', session).map(({ num, ...sku }) => ({
      ...NOTHING,
      ...sku,
      puringNum: num,
    })),
    ...ordered('order', session).map(({ num, ...sku }) => ({ ...NOTHING, ...sku, orderNum: num })),
    ...moving,
  ].filter(({ shopId }) => shops.includes(shopId));
}

/** The sums of what belongs together. */
export function openBy<Key>(open: OpenSku[], keyOf: (sku: OpenSku) => Key) {
  const found = new Map<Key, OpenSku>();
  for (const sku of open) {
    const key = keyOf(sku);
    const known = found.get(key);
    found.set(key, {
      ...sku,
      puringNum: sku.puringNum + (known?.puringNum ?? 0),
      orderNum: sku.orderNum + (known?.orderNum ?? 0),
      movingNum: sku.movingNum + (known?.movingNum ?? 0),
    });
  }
  return found;
}
