/*
 * Turns a supplier's bill, and what somebody made of it on a form, into a purchase or a purchase
 * order of the shop. One builder serves scanned bills and photographed tickets alike; they differ
 * in how the bill is found. A request goes from finding and checking the bill, over binding its
 * supplier and taking its goods in, to saving, booking the receipt and telling of a payment.
 * Whether the session may see purchase prices decides at several points if money is read from the
 * form or from the supplier's bill.
 */
import { BillRecordType } from '../../../src/bill/BillRecordType';
import type { SaleFormLine } from '../../../src/bill/saleForm';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { saveBill } from '../../bill/bill';
import { REMOVED_GOODS } from '../../bill/billMoney';
import { extrasOf } from '../../chain/distribution';
import { RECEIPT, type WholesaleBill } from '../../chain/wholesale';
import type { Common, Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee, type Right } from '../../core/people/rights';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { once } from '../../core/records/once';
import { records, update } from '../../core/records/record';
import { askBeforeStoring, ownOrderOf } from '../ownOrder';
import { areAgreed, checkFavor, purchaseDue } from '../purchaseSteps';
import { bindSupplier, bookReceipt, PHOTO } from '../receipts';
import {
  checkOpen,
  checkVersion,
  type FindBill,
  moneyOf,
  type NamedBill,
  photographedBill,
  recognisedBill,
  scannedBill,
} from '../suppliedBill';
import {
  conflictsOf,
  type SuppliedSku,
  type SuppliedStyle,
  suppliedStyles,
  takeInGoods,
} from '../supplierGoods';
import { isPaymentUnasked, tellOfPayment } from '../tellOfPayment';

const { purchase, purchaseOrder } = Features;

/** What the supplier charges, for who takes goods in without seeing it. */
function withCosts(styles: SuppliedStyle[], original: SuppliedStyle[]): SuppliedStyle[] {
  const known = new Map(original.map((style) => [style.spuOrigId, style.colorSizeDetails]));
  return styles.map((style) => {
    // A style may come back with its id negated, as the preview does with a misread one, so the
    // sign is dropped: -57 still finds the supplier's style 57.
    const skus = known.get(Math.abs(Number(style.spuOrigId))) ?? [];
    // A colour and size that the supplier's style lacks, such as a sizeId of -1, takes the price
    // of its first sku; a style that isn't on the bill at all costs 0.
    const priceOf = ({ colorId, sizeId }: SuppliedSku) =>
      (
        skus.find((sku) => sku.colorId === Number(colorId) && sku.sizeId === Number(sizeId)) ??
        skus[0]
      )?.price ?? 0;
    // Whatever price the form sent is overwritten, since its sender can't have seen one.
    const colorSizeDetails = style.colorSizeDetails.map((sku) => ({ ...sku, price: priceOf(sku) }));
    return { ...style, colorSizeDetails };
  });
}

/** The money of goods that were taken off the list belongs to the bill all the same. */
function removedGoods(money: number, session: Session) {
  const [special] = records('specialGoods', { code: REMOVED_GOODS }, session);
  if (!money || !special) return [];
  // The sign goes into the number and the price stays positive: -30 becomes num -1, price 30,
  // money -30. Zero money, or a unit without this special article, gives no line.
  const line = { num: Math.sign(money), price: Math.abs(money), money };
  return [{ matId: special.id, matCode: REMOVED_GOODS, ...line }];
}

const isSpecial = ({ specialFlag }: Fields<'specialFlag'>) => Number(specialFlag) === 1;

/** The goods on a form, each with its pieces. */
function stylesIn({ details = [] }: Pick<StoredForm, 'details'>): SuppliedStyle[] {
  // Special lines are left out before the check, as they have no pieces. One style without pieces
  // refuses the whole form, but an empty list passes, so a caller that needs goods has to test for
  // that itself.
  const styles = details.filter((line) => !isSpecial(line));
  return styles.every(({ colorSizeDetails }) => colorSizeDetails)
    ? styles
    : refuse('单据内容不完整');
}

