import type { Bill } from './billKinds';
import { linesOf } from './billLines';
import { withCaptions } from './captions';
import { rows } from './db';
import { get, type Rec } from './record';
import { detailRows } from './saleBill';
import type { Form, Session } from './session';

/** A sale of a supplier who works with this server too, as its buyer gets to see it. */
export interface WholesaleBill {
  id: number;
  billNo: string;
  proDate: string;
  totalNum: number;
  totalMoney: number;
  payMoney: number;
  /** Who sold: `uniCode` is what the buyer's own record of the supplier names as `targetSn`. */
  seller: { unitId: number; uniCode: string; name: string; shopId: number; shopName: string };
  /** Goods as the seller calls them, with `dresCode`, `barcode` and captions; nothing is the buyer's. */
  lines(): Form[];
}

interface Asked {
  billId?: number;
  /** Days, both included. */
  from?: string;
  to?: string;
}

const barcodeOf = ({ tenantSpuId, colorId, sizeId }: Form) =>
  rows<{ barcode: string }>(
    `SELECT json_extract(data, '$.barcode') barcode FROM rec
     WHERE kind = 'dres_style_detail' AND json_extract(data, '$.tenantSpuId') = ?
     AND json_extract(data, '$.colorId') = ? AND json_extract(data, '$.sizeId') = ?`,
    tenantSpuId,
    colorId,
    sizeId,
  )[0]?.barcode ?? '';

function asBuyerSees(bill: Bill, session: Session): WholesaleBill {
  const seller: Session = { ...session, unitId: bill.unitId, shopId: bill.shopId };
  const unit = get('unit', bill.unitId, seller);
  const shop = get('shop', bill.shopId, seller);
  const { id, billNo, proDate, totalNum, totalMoney, payMoney } = bill;
  return {
    ...{ id, billNo, proDate, totalNum, totalMoney, payMoney },
    seller: {
      unitId: unit.id,
      uniCode: unit.uniCode,
      name: unit.name,
      shopId: shop.id,
      shopName: shop.name,
    },
    lines: () =>
      withCaptions(
        detailRows(linesOf(id), seller).map(({ invNum: _stock, cost: _cost, ...line }) => ({
          ...line,
          barcode: barcodeOf(line),
        })),
        seller,
      ),
  };
}

/**
 * What others sold to the caller's unit, the newest first. A session sees its own unit only, so this is
 * the one way to them: receipts, scanned bills, distribution bills and get-goods figures begin here.
 */
export function salesToBuyer({ billId = 0, from = '', to = '9999' }: Asked, session: Session) {
  return rows<{ data: string }>(
    `SELECT sale.data FROM rec customer JOIN rec sale ON sale.unitId = customer.unitId
     AND sale.kind = 'sale' AND sale.flag = 1
     AND json_extract(sale.data, '$.compId') = customer.id
     WHERE customer.kind = 'sc_user_cust' AND customer.unitId <> ?
     AND json_extract(customer.data, '$.buyerUnitId') = ?
     AND (? = 0 OR sale.id = ?) AND json_extract(sale.data, '$.proDate') BETWEEN ? AND ?
     ORDER BY json_extract(sale.data, '$.proDate') DESC, sale.id DESC`,
    session.unitId,
    session.unitId,
    billId,
    billId,
    from,
    to,
  ).map(({ data }) => asBuyerSees(JSON.parse(data) as Rec as Bill, session));
}
