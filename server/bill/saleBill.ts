import { BillRecordType } from '../../src/bill/BillRecordType';
import { isGiftLine } from '../../src/bill/giftLine';
import { convertToAccountType, UN_PAY_ONLINE_TYPEID } from '../../src/bill/PayTypes';
import { onlineWayOf, REFUNDED } from '../../src/bill/payment/onlineWays';
import { worthOf } from '../../src/bill/refund/worthOf';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import type { Bill, Line } from '../core/billKinds';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { listWorth, sum } from '../core/records/amounts';
import { withCaptions } from '../core/records/captions';
import { rows } from '../core/records/db';
import { type Counted, total } from '../core/records/ledger';
import { find, type Rec, records, roundMoney } from '../core/records/record';
import { say } from '../core/texts/say';
import { paidRankOf } from '../customer/runningRanks';
import { styleOf } from '../goods/styles';
import { couponsOfBill } from '../marketing/heldCoupons';
import { actOfLine, couponsOf, hasGivenCoupons } from '../marketing/promotions';
import { openDeposits } from '../orders/orderDeliveries';
import { returnedOf, returnFlagOf } from '../sale/goodsLeft';
import { onlineMoneyLeft, waysBack } from '../sale/moneyBack';
import { endedSince, owedWith } from '../standing/account';
import type { Standing } from '../standing/standing';
import { customerAccount } from '../standing/standingOf';
import { type Sku, skuKey } from '../stock/openGoods';
import { linesOf } from './billLines';
import { billBalance, keepsDebtApart, lackedBefore } from './billMoney';
import { cashBackBill } from './cashBackBill';
import { LISTED_AS_REFUNDED } from './onlineMoney';
import { letOffMoney, soldMoney } from './sold';
import { isUnsold } from './unsold';

/** The words by which lists know the wallet of an online payment. */
const WALLETS: Record<number, string> = { 2: 'alipay', 256: 'wechat' };

const PAY_STATES: Record<number, string> = { 1: '已支付', [REFUNDED]: '已退款' };

/** The online payment of a bill as its list row shows it. */
export function onlineSummary({ form }: Bill) {
  const online = onlineWayOf(form.payways);
  if (!online) return {};
  const isUnknown = Number(online.typeId) === UN_PAY_ONLINE_TYPEID;
  return {
    onlinePayMoney: online.money,
    onlinePayFlag: online.payFlag === REFUNDED ? LISTED_AS_REFUNDED : online.payFlag,
    onlinePayType: isUnknown
      ? 'unCodeScan'
      : (WALLETS[convertToAccountType(Number(online.typeId))] ?? 'undefine'),
  };
}

/** A bill as a row of a list. */
export function billRow(bill: Bill, session: Session) {
  const { form, terms: _terms, scoreTerms: _scoreTerms, settledAs: _settledAs, ...head } = bill;
  const payways = form.payways ?? [];
  return {
    ...head,
    ...onlineSummary(bill),
    balance: billBalance(bill),
    payways: withCaptions(payways, session),
    usedCoupon: Boolean(form.couponKeys?.length),
    billGroupon: form.billGroupon,
    hasDelivery: bill.logisFlag === 1,
    ...(bill.kind === 'sale' && {
      rank: find('sc_user_cust', bill.compId, session)?.rank,
      svip: bill.compId > 0 ? paidRankOf(bill.compId, session) : undefined,
      hasGrantCoupon: hasGivenCoupons(bill.id),
      hasBilledCash: Boolean(cashBackBill(bill.id)),
      letOff: letOffMoney(bill.id),
      settledLater: settledSince(bill),
      offDebtMoney: offDebtIn(bill, session),
      returnFlag: returnFlagOf(bill.id),
      isSold: !isUnsold(bill),
    }),
  };
}

const seesStockOf = (shopId: number, session: Session) =>
  shopId === session.shopId || may(Features.other.showMultiShopStock, session);

/** A line of any bill, as far as pages say more of it. */
interface Piece extends Sku {
  shopId: number;
  price?: number;
  realPrice?: number;
  spuCode?: string;
  unit?: string | number;
  cost?: number;
}

