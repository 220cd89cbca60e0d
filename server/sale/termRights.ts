import { BillRecordType } from '../../src/bill/BillRecordType';
import { timeLimitPrice } from '../../src/bill/editor/linePrice';
import { isGiftLine } from '../../src/bill/giftLine';
import { savedLetOffLeft } from '../../src/bill/letOffLeft';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { PRICE_HAS_CHANGED } from '../../src/bill/saveRefusals';
import { Features } from '../../src/core/rights/Features';
import { priceField } from '../../src/goods/editor/GoodsDetail';
import { soldPrice } from '../../src/goods/prices/soldPrice';
import { isSameSku, linesOf } from '../bill/billLines';
import { favorOf, otherCostOf } from '../bill/billMoney';
import { suspendedFor } from '../bill/suspendedBill';
import type { Bill, BillKind } from '../core/billKinds';
import { priceScale, roundPrice, shopParam } from '../core/params';
import { lowestDiscount } from '../core/people/limits';
import { functionsOf } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { wasSent } from '../core/records/once';
import { dateText, find, type Rec } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { favourLeft, ordersOf } from '../orders/orderDeliveries';
import { checkLetOff } from './letOffRights';
import { checkBuyer, wasBegunFor } from './peopleRights';
import {
  lastPrices,
  listPrices,
  priceNow,
  priceTypes,
  timeLimitsOn,
  usualDiscount,
} from './priceNow';
import { returnPriceOf } from './returnPrice';
import { wipeZeroLimit } from './wipeZeroLimit';

const { sale } = Features;

type KnownLine = Pick<
  SaleFormLine,
  'tenantSpuId' | 'colorId' | 'sizeId' | 'typeId' | 'num' | 'realPrice'
>;

/** What somebody agreed before: on the saved or suspended bill, or on the one whose goods come or go. */
interface Agreed {
  lines: KnownLine[];
  /** Those of the saved or suspended bill itself. */
  ownLines: SaleFormLine[];
  /** How many pieces of each the lines of the form have taken. */
  taken: Map<KnownLine, number>;
  favorMoney: number;
  otherCost: number;
}

function agreedBefore(kind: BillKind, form: SaleForm, session: Session): Agreed {
  const { main, details = [] } = form;
  const saved = find(kind, main.id, session) as Bill | undefined;
  const pend = suspendedFor(kind, form, session);
  const suspended = pend?.flag === 1 || pend?.doneBy ? pend : undefined;
  const known = saved ?? suspended;
  const origins = details.flatMap(({ relBillDetId }) => Number(relBillDetId) || []);
  const former = rows<KnownLine & { kind: string }>(
    `SELECT * FROM line WHERE id IN (SELECT value FROM json_each(?)) AND unitId = ?
     AND +kind = 'order'`,
    JSON.stringify(origins),
    session.unitId,
  );
  const ownLines: SaleFormLine[] = saved ? linesOf(saved.id) : (suspended?.details ?? []);
  return {
    lines: [...ownLines, ...former],
    ownLines,
    taken: new Map(),
    favorMoney: savedLetOffLeft(amount(known?.favorMoney), ownLines, details),
    otherCost: amount(known?.otherCost),
  };
}

const isSame = (price: unknown, other: unknown) => Math.abs(amount(price) - amount(other)) <= CENT;

const isAlike = (line: KnownLine, known: KnownLine) =>
  isSameSku(line, known) &&
  isGiftLine(known) === isGiftLine(line) &&
  // What a piece was sold for says nothing of what it brings back.
  amount(known.num) < 0 === amount(line.num) < 0 &&
  isSame(known.realPrice, line.realPrice);

/** How many pieces nobody has agreed to at this price. Other lines of the bill have taken some already. */
function newPieces(line: SaleFormLine, { lines, taken }: Agreed) {
  let open = Math.abs(amount(line.num));
  for (const known of lines) {
    if (!isAlike(line, known)) continue;
    const before = taken.get(known) ?? 0;
    const part = Math.min(open, sum([Math.abs(amount(known.num)), -before]));
    taken.set(known, sum([before, part]));
    open = sum([open, -part]);
  }
  return open;
}

/** What a person without the right to change prices sells by. */
interface Terms {
  main: SaleForm['main'];
  /** The sold pieces that lines of the form bring back, so that none is brought twice. */
  taken: Map<number, number>;
  types: number[];
  minDiscount: number;
  customer?: Rec<'sc_user_cust'>;
  offers: ReturnType<typeof timeLimitsOn>;
  details: SaleFormLine[];
  /** What the saved or suspended sale had, and has no more. */
  gone: SaleFormLine[];
  /** How many pieces of each style lines have taken for others that come back. */
  exchanged: Map<number, number>;
}

