import { BillRecordType } from '../../src/bill/BillRecordType';
import { timeLimitPrice, timeLimitRulesOf } from '../../src/bill/editor/linePrice';
import { roundAmount } from '../../src/bill/editor/roundAmount';
import type { RoundMode } from '../../src/bill/RoundMode';
import type { SaleForm, SaleFormLine } from '../../src/bill/saleForm';
import { PRICE_HAS_CHANGED } from '../../src/bill/saveRefusals';
import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import type { PriceField, Prices } from '../../src/goods/editor/GoodsDetail';
import { soldPrice } from '../../src/goods/prices/soldPrice';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import { linesOf } from '../bill/billLines';
import { favorOf, otherCostOf } from '../bill/billMoney';
import { suspendedFor } from '../bill/suspendedBill';
import type { Bill, BillKind } from '../core/billKinds';
import { priceScale, sellingPriceType, shopParam, specialPriceType } from '../core/params';
import { lowestDiscount } from '../core/people/limits';
import { functionsOf } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { wasSent } from '../core/records/once';
import { dateText, find, get, type Rec, records } from '../core/records/record';
import { discountOf } from '../customer/discountOf';
import { skuRecords } from '../goods/styleDetail';
import { styleOf } from '../goods/styles';
import { runningActs } from '../marketing/promotions';
import { favourLeft, ordersOf } from '../orders/orderDeliveries';
import { checkLetOff } from './letOffRights';
import { checkBuyer } from './peopleRights';
import { returnPriceOf } from './returnPrice';
import { wipeZeroLimit } from './wipeZeroLimit';

const { sale, goods } = Features;
const GIFT = 2;

type KnownLine = Pick<
  SaleFormLine,
  'tenantSpuId' | 'colorId' | 'sizeId' | 'typeId' | 'num' | 'realPrice'
>;