/** What colours and sizes come to by the supplier's bill. */
const moneyOfRows = (rows: RemovedRow[] = [], original: SuppliedStyle[]) =>
  sum(
    rows.map(({ spuOrigId, colorId, sizeId }) => {
      // Ids from the form may be text, while the comparison is strict, hence the conversion.
      const style = original.find((one) => one.spuOrigId === Number(spuOrigId));
      const isMeant = (sku: SuppliedSku) =>
        sku.colorId === Number(colorId) && sku.sizeId === Number(sizeId);
      return amount(style?.colorSizeDetails.find(isMeant)?.money);
    }),
  );

/** What belongs to the bill beside its goods: for who doesn't see what they cost, the supplier's bill says it. */
function besideGoods(
  form: StoredForm,
  details: SaleFormLine[],
  bill: WholesaleBill,
  original: SuppliedStyle[],
  session: Session,
) {
  const seesCosts = maySee(Generals.purprice, session);
  const goodsMoney = sum(details.map(({ money }) => money));
  const specialLines = (form.details ?? []).filter(isSpecial);
  // Who sees costs sends the removed money as special lines, and num times price gives it back
  // with its sign: -1 times 30 is -30. Who doesn't sends just the removed colours and sizes, and
  // their money is looked up in the supplier's bill.
  const removed = seesCosts
    ? sum(specialLines.map(({ num, price }) => amount(num) * amount(price)))
    : moneyOfRows(form.removedRows, original);
  const specials = removedGoods(removed, session);
  // Favour and other costs on the form are ignored here; they follow from the supplier's bill and
  // the money of its styles.
  if (!seesCosts) return { specials, extras: extrasOf(bill, moneyOf(original)) };
  // Of goods that go back the form turns all amounts round.
  const sign = goodsMoney + sum(specials.map(({ money }) => money)) < 0 ? -1 : 1;
  // Goods of -300 and removed money of 50 make -250, so a favour of 10 on the form is booked as
  // -10. A sum of exactly 0 counts as positive.
  const favorMoney = sign * amount(form.favorMoney);
  return { specials, extras: { favorMoney, otherCost: sign * amount(form.otherCost) } };
}

/** A style, or money of the bill that belongs to none. */
type GivenLine = SuppliedStyle & Fields<'specialFlag' | 'price'>;

/** Goods that somebody has taken off the list who doesn't see what they cost. */
type RemovedRow = Fields<'spuOrigId' | 'colorId' | 'sizeId'>;

/** What somebody makes of a supplier's bill before he stores it. */
type StoredForm = NamedBill &
  Fields<
    | 'billVer'
    | 'compId'
    | 'proDate'
    | 'isPublic'
    | 'spuGroup'
    | 'totalMoney'
    | 'favorMoney'
    | 'otherCost'
    | 'fin'
    | 'payways'
    | 'ocrTicketId'
  > &
  Common & { details?: GivenLine[]; removedRows?: RemovedRow[] };