const isTaken = (line: SaleFormLine) => amount(line.num) > 0 && !isGiftLine(line);

/** Goods of a sale that it has no more. What costs more than a piece of the same size did is another one. */
function goneFrom(known: SaleFormLine[], details: SaleFormLine[]) {
  const left = details.filter(isTaken).map((line) => ({ ...line, num: amount(line.num) }));
  const byPrice = known
    .filter(isTaken)
    .toSorted((one, other) => amount(one.realPrice) - amount(other.realPrice));
  return byPrice.flatMap((line): SaleFormLine[] => {
    let num = amount(line.num);
    for (const one of left) {
      if (!isSameSku(one, line) || amount(one.realPrice) > amount(line.realPrice) + CENT) continue;
      const kept = Math.min(num, one.num);
      num = sum([num, -kept]);
      one.num = sum([one.num, -kept]);
    }
    return num > 0 ? [{ ...line, num }] : [];
  });
}

function termsFor(kind: BillKind, form: SaleForm, { ownLines }: Agreed, session: Session): Terms {
  const { main, details = [] } = form;
  const day = String(main.proDate || dateText()).slice(0, 10);
  const customer = find('sc_user_cust', main.compId, session);
  // Nobody chooses a customer at whose type of price he may not sell, but he goes on with what others began for him.
  const isServed = customer?.priceType && wasBegunFor(customer.id, kind, form, session);
  return {
    main,
    taken: new Map(),
    types: priceTypes(isServed ? customer : undefined, session),
    minDiscount: lowestDiscount(session),
    customer,
    offers: timeLimitsOn(day, session),
    details,
    gone: goneFrom(ownLines, details),
    exchanged: new Map(),
  };
}

/** Goods that come back bring no more than was paid for them; where nobody knows that, what they cost now. */
function mostBack(line: SaleFormLine, { main, taken, customer }: Terms, session: Session) {
  const asked = { ...line, compId: main.compId, id: main.id };
  const now = () => priceNow(asked, session) ?? 0;
  if (Number(line.relBillDetId) || shopParam('rofa_return_price_mode', session) === '1') {
    return returnPriceOf(asked, session, taken) ?? now();
  }
  const last = lastPrices(line, customer, session);
  return Math.max(now(), ...last, ...last.map((price) => roundPrice(price, session)));
}

/** Whether the screen sells goods at the price of a line. */
function isOnScreen(line: SaleFormLine, style: Rec<'dres_style'>, terms: Terms, session: Session) {
  const { types, minDiscount, customer, offers } = terms;
  const prices = listPrices(style, line);
  // Goods without a price cost nothing there.
  const listed = types.map((type) => soldPrice(prices, type, types[0]));
  const rounded = (exact: number) => roundPrice(exact, session);

  const price = amount(line.realPrice);
  const usual = usualDiscount(style, customer, session);
  const lowest = Math.min(...listed) * Math.min(1, usual, minDiscount);
  if (price >= Math.min(lowest, rounded(lowest)) - CENT) return true;

  const offer = offers.get(style.id);
  const offered = offer ? listed.map((own) => timeLimitPrice(offer, own)) : [];
  const last = lastPrices(line, customer, session);
  return [...last, ...[...offered, ...last].map(rounded)].some((own) => isSame(own, price));
}

/**
 * Whether goods keep the share of their list price that was paid for others of their style, which come back for them or
 * leave the sale. Where more are taken, the price is the average of theirs and what the screen gives.
 */
function isExchanged(line: SaleFormLine, style: Rec<'dres_style'>, terms: Terms, session: Session) {
  const own = { ...terms, taken: new Map<number, number>() };
  const back = [
    ...terms.details
      .filter(({ num }) => amount(num) < 0)
      .map((one) => ({
        line: one,
        num: -amount(one.num),
        paid: () => mostBack(one, own, session),
      })),
    ...terms.gone.map((one) => {
      return { line: one, num: amount(one.num), paid: () => amount(one.realPrice) };
    }),
  ].filter((one) => Number(one.line.tenantSpuId) === style.id);
  const count = sum(back.map(({ num }) => num));
  const before = terms.exchanged.get(style.id) ?? 0;
  const all = amount(line.num);
  const part = Math.min(all, sum([count, -before]));
  if (part <= 0) return false;
  const paid = sum(back.map((one) => one.num * one.paid()));
  const fits = terms.types.some((type) => {
    const listed = (one: SaleFormLine) => soldPrice(listPrices(style, one), type, terms.types[0]);
    const rate = paid / sum(back.map((one) => one.num * listed(one.line)));
    const others = all * amount(line.realPrice) - part * listed(line) * rate;
    // The screen rounds it to the shop's money, which may have no cents.
    if (all === part) return others >= (-all * 10 ** -priceScale(session)) / 2 - CENT;
    return isOnScreen({ ...line, realPrice: others / (all - part) }, style, terms, session);
  });
  if (fits) terms.exchanged.set(style.id, sum([before, part]));
  return fits;
}

