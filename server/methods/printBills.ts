/*
 * Prints bills of many sorts by one path. A Source says how a bill is read, drawn and marked; the
 * form names a printer, whose template gives width, language and copies; the papers become one
 * markup text, which goes back to the caller and, for a cloud printer, is kept as printed there
 * too. Only after that is the bill marked as printed. The preview shares the drawing but neither
 * delivers nor marks, and the test page shares the delivery but has no bill.
 */
import { BillRecordType } from '../../src/bill/BillRecordType';
import { BillType } from '../../src/bill/BillType';
import { LanguageType } from '../../src/print/LanguageType';
import { ConnectType } from '../../src/print/PrintPrinterModel';
import { paperPictures } from '../../src/print/paper/drawing';
import { markupOf } from '../../src/print/paper/markup';
import { printBillTypeOf } from '../../src/print/printSettings';
import { methods } from '../methods';
import { shopParam } from '../params';
import { keepPaper } from '../printedPapers';
import { lineWidth } from '../printerTypes';
import { centered } from '../printLayout';
import { billPaper, framed, type PaperKind, type PaperStyle, transferPaper } from '../printReceipt';
import { printSettingsOf } from '../printSettings';
import { wordsIn } from '../printWords';
import { annotate, find, get, type Rec, records, timeText } from '../record';
import { allow, everybody } from '../rights';
import { type Form, type Handler, refuse, type Session, writing } from '../session';

const MOST_COPIES = 9;
/** The older cloud printers, one for each device. */
const DEVICE_CHANNEL = 1;

/**
 * Ties a sort of paper to its bill. Two sources may share reader and kind and still differ on
 * paper, as sale and collection do.
 */
interface Source {
  /** The method by which screens read the bill: what they hide, papers hide, too. */
  read: string;
  /** The kind of its record, which notes that it was printed. */
  kind: string;
  /**
   * Chooses the print settings and the template's number of copies, so it follows the paper rather
   * than the record's kind.
   */
  billType: BillType;
  paper(bill: Form, style: PaperStyle, session: Session): string;
}

/**
 * The PaperKind is bound here, which gives billPaper the same signature that transferPaper already
 * has.
 */
const bills = (kind: string, read: string, paper: PaperKind): Source => ({
  kind,
  read,
  billType: paper.billType,
  paper: (bill, style, session) => billPaper(bill, paper, style, session),
});

const transfers = (kind: string, read: string): Source => ({
  kind,
  read,
  billType: BillType.TRANSFERS,
  paper: transferPaper,
});

/**
 * Shared by the order and its summary, which differ in their title alone.
 */
const order: PaperKind = { billType: BillType.ORDER, titles: ['order'] };

const SOURCES = {
  sale: bills('sale', 'vx-rofa-getBillFull', {
    billType: BillType.SALE,
    titles: ['sale', 'saleReturn'],
  }),
  collection: bills('sale', 'vx-rofa-getBillFull', {
    billType: BillType.RECEIPT,
    titles: ['collection'],
    isMoneyOnly: true,
  }),
  order: bills('order', 'vx-rofa-loadOrderDetails', order),
  summary: bills('order', 'vx-rofa-loadOrderDetails', { ...order, titles: ['summary'] }),
  payment: bills('supplierPayment', 'vx-mdm-payMoneyDetail', {
    billType: BillType.PAY,
    titles: ['payment'],
    isBought: true,
    isMoneyOnly: true,
  }),
  recharge: bills('recharge', 'vx-rofa-finInVipRechargeBill-getBillFull', {
    billType: BillType.RECHARGE,
    titles: ['recharge'],
    isMoneyOnly: true,
  }),
  purchase: bills('purchase', 'vx-rofa-loadOrderDetail', {
    billType: BillType.PURCHASE,
    titles: ['purchase', 'purchaseReturn'],
    isBought: true,
  }),
  purchaseOrder: bills('purchaseOrder', 'vx-rofa-loadPurOrderDetail', {
    billType: BillType.PURCHASE_ORDER,
    titles: ['purchaseOrder'],
    isBought: true,
  }),
  transfer: transfers('transfer', 'vx-inv-move-out-bill-getBeanById'),
  chainTransfer: transfers('chainTransfer', 'vx-inv-chain-move-bill-detail'),
};

