import { BillRecordType } from '../../../src/bill/BillRecordType';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { DictType } from '../../../src/db/DictType';
import { saveBill } from '../../bill/bill';
import { extrasOf } from '../../chain/distribution';
import { RECEIPT, type WholesaleBill } from '../../chain/wholesale';
import { allow, maySee, type Right } from '../../core/people/rights';
import { type Form, type Handler, refuse, type Session, writing } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { once } from '../../core/records/once';
import { get, records, roundMoney, update } from '../../core/records/record';
import { derivedPrices } from '../../goods/goodsPrices';
import { maySeeRow } from '../../goods/styleDetail';
import { areAgreed, checkFavor, purchaseDue, REMOVED_GOODS } from '../purchaseSteps';
import {
  billsToShop,
  bindSupplier,
  bookedReceipt,
  bookReceipt,
  ownSuppliers,
  PHOTO,
} from '../receipts';
import {
  conflictsOf,
  ownCodes,
  type SuppliedSku,
  type SuppliedStyle,
  suppliedStyles,
  takeInGoods,
} from '../supplierGoods';
import { billsBehind, billsOnPicture, SAME_NUMBER } from '../ticketPictures';

const { purchase, purchaseOrder } = Features;

// --- Which bill ---------------------------------------------------------------------------------

/** The bill that a code names; a plain address of a ticket ends with its number. */
function scannedBill({ sn, targetUnitId, billId, url }: Form, session: Session) {
  const id = Number(billId);
  const [bill, another] = id
    ? billsToShop({ billId: id }, session)
    : billsBehind([String(url ?? '')], session);
  if (another) refuse(SAME_NUMBER);
  const isMeant =
    bill &&
    (!sn || sn === bill.seller.uniCode) &&
    (!targetUnitId || Number(targetUnitId) === bill.seller.unitId);
  return isMeant ? bill : refuse('没有找到该单据，请确认是供应商开给本店的单据');
}

function photographedBill({ docId }: Form, session: Session) {
  const [bill, another] = billsOnPicture(docId, session);
  if (another) refuse(SAME_NUMBER);
  return bill ?? refuse('图片中没有识别到货品，请重新拍摄');
}

function recognisedBill({ id, ocrTicketId }: Form, session: Session) {
  const ticket = get('ocrTicket', ocrTicketId ?? id, session);
  const [bill] = ticket.billId ? billsToShop({ billId: ticket.billId }, session) : [];
  return bill ?? refuse(ticket.reason || '小票还没有识别成功');
}

/** Nobody takes in what the supplier has corrected since. */
function checkVersion({ ver }: WholesaleBill, { billVer }: Form) {
  if (billVer !== undefined && Number(billVer) !== ver) {
    refuse('供应商已修改该单据，请核对后重新入库', -1, { subCode: -4008 });
  }
}

/** Each bill goes in once, whoever asks and from wherever he has it. */
function checkOpen(bill: WholesaleBill, session: Session) {
  const booked = bookedReceipt(bill.id, session);
  if (!booked) return;
  const data = booked.id ? { val: booked.id } : {};
  if (booked.isOrder) refuse('该单据已生成采购订单', -1, { subCode: -4007, data });
  refuse('该单据已入库', -1, { subCode: -4006, data });
}

// --- What it looks like -------------------------------------------------------------------------

const moneyOf = (styles: SuppliedStyle[]) => sum(styles.map(({ money }) => money));

/** For how much the shop would sell new goods by its own rules. */
function withPrices(styles: SuppliedStyle[], suppId: number | undefined, session: Session) {
  const known = new Map<number, Form>();
  return styles.map((style) => {
    if (style.isStrictMatch) return style;
    const purPrice = style.colorSizeDetails[0].price;
    const prices = known.get(purPrice) ?? derivedPrices({ purPrice, suppId }, session);
    known.set(purPrice, prices);
    const seen = Object.entries(prices).filter(([field]) => maySeeRow(field, session));
    return { ...Object.fromEntries(seen), ...style };
  });
}

const WORDS = {
  season: DictType.season,
  liningId: DictType.lining,
  inmaterial: DictType.inmaterial,
} as const;

/** What the supplier says of his goods, for who wants to take it over. */
function withSupplierWords(styles: SuppliedStyle[], bill: WholesaleBill, session: Session) {
  const words = Object.entries(WORDS).map(
    ([key, typeId]) => [key as keyof typeof WORDS, ownCodes(typeId, session)] as const,
  );
  return styles.map((style) => {
    const given = bill.properties(style.spuOrigId);
    const supplierProps = Object.fromEntries(
      words.flatMap(([key, codeOf]) => {
        const showValue = given[key];
        return showValue ? [[key, { value: codeOf(showValue), showValue }]] : [];
      }),
    );
    return { ...style, supplierProps };
  });
}

