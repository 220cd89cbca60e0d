import { BillRecordType } from '../../src/bill/BillRecordType';
import { times } from '../../src/core/numbers/DecimalMath';
import { Generals } from '../../src/core/rights/Generals';
import { PRICE_FIELDS, type PriceField } from '../../src/goods/editor/GoodsDetail';
import { saveBill } from '../bill/bill';
import { pieceNum } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { once } from '../core/records/once';
import { find, get } from '../core/records/record';
import { barcodeCarriers } from '../goods/barcodeCarriers';
import type { Style } from '../goods/styleFilter';
import { askBeforeStoring, ownOrderOf } from '../purchase/ownOrder';
import { areAgreed, checkFavor, purchaseDue } from '../purchase/purchaseSteps';
import { bookReceipt } from '../purchase/receipts';
import {
  relabelled,
  type SuppliedStyle,
  suppliedStyles,
  takeInGoods,
} from '../purchase/supplierGoods';
import { isPaymentUnasked, tellOfPayment } from '../purchase/tellOfPayment';
import { addedLines, countedLines } from './countedLines';
import { canTakeIn, type Distribution, distributionNamed, extrasOfPurchase } from './distribution';
import type { TheirLine } from './wholesale';

const { AgentBill, WrReturn, WrStockIn } = BillRecordType;

/** A purchase that takes in what an upstream has sent; an edited one is a purchase like any other. */
export const isTakingIn = ({
  id,
  partnerBillId,
  srcType,
}: Fields<'id' | 'partnerBillId' | 'srcType'> = {}) =>
  !Number(id) && Boolean(partnerBillId) && [AgentBill, WrStockIn].includes(Number(srcType) as 10);

const salePrices = (given: Fields<PriceField> = {}) =>
  Object.fromEntries(
    PRICE_FIELDS.flatMap((field) =>
      field !== 'purPrice' && given[field] !== undefined ? [[field, amount(given[field])]] : [],
    ),
  );

/** Nobody scans a label that means other goods here without having heard of it. */
function labelWarnings(styles: SuppliedStyle[], session: Session) {
  const names = relabelled(styles, session).map(({ providerStyleName }) => providerStyleName);
  return names.length
    ? [`${names.join('、')}的条码已被本店其他货品使用，入库后为其生成新条码，请打印新标签`]
    : [];
}

/** Barcodes that the shop uses for something else stay what they are. */
function withFreeBarcodes(styles: SuppliedStyle[], session: Session) {
  const barcodes = styles.flatMap(({ colorSizeDetails }) =>
    colorSizeDetails.flatMap(({ barcode }) => barcode || []),
  );
  const taken = barcodeCarriers([...new Set(barcodes)], session);
  return styles.map((style) => ({
    ...style,
    colorSizeDetails: style.colorSizeDetails.map((sku) =>
      taken.has(String(sku.barcode)) ? { ...sku, barcode: '' } : sku,
    ),
  }));
}

/** What the shop decides about a style that it takes in, and how many pieces of a line have come. */
type Decision = Fields<
  PriceField | 'chainSpuId' | 'tenantSpuId' | 'useUpBarcode' | 'isPublic' | 'id' | 'num'
>;

interface Decisions {
  details?: Decision[];
  prices?: Decision[];
  /** What becomes of styles whose code the shop has already given, by this code. */
  codeRepeatStrategy?: Record<string, Fields<'type' | 'tenantSpuId' | 'code'>>;
}

/** The upstream's goods with what the shop has decided: its prices, its codes, and which are the same. */
function decidedStyles(
  { upstream }: Distribution,
  sent: TheirLine[],
  form: Decisions,
  session: Session,
) {
  const byStyle = (rows: Decision[] = []) =>
    new Map(rows.map((row) => [Number(row.chainSpuId), row] as const));
  const lines = byStyle(form.details);
  const proposed = byStyle(form.prices);
  const isLink = upstream.type === 'link';
  const styles = suppliedStyles(sent, session).map((style): SuppliedStyle => {
    const line = lines.get(style.spuOrigId) ?? {};
    const choice = form.codeRepeatStrategy?.[style.providerStyleCode] ?? {};
    const bound = Number(choice.type === 'bind' ? choice.tenantSpuId : line.tenantSpuId) || 0;
    const isKnown = style.isStrictMatch === 1 || bound > 0;
    const isWithBarcodes = !isLink || Number(line.useUpBarcode) === 1;
    return {
      ...style,
      ...(style.isStrictMatch !== 1 && bound && { isStrictMatch: 1, localTenantSpuId: bound }),
      ...(choice.type === 'new' && { dresCode: String(choice.code ?? '') }),
      ...(!isKnown && {
        docId: style.spuOrigDocId,
        ...salePrices(proposed.get(style.spuOrigId)),
      }),
      ...salePrices(line),
      ...(isLink && line.isPublic !== undefined && { isPublic: Number(line.isPublic) }),
      colorSizeDetails: isWithBarcodes
        ? style.colorSizeDetails
        : style.colorSizeDetails.map(({ barcode: _theirs, ...sku }) => sku),
    };
  });
  return styles;
}