/** How the printer that a form names prints. */
function printerOf(form: Form, session: Session) {
  // A form without a known template still prints: params is then empty, and the width comes from
  // the form's printerType. With a template its own type decides the width. The language is taken
  // from the form first, then the template, then Chinese.
  const { printerConfigIds, printerConfigId, printerType, printLanguage } = form;
  const template = find('printTemplate', printerConfigIds ?? printerConfigId, session);
  const params = JSON.parse(template?.params ?? '{}');
  const language: LanguageType = printLanguage || params.printLanguage || LanguageType.ZH;
  return {
    template,
    params,
    language,
    width: lineWidth(template?.printerTypeId ?? printerType),
  };
}

type Printer = ReturnType<typeof printerOf>;

function paperStyle(
  billType: BillType,
  { language, width }: Printer,
  session: Session,
): PaperStyle {
  // The shop parameter for size heads applies to sales and sale orders; other papers get '0'
  // whatever the shop has set.
  const isSold = billType === BillType.SALE || billType === BillType.ORDER;
  return {
    billType,
    width,
    say: wordsIn(language),
    settings: printSettingsOf(printBillTypeOf(billType), session),
    sizeHead: isSold ? String(shopParam('sales_print_sizehead', session)) : '0',
    hasCode: true,
  };
}

/** The papers of a bill in the markup that all printers understand. */
function papersOf(
  billType: BillType,
  printer: Printer,
  session: Session,
  draw: (style: PaperStyle) => string,
) {
  const { template, params, language, width } = printer;
  const style = paperStyle(billType, printer, session);
  const { setting, ticketPaperInterval, numberOfPageNotPrintBarcode } = style.settings;
  // Copies and pause both come from the template if there is one, otherwise from the settings of
  // the bill type. The two sources aren't mixed: a template without a number for this type gives
  // one copy, not the setting's count.
  const asked = template ? params.printNumObj?.[printBillTypeOf(billType)] : setting.printCount;
  // Keeps the copies between 1 and 9: 0, nothing or a text gives 1, -2 gives 1, and 50 gives 9.
  const count = Math.min(Math.max(Number(asked) || 1, 1), MOST_COPIES);
  // Each copy is drawn anew because one of them may lack the code. Copies count from 1, so a
  // numberOfPageNotPrintBarcode of 2 leaves the code off the second of three.
  const papers = Array.from({ length: count }, (_, place) =>
    draw({ ...style, hasCode: place + 1 !== numberOfPageNotPrintBarcode }),
  );
  const pause = Number(template ? params.pauseTime : ticketPaperInterval) || 0;
  return markupOf({ language, width, pause }, papers);
}

/** The cloud printer that a paper goes to, if it goes to one. */
function boxOf({ printChannelId, clientDeviceNo }: Form, { template }: Printer, session: Session) {
  // A template settles the matter alone: it is a cloud box or the paper goes to none, and the
  // form's channel isn't looked at. Without a template, both the device channel and a device
  // number are needed to search for a cloud printer.
  if (template) return template.connectTypeId === ConnectType.cloudBox ? template : undefined;
  if (Number(printChannelId) !== DEVICE_CHANNEL || !clientDeviceNo) return;
  return records('cloudPrinter', { clientDeviceNo, printChannelId }, session)[0];
}

function sendToBox({ code }: Rec, markup: string, session: Session) {
  const [known] = records('printer', { code }, session);
  // Stands before keepPaper, so a paper for a box known to be offline isn't kept as printed. A box
  // without a printer record isn't held back.
  if (known?.offline) refuse(`云盒${code}不在线，请检查电源和网络`);
  keepPaper(`云盒 ${code}`, markup);
}

