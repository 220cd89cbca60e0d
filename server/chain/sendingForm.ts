/*
 * Turns pieces into the form of a sale in the upstream's books, priced from the upstream's own
 * styles and with nothing paid yet.
 */
import { randomUUID } from 'node:crypto';
import type { SaleForm } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import type { Rec } from '../core/records/record';
import { styleOf } from '../goods/styles';

export type Pieces = [sku: NamedSku, num: number];

/** The sale by which an upstream sends pieces to a shop; below 0 it takes them back. */
export function sendingForm(
  pieces: Pieces[],
  buyer: Rec<'sc_user_cust'>,
  upstream: Session,
  main: Partial<SaleForm['main']> = {},
) {
  const details = pieces.map(([{ tenantSpuId, colorId, sizeId }, num]) => {
    // A style that isn't found there, or has no such price, goes out at 0.
    const price: number = styleOf(tenantSpuId, upstream)?.stdprice1 ?? 0;
    // The sign of the count carries over: at a price of 50, 3 pieces make 150 and -3 make -150.
    const money = times(price, num);
    return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money };
  });
  const totalMoney = sum(details.map(({ money }) => money));
  const { shopId } = upstream;
  // With no payways the whole sum stays open, so a total of 150 gives a balance of -150.
  return {
    isPend: 0,
    main: { hashKey: randomUUID(), shopId, compId: buyer.id, totalMoney, ...main },
    details,
    payways: [],
    fin: { balance: -totalMoney },
  };
}
