import { BillRecordType } from '../../../src/bill/BillRecordType';
import { BillType } from '../../../src/bill/BillType';
import { giftsBack } from '../../../src/bill/giftsBack';
import { isExchange } from '../../../src/bill/returnTags';
import { dayIn, dayOfYearIn } from '../../../src/core/texts/dayIn';
import { marksOf, withMarks, withSymbol } from '../../../src/core/texts/figureMarks';
import { templateFrom } from '../../../src/print/PrintTemplate';
import { paperPictures } from '../../../src/print/paper/drawing';
import { markupOf, type PaperHead } from '../../../src/print/paper/markup';
import { printBillTypeOf } from '../../../src/print/printSettings';
import { SceneType } from '../../../src/print/SceneType';
import { debtPaidOn, giftOn } from '../../bill/rechargeMoney';
import chainTransfer from '../../chain/methods/chainTransfer';
import type { Bill } from '../../core/billKinds';
import { centered } from '../../core/documents/printLayout';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { shopParam } from '../../core/params';
import { allow, everybody } from '../../core/people/rights';
import { seenNumber } from '../../core/people/seenNumber';
import { type Handler, ownerOfShop, type Session, writing } from '../../core/people/session';
import { currencyOf } from '../../core/places/currencies';
import { amount, sum } from '../../core/records/amounts';
import { annotate, find, get, type Rec, records, timeText } from '../../core/records/record';
import type { Kind } from '../../core/records/recordFields';
import money from '../../customer/methods/money';
import timesCards from '../../customer/methods/timesCards';
import type { StatementForm } from '../../customer/partyMoves';
import { ORDER, type OrderKind } from '../../orders/deliveries';
import saleOrders from '../../orders/methods/order';
import { restOfOrder } from '../../orders/orderDeliveries';
import { openParcel } from '../../orders/parcels';
import purchases from '../../purchase/methods/purchase';
import sales from '../../sale/methods/sale';
import transfer from '../../stock/methods/transfer';
import { labelCommands } from '../labels';
import type { AskedPrinter } from '../printDelivery';
import { deliver, type Printer, paperLanguage, printerOf, readersLanguage } from '../printDelivery';
import { lineWidth } from '../printerTypes';
import {
  billPaper,
  framed,
  type PaperBill,
  type PaperKind,
  type PaperStyle,
  type PaperTransfer,
  politeName,
  transferPaper,
} from '../printReceipt';
import { printSettingsOf } from '../printSettings';
import { statementPaper } from '../printStatement';
import { accountNameIn, type Word, wordsIn } from '../printWords';

const MOST_COPIES = 9;
const LONGEST_PAUSE = 60;

const copiesIn = (asked: unknown) =>
  Math.min(Math.max(Math.trunc(Number(asked)) || 1, 1), MOST_COPIES);

/** Whole seconds; other papers wait meanwhile. */
const pauseIn = (asked: unknown) =>
  Math.min(Math.max(Math.round(Number(asked)) || 0, 0), LONGEST_PAUSE);

interface Source<Told = PaperBill> {
  /** The method by which screens read the bill: what they hide, papers hide, too. */
  read: Handler;
  /** The kind of its record, which notes that it was printed. */
  kind: Kind;
  billType: BillType;
  paper(bill: Told, style: PaperStyle, session: Session): string;
}

const bills = (kind: Kind, read: Handler, paper: PaperKind): Source => ({
  kind,
  read,
  billType: paper.billType,
  paper: (bill, style, session) => billPaper(bill, paper, style, session),
});

const transfers = (kind: Kind, read: Handler): Source<PaperTransfer> => ({
  kind,
  read,
  billType: BillType.TRANSFERS,
  paper: transferPaper,
});

/**
 * An order's deposit is what was paid for it, and no money of another bill. Once goods have gone out, the rest of their
 * price stands on their own bills, and the order leaves open what the others still cost.
 */
function withRest(kind: OrderKind, bill: PaperBill, session: Session): PaperBill {
  const main = { ...bill.main, prepaid: 0 };
  const { id, doneFlag, totalMoney } = main;
  if (!doneFlag || totalMoney === undefined) return { ...bill, main };
  const order = get(kind, id, session) as Bill;
  const { restMoney, prepaid } = restOfOrder(order, session);
  const settledLater = sum([order.due, -restMoney, prepaid, -Math.min(order.payMoney, order.due)]);
  const endedMoney = doneFlag === ORDER.closed ? restMoney : 0;
  return { ...bill, main: { ...main, settledLater, endedMoney } };
}

