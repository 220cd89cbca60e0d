/*
 * Shows a supplier's bill before it is stored: its goods as the shop knows them, with sales prices
 * proposed for new ones and money left out for who may not see it. Scanned bills and photographed
 * tickets both go through finding, checking and reading the styles, and then share one preview.
 * Scans also get the supplier's own words for his goods, whereas tickets first pass through a step
 * that puts reading mistakes in and then give a smaller reply. The supplier found here, or his
 * absence, decides whether somebody has to choose one before storing.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { DictType } from '../../../src/db/DictType';
import type { Prices } from '../../../src/goods/editor/GoodsDetail';
import { extrasOf } from '../../chain/distribution';
import type { WholesaleBill } from '../../chain/wholesale';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { type Handler, type Session, writing } from '../../core/people/session';
import { derivedPrices } from '../../goods/goodsPrices';
import { maySeeRow } from '../../goods/styleDetail';
import { paidBefore } from '../paidBefore';
import { ownSuppliers } from '../receipts';
import {
  checkOpen,
  type FindBill,
  moneyOf,
  type NamedBill,
  photographedBill,
  recognisedBill,
  scannedBill,
} from '../suppliedBill';
import { ownCodes, type SuppliedStyle, suppliedStyles } from '../supplierGoods';

const { purchase, purchaseOrder } = Features;

/** For how much the shop would sell new goods by its own rules. */
function withPrices(styles: SuppliedStyle[], suppId: number | undefined, session: Session) {
  // Kept for one call and keyed by purchase price, so ten new styles at 80 have their prices
  // derived once.
  const known = new Map<number, Prices>();
  return styles.map((style) => {
    // Goods that match the shop's own exactly get no proposal.
    if (style.isStrictMatch) return style;
    // The first sku stands for the whole style, so each style needs at least one.
    const purPrice = style.colorSizeDetails[0].price;
    const prices = known.get(purPrice) ?? derivedPrices({ purPrice, suppId }, session);
    known.set(purPrice, prices);
    const seen = Object.entries(prices).filter(([field]) => maySeeRow(field, session));
    // The style is spread last: where it has a field of its own, the derived price gives way.
    return { ...Object.fromEntries(seen), ...style };
  });
}

/**
 * Each key names both the supplier's property to read and the field it is shown under; the value
 * says in which dictionary its code is found.
 */
const WORDS = {
  season: DictType.season,
  liningId: DictType.lining,
  inmaterial: DictType.inmaterial,
} as const;

/** What the supplier says of his goods, for who wants to take it over. */
function withSupplierWords(styles: SuppliedStyle[], bill: WholesaleBill, session: Session) {
  // The lookups are made once, before the loop, and serve all styles of the bill.
  const words = Object.entries(WORDS).map(
    ([key, typeId]) => [key as keyof typeof WORDS, ownCodes(typeId, session)] as const,
  );
  return styles.map((style) => {
    const given = bill.properties(style.spuOrigId);
    const supplierProps = Object.fromEntries(
      words.flatMap(([key, codeOf]) => {
        // A property the supplier left empty gets no entry, so supplierProps can be an empty
        // object.
        const showValue = given[key];
        return showValue ? [[key, { value: codeOf(showValue), showValue }]] : [];
      }),
    );
    return { ...style, supplierProps };
  });
}

/**
 * Takes the money off the style and both price and money off each sku. Derived prices aren't
 * touched, since withPrices has already sifted them by right.
 */
const withoutCosts = ({ money: _money, colorSizeDetails, ...style }: SuppliedStyle) => ({
  ...style,
  colorSizeDetails: colorSizeDetails.map(({ price: _price, money: _sum, ...sku }) => sku),
});

function preview(bill: WholesaleBill, styles: SuppliedStyle[], session: Session) {
  const { id: billId, type, billNo, seller } = bill;
  const supplier = ownSuppliers(session).get(seller.uniCode);
  const seesCosts = maySee(Generals.purprice, session);
  const priced = withPrices(styles, supplier?.id, session);
  // compId is filled just for a supplier with flag 1. The empty text in other cases makes storing
  // refuse until one is chosen. Favour, other costs and earlier payments are missing altogether
  // for who doesn't see costs.
  return {
    billId,
    billVer: bill.ver,
    type,
    billNo,
    sn: seller.uniCode,
    epid: seller.unitId,
    compId: supplier?.flag === 1 ? supplier.id : '',
    ...(seesCosts && { ...extrasOf(bill, moneyOf(styles)), ...paidBefore(bill, session) }),
    details: seesCosts ? priced : priced.map(withoutCosts),
  };
}

const previewOf = (findBill: FindBill): Handler<NamedBill> =>
  // Colours and sizes that the shop lacks are added to its own.
  writing((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    const styles = suppliedStyles(bill.lines(), session);
    return preview(bill, withSupplierWords(styles, bill, session), session);
  });

/** Nobody reads a photo without a mistake: one code comes out wrong, and one size not at all. */
function misread(styles: SuppliedStyle[]): SuppliedStyle[] {
  // Needs at least one style with one sku. With a single style nothing is left for last, so that
  // style gets the missing size and no code is changed.
  const [first, ...others] = styles;
  const last = others.pop();
  const [sku, ...skus] = first.colorSizeDetails;
  // No size has the id -1, so the user must pick one; until then a price lookup falls back on the
  // first sku.
  const unsized = { ...sku, size: '', sizeId: -1 };
  const read = { ...first, colorSizeDetails: [unsized, ...skus] };
  if (!last) return [read];
  const { spuOrigId, spuOrigDocId, providerStyleCode, providerStyleName, ...rest } = last;
  const { num, money, colorSizeDetails } = rest;
  // Without a strict match the style counts as new, and the negated id sets it apart while its
  // absolute value still leads to the supplier's style. The last digit of the code becomes a B, as
  // in JX8801 to JX880B; a code that ends otherwise stays as it is.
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

const ticketPreviewOf = (findBill: FindBill): Handler<NamedBill> =>
  writing((form, session) => {
    const bill = findBill(form, session);
    checkOpen(bill, session);
    // The mistakes go in before the preview, so the misread style gets proposed prices like other
    // new goods.
    const styles = misread(suppliedStyles(bill.lines(), session));
    const { compId, billVer, favorMoney, otherCost, paidMoney, prepaid, details } = preview(
      bill,
      styles,
      session,
    );
    // A ticket without a task has no id, and storing then finds its bill by the picture.
    const ocrTicketId = Number(form.id) || undefined;
    return {
      compId,
      billVer,
      ocrTicketId,
      favorMoney,
      otherCost,
      paidMoney,
      prepaid,
      details: details.map(({ spuOrigDocId, ...style }) => ({
        docId: spuOrigDocId,
        ...style,
      })),
    };
  });

export default {
  'vx-rofa-loadScanPreData': allow(purchase.storage, previewOf(scannedBill)),
  'vx-rofa-loadScanOrderPreData': allow(purchaseOrder.add, previewOf(scannedBill)),
  'vx-rofa-loadOrcStoragePreData': allow(purchase.storage, ticketPreviewOf(photographedBill)),
  'vx-rofa-loadAItoragePreData': allow(purchase.storage, ticketPreviewOf(recognisedBill)),
} satisfies Handlers;
