import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { priceField } from '../../src/goods/editor/GoodsDetail';
import type { Line } from '../core/billKinds';
import { shopParam, transferPriceType } from '../core/params';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { records } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { without } from './billList';

export function maySeeTransferPrices(session: Session) {
  const type = transferPriceType(session);
  if (!type && !maySee(Generals.purprice, session)) return false;
  if (shopParam('inv_move_price_view_by_price_auth', session) !== '1') {
    return may(Features.transferOut.showAndEditTransferPrice, session);
  }
  const right = Features.goods[`stdprice${type}` as keyof typeof Features.goods];
  return !right || may(right, session);
}

const PRICES = ['totalMoney', 'price', 'money', 'realPrice'];

/** What may be told about the worth of a transfer or of its lines. */
export const openFields = <Row extends object>(fields: Row, session: Session): Partial<Row> =>
  maySeeTransferPrices(session) ? fields : without(fields, PRICES);

export const maySetTransferPrices = (session: Session) =>
  maySeeTransferPrices(session) && may(Features.transferOut.showAndEditTransferPrice, session);

type Sku = Pick<Line, 'tenantSpuId'> & Partial<Pick<Line, 'colorId' | 'sizeId'>>;

/** Colours and sizes can have prices of their own. */
function priceIn(type: number, { tenantSpuId, colorId, sizeId }: Sku, session: Session) {
  const field = priceField(type);
  const style = styleOf(tenantSpuId, session);
  const [sku] = Number(style?.priceBySku)
    ? records('dres_shop_sku', { tenantSpuId, colorId, sizeId }, session)
    : [];
  return amount(sku?.[field] ?? style?.[field]);
}

export const purchasePriceOf = (line: Sku, session: Session) => priceIn(0, line, session);

/** The price at which shops of the unit pass goods on: what they cost, or one of the list prices. */
export function transferPriceOf(line: Sku, session: Session) {
  const type = transferPriceType(session);
  return priceIn(type, line, session) || (type ? priceIn(1, line, session) : 0);
}