/** A changed order keeps lines of which nothing is wanted any more. */
const wanted = (bill: PaperBill): PaperBill => ({
  ...bill,
  details: bill.details?.filter(({ num }) => amount(num) !== 0),
});

const orders = (kind: OrderKind, read: Handler, paper: PaperKind): Source => ({
  ...bills(kind, read, paper),
  paper: (bill, style, session) =>
    billPaper(wanted(withRest(kind, bill, session)), { ...paper, isOrder: true }, style, session),
});

const saleOrder = (title: Word) =>
  orders('order', saleOrders['vx-rofa-loadOrderDetails'], {
    billType: BillType.ORDER,
    titles: [title],
  });

/** Money and points that the shop gives on top, apart from what was paid. */
const recharge = (): Source => {
  const kind: PaperKind = {
    billType: BillType.RECHARGE,
    titles: ['recharge', 'refund'],
    isMoneyOnly: true,
  };
  return {
    ...bills('recharge', money['vx-rofa-finInVipRechargeBill-getBillFull'], kind),
    paper({ main, ...bill }, style, session) {
      const given = {
        giftsMoney: giftOn(main, bill.payways),
        score: sum([amount(main.score), amount(main.giftsScore)]),
        offDebtMoney: debtPaidOn(main),
      };
      return billPaper({ ...bill, main: { ...main, ...given } }, kind, style, session);
    },
  };
};

/** What a card for a number of uses is stands above the money that was paid for it. */
const cardSale = (): Source => {
  const kind: PaperKind = {
    billType: BillType.RECHARGE,
    titles: ['timesCard'],
    isMoneyOnly: true,
  };
  return {
    ...bills('timesCard', timesCards['vx-rofa-timesCardRecharge-getFull'], kind),
    paper({ main, ...bill }, style, session) {
      const rem = [`${main.title} × ${main.totalTimes}`, main.rem].filter(Boolean).join('，');
      return billPaper({ ...bill, main: { ...main, rem } }, kind, style, session);
    },
  };
};

/** Where a receipt has a name of its own, nobody gets one for goods that he still owes. */
const sale = (): Source => {
  const kind: PaperKind = { billType: BillType.SALE, titles: ['sale', 'saleReturn'] };
  return {
    ...bills('sale', sales['vx-rofa-getBillFull'], kind),
    paper(bill, style, session) {
      const left = sum([amount(bill.fin?.balance), amount(bill.main.settledLater)]);
      const titles: PaperKind['titles'] = isExchange(bill.main)
        ? ['exchange']
        : [left < 0 ? 'saleOnCredit' : 'sale', 'saleReturn'];
      const { main, payways = [] } = bill;
      const ways = [...payways, ...giftsBack(payways, main.storedPaid, main.giftPaid)];
      return billPaper({ ...bill, payways: ways }, { ...kind, titles }, style, session);
    },
  };
};

const SOURCES = {
  sale: sale(),
  collection: bills('sale', sales['vx-rofa-getBillFull'], {
    billType: BillType.RECEIPT,
    titles: ['collection', 'refund'],
    isMoneyOnly: true,
  }),
  order: saleOrder('order'),
  summary: saleOrder('summary'),
  payment: bills('supplierPayment', money['vx-mdm-payMoneyDetail'], {
    billType: BillType.PAY,
    titles: ['payment'],
    isBought: true,
    isMoneyOnly: true,
  }),
  recharge: recharge(),
  timesCard: cardSale(),
  purchase: bills('purchase', purchases['vx-rofa-loadOrderDetail'], {
    billType: BillType.PURCHASE,
    titles: ['purchase', 'purchaseReturn'],
    isBought: true,
  }),
  purchaseOrder: orders('purchaseOrder', purchases['vx-rofa-loadPurOrderDetail'], {
    billType: BillType.PURCHASE_ORDER,
    titles: ['purchaseOrder'],
    isBought: true,
  }),
  transfer: transfers('transfer', transfer['vx-inv-move-out-bill-getBeanById']),
  // It goes along to another business.
  chainTransfer: {
    ...transfers('chainTransfer', chainTransfer['vx-inv-chain-move-bill-detail']),
    paper: (bill: PaperTransfer, style: PaperStyle, session: Session) =>
      transferPaper(bill, { ...style, isWithoutMoney: true }, session),
  },
};