/** Refuses a price that the screen doesn't give by itself. */
function checkPrice(line: SaleFormLine, terms: Terms, session: Session) {
  const style = styleOf(line.tenantSpuId, session);
  if (!style) return;
  const most = amount(line.num) < 0 ? mostBack(line, terms, session) : undefined;
  const fits =
    most === undefined
      ? isOnScreen(line, style, terms, session) || isExchanged(line, style, terms, session)
      : amount(line.realPrice) <= most + CENT;
  if (fits) return;

  const prices = listPrices(style, line);
  const isCurrent = [1, 2, 3, 4, 5].some((type) => isSame(prices[priceField(type)], line.price));
  if (!isCurrent) refuse(`货品${style.code}的价格已变更，请核对后重新提交`, PRICE_HAS_CHANGED);
  if (most === undefined) {
    refuse(`您没有修改售价的权限，请核对货品${style.code}的价格`, PRICE_HAS_CHANGED);
  }
  refuse(
    `货品${style.code}每件最多可退${most}元，多退请打开原单据，或请有“修改售价”权限的人保存`,
    PRICE_HAS_CHANGED,
  );
}

/** Refuses gifts and prices that the person may not give, unless somebody has agreed to them. */
function checkLines(
  details: SaleFormLine[],
  agreed: Agreed,
  { mayGive, terms }: { mayGive: boolean; terms?: Terms },
  session: Session,
) {
  for (const line of details) {
    const num = newPieces(line, agreed);
    if (!num) continue;
    const isBack = amount(line.num) < 0;
    const isGiven = isGiftLine(line) && !isBack;
    if (isGiven && !mayGive) refuse('您没有添加赠品的权限');
    // Each piece that comes back may have cost something else.
    if (!isGiven && terms) checkPrice(isBack ? line : { ...line, num }, terms, session);
  }
}

/** Whoever may not change prices, add gifts or wipe change off gets by with what the screen gives. */
function checkTerms(kind: BillKind, form: SaleForm, session: Session) {
  const { main, details = [] } = form;
  const favorMoney = favorOf(form, session);
  const otherCost = otherCostOf(form, session);
  if (favorMoney < 0 || otherCost < 0) refuse('抹零或其他费用不正确');
  const isCollection = kind === 'sale' && Number(main.srcType) === BillRecordType.CollectionBill;
  if (isCollection && !details.length) {
    checkLetOff(form, favorMoney, session);
    return;
  }
  const rights = functionsOf(session);
  const [mayPrice, mayGive] = [sale.modifyPrice, sale.addGift].map((right) =>
    rights.includes(right),
  );
  const whole = sum([Math.abs(amount(main.totalMoney)), favorMoney]);
  const sold = amount(main.totalMoney) < 0 ? [] : details;
  const [mostChange, refusal] = wipeZeroLimit(whole, session, sold);
  if (mayPrice && mayGive && favorMoney <= mostChange) return;
  // What comes back of a saved sale is measured by what was paid for it, but not while it waits.
  const srcType = Number(main.srcType);
  const isMeasured = srcType === BillRecordType.SaleReturnBill && Number(main.relBillId) > 0;
  if (isMeasured && Number(form.isPend) !== 1) return;
  const agreed = agreedBefore(kind, form, session);
  const [order] = ordersOf(details);
  const known = order ? favourLeft(order, form, session) : agreed.favorMoney;
  if (favorMoney > Math.max(mostChange, known) + CENT) refuse(refusal);
  if (!mayPrice && otherCost > agreed.otherCost + CENT && amount(main.totalMoney) < 0) {
    refuse('您没有修改退款金额的权限');
  }
  const terms = mayPrice ? undefined : termsFor(kind, form, agreed, session);
  checkLines(details, agreed, { mayGive, terms }, session);
}

/** Saves a sale or an order whose prices, gifts and wiped-off change are within the person's rights. */
export const withinTerms =
  (kind: BillKind, save: Handler): Handler =>
  (form, session) => {
    const { main } = form;
    // An answer that got lost is given again, whatever has changed since. What is put aside has none.
    if (main && (Number(form.isPend) === 1 || !wasSent(form, session))) {
      checkTerms(kind, form as SaleForm, session);
      checkBuyer(kind, form as SaleForm, session);
    }
    return save(form, session);
  };
