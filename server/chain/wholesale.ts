import { BillRecordType } from '../../src/bill/BillRecordType';
import type { PictureVariants } from '../../src/components/picture/getUrlFromAllByHeight';
import { DictType } from '../../src/db/DictType';
import { linesOf } from '../bill/billLines';
import { soldMoney } from '../bill/sold';
import { UNSOLD_IDS } from '../bill/unsold';
import type { Bill, Line } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { caption, withCaptions } from '../core/records/captions';
import { row, rows } from '../core/records/db';
import { find, get, idsIn, type Rec, roundMoney } from '../core/records/record';
import { movesOf } from '../customer/partyMoves';
import type { StyleProp } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import type { Sku } from '../stock/openGoods';

/** What a supplier's bill is, as the codes on his papers say it. */
export const RECEIPT = { sale: '1', order: '2', delivery: '3' } as const;

export interface SentLine extends Sku {
  num: number;
  price: number;
  realPrice: number;
  money: number;
}

/** Goods of one colour and size as whoever sells them calls them. */
export interface TheirGoods extends Sku {
  num: number;
  realPrice: number;
  money: number;
  dresCode: string;
  dresName: string;
  docId: string;
  barcode: string;
  /** Among them the names of colour and size, by which another business knows them. */
  vxCaption: Record<string, string>;
}

/** A line of his bill. */
export interface TheirLine extends TheirGoods {
  /** Missing where only somebody else still knows the line. */
  id?: number;
  price: number;
  unit: number;
  skuId: number;
  vxDocCaptions?: { docId?: PictureVariants[] };
}

/** Where a buyer stands with him, and how one bill was paid. */
interface BuyerAccount {
  clerk: string;
  buyer: string;
  payways: { name: string; money: number }[];
  /** Earlier bills that were paid along with it. */
  settled: { billNo: string; proDate: string; totalMoney: number; totalNum: number }[];
  balance: { before: number; own: number; now: number };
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
  /** What the deposit of the buyer's order has paid of it. */
  depositMoney: number;
  /** The buyer's order for which he delivers, in his own books. */
  orderId: number;
  /** The shop for which it was bought; 0 for any. */
  buyerShopId: number;
  /** The customer that the buyer is at the seller's. */
  buyerId: number;
  /** Who sold: `uniCode` is what the buyer's own record of the supplier names as `targetSn`. */
  seller: { unitId: number; uniCode: string; name: string; shopId: number; shopName: string };
  /** Which pieces were sent at which price, by the seller's ids, for who wants to remember it. */
  sent(): SentLine[];
  lines(sent?: SentLine[]): TheirLine[];
  /** What he says of a style, in his own words. */
  properties(tenantSpuId: number): SupplierWords;
  account(): BuyerAccount;
}

/** The names of a style's season, fabric and lining; empty where nobody said. */
type SupplierWords = Record<'season' | 'liningId' | 'inmaterial', string>;

interface Asked {
  billId?: number;
  /** Days, both included. */
  from?: string;
  to?: string;
  /** What the buyer has ordered comes too, whether it was delivered or not. */
  withOrders?: boolean;
}

interface KnownSku {
  skuId: number;
  barcode: string;
}

/** Finds colours and sizes in the books of whoever sells them, those of a style with one question. */
function skuFinder() {
  const styles = new Map<number, Map<string, KnownSku>>();
  const read = (tenantSpuId: number) => {
    const found = rows<KnownSku & { sku: string }>(
      `SELECT id skuId, json_extract(data, '$.barcode') barcode,
       json_extract(data, '$.colorId') || ' ' || json_extract(data, '$.sizeId') sku FROM rec
       WHERE kind = 'dres_style_detail' AND json_extract(data, '$.tenantSpuId') = ?`,
      tenantSpuId,
    );
    return new Map(found.map(({ sku, ...known }) => [sku, known]));
  };
  return ({ tenantSpuId, colorId, sizeId }: NamedSku): KnownSku => {
    const skus = styles.get(tenantSpuId) ?? read(tenantSpuId);
    styles.set(tenantSpuId, skus);
    return skus.get(`${colorId} ${sizeId}`) ?? { skuId: 0, barcode: '' };
  };
}

/** The barcode of a colour and size, by which another business knows the same goods. */
export const barcodeOf = (sku: NamedSku) => skuFinder()(sku).barcode;

/** What the index of bills knows: a list of thousands reads no more of them. */
interface Head {
  id: number;
  kind: Bill['kind'];
  shopId: number;
  proDate: string;
  billNo: string;
  srcType: number;
  totalNum: number;
  totalMoney: number;
  verified: number | null;
  rem: string | null;
}

