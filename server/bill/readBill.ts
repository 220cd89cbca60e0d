import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm, SaleFormLine, SaleFormMain } from '../../src/bill/saleForm';
import { round } from '../../src/core/numbers/DecimalMath';
import { type BillKind, KINDS, type Line } from '../core/billKinds';
import { allow, type Right } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { find } from '../core/records/record';
import { checkSeen } from '../core/records/seen';
import { isRefund } from '../points/points';
import { isSameSku } from './billLines';
import { withChannel } from './onlineMoney';

const { CollectionBill, NormalBill, OrderBill, RetailStoreBill, SaleReturnBill } = BillRecordType;

const WRONG_NUMBER = '金额或数量不正确';
const refuseNumber = (): never => refuse(WRONG_NUMBER);

/** A record's number, however it was sent: `7`, "7" and " 7" are one, and "0x7" is none. */
function idOf(given: unknown) {
  const id = typeof given === 'string' && /^\s*-?\d+\s*$/.test(given) ? Number(given) : given;
  return Number.isSafeInteger(id) ? (id as number) : refuseNumber();
}

/** What can't be below 0: which way goods and money go, `num` and `money` say. */
const sizeOr = (refusal: string) => (given: unknown) => {
  const size = amount(given);
  return size >= 0 ? size : refuse(refusal);
};

const DECIMALS = 2;

/** Money that somebody types, to the cent. */
const centsOr = (read: (given: unknown) => number) => (given: unknown) => {
  const money = read(given);
  const cents = round(money, DECIMALS);
  return Math.abs(cents - money) < 1e-6 ? cents : refuse(`金额最多${DECIMALS}位小数`);
};

const FIELDS: [read: (given: unknown) => number, names: string][] = [
  [
    idOf,
    'id ver shopId compId ownerId srcType relBillId relBillVer copyOf svipId rechargeEventId tenantSpuId colorId sizeId typeId relBillDetId boughtLineId accountId payFlag tallyType matId coupId mineId pendId pendVer payCap',
  ],
  [sizeOr(WRONG_NUMBER), 'price realPrice useCount'],
  [centsOr(sizeOr('抹零或其他费用不正确')), 'favorMoney otherCost'],
  [centsOr(amount), 'deductionMoney rechargeMoney giftsMoney'],
  [amount, 'num money totalNum totalMoney usedScore giftsScore verifyMoney payMoney'],
];

const READERS = new Map(
  FIELDS.flatMap(([read, names]) => names.split(' ').map((name) => [name, read] as const)),
);

const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';

/** A part of a form with numbers where it has to have some. Long bills are copied only where they have others. */
function inNumbers<Part extends object>(given: Part): Part {
  const others = Object.entries(given).flatMap(([name, value]) => {
    const number = isGiven(value) ? READERS.get(name)?.(value) : undefined;
    return number === undefined || number === value ? [] : [[name, number]];
  });
  return others.length ? { ...given, ...Object.fromEntries(others) } : given;
}

/** Several ids in one text, each of them once. */
const idsOnce = (given: unknown) =>
  [...new Set(String(given).split(',').filter(Boolean).map(idOf))].join();

const withIds = <Part extends object>(part: Part, name: keyof Part): Part =>
  isGiven(part[name]) ? { ...part, [name]: idsOnce(part[name]) } : part;

const listOf = <One extends object>(given: One[] | undefined) =>
  (given === undefined || Array.isArray(given) ? given : refuseNumber())?.map(inNumbers);

/** The form of a bill with all of its numbers as numbers. */
function withNumbers(form: SaleForm): SaleForm {
  const { details, payways, specials, couponKeys, billGroupon, fin } = form;
  const parts = {
    details: listOf(details),
    payways: listOf(payways),
    specials: listOf(specials),
    couponKeys: listOf(couponKeys),
    fin: fin && withIds(fin, 'verifyBillIds'),
    billGroupon: billGroupon && {
      ...inNumbers(billGroupon),
      coupons: listOf(billGroupon.coupons as { coupon?: object }[])?.map((used) => ({
        ...used,
        coupon: inNumbers(used.coupon ?? {}),
      })),
    },
  };
  const given = Object.entries(parts).filter(([name]) => isGiven(form[name as keyof typeof parts]));
  return {
    ...inNumbers(form),
    ...Object.fromEntries(given),
    ...(form.main && { main: withIds(inNumbers(form.main), 'ownerIds') }),
  };
}

interface Origin extends Pick<Line, 'id' | 'tenantSpuId' | 'colorId' | 'sizeId' | 'num'> {
  kind: BillKind;
  bill: number;
  compId: number;
}