function paperStyle(
  billType: BillType,
  { language, width }: Pick<Printer, 'language' | 'width'>,
  session: Session,
): PaperStyle {
  const isSold = billType === BillType.SALE || billType === BillType.ORDER;
  const { abbr, symbol } = currencyOf(session);
  const marks = marksOf(language, abbr);
  return {
    billType,
    width,
    say: wordsIn(language),
    settings: printSettingsOf(printBillTypeOf(billType), session),
    sizeHead: isSold ? String(shopParam('sales_print_sizehead', session)) : '0',
    hasCode: true,
    figure: (text) => withMarks(marks, text),
    day: (time) => dayIn(language.toLowerCase(), String(time ?? '')),
    dayOfYear: (day) => dayOfYearIn(language.toLowerCase(), day),
    inCurrency: (text) => withSymbol(marks, symbol, text),
    accountName: (name) => accountNameIn(language, name),
  };
}

type AskedPaper = Fields<'id' | 'waitsForPrinter' | 'isPrinted'> & AskedPrinter;

type Drawn = Printer & Pick<PaperHead, 'isPicture'>;

/** The papers of a bill in the markup that all printers understand. */
function papersOf(
  billType: BillType,
  printer: Drawn,
  session: Session,
  paperIn: (style: PaperStyle) => string,
) {
  const { model, language, width, isPicture } = printer;
  const style = paperStyle(billType, printer, session);
  const { setting, ticketPaperInterval, numberOfPageNotPrintBarcode } = style.settings;
  const asked = model?.printNumMap.get(printBillTypeOf(billType)) ?? setting.printCount;
  const papers = Array.from({ length: copiesIn(asked) }, (_, index) =>
    paperIn({ ...style, hasCode: index + 1 !== numberOfPageNotPrintBarcode }),
  );
  const pause = pauseIn(Number(model?.pauseTime) || ticketPaperInterval);
  return markupOf({ language, width, pause, isPicture }, papers);
}

function draw<Told>(
  source: Source<Told>,
  form: AskedPaper,
  session: Session,
  printer: Drawn = printerOf(form, session),
) {
  const bill = source.read({ id: form.id, isPend: 0 }, session) as Told;
  return papersOf(source.billType, printer, session, (style) => source.paper(bill, style, session));
}

/** Whoever hands a paper to a printer himself may say afterwards that it has come out. */
const print =
  <Told>(sourceFor: (form: AskedPaper, session: Session) => Source<Told>): Handler<AskedPaper> =>
  (form, session) => {
    const source = sourceFor(form, session);
    // Nobody says so of a bill that he may not read.
    if (form.isPrinted) source.read({ id: form.id, isPend: 0 }, session);
    const answer = form.isPrinted ? {} : deliver(form, draw(source, form, session), session);
    if (form.waitsForPrinter) return { ...answer, waitsForPrinter: 1 };
    annotate(source.kind, Number(form.id), { printFlag: 1 }, session);
    return answer;
  };

const soldAs = ({ id }: Fields<'id'>, session: Session): Source =>
  Number(get('sale', id, session).srcType) === BillRecordType.CollectionBill
    ? SOURCES.collection
    : SOURCES.sale;

const sourceOf = (form: Fields<'id'>, session: Session) =>
  find('order', form.id, session) ? SOURCES.order : soldAs(form, session);

/** In which language the shop's own receipts come out. */
function receiptLanguage(session: Session) {
  const asked = { shopId: session.shopId, scene: SceneType.bill, flag: 1 };
  const [template] = records('printTemplate', asked, session);
  return template && templateFrom(template).printLanguage;
}

/** A sale or a sale order as a picture: what its customer would get on paper. */
const preview: Handler<AskedPaper> = (form, session) => {
  const printer = printerOf(form, session);
  const own = printer.model?.printLanguage ?? receiptLanguage(session);
  const language = paperLanguage(form.printLanguage, own);
  const markup = draw(sourceOf(form, session), form, session, {
    ...printer,
    language,
    isPicture: true,
  });
  const [picture] = paperPictures(markup);
  return { val: picture };
};

/** The same for its customer's phone, in a language that he reads. */
export function phonePaper({ id, unitId, shopId }: Rec<'sale' | 'order'>) {
  const session = ownerOfShop({ unitId, shopId });
  const source = sourceOf({ id }, session);
  const bill = source.read({ id, isPend: 0 }, session) as PaperBill;
  const printer = { language: readersLanguage(), width: lineWidth(undefined) };
  const style = { ...paperStyle(source.billType, printer, session), isOnPhone: true };
  const markup = markupOf({ ...printer, pause: 0, isPicture: true }, [
    source.paper(bill, style, session),
  ]);
  return paperPictures(markup)[0];
}

const printStatement =
  (hasGoods: boolean): Handler<StatementForm & AskedPrinter> =>
  (form, session) => {
    const paper = (style: PaperStyle) => statementPaper(form, hasGoods, style, session);
    const markup = papersOf(BillType.SALE, printerOf(form, session), session, paper);
    return deliver(form, markup, session);
  };