const withoutCosts = ({ money: _money, colorSizeDetails, ...style }: SuppliedStyle) => ({
  ...style,
  colorSizeDetails: colorSizeDetails.map(({ price: _price, money: _sum, ...sku }: Form) => sku),
});

function preview(bill: WholesaleBill, styles: SuppliedStyle[], session: Session) {
  const { id: billId, type, billNo, seller } = bill;
  const supplier = ownSuppliers(session).get(seller.uniCode);
  const seesCosts = maySee(Generals.purprice, session);
  const priced = withPrices(styles, supplier?.id, session);
  return {
    billId,
    billVer: bill.ver,
    type,
    billNo,
    sn: seller.uniCode,
    epid: seller.unitId,
    compId: supplier?.flag === 1 ? supplier.id : '',
    ...(seesCosts && extrasOf(bill, moneyOf(styles))),
    details: seesCosts ? priced : priced.map(withoutCosts),
  };
}

const previewOf = (findBill: (form: Form, session: Session) => WholesaleBill): Handler =>
  // Colours and sizes that the shop lacks are added to its own.
  writing((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    const styles = suppliedStyles(bill.lines(), session);
    return preview(bill, withSupplierWords(styles, bill, session), session);
  });

/** Nobody reads a photo without a mistake: one code comes out wrong, and one size not at all. */
function misread(styles: SuppliedStyle[]): SuppliedStyle[] {
  const [first, ...others] = styles;
  const last = others.pop();
  const [sku, ...skus] = first.colorSizeDetails;
  const unsized = { ...sku, size: '', sizeId: -1 };
  const read = { ...first, colorSizeDetails: [unsized, ...skus] };
  if (!last) return [read];
  const { spuOrigId, spuOrigDocId, providerStyleCode, providerStyleName, ...rest } = last;
  const { num, money, colorSizeDetails } = rest;
  const wrong = {
    spuOrigId: -spuOrigId,
    spuOrigDocId,
    providerStyleName,
    isStrictMatch: 0,
    providerStyleCode: providerStyleCode.replace(/\d$/, 'B'),
    num,
    money,
    colorSizeDetails,
  };
  return [read, ...others, wrong];
}

const ticketPreviewOf = (findBill: (form: Form, session: Session) => WholesaleBill): Handler =>
  writing((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    const styles = misread(suppliedStyles(bill.lines(), session));
    const { compId, billVer, details } = preview(bill, styles, session);
    const ocrTicketId = Number(form.id) || undefined;
    return {
      compId,
      billVer,
      ocrTicketId,
      details: details.map(({ spuOrigDocId, ...style }: Form) => ({
        docId: spuOrigDocId,
        ...style,
      })),
    };
  });

// --- Taking it in -------------------------------------------------------------------------------

/** What the supplier charges, for who takes goods in without seeing it. */
function withCosts(styles: SuppliedStyle[], original: SuppliedStyle[]): SuppliedStyle[] {
  const known = new Map(original.map((style) => [style.spuOrigId, style.colorSizeDetails]));
  return styles.map((style) => {
    const skus = known.get(Math.abs(Number(style.spuOrigId))) ?? [];
    const priceOf = ({ colorId, sizeId }: SuppliedSku) =>
      (
        skus.find((sku) => sku.colorId === Number(colorId) && sku.sizeId === Number(sizeId)) ??
        skus[0]
      )?.price ?? 0;
    const colorSizeDetails = style.colorSizeDetails.map((sku) => ({ ...sku, price: priceOf(sku) }));
    return { ...style, colorSizeDetails };
  });
}

/** The money of goods that were taken off the list belongs to the bill all the same. */
function removedGoods(money: number, session: Session) {
  const [special] = records('specialGoods', { code: REMOVED_GOODS }, session);
  if (!money || !special) return [];
  const line = { num: Math.sign(money), price: Math.abs(money), money };
  return [{ matId: special.id, matCode: REMOVED_GOODS, ...line }];
}

const isSpecial = ({ specialFlag }: Form) => Number(specialFlag) === 1;