/** The lines of former bills that lines name. */
function originsOf(details: SaleFormLine[], session: Session) {
  const ids = details.flatMap(({ relBillDetId }) => relBillDetId || []);
  const found = ids.length
    ? rows<Origin>(
        `SELECT id, bill, kind, tenantSpuId, colorId, sizeId, compId, num FROM line
         WHERE id IN (SELECT value FROM json_each(?)) AND unitId = ?`,
        JSON.stringify(ids),
        session.unitId,
      )
    : [];
  return new Map(found.map((line) => [line.id, line]));
}

/**
 * Goods that go out on a sale come of an order or of nothing. Those that come back may name the sale on which they were
 * bought, whoever brings them. What is put aside is looked at again when it is sold.
 */
function withOrigins(form: SaleForm, session: Session) {
  const { details = [] } = form;
  const isAside = Number(form.isPend) === 1;
  const origins = originsOf(details, session);
  const isBought = (line: SaleFormLine, origin?: Origin) =>
    origin?.kind === 'sale' && origin.num > 0 && isSameSku(origin, line);
  const lines = details.map((line) => {
    const { relBillDetId, ...own } = line;
    if (!relBillDetId) return line;
    const origin = origins.get(relBillDetId);
    if (!isAside && origin?.kind === 'order') return line;
    if (!(line.num < 0)) return own;
    if (isBought(line, origin)) return line;
    return isAside ? own : refuse('原单据明细不存在');
  });
  const order = isAside
    ? undefined
    : [...origins.values()].find(({ kind }) => kind === 'order')?.bill;
  return { form: { ...form, details: lines }, order };
}

/** What a new sale can say of itself, where its goods don't tell. */
const SAID_OF_SALES: unknown[] = [CollectionBill, OrderBill, RetailStoreBill];

function kindOfSale({ isPend, main }: SaleForm, order?: number): Partial<SaleFormMain> {
  const { srcType, relBillId } = main;
  if (order) return { srcType: OrderBill, relBillId: order };
  if (isRefund(main) && Number(isPend) !== 1) return { srcType, relBillId };
  return { srcType: SAID_OF_SALES.includes(srcType) ? srcType : NormalBill, relBillId: undefined };
}

/** The lines of an order come of nothing: no other one speaks for their price. */
const asFirst = ({ details = [], ...form }: SaleForm): SaleForm => ({
  ...form,
  details: details.map(({ relBillDetId: _origin, ...line }) => line),
});

/** What a form says that its bill is, as far as that is its to say: a saved one stays what it is. */
function withKind(kind: BillKind, given: SaleForm, session: Session): SaleForm {
  const saved = find(kind, given.main.id, session);
  const { form, order } =
    kind === 'sale'
      ? withOrigins(given, session)
      : { form: kind === 'order' ? asFirst(given) : given, order: undefined };
  const { srcType, relBillId } = saved ?? (kind === 'sale' ? kindOfSale(form, order) : form.main);
  const isOfSales = kind !== 'sale' && [CollectionBill, SaleReturnBill].includes(srcType);
  return { ...form, main: { ...form.main, srcType: isOfSales ? NormalBill : srcType, relBillId } };
}

/** The form of a bill as everything behind it may trust it. */
export function readBill(kind: BillKind, given: SaleForm, session: Session): SaleForm {
  const form = withNumbers(given);
  const isFromCustomer = KINDS[kind].party === 'sc_user_cust';
  const payways = isFromCustomer && form.payways?.map((way) => withChannel(way, session));
  const paid = payways ? { ...form, payways } : form;
  return form.main ? withKind(kind, paid, session) : paid;
}

/** A method that saves bills: whoever judges the form, beginning with the right that it asks, sees it as it was read. */
export function allowBill(kind: BillKind, right: Right, save: Handler, asNew = sameForm): Handler {
  const allowed = allow(right, save);
  const read: Handler = (form, session) => {
    // Some of what the form has seen may not be its to name, and is gone once it was read.
    checkSeen(form, session);
    return allowed(readBill(kind, asNew(form as SaleForm), session), session);
  };
  return Object.assign(read, { isAllowed: true });
}

const sameForm = (form: SaleForm) => form;

function newForm(form: SaleForm): SaleForm {
  const { id: _id, ver: _ver, ...main } = form.main ?? {};
  return { ...form, main };
}

/** The same for a method that only makes new ones: whatever its form names, none that is there changes. */
export const allowNewBill = (kind: BillKind, right: Right, save: Handler): Handler =>
  allowBill(kind, right, save, newForm);