const HEAD = ['proDate', 'billNo', 'srcType', 'totalNum', 'totalMoney', 'verified', 'rem'].map(
  (field) => `json_extract(data, '$.${field}') ${field}`,
);

function typeOf({ kind, srcType }: Head) {
  if (kind === 'order') return RECEIPT.order;
  return srcType === BillRecordType.OrderBill ? RECEIPT.delivery : RECEIPT.sale;
}

/** Earlier bills that were paid along with this one. */
const settledWith = ({ form }: Bill, seller: Session) =>
  idsIn({ ids: form.fin?.verifyBillIds }).map((id) => {
    const { billNo, proDate, totalMoney, totalNum } = get('sale', id, seller);
    return { billNo, proDate, totalMoney, totalNum };
  });

function propertiesOf(tenantSpuId: number, seller: Session): SupplierWords {
  const { season, liningId, spuProps = [] } = find('dres_style', tenantSpuId, seller) ?? {};
  const linings = (spuProps as StyleProp[]).filter(
    ({ propTypeId }) => propTypeId === DictType.inmaterial,
  );
  return {
    season: caption('season', season, seller),
    liningId: caption('liningId', liningId, seller),
    inmaterial: caption('inmaterial', linings[0]?.propId, seller),
  };
}

function accountOf(bill: Bill, seller: Session): BuyerAccount {
  const moves = movesOf(bill.compId, ['balance', 'stored'], seller);
  const isEarlier = ({ id, record: { proDate = '' } }: (typeof moves)[number]) =>
    proDate < bill.proDate || (proDate === bill.proDate && id < bill.id);
  const sumOf = (some: typeof moves) => sum(some.map(({ num }) => num));
  const before = sumOf(moves.filter(isEarlier));
  const own = sumOf(moves.filter(({ id }) => id === bill.id));
  return {
    clerk: caption('ownerId', bill.ownerId, seller),
    // He reads his own name, whatever he may see of customers at home.
    buyer: caption('compId', bill.compId, { unitId: seller.unitId }),
    payways: bill.form.payways.map(({ accountId, money }) => ({
      name: caption('accountId', accountId, seller),
      money,
    })),
    settled: settledWith(bill, seller),
    balance: { before, own, now: roundMoney(before + own) },
  };
}

/** A customer of some business that is the caller's unit, or one of its shops. */
interface Buyer {
  id: number;
  unitId: number;
  buyerShopId: number | null;
}

const buyersOf = ({ unitId }: Session) =>
  rows<Buyer>(
    `SELECT id, unitId, json_extract(data, '$.buyerShopId') buyerShopId FROM rec
     WHERE kind = 'sc_user_cust' AND unitId <> ? AND json_extract(data, '$.buyerUnitId') = ?`,
    unitId,
    unitId,
  );

/** Some sellers supply one of its shops, others all of them. */
export const isForShop = ({ buyerShopId }: Pick<Buyer, 'buyerShopId'>, { shopId }: Session) =>
  !buyerShopId || buyerShopId === shopId;

function sellerOf(unitId: number, shopId: number) {
  const { uniCode, name } = get('unit', unitId, { unitId });
  const { name: shopName } = get('shop', shopId, { unitId });
  return { unitId, uniCode, name, shopId, shopName };
}

/** Lists only ask for the head, thousands of times; the rest of a bill is read when it is wanted. */
class SaleToBuyer implements WholesaleBill {
  readonly id: number;
  readonly billNo: string;
  readonly proDate: string;
  readonly totalNum: number;
  readonly totalMoney: number;
  readonly goodsMoney: number;
  readonly rem: string;
  readonly type: string;

  constructor(
    private readonly head: Head,
    private readonly buyer: Buyer,
    readonly seller: WholesaleBill['seller'],
    private readonly session: Session,
  ) {
    const { id, billNo, proDate, totalNum, totalMoney, verified, rem } = head;
    this.id = id;
    this.billNo = billNo;
    this.proDate = proDate;
    this.totalNum = totalNum;
    this.totalMoney = totalMoney;
    this.goodsMoney = soldMoney({ totalMoney, verified: verified ?? 0 });
    this.rem = rem ?? '';
    this.type = typeOf(head);
  }

  get buyerId() {
    return this.buyer.id;
  }

  get buyerShopId() {
    return this.buyer.buyerShopId ?? 0;
  }

  private get asSeller(): Session {
    const { unitId, shopId } = this.seller;
    return { ...this.session, unitId, shopId };
  }

  private get whole() {
    return get(this.head.kind, this.id, this.asSeller) as Bill;
  }

