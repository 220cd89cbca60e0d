import { searchFor } from '../../src/core/texts/searchable';
import { RECEIPT, type WholesaleBill } from '../chain/wholesale';
import type { Fields, Paged } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { get, type Rec, roundMoney } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { billsToShop } from '../purchase/receipts';

/** What forms call the shop of a supplier, its business and its number. */
const NAMES = { mpErpId: 'shopId', shopid: 'shopId', epid: 'unitId', sn: 'uniCode' } as const;

type AskedSeller = Fields<keyof typeof NAMES>;

/** A form that names no supplier means all of them. */
const isMeant = (form: AskedSeller, seller: WholesaleBill['seller']) =>
  (Object.keys(NAMES) as (keyof typeof NAMES)[]).every(
    (name) => !form[name] || String(form[name]) === String(seller[NAMES[name]]),
  );

export const isOrder = ({ type }: WholesaleBill) => type === RECEIPT.order;

/** What the caller's shop ordered and got from a supplier, or from all, the newest first. */
export const tradeWith = (form: AskedSeller, session: Session, from = '') =>
  billsToShop({ from }, session).filter(({ seller }) => isMeant(form, seller));

/** The same without what was only ordered. */
export const boughtFrom = (form: AskedSeller, session: Session, from = '') =>
  tradeWith(form, session, from).filter((bill) => !isOrder(bill));

export const sumsOf = (bills: WholesaleBill[]) => ({
  billCount: bills.length,
  totalNum: roundMoney(bills.reduce((sum, { totalNum }) => sum + totalNum, 0)),
  totalSum: roundMoney(bills.reduce((sum, { goodsMoney }) => sum + goodsMoney, 0)),
});

export const idsOf = (bills: WholesaleBill[]) => JSON.stringify(bills.map(({ id }) => id));

/** A style of a supplier, as he describes it. */
export const styleOfSeller = (styleId: number, unitId: number): Readonly<Rec<'dres_style'>> =>
  styleOf(styleId, { unitId }) ?? get('dres_style', styleId, { unitId });

export interface BoughtStyle {
  styleId: number;
  unitId: number;
  num: number;
  /** The bill that brought it last. */
  billId: number;
}

/** The styles on bills, those of the newest bill first. */
export const stylesOn = (bills: WholesaleBill[]) =>
  rows<BoughtStyle>(
    `SELECT tenantSpuId styleId, unitId, round(sum(num), 6) num, max(bill) billId FROM line
     WHERE bill IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId
     ORDER BY max(proDate) DESC, max(bill) DESC, tenantSpuId`,
    idsOf(bills),
  );

/** The part of a list that a form asks for, by rows or by pages. */
export function shownPart<Row>(all: Row[], { pageRows, pageOffset, pageNo, pageSize }: AskedPart) {
  const size = Number(pageRows ?? pageSize) || all.length;
  const start = Number(pageOffset) || (Math.max(Number(pageNo) || 1, 1) - 1) * size;
  return all.slice(start, start + size);
}

/** The words and the page that lists of bought goods are asked for. */
export type AskedPart = Fields<
  'searchKey' | 'searchToken' | 'styleName' | 'pageRows' | 'pageOffset'
> &
  Paged;

export const searchIn = ({ searchKey, searchToken, styleName }: AskedPart) =>
  searchFor(searchKey || searchToken || styleName);