/** What somebody agreed before: on the saved or suspended bill, or on the one whose goods come or go. */
interface Agreed {
  lines: KnownLine[];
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
     AND kind = 'order'`,
    JSON.stringify(origins),
    session.unitId,
  );
  return {
    lines: [...(saved ? linesOf(saved.id) : (suspended?.details ?? [])), ...former],
    taken: new Map(),
    favorMoney: amount(known?.favorMoney),
    otherCost: amount(known?.otherCost),
  };
}

const isGift = ({ typeId }: Pick<SaleFormLine, 'typeId'>) => Number(typeId) === GIFT;

const isSame = (price: unknown, other: unknown) => Math.abs(amount(price) - amount(other)) <= CENT;

const isAlike = (line: KnownLine, known: KnownLine) =>
  Number(known.tenantSpuId) === Number(line.tenantSpuId) &&
  (Number(known.colorId) || 0) === (Number(line.colorId) || 0) &&
  (Number(known.sizeId) || 0) === (Number(line.sizeId) || 0) &&
  isGift(known) === isGift(line) &&
  // What a piece was sold for says nothing of what it brings back.
  amount(known.num) < 0 === amount(line.num) < 0 &&
  isSame(known.realPrice, line.realPrice);

/** Whether somebody has agreed to so many pieces at this price. Other lines of the bill have taken some already. */
function isAgreed(line: SaleFormLine, { lines, taken }: Agreed) {
  let open = Math.abs(amount(line.num));
  for (const known of lines) {
    if (!isAlike(line, known)) continue;
    const before = taken.get(known) ?? 0;
    const part = Math.min(open, sum([Math.abs(amount(known.num)), -before]));
    taken.set(known, sum([before, part]));
    open = sum([open, -part]);
    if (open <= 0) return true;
  }
  return false;
}

/** The numbers of the prices at which the person sells. */
function priceTypes(rights: string[], session: Session): number[] {
  if (shopParam('enable_multiple_stdprice', session) !== '1') return [1];
  const usual = sellingPriceType(session);
  const own = records('sc_dict', { typeId: DictType.priceType, flag: 1 }, session)
    .map(({ codeValue }) => Number(codeValue))
    .filter((type) => rights.includes(goods[`stdprice${type}` as 'stdprice1']));
  return [usual, specialPriceType(session), ...own];
}

/** What a person without the right to change prices sells by. */
interface Terms {
  main: SaleForm['main'];
  /** The sold pieces that lines of the form bring back, so that none is brought twice. */
  taken: Map<number, number>;
  types: number[];
  minDiscount: number;
  customer?: Rec<'sc_user_cust'>;
  offers: ReturnType<typeof timeLimitRulesOf>;
}

function termsFor({ main }: SaleForm, rights: string[], session: Session): Terms {
  const day = String(main.proDate || dateText()).slice(0, 10);
  return {
    main,
    taken: new Map(),
    types: priceTypes(rights, session),
    minDiscount: lowestDiscount(session),
    customer: find('sc_user_cust', main.compId, session),
    offers: timeLimitRulesOf(
      runningActs(day, session).filter(({ actType }) => actType === ActivityType.timeLimitDiscount),
    ),
  };
}

/** The discount that goods have before anybody types one. */
function usualDiscount(style: Rec<'dres_style'>, { customer }: Terms, session: Session) {
  const mode = shopParam('sales_discount_mode', session);
  if (mode === '2') return Number(style.discount) || 1;
  if (mode === '3') return Number(shopParam('unified_sales_discount', session)) || 1;
  if (customer) return discountOf(customer, session) || 1;
  return Number(shopParam('discount_for_guest', session)) || 1;
}

/** What the customer paid last for the goods, and for their colour and size. */
const lastPrices = (
  { tenantSpuId, colorId, sizeId }: SaleFormLine,
  compId: number,
  unitId: number,
) =>
  ['1 = 1', 'colorId = ? AND sizeId = ?'].flatMap((which, index) =>
    rows<{ realPrice: number }>(
      `SELECT realPrice FROM line WHERE kind = 'sale' AND flag = 1 AND num > 0 AND typeId <> ${GIFT}
       AND compId = ? AND unitId = ? AND tenantSpuId = ? AND ${which}
       ORDER BY proDate DESC, id DESC LIMIT 1`,
      compId,
      unitId,
      Number(tenantSpuId),
      ...(index ? [Number(colorId) || 0, Number(sizeId) || 0] : []),
    ).map(({ realPrice }) => realPrice),
  );

/** Goods that come back bring no more than was paid for them. Says whether anybody knows that. */
function checkReturnPrice(line: SaleFormLine, { main, taken }: Terms, session: Session) {
  if (shopParam('rofa_return_price_mode', session) !== '1') return false;
  const { compId, id } = main;
  const paid = returnPriceOf({ ...line, compId, id }, session, taken);
  if (paid === undefined) return false;
  if (amount(line.realPrice) <= paid + CENT) return true;
  const { code } = get('dres_style', line.tenantSpuId, session);
  return refuse(`货品${code}每件最多可退${paid}元，多退请打开原单据`);
}

/** Refuses a price that the screen doesn't give by itself. */
function checkPrice(line: SaleFormLine, terms: Terms, session: Session) {
  const style = styleOf(line.tenantSpuId, session);
  if (!style) return;
  const isReturn = amount(line.num) < 0;
  if (isReturn && checkReturnPrice(line, terms, session)) return;
  const ownPrices = style.priceBySku
    ? skuRecords('dres_shop_sku', style.id).find(
        ({ colorId, sizeId }) => colorId === Number(line.colorId) && sizeId === Number(line.sizeId),
      )
    : undefined;
  const prices: Prices = ownPrices ?? style;
  const priceOf = (type: number) => Number(prices[`stdprice${type}` as PriceField]) || 0;
  const listed = terms.types
    .map((type) => soldPrice(prices, type, terms.types[0]))
    .filter((listPrice) => listPrice > 0);
  const mode = Number(shopParam('sales_price_roundoff_mode', session)) as RoundMode;
  const rounded = (exact: number) => roundAmount(exact, mode, priceScale(session));

  const price = amount(line.realPrice);
  const usual = usualDiscount(style, terms, session);
  const lowest = Math.min(...listed) * Math.min(1, usual, terms.minDiscount);
  const offer = terms.offers.get(Number(line.tenantSpuId));
  const offered = offer ? listed.map((own) => rounded(timeLimitPrice(offer, own))) : [];
  const highest = Math.min(Math.max(...listed) * Math.max(1, usual), ...offered);
  const fits = isReturn
    ? price <= Math.max(highest, rounded(highest)) + CENT
    : price >= Math.min(lowest, rounded(lowest)) - CENT;
  if (!listed.length || fits) return;

  if (!isReturn && offered.some((own) => isSame(own, price))) return;
  const compId = shopParam('sales_use_lastsaleprice', session) === '1' && terms.customer?.id;
  if (compId && lastPrices(line, compId, session.unitId).some((last) => isSame(last, price)))
    return;

  const isCurrent = [1, 2, 3, 4, 5].some((type) => isSame(priceOf(type), line.price));
  if (isCurrent) refuse(`您没有修改售价的权限，请核对货品${style.code}的价格`);
  refuse(`货品${style.code}的价格已变更，请核对后重新提交`, PRICE_HAS_CHANGED);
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
  const [prices, gifts] = [sale.modifyPrice, sale.addGift].map((right) => rights.includes(right));
  const [mostChange, refusal] = wipeZeroLimit(session);
  if (prices && gifts && favorMoney <= mostChange) return;
  // What comes back of a saved sale is measured by what was paid for it, but not while it waits.
  const srcType = Number(main.srcType);
  const isMeasured = srcType === BillRecordType.SaleReturnBill && Number(main.relBillId) > 0;
  if (isMeasured && Number(form.isPend) !== 1) return;
  const agreed = agreedBefore(kind, form, session);
  const [order] = ordersOf(details);
  const known = order ? favourLeft(order, form, session) : agreed.favorMoney;
  if (favorMoney > Math.max(mostChange, known) + CENT) refuse(refusal);
  if (!prices && otherCost > agreed.otherCost + CENT && amount(main.totalMoney) < 0) {
    refuse('您没有修改退款金额的权限');
  }
  const terms = prices ? undefined : termsFor(form, rights, session);
  for (const line of details) {
    if (isAgreed(line, agreed)) continue;
    const isGiven = isGift(line) && amount(line.num) > 0;
    if (isGiven && !gifts) refuse('您没有添加赠品的权限');
    if (!isGiven && terms) checkPrice(line, terms, session);
  }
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
