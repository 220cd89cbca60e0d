import { Features } from '../../../src/core/rights/Features';
import type { Handlers } from '../../core/forms/handlers';
import { shopParam } from '../../core/params';
import { allow } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { value } from '../../core/records/db';
import { stockIn } from '../../core/records/ledger';
import { ranked } from '../../core/records/ranking';
import { roundMoney } from '../../core/records/record';
import { allStyles, type Style, searchedWords } from '../../goods/styleFilter';
import { skuBounds } from '../../goods/warningBounds';
import type { Sku } from '../../stock/openGoods';
import { stockShops } from '../../stock/stockShops';
import type { AskedRows } from '../askedReport';
import { type AskedStock, askedStyles, namesOf } from './stockFigures';

interface Watched {
  shopId: number;
  tenantSpuId: number;
  colorId?: number;
  sizeId?: number;
  stockNum: number;
  lower: number;
  upper: number;
}

/** By how much the stock is too small, as a number below 0, or too large. */
const beyond = ({ stockNum, lower, upper }: Watched) => {
  if (lower && stockNum < lower) return stockNum - lower;
  return upper && stockNum > upper ? stockNum - upper : 0;
};

const skuStockOf = ({ tenantSpuId, colorId, sizeId }: Sku, shopId: number) =>
  value(
    `SELECT sum(num) FROM stock WHERE tenantSpuId = ? AND colorId = ? AND sizeId = ? AND shopId = ?`,
    tenantSpuId,
    colorId,
    sizeId,
    shopId,
  ) ?? 0;

/** A shop's goods that have a bound: styles, or colours and sizes where it is warned by those. */
function watched(styles: Style[], session: Session): Watched[] {
  const { shopId } = session;
  if (shopParam('rofa_inv_warning_mode', session) === '2') {
    const ids = new Set(styles.map(({ id }) => id));
    return skuBounds(session)
      .filter(({ tenantSpuId }) => ids.has(tenantSpuId))
      .map((sku) => ({ ...sku, shopId, stockNum: roundMoney(skuStockOf(sku, shopId)) }));
  }
  const stock = stockIn([shopId]);
  return styles.map(({ id, invWarnMin, invWarnMax }) => ({
    shopId,
    tenantSpuId: id,
    stockNum: roundMoney(stock.get(id) ?? 0),
    lower: Number(invWarnMin) || 0,
    upper: Number(invWarnMax) || 0,
  }));
}

/** Each shop is warned for itself: what one has too much of may be missing in the next. */
const warnings: Handler<AskedStock & AskedRows> = (form, session) => {
  const shops = stockShops(form, session);
  const bounded = shops.flatMap((shopId) =>
    watched(askedStyles({ flag: 1, ...form }, [shopId], session), { ...session, shopId }),
  );
  const found = bounded.flatMap((row, place) => {
    const diffNum = roundMoney(beyond(row));
    return diffNum ? [{ ...row, id: place, diffNum }] : [];
  });
  const { rows: shown, total } = ranked(found, form, 'diffNum asc');
  const styles = allStyles(session);
  const matchedTokens = searchedWords(form);
  const described = shown.map(({ id: _place, shopId, ...row }) => ({
    ...namesOf(styles.get(row.tenantSpuId) as Style),
    ...row,
    ...(shops.length > 1 && { shopId }),
    matchedTokens,
    id: [row.tenantSpuId, row.colorId ?? 0, row.sizeId ?? 0, shopId].join('_'),
  }));
  return { rows: withCaptions(described, session), total };
};

const { goods } = Features;

export default {
  'vx-inv-stat-warnList': allow(goods.query, warnings),
} satisfies Handlers;
