import { BillRecordType } from '../../src/bill/BillRecordType';
import { DictType } from '../../src/db/DictType';
import { linesOf } from '../bill/billLines';
import { detailRows } from '../bill/saleBill';
import { soldMoney } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import { caption, withCaptions } from '../core/captions';
import { rows } from '../core/db';
import { find, get, type Rec, roundMoney } from '../core/record';
import type { Form, Session } from '../core/session';
import { movesOf } from '../customer/partyMoves';

/** What a supplier's bill is, as the codes on his papers say it. */
export const RECEIPT = { sale: '1', order: '2', delivery: '3' } as const;

export interface SentLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
  price: number;
  realPrice: number;
  money: number;
}

/** A sale of a supplier who works with this server too, as its buyer gets to see it. */
export interface WholesaleBill {
  id: number;
  /** Counts his changes of it. */
  ver: number;
  updatedDate: string;
  type: string;
  billNo: string;
  proDate: string;
  rem: string;
  totalNum: number;
  /** What was to be paid: for the goods, and for earlier bills that were settled along with them. */
  totalMoney: number;
  /** What the goods came to. */
  goodsMoney: number;
  payMoney: number;
  /** The shop for which it was bought; 0 for any. */
  buyerShopId: number;
  /** Who sold: `uniCode` is what the buyer's own record of the supplier names as `targetSn`. */
  seller: { unitId: number; uniCode: string; name: string; shopId: number; shopName: string };
  /** Which pieces were sent at which price, by the seller's ids, for who wants to remember it. */
  sent(): SentLine[];
  /** Goods as the seller calls them, with `dresCode`, `barcode` and captions; nothing is the buyer's. */
  lines(sent?: SentLine[]): Form[];
  /** What he says of a style, in his own words. */
  properties(tenantSpuId: number): SupplierWords;
  /** Who wrote it and for whom, what was paid how, and where the buyer stands with the seller. */
  account(): Form;
}

/** The names of a style's season, fabric and lining; empty where nobody said. */
export type SupplierWords = Record<'season' | 'liningId' | 'inmaterial', string>;

interface Asked {
  billId?: number;
  /** Days, both included. */
  from?: string;
  to?: string;
  /** What the buyer has ordered comes too, whether it was delivered or not. */
  withOrders?: boolean;
}

const skuOf = ({ tenantSpuId, colorId, sizeId }: Form) =>
  rows<{ skuId: number; barcode: string }>(
    `SELECT id skuId, json_extract(data, '$.barcode') barcode FROM rec
     WHERE kind = 'dres_style_detail' AND json_extract(data, '$.tenantSpuId') = ?
     AND json_extract(data, '$.colorId') = ? AND json_extract(data, '$.sizeId') = ?`,
    tenantSpuId,
    colorId,
    sizeId,
  )[0] ?? { skuId: 0, barcode: '' };

/** The barcode of a colour and size, by which another business knows the same goods. */
export const barcodeOf = (line: Form) => skuOf(line).barcode;

function typeOf({ kind, srcType }: Bill) {
  if (kind === 'order') return RECEIPT.order;
  return srcType === BillRecordType.OrderBill ? RECEIPT.delivery : RECEIPT.sale;
}

/** Earlier bills that were paid along with this one. */
const settledWith = ({ form }: Bill, seller: Session) =>
  String(form.fin?.verifyBillIds ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => {
      const { billNo, proDate, totalMoney, totalNum } = get('sale', id, seller);
      return { billNo, proDate, totalMoney, totalNum };
    });

function propertiesOf(tenantSpuId: number, seller: Session): SupplierWords {
  const style: Form = find('dres_style', tenantSpuId, seller) ?? {};
  const { season, liningId, spuProps = [] } = style;
  const linings = spuProps.filter(({ propTypeId }: Form) => propTypeId === DictType.inmaterial);
  return {
    season: caption('season', season, seller),
    liningId: caption('liningId', liningId, seller),
    inmaterial: caption('inmaterial', linings[0]?.propId, seller),
  };
}