/** Lines with what the goods behind them say, but for what the shop paid for them. */
export function detailRows<Row extends Piece>(lines: Row[], session: Session) {
  return lines.map(({ cost: _cost, ...line }) => {
    const style = styleOf(line.tenantSpuId, session);
    return {
      ...line,
      discount: line.price ? roundMoney((line.realPrice ?? line.price) / line.price) : 1,
      dresCode: style?.code ?? line.spuCode ?? '',
      dresName: style?.name ?? '',
      docId: style?.docId ?? '',
      unit: line.unit || style?.unit,
      suppId: style?.suppId,
      servFlag: style?.servFlag ?? 0,
      shopSpuFlag: style && style.flag >= 0 ? 1 : -1,
      dresBranchSpu: { special: style?.special ?? 0, flag: style?.flag },
      ...(seesStockOf(line.shopId, session) && {
        invNum: total('stock', line.shopId, line.tenantSpuId, line.colorId, line.sizeId),
      }),
    };
  });
}

function benefits(bill: Bill, lines: Line[]) {
  // Goods that come back bring theirs back too.
  const below = (some: Line[]) => sum(some.map((line) => listWorth(line) - line.money));
  const priced = lines.filter((line) => !isGiftLine(line));
  const items = [
    { title: '折扣优惠', money: below(priced.filter(({ num }) => num > 0)) },
    { title: '退货扣回的优惠', money: below(priced.filter(({ num }) => num < 0)) },
    { title: '赠品', money: below(lines.filter(isGiftLine)) },
    { title: '活动优惠', money: bill.actMoney },
    { title: '优惠券', money: bill.coupMoney },
    { title: '积分抵扣', money: bill.scoreMoney },
    { title: '抹零', money: bill.favorMoney },
  ]
    .map(({ title, money }) => ({ title: say(title), money: roundMoney(Number(money) || 0) }))
    .filter(({ money }) => money !== 0);
  return { total: sum(items.map(({ money }) => money)), items };
}

function listPriceSums({ timesCardDeductionMoney: worth }: Bill, lines: Line[]) {
  // What somebody gets for a visit pass has no price of its own, only its share of what the pass cost.
  if (worth) return { total: worth };
  const of = (some: Line[]) => sum(some.map(listWorth));
  return {
    sales: of(lines.filter(({ num }) => num > 0)),
    back: of(lines.filter(({ num }) => num < 0)),
    total: of(lines),
  };
}

/** The colours and sizes that a customer had bought before a bill of his. */
export function boughtBefore({ id, kind, compId }: Pick<Bill, 'id' | 'kind' | 'compId'>) {
  if (kind === 'purchase' || kind === 'purchaseOrder' || !compId) return new Set<string>();
  const found = rows<Sku>(
    `SELECT DISTINCT tenantSpuId, colorId, sizeId FROM line
     WHERE compId = ? AND kind = 'sale' AND flag = 1 AND num > 0 AND bill < ?`,
    compId,
    id,
  );
  return new Set(found.map(skuKey));
}

/** Of what a bill gives back, the part that nobody had paid: no money that anybody has. */
const neverPaidOf = (bill: Bill, standing?: Standing) =>
  bill.due < 0 ? Math.min(Math.max(0, billBalance(bill)), standing?.neverPaid ?? 0) : 0;

/** What was paid or brought beyond that came off what was owed beside it, as far as anything was. */
function offDebtOf(bill: Bill, neverPaid: number, session: Session) {
  const { kind, id, compId, due } = bill;
  const open = sum([billBalance(bill), -neverPaid]);
  const isTold = kind === 'sale' || (kind === 'purchase' && due < 0);
  if (!isTold || open <= 0 || !compId) return 0;
  const { customerBalance, providerBalance } = Generals;
  if (!maySee(kind === 'sale' ? customerBalance : providerBalance, session)) return 0;
  const kinds: Counted[] = keepsDebtApart(session) ? ['balance'] : ['balance', 'stored'];
  const owed = -lackedBefore(id, compId, ...kinds);
  return Math.max(0, Math.min(open, sum([owed, -neverPaid])));
}

/** How much of a bill's debt has ended since: it was paid, let off, or went with goods that came back. */
const settledLater = (bill: Bill, owed = -billBalance(bill)) =>
  Math.max(0, sum([-billBalance(bill), -owed]));

