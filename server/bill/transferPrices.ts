import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { shopParam, transferPriceType } from '../core/params';
import { may, maySee } from '../core/people/rights';
import type { Form, Session } from '../core/people/session';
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
export const openFields = (fields: Form, session: Session) =>
  maySeeTransferPrices(session) ? fields : without(fields, PRICES);

export const maySetTransferPrices = (session: Session) =>
  maySeeTransferPrices(session) && may(Features.transferOut.showAndEditTransferPrice, session);

/** Colours and sizes can have prices of their own. */
function priceIn(field: string, { tenantSpuId, colorId, sizeId }: Form, session: Session) {
  const style: Form | undefined = styleOf(tenantSpuId, session);
  const [sku]: Form[] = Number(style?.priceBySku)
    ? records('dres_shop_sku', { tenantSpuId, colorId, sizeId }, session)
    : [];
  return amount(sku?.[field] ?? style?.[field]);
}

export const purchasePriceOf = (line: Form, session: Session) => priceIn('purPrice', line, session);

/** The price at which shops of the unit pass goods on: what they cost, or one of the list prices. */
export function transferPriceOf(line: Form, session: Session) {
  const type = transferPriceType(session);
  if (!type) return purchasePriceOf(line, session);
  return priceIn(`stdprice${type}`, line, session) || priceIn('stdprice1', line, session);
}