const storeBillOf = (kind: 'purchase' | 'purchaseOrder', findBill: FindBill): Handler<StoredForm> =>
  once((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    checkVersion(bill, form);
    // What the supplier has merely on order can't come into stock yet; it may still become an
    // order of the shop.
    if (kind === 'purchase' && bill.type === RECEIPT.order) {
      refuse('供应商还没有发货，该单据只能生成采购订单');
    }
    const given = stylesIn(form);
    // Catches an empty form as well as one with nothing but special lines.
    if (!given.length) refuse('没有可入库的货品');
    const seesCosts = maySee(Generals.purprice, session);
    // Stays empty for who sees costs, because the two places that use it, withCosts and the
    // costless branch of besideGoods, are then not reached.
    const original = seesCosts ? [] : suppliedStyles(bill.lines(), session);
    const shared = { isPublic: form.isPublic, spuGroup: form.spuGroup };
    // The form's isPublic and spuGroup are spread first, so a style that brings its own keeps it.
    const styles = (seesCosts ? given : withCosts(given, original)).map((style) => ({
      ...shared,
      ...style,
    }));
    // The preview leaves compId empty when the supplier isn't known or not active. Choosing one
    // takes the right to see suppliers, so everybody else is told to leave the first bill to a
    // colleague.
    if (!Number(form.compId)) {
      const mayChoose = maySee(Generals.provider, session);
      refuse(mayChoose ? '请选择供应商' : '该供应商的第一张单据，请由可查看供应商的同事入库');
    }
    const suppId = bindSupplier(bill.seller.uniCode, form.compId, session);
    // A purchase may fulfil an order of the shop; its id and number then go into the bill as
    // relBillId and relBillNo. An order has none to refer to.
    const order = kind === 'purchase' ? ownOrderOf(bill, session) : undefined;
    askBeforeStoring(styles, order, form, session);
    // From here on sums and checks work with these lines, no longer with the styles of the form.
    const details = takeInGoods(styles, { suppId, hashKey: form.hashKey }, session);
    const { specials, extras } = besideGoods(form, details, bill, original, session);
    const { proDate, fin = {} } = form;
    // Ways of payment from somebody who doesn't see costs are dropped.
    const payways = (seesCosts && form.payways) || [];
    // Settled before the bill is saved, though the message waits until afterwards, as it needs the
    // id of the saved bill.
    const isUnasked = isPaymentUnasked(kind, bill, session);
    const main = {
      hashKey: form.hashKey,
      shopId: session.shopId,
      ownerId: session.userId,
      compId: suppId,
      proDate,
      ...extras,
      srcType: BillRecordType.ScanBill,
      partnerBillId: bill.id,
      ...(order && { relBillId: order.id, relBillNo: order.billNo }),
      totalNum: sum(details.map(({ num }) => num)),
    };
    areAgreed(details);
    const whole = { main, details, specials, payways, fin, isPend: 0 };
    // The favour is measured against the one that the supplier's bill gives for what was sent,
    // whatever the form has left of it.
    const sentMoney = sum(bill.sent().map(({ money }) => money));
    checkFavor(whole, extrasOf(bill, sentMoney).favorMoney, session);
    // Who sees costs states the total; otherwise it is worked out from the goods, special lines
    // and extras gathered in whole, so those must be complete by now.
    const totalMoney = seesCosts ? amount(form.totalMoney) : purchaseDue(whole, session);
    const saved = saveBill(kind, 'partnerBillId')(
      { ...whole, main: { ...main, totalMoney } },
      session,
    ) as { val: number };
    // Booking needs the new id, so it has to follow the save.
    bookReceipt(bill, saved.val, session);
    if (isUnasked) tellOfPayment(kind, saved.val, session);
    // Scanned bills and tickets known by their picture alone may have no task to mark as stored.
    if (form.ocrTicketId) {
      const isOrder = kind === 'purchaseOrder' ? 1 : 0;
      const stored = { state: PHOTO.stored, purBillId: saved.val, isOrder };
      update('ocrTicket', form.ocrTicketId, stored, session);
    }
    return saved;
  });

/** A photographed ticket is known by its task, or by its picture alone. */
const ticketBill: FindBill = (form, session) =>
  form.ocrTicketId ? recognisedBill(form, session) : photographedBill(form, session);

const precheck: Handler<Pick<StoredForm, 'details'>> = (form, session) =>
  conflictsOf(stylesIn(form), session);

/** A ticket becomes a bill or an order, as its form says. */
const ticketRight: Right = ({ convertToOrder }) =>
  Number(convertToOrder) ? purchaseOrder.add : purchase.storage;

/**
 * What is to be stored is known from the form alone, so the handler is built for each request.
 * ticketRight reads the same field in the same way, which keeps the right that was asked for in
 * step with the kind that is saved.
 */
const storeTicket: Handler<StoredForm & Fields<'convertToOrder' | 'docId' | 'id'>> = writing(
  (form, session) =>
    storeBillOf(Number(form.convertToOrder) ? 'purchaseOrder' : 'purchase', ticketBill)(
      form,
      session,
    ),
);

export default {
  'vx-rofa-storagePreCheck': allow(purchase.storage, precheck),
  'vx-rofa-commitScanData': allow(purchase.storage, storeBillOf('purchase', scannedBill)),
  'vx-rofa-commitScanOrderData': allow(
    purchaseOrder.add,
    storeBillOf('purchaseOrder', scannedBill),
  ),
  'vx-rofa-commitOrcStorageData': allow(ticketRight, storeTicket),
} satisfies Handlers;