/** What is owed on a bill beyond what it left open: who exchanges goods that aren't paid yet owes as much for the new ones. */
const movedDebt = (bill: Bill, owed = 0) =>
  Math.max(0, sum([owed, -Math.max(0, -billBalance(bill))]));

/** The same of a sale in a list, most of which left nothing open. */
function settledSince(sale: Bill) {
  if (sale.compId <= 0 || billBalance(sale) >= 0) return 0;
  const { bills } = customerAccount(sale.compId);
  const standing = bills.get(sale.id);
  return settledLater(sale, standing && owedWith(standing, bills));
}

/** What a sale in a list has taken off older debts: most of them took nothing. */
function offDebtIn(sale: Bill, session: Session) {
  if (sale.compId <= 0 || billBalance(sale) <= 0) return 0;
  const { bills } = customerAccount(sale.compId, [sale.id]);
  return offDebtOf(sale, neverPaidOf(sale, bills.get(sale.id)), session);
}

/** What a supplier is owed for the goods that came after those of a bill, less what went back. */
function owedSince({ id, compId }: Bill, session: Session) {
  const later = records('purchase', { compId, flag: 1 }, session).filter((one) => one.id > id);
  // What was paid beyond the price of one is a payment like others.
  const isOwed = (one: Bill) => one.due < 0 || billBalance(one) < 0;
  return Math.max(0, sum((later as Bill[]).filter(isOwed).map((one) => -billBalance(one))));
}

/** What is owed of a bill, at most: a supplier's payments name no purchase, and pay the oldest first. */
function owedOf(bill: Bill, standings: ReadonlyMap<number, Standing>, session: Session) {
  const { kind, compId, flag } = bill;
  const leftDebt = flag === 1 && billBalance(bill) < 0;
  if (kind === 'purchase' && leftDebt && compId && maySee(Generals.providerBalance, session)) {
    // What was paid with orders waits for their goods.
    const owed = sum([-total('balance', compId), openDeposits(compId)]);
    return Math.max(0, Math.min(-billBalance(bill), sum([owed, -owedSince(bill, session)])));
  }
  const standing = standings.get(bill.id);
  return standing && owedWith(standing, standings);
}

/**
 * The bills that have settled what a sale left open, and how much of it: by money, by goods that came back, or by letting
 * it off. Beside them are the one that is still to pay it, and the sale itself for what its customer's own money paid;
 * below 0 what these had paid of it and the sale names as his own money since.
 */
export function settledBy(sale: Bill) {
  const { bills } = customerAccount(sale.compId, [sale.id]);
  const standing = bills.get(sale.id);
  const settled = new Map(sale.verifiedBy ? [[sale.verifiedBy, 0]] : []);
  if (!standing) return settled;
  for (const [bill, money] of endedSince(standing, bills)) settled.set(bill, money);
  const all = settledLater(sale, owedWith(standing, bills));
  const ownMoney = sum([all, -sum([...settled.values()])]);
  return ownMoney ? settled.set(sale.id, ownMoney) : settled;
}

/** The activities that count on a bill. */
const actsOf = ({ actIds = [] }: Pick<Bill['form'], 'actIds'>) =>
  actIds.filter((id) => id > 0).map((actId) => ({ actId }));