  get payMoney() {
    return this.whole.payMoney;
  }

  get depositMoney() {
    return this.whole.depositUsed ?? 0;
  }

  get orderId() {
    return this.type === RECEIPT.delivery ? Number(this.whole.relBillId) || 0 : 0;
  }

  get ver(): number {
    return this.whole.ver;
  }

  get updatedDate(): string {
    return this.whole.updatedDate;
  }

  sent() {
    return rows<SentLine>(
      `SELECT tenantSpuId, colorId, sizeId, num, price, realPrice, money FROM line
       WHERE bill = ? ORDER BY json_extract(data, '$.place'), id`,
      this.id,
    );
  }

  lines(sent?: SentLine[]) {
    const { asSeller } = this;
    const skuOf = skuFinder();
    const lines = (sent ?? linesOf(this.id)).map((line: SentLine & Partial<Line>) => {
      const { id, tenantSpuId, colorId, sizeId, num, price, realPrice, money } = line;
      const { skuId, barcode } = skuOf(line);
      const style = styleOf(tenantSpuId, asSeller);
      const dresCode = style?.code ?? line.spuCode ?? '';
      const { name: dresName = '', docId = '' } = style ?? {};
      const unit = line.unit || style?.unit;
      const goods = { id, tenantSpuId, dresCode, dresName, docId, unit, skuId, barcode };
      return Object.assign(goods, { colorId, sizeId, num, price, realPrice, money });
    });
    return withCaptions(lines, asSeller);
  }

  properties(tenantSpuId: number) {
    return propertiesOf(tenantSpuId, this.asSeller);
  }

  account() {
    return accountOf(this.whole, this.asSeller);
  }
}

export const isNewer = (a: WholesaleBill, b: WholesaleBill) =>
  a.proDate === b.proDate ? b.id - a.id : a.proDate < b.proDate ? 1 : -1;

/**
 * What others sold to the caller's unit, the newest first. A session sees its own unit only, so this is
 * the one way to them: receipts, scanned bills, distribution bills and get-goods figures begin here.
 */
export function salesToBuyer(
  { billId = 0, from = '', to = '9999', withOrders = false }: Asked,
  session: Session,
): WholesaleBill[] {
  const sellers = new Map<number, WholesaleBill['seller']>();
  const found = buyersOf(session).flatMap((buyer) =>
    rows<Head>(
      `SELECT id, kind, shopId, ${HEAD.join()} FROM rec ${billId ? '' : 'INDEXED BY rec_heads'}
       WHERE kind IN ('sale', ?) AND unitId = ? AND flag = 1
       AND json_extract(data, '$.proDate') BETWEEN ? AND ?
       AND json_extract(data, '$.proDate') IS NOT NULL
       AND json_extract(data, '$.compId') = ? AND json_extract(data, '$.srcType') <> ?
       AND id NOT IN (${UNSOLD_IDS})
       ${billId ? 'AND id = ?' : ''}`,
      withOrders ? 'order' : 'sale',
      buyer.unitId,
      from,
      to,
      buyer.id,
      BillRecordType.CollectionBill,
      ...(billId ? [billId] : []),
    ).map((head) => {
      const seller = sellers.get(head.shopId) ?? sellerOf(buyer.unitId, head.shopId);
      sellers.set(head.shopId, seller);
      return new SaleToBuyer(head, buyer, seller, session);
    }),
  );
  return found.sort(isNewer);
}

/**
 * A bill whose goods the shop has, though it is no longer meant for it: the seller has cancelled it or given it to
 * somebody else. It says what it said when the shop took it in; what became of it is none of its business.
 */
export function formerSale(
  { billId, sent, goodsMoney }: Rec<'receiptDone'>,
  session: Session,
): WholesaleBill | undefined {
  const head = row<Head & { unitId: number; compId: number }>(
    `SELECT id, kind, unitId, shopId, json_extract(data, '$.compId') compId, ${HEAD.join()}
     FROM rec WHERE id = ?`,
    billId,
  );
  const buyer = buyersOf(session).find(
    (one) => one.unitId === head?.unitId && isForShop(one, session),
  );
  if (!head || !buyer) return;
  const asTaken = sent && {
    totalNum: sum((sent as SentLine[]).map(({ num }) => num)),
    totalMoney: goodsMoney,
    verified: 0,
  };
  const rem = head.compId === buyer.id ? head.rem : '';
  const seller = sellerOf(head.unitId, head.shopId);
  return new SaleToBuyer({ ...head, ...asTaken, rem }, buyer, seller, session);
}