const storeBillOf = (
  kind: 'purchase' | 'purchaseOrder',
  findBill: (form: Form, session: Session) => WholesaleBill,
): Handler =>
  once((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    checkVersion(bill, form);
    if (kind === 'purchase' && bill.type === RECEIPT.order) {
      refuse('供应商还没有发货，该单据只能生成采购订单');
    }
    const lines = (form.details ?? []) as SuppliedStyle[];
    const given = lines.filter((line) => !isSpecial(line));
    if (!given.length) refuse('没有可入库的货品');
    const seesCosts = maySee(Generals.purprice, session);
    const original = seesCosts ? [] : suppliedStyles(bill.lines(), session);
    const shared = { isPublic: form.isPublic, spuGroup: form.spuGroup };
    const styles = (seesCosts ? given : withCosts(given, original)).map((style) => ({
      ...shared,
      ...style,
    }));
    if (!Number(form.compId)) refuse('请选择供应商');
    const suppId = bindSupplier(bill.seller.uniCode, form.compId, session);
    const details = takeInGoods(styles, { suppId, hashKey: form.hashKey }, session);
    const goodsMoney = sum(details.map(({ money }) => money));
    const removed = seesCosts
      ? sum(lines.filter(isSpecial).map(({ num, price }) => amount(num) * amount(price)))
      : roundMoney(moneyOf(original) - goodsMoney);
    const specials = removedGoods(removed, session);
    // Of goods that go back the form turns all amounts round.
    const sign = goodsMoney + sum(specials.map(({ money }) => money)) < 0 ? -1 : 1;
    const own = seesCosts
      ? { favorMoney: sign * amount(form.favorMoney), otherCost: sign * amount(form.otherCost) }
      : extrasOf(bill, moneyOf(original));
    const { proDate, fin = {} } = form;
    // Nobody pays what he may not see.
    const payways = seesCosts ? (form.payways ?? []) : [];
    const main = {
      hashKey: form.hashKey,
      shopId: session.shopId,
      ownerId: session.userId,
      compId: suppId,
      proDate,
      ...own,
      srcType: BillRecordType.ScanBill,
      partnerBillId: bill.id,
      totalNum: sum(details.map(({ num }) => num)),
    };
    areAgreed(details);
    const whole = { main, details, specials, payways, fin, isPend: 0 };
    const sentMoney = sum(bill.sent().map(({ money }) => money));
    checkFavor(whole as never, extrasOf(bill, sentMoney).favorMoney, session);
    const totalMoney = seesCosts ? amount(form.totalMoney) : purchaseDue(whole as never, session);
    const saved = saveBill(kind)({ ...whole, main: { ...main, totalMoney } }, session) as Form;
    bookReceipt(bill, saved.val, session);
    if (form.ocrTicketId) {
      const isOrder = kind === 'purchaseOrder' ? 1 : 0;
      const stored = { state: PHOTO.stored, purBillId: saved.val, isOrder };
      update('ocrTicket', form.ocrTicketId, stored, session);
    }
    return saved;
  });

/** A photographed ticket is known by its task, or by its picture alone. */
const ticketBill = (form: Form, session: Session) =>
  form.ocrTicketId ? recognisedBill(form, session) : photographedBill(form, session);

const precheck: Handler = ({ details = [] }, session) => conflictsOf(details, session);

/** A ticket becomes a bill or an order, as its form says. */
const ticketRight: Right = ({ convertToOrder }) =>
  Number(convertToOrder) ? purchaseOrder.add : purchase.storage;

const storeTicket: Handler = writing((form, session) =>
  storeBillOf(Number(form.convertToOrder) ? 'purchaseOrder' : 'purchase', ticketBill)(
    form,
    session,
  ),
);

export default {
  'vx-rofa-loadScanPreData': allow(purchase.storage, previewOf(scannedBill)),
  'vx-rofa-loadScanOrderPreData': allow(purchaseOrder.add, previewOf(scannedBill)),
  'vx-rofa-loadOrcStoragePreData': allow(purchase.storage, ticketPreviewOf(photographedBill)),
  'vx-rofa-loadAItoragePreData': allow(purchase.storage, ticketPreviewOf(recognisedBill)),
  'vx-rofa-storagePreCheck': allow(purchase.storage, precheck),
  'vx-rofa-commitScanData': allow(purchase.storage, storeBillOf('purchase', scannedBill)),
  'vx-rofa-commitScanOrderData': allow(
    purchaseOrder.add,
    storeBillOf('purchaseOrder', scannedBill),
  ),
  'vx-rofa-commitOrcStorageData': allow(ticketRight, storeTicket),
} satisfies Record<string, Handler>;