/** Millimetres of what is stuck on boxes. */
const BOX_LABEL = { width: 75, high: 50, isStacked: true };
/** The usual one for goods. */
const LABEL = { width: 40, high: 30 };

const place = (...parts: string[]) => parts.filter(Boolean).join('');

/** Where a bill's parcel was ordered to, or else where its customer usually gets them, or lives. */
function addressOf(billId: number, customer: Rec<'sc_user_cust'> | undefined, session: Session) {
  const parcel = openParcel(billId, session);
  if (parcel) {
    const { receiverProvince, receiverCity, receiverArea, receiverAddress } = parcel;
    return place(receiverProvince, receiverCity, receiverArea, receiverAddress);
  }
  if (!customer) return '';
  const known = records('receiverAddress', { custId: customer.id, flag: 1 }, session);
  const usual = known.find(({ isDefault }) => Number(isDefault) === 1);
  if (!usual && customer.address) return customer.address;
  const { province, city, district, detailAddress } = usual ?? known.at(-1) ?? {};
  return place(province, city, district, detailAddress);
}

/** Says for whom a box is, and what it belongs to. */
const printBoxLabel =
  (source: Source): Handler<AskedPaper> =>
  (form, session) => {
    const { model, language } = printerOf(form, session);
    const say = wordsIn(language);
    const { main } = source.read({ id: form.id, isPend: 0 }, session) as PaperBill;
    const customer = find('sc_user_cust', main.compId, session);
    const shop = find('shop', main.shopId, session);
    const texts = [
      shop?.name,
      `${say('customer')}: ${main.compName ? politeName(main.compName, say) : say('guest')}`,
      customer?.mobile && `${say('phone')}: ${seenNumber(customer.mobile, session)}`,
      addressOf(main.id, customer, session),
      `${say('num')}: ${main.totalNum}`,
      `${say('date')}: ${dayIn(language.toLowerCase(), String(main.proDate))}`,
    ].filter(Boolean);
    const count = copiesIn(model?.printNumMap.get(printBillTypeOf(source.billType)));
    const label = { texts, barcode: main.billNo, count };
    return deliver(form, labelCommands(label, BOX_LABEL, language), session);
  };

const testPage = (form: AskedPrinter, session: Session) => {
  const printer = printerOf(form, session);
  const scene = Number(printer.template?.scene);
  if (scene === SceneType.barcode || scene === SceneType.box) {
    const texts = [wordsIn(printer.language)('testText'), timeText()];
    const label = { texts, barcode: 'TEST', count: 1 };
    return deliver(form, labelCommands(label, LABEL, printer.language), session);
  }
  const { language, width } = printer;
  const style = paperStyle(BillType.SALE, printer, session);
  const { say } = style;
  const paper = framed(
    { ...style, title: say('test'), shopId: session.shopId },
    [centered(say('testText')), centered(timeText())],
    session,
  ).join('\n');
  return deliver(form, markupOf({ language, width, pause: 0 }, [paper]), session);
};

/** Whoever may read a bill may print it. */
const printing = (handler: Handler) => allow(everybody, writing(handler));

export default {
  'vx-printer-saleBillPrint': printing(print(soldAs)),
  'vx-printer-saleOrderPrint': printing(print(() => SOURCES.order)),
  'vx-printer-payBillPrint': printing(print(() => SOURCES.payment)),
  'vx-printer-rechargeBillPrint': printing(print(() => SOURCES.recharge)),
  'vx-printer-printTimesCardBill': printing(print(() => SOURCES.timesCard)),
  'vx-printer-purchaseBillPrint': printing(print(() => SOURCES.purchase)),
  'vx-printer-purchaseOrderPrint': printing(print(() => SOURCES.purchaseOrder)),
  'vx-printer-transfersPrint': printing(print(() => SOURCES.transfer)),
  'vx-printer-chainTransfersPrint': printing(print(() => SOURCES.chainTransfer)),
  'vx-printer-summaryPrint': printing(print(() => SOURCES.summary)),
  'vx-printer-salesBillPrintPreview': preview,
  'vx-printer-statementPrintWithDetails': printing(printStatement(true)),
  'vx-printer-statementPrintWithBatch': printing(printStatement(false)),
  'vx-printer-printBoxSalesBill': printing(printBoxLabel(SOURCES.sale)),
  'vx-printer-printBoxSalesOrder': printing(printBoxLabel(SOURCES.order)),
  'vx-printer-printTest': printing(testPage),
  'vx-printer-cloudPrintTest': printing(testPage),
} satisfies Handlers;