/** A bill whole, as details, editors and printers read it. */
export function fullBill(bill: Bill, session: Session) {
  const lines = linesOf(bill.id);
  const done = returnedOf(bill.id);
  const left = new Map(lines.map(({ id, num }) => [id, Math.max(0, num - (done.get(id) ?? 0))]));
  const { bills: standings } = customerAccount(bill.kind === 'sale' ? bill.compId : 0, [bill.id]);
  const standing = standings.get(bill.id);
  const known = boughtBefore(bill);
  const { form, ...head } = bill;
  const { payways, fin, specials = [], ...parts } = form;
  const isReturn = bill.srcType === BillRecordType.SaleReturnBill;
  const hasLeft = lines.some(({ id, num }) => num > 0 && (left.get(id) ?? 0) > 0);
  const returnFlag = returnFlagOf(bill.id, done);
  const goods = lines.reduce((all, line) => all + worthOf(line), 0);
  const { kind: _kind, terms: _terms, scoreTerms: _score, settledAs: _settledAs, ...main } = head;
  const cashBack = bill.kind === 'sale' ? cashBackBill(bill.id) : undefined;
  const [captioned] = withCaptions([main], session);
  const neverPaid = neverPaidOf(bill, standing);
  const owed = owedOf(bill, standings, session);
  /** Pieces that somebody else has brought with the receipt are still in its customer's account. */
  const moneyForReturn = (id: number) => {
    const { num = 0, money = 0 } = standing?.goods?.lines.get(id) ?? {};
    return num ? roundMoney((money * (left.get(id) ?? 0)) / num) : 0;
  };
  return {
    ...parts,
    isPend: 0,
    main: {
      ...captioned,
      compName: captioned.vxCaption.compId ?? '',
      returnFlag,
      finIoId: bill.id,
      origPriceSum: listPriceSums(bill, lines),
      benefits: benefits(bill, lines),
      onlinePayMoneyRemain: onlineMoneyLeft(bill),
      unpaidMoney: standing?.owed ?? 0,
      settledLater: settledLater(bill, owed),
      movedDebt: movedDebt(bill, owed),
      neverPaid,
      offDebtMoney: offDebtOf(bill, neverPaid, session),
      ...(bill.kind === 'sale' && { isSold: !isUnsold(bill) }),
      logisFlag: bill.logisFlag ?? 0,
      verifyBillNo: bill.form.fin?.verifyBillIds ?? '',
    },
    details: withCaptions(
      detailRows(lines, session).map((line) => ({
        ...line,
        ...actOfLine(parts.actIds ?? [], line, session),
        isGift: isGiftLine(line),
        repFlag: known.has(skuKey(line)) ? 1 : 0,
        returnNum: done.get(line.id) ?? 0,
        moneyForReturn: moneyForReturn(line.id),
        deductionScore: goods > 0 ? roundMoney((bill.usedScore * worthOf(line)) / goods) : 0,
      })),
      session,
    ),
    payways: withCaptions(
      payways.map((payway, index) => ({
        id: index + 1,
        ...payway,
        vxCaption: { payFlag: say(PAY_STATES[Number(payway.payFlag)] ?? '未支付') },
      })),
      session,
    ),
    fin: {
      ...fin,
      balance: billBalance(bill),
      payMoney: bill.payMoney,
      storeValueCost: bill.storedPaid,
      giftPayMoney: bill.giftPaid,
      payBillNo: form.payBillNo,
    },
    specials: specials.map((special) => ({
      ...special,
      matCode: special.matCode ?? find('specialGoods', special.matId, session)?.code,
    })),
    acts: actsOf(parts),
    coups: parts.couponKeys ?? [],
    ...(cashBack && {
      billedCash: { flag: 1, giftsMoney: cashBack.giftsMoney },
    }),
    billGivenCoupons: couponsOfBill(bill.id, session),
    canRefund: bill.flag === 1 && !isUnsold(bill) && !isReturn && hasLeft && !bill.timesCardId,
    // A deposit is on no way to pay, so those ways wouldn't bring it back.
    canRefundViaOriginalPath:
      bill.flag === 1 && !isReturn && !returnFlag && payways.length > 0 && !bill.prepaid,
    ...(standing &&
      !isReturn && { waysBack: withCaptions(waysBack(bill, standing, session), session) }),
    // Also where they pay another sale by now: this one still has their money off.
    hasRefundableCoupons: couponsOf(bill).length > 0 && !bill.terms?.couponsBack,
    scoreDigest: bill.score ? [say(`消费${soldMoney(bill)}元，积${bill.score}分`)] : [],
  };
}

/** A line as the page of its bill has it. */
export type ShownLine = ReturnType<typeof fullBill>['details'][number];

/** A suspended bill in the same shape. */
export function fullPending(pend: Rec<'pend'>, session: Session) {
  const { form, details, billKind: _kind, ...main } = pend;
  const [captioned] = withCaptions([main], session);
  return {
    ...form,
    isPend: 1,
    acts: actsOf(pend.form),
    pendId: pend.id,
    main: { ...captioned, compName: captioned.vxCaption.compId ?? '' },
    details: withCaptions(
      detailRows(
        details.map((line: Line) => ({ ...line, shopId: pend.shopId })),
        session,
      ),
      session,
    ),
  };
}