/** Draws papers; those for a cloud printer are printed with that. */
function deliver(form: Form, printer: Printer, content: string, session: Session) {
  // The caller gets the content in either case, with no sign in the answer of whether a box took
  // it.
  const box = boxOf(form, printer, session);
  if (box) sendToBox(box, content, session);
  return { content };
}

function draw(source: Source, form: Form, session: Session) {
  const printer = printerOf(form, session);
  // Goes through the table of methods with the caller's session, not straight to the records, so
  // that the paper shows what this person's screen would. The source's read must therefore be a
  // key of that table.
  const bill = methods[source.read]({ id: form.id, isPend: 0 }, session) as Form;
  const markup = papersOf(source.billType, printer, session, (style) =>
    source.paper(bill, style, session),
  );
  return { printer, markup };
}

const print =
  (sourceOf: (form: Form, session: Session) => Source): Handler =>
  (form, session) => {
    const source = sourceOf(form, session);
    const { printer, markup } = draw(source, form, session);
    const answer = deliver(form, printer, markup, session);
    // Comes last on purpose: if reading, drawing or delivering fails, the bill isn't marked as
    // printed.
    annotate(source.kind, Number(form.id), { printFlag: 1 }, session);
    return answer;
  };

/**
 * Collections are stored as sales and told apart by srcType, so the record is looked up before a
 * source can be chosen.
 */
const soldAs = ({ id }: Form, session: Session): Source =>
  Number(get('sale', id, session).srcType) === BillRecordType.CollectionBill
    ? SOURCES.collection
    : SOURCES.sale;

/** A sale or a sale order as a picture. */
const preview: Handler = (form, session) => {
  // The form doesn't say which sort of bill its id belongs to, so orders are tried first and sales
  // after that.
  const source = find('order', form.id, session) ? SOURCES.order : soldAs(form, session);
  // Several copies may be drawn, but one picture is enough to look at, so the rest are dropped.
  const [picture] = paperPictures(draw(source, form, session).markup);
  return { val: picture };
};

const testPage = (form: Form, session: Session) => {
  const printer = printerOf(form, session);
  const { language, width } = printer;
  const style = paperStyle(BillType.SALE, printer, session);
  const { say } = style;
  // Borrows the style of a sale to get a width, words and settings, then frames two centred lines:
  // the test text and the current time. It is a single paper without a pause, whatever copies the
  // template asks for.
  const paper = framed(
    { ...style, title: say('test'), shopId: session.shopId },
    [centered(say('testText')), centered(timeText())],
    session,
  ).join('\n');
  return deliver(form, printer, markupOf({ language, width, pause: 0 }, [paper]), session);
};

/** Whoever may read a bill may print it. */
const printing = (handler: Handler) => allow(everybody, writing(handler));

export default {
  'vx-printer-saleBillPrint': printing(print(soldAs)),
  'vx-printer-saleOrderPrint': printing(print(() => SOURCES.order)),
  'vx-printer-payBillPrint': printing(print(() => SOURCES.payment)),
  'vx-printer-rechargeBillPrint': printing(print(() => SOURCES.recharge)),
  'vx-printer-purchaseBillPrint': printing(print(() => SOURCES.purchase)),
  'vx-printer-purchaseOrderPrint': printing(print(() => SOURCES.purchaseOrder)),
  'vx-printer-transfersPrint': printing(print(() => SOURCES.transfer)),
  'vx-printer-chainTransfersPrint': printing(print(() => SOURCES.chainTransfer)),
  'vx-printer-summaryPrint': printing(print(() => SOURCES.summary)),
  'vx-printer-salesBillPrintPreview': preview,
  'vx-printer-printTest': printing(testPage),
  'vx-printer-cloudPrintTest': printing(testPage),
} satisfies Record<string, Handler>;