/**
 * What a wholesaler says that he has sent, as somebody has counted it. With the head office its shops settle by what it
 * has sent.
 */
function cameOf({ upstream }: Distribution, sent: TheirLine[], { details = [] }: Decisions) {
  if (upstream.type !== 'link') return sent;
  const counts = new Map(details.map(({ id, num }) => [Number(id), num]));
  return sent.flatMap((line) => {
    const given = line.num > 0 ? counts.get(line.id ?? 0) : undefined;
    if (given === undefined) return line;
    const num = pieceNum(given);
    if (num < 0) refuse('数量不正确');
    return num ? { ...line, num, money: times(num, line.realPrice) } : [];
  });
}

function checkOpen(found: Distribution, distBillVer: unknown, session: Session) {
  if (!canTakeIn(found)) {
    const purBillId = found.done?.purBillId;
    const { billNo = '' } = find('purchase', purBillId, session) ?? {};
    const data = { val: purBillId, billNo };
    refuse(`该单据已入库，采购单号：${billNo}`, -1, { subCode: -4006, data });
  }
  if (Number(distBillVer) !== found.bill.ver) {
    refuse('对方已修改该配货单，请核对后重新入库', -1, { subCode: -4008 });
  }
}

/**
 * Makes a purchase of what an upstream has sent, or changes the one that was made of it before. Pieces and
 * prices are the upstream's, or what the shop's purchase has of its own, whatever the form says.
 */
const TAKEN_OVER = 'partnerBillId partnerBillNo distBillVer chainUniCode';

export const takeInDistribution = once((form, session) => {
  const given = form.main;
  const found = distributionNamed({ ...given, distBillId: given.partnerBillId }, session);
  checkOpen(found, given.distBillVer, session);
  if (!form.details?.length) refuse('没有可入库的货品');
  const { bill, upstream, done } = found;
  const former = find('purchase', done?.purBillId, session) as Bill | undefined;
  const hashKey = given.hashKey ?? given.hashkey;
  const counted = countedLines(found, session);
  const sent = cameOf(
    found,
    counted.flatMap(({ line }) => line ?? []),
    form,
  );
  const decided = decidedStyles(found, sent, form, session);
  const supplied = withFreeBarcodes(decided, session);
  const order = former ? undefined : ownOrderOf(bill, session);
  askBeforeStoring(supplied, order, form, session, labelWarnings(decided, session));
  const taken = takeInGoods(
    supplied,
    { suppId: upstream.suppId, hashKey, origin: 'chainSpuId' },
    session,
  );
  const details = [...taken, ...addedLines(counted)];
  if (!details.length) refuse('没有可入库的货品');
  areAgreed(details);
  const seesCosts = maySee(Generals.purprice, session);
  const extras = extrasOfPurchase(found, session);
  const { favorMoney, otherCost } = seesCosts ? given : extras;
  const { ownerId, proDate, rem, partnerBillNo } = given;
  const main = {
    ...(former && { id: former.id, ver: former.ver }),
    relBillId: order?.id ?? former?.relBillId,
    relBillNo: order?.billNo ?? former?.relBillNo,
    hashKey,
    shopId: session.shopId,
    compId: upstream.suppId,
    ownerId,
    proDate,
    rem,
    srcType:
      former?.srcType === WrReturn ? WrReturn : upstream.type === 'link' ? WrStockIn : AgentBill,
    favorMoney,
    otherCost,
    partnerBillId: bill.id,
    partnerBillNo,
    distBillVer: bill.ver,
    chainUniCode: upstream.chainUniCode,
    totalNum: sum(details.map(({ num }) => num)),
  };
  // Who may not see its money leaves it as it was.
  const payways = seesCosts ? form.payways : former?.form.payways;
  const { fin = {}, moneyDay } = form;
  const whole = { isPend: 0, main, details, payways: payways ?? [], fin, moneyDay };
  const isUnasked = !former && isPaymentUnasked('purchase', bill, session);
  checkFavor(whole, extras.favorMoney, session);
  const totalMoney = seesCosts ? given.totalMoney : purchaseDue(whole, session);
  const saved = saveBill('purchase', TAKEN_OVER)(
    { ...whole, main: { ...main, totalMoney } },
    session,
  ) as { val: number };
  if (isUnasked) tellOfPayment('purchase', saved.val, session);
  // A new style remembers the save that made it.
  const isNew = ({ firstKey }: Style) => String(firstKey).startsWith(`${hashKey} `);
  const styles = [...new Set(details.map(({ tenantSpuId }) => tenantSpuId))].map((id) =>
    get('dres_style', id, session),
  );
  const made = styles.filter(isNew);
  bookReceipt(
    bill,
    saved.val,
    session,
    made.map(({ id }) => id),
  );
  return { ...saved, unpricedNum: made.filter(({ stdprice1 }) => !stdprice1).length };
});