function accountOf(bill: Bill, seller: Session) {
  const moves = movesOf(bill.compId, ['balance', 'stored'], seller);
  const isEarlier = ({ id, record: { proDate = '' } }: (typeof moves)[number]) =>
    proDate < bill.proDate || (proDate === bill.proDate && id < bill.id);
  const sumOf = (some: typeof moves) => roundMoney(some.reduce((sum, { num }) => sum + num, 0));
  const before = sumOf(moves.filter(isEarlier));
  const own = sumOf(moves.filter(({ id }) => id === bill.id));
  return {
    clerk: caption('ownerId', bill.ownerId, seller),
    buyer: caption('compId', bill.compId, seller),
    payways: bill.form.payways.map(({ accountId, money }) => ({
      name: caption('accountId', accountId, seller),
      money,
    })),
    settled: settledWith(bill, seller),
    balance: { before, own, now: roundMoney(before + own) },
  };
}

function asBuyerSees(bill: Bill, buyerShopId: number, session: Session): WholesaleBill {
  const seller: Session = { ...session, unitId: bill.unitId, shopId: bill.shopId };
  const unit = get('unit', bill.unitId, seller);
  const shop = get('shop', bill.shopId, seller);
  const { id, ver, updatedDate, billNo, proDate, totalNum, totalMoney, payMoney } = bill;
  return {
    ...{ id, ver, updatedDate, billNo, proDate, totalNum, totalMoney, payMoney },
    rem: String(bill.rem ?? ''),
    goodsMoney: soldMoney(bill),
    type: typeOf(bill),
    buyerShopId,
    seller: {
      unitId: unit.id,
      uniCode: unit.uniCode,
      name: unit.name,
      shopId: shop.id,
      shopName: shop.name,
    },
    sent: () =>
      linesOf(id).map(({ tenantSpuId, colorId, sizeId, num, price, realPrice, money }) => ({
        ...{ tenantSpuId, colorId, sizeId, num, price, realPrice, money },
      })),
    lines: (sent) =>
      withCaptions(
        detailRows(sent?.map((line) => ({ ...line, shopId: shop.id })) ?? linesOf(id), seller).map(
          ({ invNum: _stock, cost: _cost, ...line }) => ({
            ...line,
            ...skuOf(line),
          }),
        ),
        seller,
      ),
    properties: (tenantSpuId) => propertiesOf(tenantSpuId, seller),
    account: () => accountOf(bill, seller),
  };
}

/**
 * What others sold to the caller's unit, the newest first. A session sees its own unit only, so this is
 * the one way to them: receipts, scanned bills, distribution bills and get-goods figures begin here.
 */
export function salesToBuyer(
  { billId = 0, from = '', to = '9999', withOrders = false }: Asked,
  session: Session,
) {
  return rows<{ data: string; buyerShopId: number | null }>(
    `SELECT sale.data, json_extract(customer.data, '$.buyerShopId') buyerShopId FROM rec customer JOIN rec sale ON sale.unitId = customer.unitId
     AND sale.kind IN ('sale', ?) AND sale.flag = 1
     AND json_extract(sale.data, '$.srcType') <> ?
     AND json_extract(sale.data, '$.compId') = customer.id
     WHERE customer.kind = 'sc_user_cust' AND customer.unitId <> ?
     AND json_extract(customer.data, '$.buyerUnitId') = ?
     AND (? = 0 OR sale.id = ?) AND json_extract(sale.data, '$.proDate') BETWEEN ? AND ?
     ORDER BY json_extract(sale.data, '$.proDate') DESC, sale.id DESC`,
    withOrders ? 'order' : 'sale',
    BillRecordType.CollectionBill,
    session.unitId,
    session.unitId,
    billId,
    billId,
    from,
    to,
  ).map(({ data, buyerShopId }) =>
    asBuyerSees(JSON.parse(data) as Rec as Bill, buyerShopId ?? 0, session),
  );
}
