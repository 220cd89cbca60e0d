import type { BillType } from '../../src/bill/BillType';
import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import { Generals } from '../../src/core/rights/Generals';
import { HIDDEN } from '../../src/core/texts/hidden';
import { withDecimals, withThousands } from '../../src/core/texts/withDecimals';
import { freeBalance } from '../../src/customer/heldMoney';
import type { LaterMoney } from '../bill/accountMoney';
import { balancesOf, isStored, seenMoney, wayOfMoney } from '../bill/billMoney';
import type { BillKind } from '../core/billKinds';
import {
  centered,
  centeredLines,
  line,
  rule,
  table,
  textWidth,
} from '../core/documents/printLayout';
import { priceScale } from '../core/params';
import { maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { find, type Rec, records, roundMoney } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { openDeposits } from '../orders/orderDeliveries';
import type { Sku } from '../stock/openGoods';
import { chosenColumns, countOf, type GoodsStyle, goodsMarkup, type PaperLine } from './printGoods';
import type { Say, Word } from './printWords';

/** A bill as its pages read it, too. */
export interface PaperBill {
  main: Rec<BillKind> & {
    compName?: string;
    neverPaid?: number;
    offDebtMoney?: number;
    settledLater?: number;
    movedDebt?: number;
    endedMoney?: number;
    vxCaption?: { compId?: string; ownerId?: string; ownerIds?: string };
  };
  details?: PaperLine[];
  payways?: (SaleFormPayWay & { vxCaption?: { accountId?: string } })[];
  fin?: { balance?: number; verifyMoney?: number };
  billGroupon?: { deductionMoney: number };
  change?: number;
}

export interface PaperTransfer extends Rec<'transfer' | 'chainTransfer'> {
  billDetails?: (Sku & Partial<PaperLine> & { commitNum: number })[];
  /** The sender's, for the shop that receives it. */
  outBillNo?: string;
  vxCaption?: { shopId?: string; otherShopId?: string; deliver?: string };
}

/** Who is on the other side of a bill, and what its money is called. */
interface Side {
  party?: 'customer' | 'supplier';
  /** Words for what is due and what was paid, when goods go out and when they come back. */
  due: [Word, Word];
  paid: [Word, Word];
}

const SOLD: Side = {
  party: 'customer',
  due: ['due', 'toReturn'],
  paid: ['received', 'returned'],
};
const BOUGHT: Side = { party: 'supplier', due: ['toPay', 'due'], paid: ['paid', 'received'] };

export interface PaperKind {
  billType: BillType;
  /** Its title, and that of a bill by which goods or money go back. */
  titles: [Word, Word?];
  isBought?: boolean;
  /** Its money is a payment, and there are no goods. */
  isMoneyOnly?: boolean;
  /** Nobody owes for its goods before they have come. */
  isOrder?: boolean;
}

export interface PaperStyle extends Omit<GoodsStyle, 'money'> {
  hasCode: boolean;
  /** A day as its readers write it. */
  day(time: unknown): string;
  dayOfYear(day: string): string;
  /** Such an amount with the shop's currency. */
  inCurrency(amount: string): string;
  /** The name of an account, which its readers understand as long as the shop hasn't chosen another. */
  accountName(name: string): string;
  /** It is drawn anew whenever its customer looks at it. */
  isOnPhone?: boolean;
}

const CASH = PayTypes[0];

type Row = [label: string, value: string, isStrong?: boolean];

const strong = (text: string) => line({ text, align: 'center', isStrong: true });

/** What there is to know about a bill, for lines of so many letters. */
export const factIn = (width: number) => (label: string, value: unknown) =>
  line({ text: `${label}: ${value}`, width });

/** Names to the left, amounts to the right. */
export function amounts(rows: Row[], width: number) {
  if (!rows.length) return [];
  const right = Math.min(Math.max(...rows.map(([, value]) => textWidth(value))), width - 9);
  const left = width - right - 1;
  return table(
    [left, right],
    rows.map(([label, value, isStrong]) =>
      line({ text: label, isStrong, width: left }, { text: value, align: 'right', isStrong }),
    ),
  );
}

/** Amounts as papers write them. */
export function plainMoney({ figure }: Pick<PaperStyle, 'figure'>, session: Session) {
  const scale = priceScale(session);
  return (given: unknown) => figure(withDecimals(roundMoney(amount(given)), scale));
}

/** The same for a bill. Who reads a bill without its money gets it without on paper, too. */
function moneyFor(totalMoney: unknown, lines: PaperLine[], paper: PaperStyle, session: Session) {
  const shown = plainMoney(paper, session);
  const isHidden = totalMoney === undefined || lines.some(({ money }) => money === undefined);
  return (given: unknown) => (isHidden ? HIDDEN : shown(given));
}

/** What the cashier got in notes and gave back. */
function cashRows(
  { payways = [], change }: PaperBill,
  say: Say,
  money: GoodsStyle['money'],
): Row[] {
  const back = amount(change);
  const inCash = payways.filter(({ typeId }) => Number(typeId) === CASH);
  const cash = sum(inCash.map((way) => amount(way.money)));
  if (back <= 0 || cash <= 0) return [];
  return [
    [say('cashGiven'), money(sum([cash, back]))],
    [say('change'), money(back), true],
  ];
}

function paymentRows(bill: PaperBill, change: number, say: Say, money: GoodsStyle['money']): Row[] {
  const { main, payways = [], fin = {}, billGroupon } = bill;
  const rows = payways.map((way): Row => {
    const isGift = Number(way.typeId) === 33554432;
    const stored = isGift ? say('giftPay') : say('storedPay');
    const name = isStored(way) ? stored : way.vxCaption?.accountId;
    const isOpen = Number(way.payFlag) !== 1;
    return [`· ${name}${isOpen ? ` (${say('unpaid')})` : ''}`, money(way.money)];
  });
  const groupon = amount(main.grouponPaid ?? billGroupon?.deductionMoney);
  const prepaid = amount(main.prepaid);
  const byCard = amount(main.timesCardDeductionMoney);
  return [
    ...rows,
    ...(groupon ? [[`· ${say('voucher')}`, money(groupon)] as Row] : []),
    ...(prepaid ? [[`· ${say('deposit')}`, money(prepaid)] as Row] : []),
    ...(byCard ? [[`· ${say('timesCardPay')}`, money(byCard)] as Row] : []),
    ...cashRows(bill, say, money),
    ...(change > 0 ? [[say('change'), money(change), true] as Row] : []),
    ...(fin.verifyMoney && !main.verified
      ? [[say('verified'), money(fin.verifyMoney)] as Row]
      : []),
  ];
}

/** What is taken off the goods of a bill and what comes on top: with these they come to what is due. */
export function priceChanges({ main, details = [] }: PaperBill, due: number, isBought = false) {
  const goods = sum(details.map((own) => amount(own.money)));
  const way = wayOfMoney(main, goods);
  const taken: [Word, number][] = [
    ['activity', -amount(main.actMoney)],
    ['coupon', -amount(main.coupMoney)],
    ['scorePaid', -amount(main.scoreMoney)],
    ['favor', -way * amount(main.favorMoney)],
    ['otherCost', way * amount(main.otherCost)],
    ['verified', -amount(main.verified)],
  ];
  // The shop may round what its goods come to.
  const rounding = sum([due, -goods, ...taken.map(([, own]) => -own)]);
  const isRounded = !isBought && goods > 0 && due > 0 && Math.abs(rounding) > CENT;
  if (isRounded) taken.push(['rounding', rounding]);
  return taken.filter(([, own]) => own);
}

/** What came for an order after its own day stands by itself, with its day. */
const datedPayways = ({ main, payways = [] }: PaperBill, dayOfYear: PaperStyle['dayOfYear']) =>
  payways.flatMap((way) => {
    const later = ((main.laterMoney ?? []) as LaterMoney[]).filter(
      ({ accountId, money }) =>
        accountId === Number(way.accountId) && money * amount(way.money) > 0,
    );
    const atOnce = sum([amount(way.money), ...later.map(({ money }) => -money)]);
    const dated = later.map(({ day, money }) => {
      const accountId = `${way.vxCaption?.accountId} ${dayOfYear(day)}`;
      return { ...way, money, vxCaption: { accountId } };
    });
    return atOnce ? [{ ...way, money: atOnce }, ...dated] : dated;
  });

/** What the goods come to, what is taken off, what is due, how it was paid and what is left. */
function moneyRows(
  bill: PaperBill,
  kind: PaperKind,
  { say, money, ...paper }: GoodsStyle & PaperStyle,
): Row[] {
  const { main } = bill;
  const named = (bill.payways ?? []).map((way) => {
    const accountId = paper.accountName(way.vxCaption?.accountId || way.name || '');
    return { ...way, vxCaption: { accountId } };
  });
  const payways = kind.isOrder ? datedPayways({ ...bill, payways: named }, paper.dayOfYear) : named;
  const { due: dueWords, paid: paidWords } = kind.isBought ? BOUGHT : SOLD;
  const byCard = amount(main.timesCardDeductionMoney);
  const due = byCard || amount(main.due ?? main.totalMoney);
  const side = due < 0 ? 1 : 0;
  const changes = priceChanges(bill, due, kind.isBought);
  const paidWays = payways.filter((way) => Number(way.payFlag) === 1);
  const groupon = amount(main.grouponPaid);
  const prepaid = amount(main.prepaid);
  const paid = sum([...paidWays.map((way) => amount(way.money)), groupon, prepaid, byCard]);
  const balance = roundMoney(amount(bill.fin?.balance));
  // Without a name nobody can come back for his money: what is over goes back at once.
  const change = !Number(main.compId) && due >= 0 ? Math.max(0, balance) : 0;
  // Said where the sums stand; among the goods there is no room.
  const inCurrency = (text: string) => (text === HIDDEN ? text : paper.inCurrency(text));
  const neverPaid = amount(main.neverPaid);
  const offDebtMoney = amount(main.offDebtMoney);
  const later = amount(main.settledLater);
  // Who has paid ordered goods himself leaves its deposit over.
  const settled = kind.isOrder ? later : Math.min(later, Math.max(0, -balance));
  const endedMoney = amount(main.endedMoney);
  const movedDebt = kind.isMoneyOnly ? 0 : amount(main.movedDebt);
  const left = change
    ? 0
    : sum([balance, -neverPaid, -offDebtMoney, settled, endedMoney, -movedDebt]);
  const isBack = paid < 0 || (!paid && due < 0);
  // What went the other way, such as a deposit that was given back, is no second payment.
  const ways = payways.map((way) => ({ ...way, money: amount(way.money) * (isBack ? -1 : 1) }));
  return [
    ...changes.map(([word, own]): Row => [say(word), money(own)]),
    ...(kind.isMoneyOnly
      ? []
      : [[say(dueWords[side]), inCurrency(money(Math.abs(due))), true] as Row]),
    [say(paidWords[isBack ? 1 : 0]), inCurrency(money(Math.abs(paid))), true],
    ...paymentRows({ ...bill, payways: ways }, change, say, money),
    ...(neverPaid ? [[say('neverPaid'), money(neverPaid)] as Row] : []),
    ...(offDebtMoney ? [[say('offDebt'), money(offDebtMoney)] as Row] : []),
    ...(settled
      ? [[say(kind.isOrder ? 'onDelivery' : 'settledLater'), money(settled)] as Row]
      : []),
    ...(endedMoney ? [[say('cancelled'), money(endedMoney)] as Row] : []),
    ...(movedDebt ? [[say('movedDebt'), money(movedDebt)] as Row] : []),
    ...(left < -CENT && !kind.isMoneyOnly
      ? [[say(kind.isOrder ? 'toBePaid' : 'debt'), money(-left), true] as Row]
      : []),
    ...(left > CENT && !kind.isMoneyOnly ? [[say('credit'), money(left)] as Row] : []),
  ];
}

/** What the other side has at the shop now, as far as the shop wants it on its papers. */
function accountRows(
  bill: PaperBill,
  kind: PaperKind,
  style: GoodsStyle & Pick<PaperStyle, 'isOnPhone' | 'figure'>,
  session: Session,
): Row[] {
  const { main } = bill;
  const { say, money, figure, isOnPhone } = style;
  const earned = amount(main.score);
  const rows: Row[] = earned ? [[say('scoreEarned'), figure(withThousands(earned))]] : [];
  // Paper keeps what he had that day: whoever has the address would follow it for ever.
  if (isOnPhone || !Number(main.compId)) return rows;
  const columns = chosenColumns(style, session);
  const all = balancesOf(Number(main.compId), session);
  const ofSupplier = maySee(Generals.providerBalance, session) ? { balance: all.balance } : {};
  const orderRestMoney = openDeposits(Number(main.compId));
  const { score, balance }: Partial<typeof all> = kind.isBought
    ? ofSupplier
    : seenMoney({ ...all, balance: freeBalance({ ...all, orderRestMoney }) }, session);
  if (score !== undefined && columns.some(({ name }) => name === 'score'))
    rows.push([say('scoreTotal'), figure(withThousands(score))]);
  const shown = columns.find(({ name }) => name === 'balance');
  if (shown && balance !== undefined) {
    rows.push([say(balance < 0 ? 'owed' : 'balance'), money(Math.abs(balance)), shown.isStrong]);
  }
  return rows;
}

/** A customer's name as papers have it: Japanese and Korean ones are polite. */
export function politeName(name: string, say: Say) {
  const title = say('honorific');
  return name.endsWith(title) ? name : `${name} ${title}`;
}

/** A side that the person may not know stays hidden on paper, too. */
function partyName({ main }: PaperBill, isBought: boolean | undefined, say: Say, session: Session) {
  if (isBought && !maySee(Generals.provider, session)) return HIDDEN;
  const name = main.compName || main.vxCaption?.compId || '';
  if (isBought) return name;
  return name ? politeName(name, say) : say('guest');
}

export interface PaperFrame {
  title: string;
  shopId: unknown;
  width: number;
  say: Say;
  settings: GoodsStyle['settings'];
}

/** What every paper begins with, and what it ends with. */
export function framed(
  { title, shopId, width, settings }: PaperFrame,
  body: string[],
  session: Session,
) {
  const shop = find('shop', shopId, session) ?? find('shop', session.shopId, session);
  const { printTitle, printFooter } = settings.setting;
  // Large letters take the room of two.
  const name = String(shop?.name ?? '');
  const size = textWidth(name) * 2 <= width ? '^^^' : '^^';
  return [
    ...(printTitle ? centeredLines(printTitle, width) : []),
    ...centeredLines(name, width, size),
    strong(title),
    ...body,
    ...(printFooter ? centeredLines(printFooter, width) : []),
  ];
}

function shopLines(shopId: unknown, { say, width }: PaperStyle, session: Session) {
  const shop = find('shop', shopId, session);
  return [
    ...(shop?.telephone ? [centered(`${say('phone')}: ${shop.telephone}`)] : []),
    ...(shop?.detailAddr ? centeredLines(shop.detailAddr, width) : []),
  ];
}

/** Where the shop's customers can send money, as far as it wants that on its papers. */
const printedAccounts = (shopId: unknown, width: number, session: Session) =>
  records('account', { shopId, printFlag: 1, flag: 1 }, session)
    .sort((a, b) => a.showOrder - b.showOrder)
    .flatMap(({ name, bankingName, acctNo }) =>
      centeredLines([name, bankingName, acctNo].filter(Boolean).join(' '), width),
    );

/** Scanned where bills are searched. */
const billCode = (billNo: unknown) => {
  const code = String(billNo ?? '').replace(/[^\w-]/g, '');
  return code ? [`{code:${code};option:code128,2,56,hri}`] : [];
};

/** A bill with everything that its details say, as one paper. */
export function billPaper(
  bill: PaperBill,
  kind: PaperKind,
  paper: PaperStyle,
  session: Session,
): string {
  const { main, details = [] } = bill;
  const { say, width, hasCode } = paper;
  const fact = factIn(width);
  const money = moneyFor(main.totalMoney, details, paper, session);
  const style = { ...paper, money };
  const isReturn =
    amount(main.totalNum) < 0 || amount(kind.isMoneyOnly ? main.payMoney : main.due) < 0;
  const title = say((isReturn && kind.titles[1]) || kind.titles[0]);
  const staff = main.vxCaption?.ownerIds || main.vxCaption?.ownerId;
  const time = String(main.createdDate ?? '').slice(11, 16);
  const goods = goodsMarkup(details, style, session);
  const pieces = countOf(details, paper);
  const total = roundMoney(sum(details.map((own) => amount(own.money))));
  const rows = moneyRows(bill, kind, style);
  return framed(
    { ...paper, title, shopId: main.shopId },
    [
      // Nobody may take it for a bill in force.
      ...(main.flag < 0 ? [strong(say('cancelled'))] : []),
      fact(say('billNo'), main.billNo ?? ''),
      fact(say('date'), `${paper.day(main.proDate)} ${time}`.trim()),
      fact(
        say(kind.isBought ? 'supplier' : 'customer'),
        partyName(bill, kind.isBought, say, session),
      ),
      ...(staff ? [fact(say('staff'), staff)] : []),
      rule(width),
      ...goods,
      ...(goods.length
        ? [
            rule(width),
            ...amounts([[`${say('sum')} ${say('num')} ${pieces}`, money(total), true]], width),
          ]
        : []),
      ...amounts(rows, width),
      ...amounts(accountRows(bill, kind, style, session), width),
      ...(amount(main.giftsMoney) ? amounts([[say('gifted'), money(main.giftsMoney)]], width) : []),
      ...(main.rem ? [fact(say('remark'), main.rem)] : []),
      rule(width),
      ...shopLines(main.shopId, paper, session),
      ...(kind.isBought ? [] : printedAccounts(main.shopId, width, session)),
      ...(hasCode ? billCode(main.billNo) : []),
      ...(kind.isBought ? [] : [centered(say('thanks'))]),
    ],
    session,
  ).join('\n');
}

/** Goods on their way from one shop to another. */
export function transferPaper(bill: PaperTransfer, paper: PaperStyle, session: Session): string {
  const { billDetails = [], billNo, outBillNo, vxCaption = {}, ...head } = bill;
  const { say, width, hasCode, isWithoutMoney } = paper;
  const fact = factIn(width);
  // The receiving shop sees itself first.
  const [from, to] = outBillNo
    ? (['otherShopId', 'shopId'] as const)
    : (['shopId', 'otherShopId'] as const);
  const lines = billDetails.map((own) => {
    const style = styleOf(own.tenantSpuId, session);
    const names = { dresCode: style?.code, dresName: style?.name };
    return { num: own.commitNum, realPrice: own.price, ...names, ...own };
  });
  const money = moneyFor(head.totalMoney, lines, paper, session);
  const pieces = countOf(lines, paper);
  const total = `${say('sum')} ${say('num')} ${pieces}`;
  const number = outBillNo ?? billNo;
  return framed(
    { ...paper, title: say('transfer'), shopId: head.shopId ?? bill.outShopId },
    [
      ...(head.flag < 0 ? [strong(say('cancelled'))] : []),
      fact(say('billNo'), number),
      fact(say('date'), paper.day(head.bizDate)),
      fact(say('outShop'), bill.outShopName ?? vxCaption[from] ?? ''),
      fact(say('inShop'), bill.inShopName ?? vxCaption[to] ?? ''),
      ...(vxCaption.deliver ? [fact(say('staff'), vxCaption.deliver)] : []),
      rule(width),
      ...goodsMarkup(lines, { ...paper, money }, session),
      rule(width),
      ...(isWithoutMoney
        ? [line({ text: total, isStrong: true })]
        : amounts([[total, money(head.totalMoney), true]], width)),
      ...(bill.sentNum
        ? [fact(say('sentNum'), paper.figure(String(bill.sentNum))), fact(say('cameNum'), pieces)]
        : []),
      ...(head.rem ? [fact(say('remark'), head.rem)] : []),
      ...(hasCode ? billCode(number) : []),
    ],
    session,
  ).join('\n');
}
