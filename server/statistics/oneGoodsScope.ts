import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { without } from '../bill/billList';
import type { Fields } from '../core/forms/form';
import { may, maySee, type Right } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { rounded } from '../core/records/ranking';
import { bound, boundDays, IN_SCOPE as REPORTED } from '../core/records/reportScope';
import { seesTrade } from '../goods/seesTrade';
import { allStyles } from '../goods/styleFilter';
import { stockShops } from '../stock/stockShops';

const { goods } = Features;

/** Stock is open to whoever may look at it anywhere. */
export const maySeeStock = (session: Session) =>
  may(goods.statisticalStock, session) || may(goods.checkInv, session);

export const stockRight: Right = (_form, session) =>
  maySeeStock(session) ? [] : goods.statisticalStock;

export interface Scope {
  styleId: number;
  shops: number[];
  /** Those of them whose trade the person may see. */
  traders: number[];
  /** Bound in `MOVE_IN_SCOPE`. */
  given: (number | string)[];
  /** Bound in `IN_SCOPE`. */
  bought: (number | string)[];
  /** Bound in `SOLD`. */
  sold: (number | string)[];
}

/** The goods, some days and some shops as a condition. */
export const IN_SCOPE = `tenantSpuId = ? AND unitId = ? AND substr(proDate, 1, 10) BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?))`;

/** The same for sales, of which some people see only their own. */
export const SOLD = `tenantSpuId = ? AND ${REPORTED}`;

export const tradersAmong = (shops: number[], session: Session) =>
  shops.filter((id) => seesTrade(id, session));

export type AskedStyle = Fields<'tenantSpuId' | 'shopId' | 'proDateGte' | 'proDateLte'>;

export function scopeOf(form: AskedStyle, session: Session): Scope {
  const styleId = Number(form.tenantSpuId);
  if (!allStyles(session).has(styleId)) refuse('货品不存在');
  const shops = stockShops(form, session);
  const days = [form.proDateGte || '0', form.proDateLte || '9'].map((day) =>
    String(day).slice(0, 10),
  );
  const period = { startDate: days[0], endDate: days[1] };
  const traders = tradersAmong(shops, session);
  const trade = { period, shops: traders, session };
  return {
    styleId,
    shops,
    traders,
    given: [styleId, ...boundDays({ period, shops, session })],
    bought: [styleId, ...boundDays(trade)],
    sold: [styleId, ...bound(trade)],
  };
}

/** Only numbers of money that the person may see. */
export const open = <Row extends object>(found: Row, session: Session): Partial<Row> =>
  maySee(Generals.purprice, session)
    ? rounded(found)
    : without(rounded(found), ['price', 'purMoney', 'backMoney']);

/** What known customers got of the goods, at what it came to in the end. */
export const SOLD_TO = `FROM soldLine JOIN sold USING(unitId, proDate, bill, shopId)
  WHERE compId > 0 AND ${SOLD}`;

export const OUT = 1;
export const IN = 2;

export const MOVE_IN_SCOPE = `move.tenantSpuId = ? AND bill.unitId = ? AND move.proDate BETWEEN ? AND ?
  AND move.shopId IN (SELECT value FROM json_each(?))`;

/** Pieces that were sent to another shop or received from one, as the ledger has them. */
export const MOVES = `FROM stockMove move JOIN rec bill ON bill.id = move.bill
    AND bill.kind IN ('transfer', 'chainTransfer')
  WHERE ${MOVE_IN_SCOPE}`;

export const OTHER_SHOP = `CASE WHEN move.num < 0
    THEN json_extract(bill.data, iif(bill.kind = 'transfer', '$.otherShopId', '$.inShopId'))
    ELSE json_extract(bill.data, iif(bill.kind = 'transfer', '$.shopId', '$.outShopId')) END`;
