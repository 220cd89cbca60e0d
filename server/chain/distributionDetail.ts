import { times } from '../../src/core/numbers/DecimalMath';
import { Generals } from '../../src/core/rights/Generals';
import { withoutFigures } from '../../src/core/rights/withoutFigures';
import { DictType } from '../../src/db/DictType';
import { type GoodsDetail, PRICE_FIELDS, type Prices } from '../../src/goods/editor/GoodsDetail';
import type { Fields } from '../core/forms/form';
import { maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { caption, withCaptions } from '../core/records/captions';
import { countedBy } from '../core/records/ledger';
import { find, get, records } from '../core/records/record';
import { derivedPrices } from '../goods/goodsPrices';
import { maySeeRow, styleDetail } from '../goods/styleDetail';
import type { Style } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import { paidBefore } from '../purchase/paidBefore';
import { purchaseDue } from '../purchase/purchaseSteps';
import { goodsFinder, ownCodes } from '../purchase/supplierGoods';
import { addedLines, countedLines, type OwnLine } from './countedLines';
import { type Distribution, extrasOfPurchase, summaryOf } from './distribution';
import { asUpstream, type Upstream } from './upstreams';

const SALE_PRICES = PRICE_FIELDS.filter((field) => field !== 'purPrice');

/** What the shop's goods are sold for, or new ones would be by its own rules. */
function salePricesBy(suppId: number, session: Session) {
  const shown = SALE_PRICES.filter((field) => maySeeRow(field, session));
  const derived = new Map<number, Prices>();
  return (goods: Style | undefined, purPrice: number): Prices => {
    const prices: Prices =
      goods ?? derived.get(purPrice) ?? derivedPrices({ purPrice, suppId }, session);
    if (!goods) derived.set(purPrice, prices);
    const known = shown.filter((field) => field in prices);
    return Object.fromEntries(known.map((field) => [field, prices[field]]));
  };
}

function figuresOf(lines: { num: number; money: number }[]) {
  const sent = lines.filter(({ num }) => num > 0);
  const back = lines.filter(({ num }) => num <= 0);
  return {
    salesNum: sum(sent.map(({ num }) => num)),
    backNum: sum(back.map(({ num }) => num)),
    salesMoney: sum(sent.map(({ money }) => money)),
    backMoney: sum(back.map(({ money }) => money)),
    totalNum: sum(lines.map(({ num }) => num)),
  };
}

/** The purchase that was made of a bill which has changed since: the next one goes on with it. */
function formerStockIn({ done, isChanged, upstream }: Distribution, session: Session) {
  const purchase = isChanged && find('purchase', done?.purBillId, session);
  if (!purchase) return;
  const { id, proDate, rem, ownerId, form } = purchase;
  const seesCosts = maySee(Generals.purprice, session);
  const money = {
    ...(seesCosts && { payways: form.payways }),
    ...(seesCosts &&
      maySee(Generals.providerBalance, session) && {
        balance: countedBy(id, 'balance', upstream.suppId),
      }),
  };
  return withCaptions([{ proDate, rem, ownerId, ...money }], session)[0];
}

/** Goods that only the shop has on its purchase, among those that were sent. */
function ownLine(line: OwnLine, session: Session) {
  const { id, tenantSpuId, colorId, sizeId, num, realPrice: price, money } = line;
  const { code: dresCode = '', name: dresName = '', docId } = styleOf(tenantSpuId, session) ?? {};
  const [{ vxCaption, vxDocCaptions }] = withCaptions([{ colorId, sizeId, docId }], session);
  const { colorId: color, sizeId: size } = vxCaption;
  const sku = { color, colorId, size, sizeId };
  const goods = { chainSpuId: -tenantSpuId, tenantSpuId, dresCode, dresName, docId, vxDocCaptions };
  return { id, ...goods, ...sku, num, price, money };
}

/** Pieces at their price, as the purchase calls it or as the page does. */
interface Counted {
  num: number;
  price: number;
  realPrice?: number;
  money: number;
}

/** What a bill comes to with what the shop has counted itself. */
function dueFor(found: Distribution, lines: Counted[], session: Session) {
  if (!found.isChanged) return found.bill.goodsMoney;
  const main = extrasOfPurchase(found, session);
  const details = lines.map(({ price, realPrice = price, ...line }) => ({ ...line, realPrice }));
  return purchaseDue({ main, details }, session);
}

/** Goods of the shop that have the code of other ones which an upstream sends. */
interface Namesake {
  chainSpuId: number;
  dresCode: string;
  dresName: string;
  tenantSpuId: number;
  name: string;
  ownDocId: string;
  prices: Prices;
}

/** A distribution bill whole; of a purchase that was made of it, as it was then. */
export function distributionDetail(found: Distribution, purBillId: unknown, session: Session) {
  const { bill, upstream, done, isWithdrawn } = found;
  const isNamed = Number(purBillId) > 0 && done?.purBillId === Number(purBillId);
  const isAsTaken = isWithdrawn || isNamed;
  const finder = goodsFinder(session);
  // The shop's own codes: colours and sizes that it lacks are added.
  const colorOf = ownCodes(DictType.color, session, DictType.colorGroup);
  const sizeOf = ownCodes(DictType.size, session, DictType.sizeGroup);
  const salePrices = salePricesBy(upstream.suppId, session);
  const prices = new Map<number, Prices & { chainSpuId: number; tenantSpuId: number }>();
  const codeRepeatMap: Record<string, Namesake> = {};
  const counted = isAsTaken ? [] : countedLines(found, session);
  const lines = isAsTaken ? bill.lines(done?.sent) : counted.flatMap(({ line }) => line ?? []);
  const sent = lines.map((line, index) => {
    const { tenantSpuId: chainSpuId, dresCode, dresName, docId, num, realPrice: price } = line;
    const { colorId: color, sizeId: size } = line.vxCaption;
    const goods = finder.ofOrigin(chainSpuId);
    const isFirst = !prices.has(chainSpuId);
    if (isFirst) {
      const own = { chainSpuId, tenantSpuId: goods?.id ?? 0 };
      prices.set(chainSpuId, { ...own, ...salePrices(goods, price) });
      const namesake = goods ? undefined : finder.ofCode(dresCode);
      if (namesake) {
        const { id: tenantSpuId, name, docId: ownDocId } = namesake;
        codeRepeatMap[dresCode] = {
          chainSpuId,
          dresCode,
          dresName,
          tenantSpuId,
          name,
          ownDocId,
          prices: salePrices(namesake, price),
        };
      }
    }
    const { id = index + 1, skuId: chainSkuId, barcode, vxDocCaptions } = line;
    const sku = { color, colorId: colorOf(color), size, sizeId: sizeOf(size), barcode };
    return Object.assign(
      { id, chainSpuId, chainSkuId, dresCode, dresName, num, price, money: times(num, price) },
      sku,
      // One picture is enough for all colours and sizes.
      isFirst && { docId, vxDocCaptions },
      goods && { tenantSpuId: goods.id },
    );
  });
  const added = addedLines(counted).map((line) => ownLine(line, session));
  for (const { chainSpuId, tenantSpuId, price } of added) {
    if (prices.has(chainSpuId)) continue;
    const goods = styleOf(tenantSpuId, session);
    prices.set(chainSpuId, { chainSpuId, tenantSpuId, ...salePrices(goods, price) });
  }
  const details = [...sent, ...added];
  const extras = extrasOfPurchase(found, session);
  const main = {
    ...summaryOf(found, session),
    ...figuresOf(details),
    ...extras,
    totalMoney: isAsTaken ? (done?.goodsMoney ?? bill.goodsMoney) : dueFor(found, details, session),
    ...(!isAsTaken && { former: formerStockIn(found, session) }),
    ...(!done && paidBefore(bill, session)),
  };
  const seesCosts = maySee(Generals.purprice, session);
  return {
    main: withCaptions([seesCosts ? main : withoutFigures(main)], session)[0],
    details: seesCosts ? details : details.map(withoutFigures),
    prices: [...prices.values()],
    payways: [],
    codeRepeatMap,
  };
}

/** What an upstream has changed of a bill since the shop took it in, and what that changes of the shop's purchase. */
export function distributionChanges(found: Distribution, session: Session) {
  const { done } = found;
  const counted = countedLines(found, session);
  const added = addedLines(counted);
  const changed = counted.filter(
    ({ before, now }) => before?.num !== now?.num || before?.realPrice !== now?.realPrice,
  );
  const details = changed.flatMap(({ before, now, own, line }) => {
    const sent = now ?? before;
    if (!sent) return [];
    const { tenantSpuId, dresCode, dresName, vxCaption } = sent;
    return {
      chainSpuId: tenantSpuId,
      dresCode,
      dresName,
      color: vxCaption.colorId,
      size: vxCaption.sizeId,
      beforeNum: own?.num ?? 0,
      afterNum: line?.num ?? 0,
      beforePrice: own?.realPrice ?? 0,
      afterPrice: line?.realPrice ?? 0,
    };
  });
  const purchase = find('purchase', done?.purBillId, session);
  const after = [...counted.flatMap(({ line }) => line ?? []), ...added];
  const main = {
    ...summaryOf(found, session),
    beforeNum: purchase?.totalNum ?? 0,
    afterNum: found.isWithdrawn ? 0 : sum(after.map(({ num }) => num)),
    beforeMoney: purchase?.totalMoney ?? 0,
    afterMoney: found.isWithdrawn ? 0 : dueFor(found, after, session),
  };
  const seesCosts = maySee(Generals.purprice, session);
  return {
    main: withCaptions([seesCosts ? main : withoutFigures(main)], session)[0],
    details: seesCosts ? details : details.map(withoutFigures),
  };
}

/** A style of an upstream as the goods editor opens it: the shop's own of it, or what it would become. */
export function localGoods(
  upstream: Upstream,
  form: Fields<'chainSpuId' | 'tenantSpuId' | 'chainSkuIds' | 'purPrice'>,
  session: Session,
): GoodsDetail {
  const { chainSpuId, tenantSpuId, chainSkuIds, purPrice } = form;
  if (Number(tenantSpuId)) {
    return styleDetail(get('dres_style', tenantSpuId, session), session.shopId, session);
  }
  const there = asUpstream(upstream, session);
  const { code, name, docId } = get('dres_style', chainSpuId, there);
  const wanted = String(chainSkuIds ?? '')
    .split(',')
    .filter(Boolean);
  const colorOf = ownCodes(DictType.color, session, DictType.colorGroup);
  const sizeOf = ownCodes(DictType.size, session, DictType.sizeGroup);
  const skus = withCaptions(
    records('dres_style_detail', { tenantSpuId: Number(chainSpuId), flag: 1 }, there),
    there,
  ).filter(({ id }) => !wanted.length || wanted.includes(String(id)));
  const spuBarcodes = skus.map(({ vxCaption, barcode }) => ({
    colorId: colorOf(vxCaption.colorId),
    sizeId: sizeOf(vxCaption.sizeId),
    barcode,
  }));
  const idsOf = (field: 'colorId' | 'sizeId') =>
    [...new Set(spuBarcodes.map((sku) => sku[field]))].join();
  const cost = maySee(Generals.purprice, session) ? { purPrice: Number(purPrice) || 0 } : {};
  const specs = { colorIds: idsOf('colorId'), sizeIds: idsOf('sizeId') };
  return {
    tenantSpuId: 0,
    ver: 0,
    spuCommonDto: { id: 0, code, name, flag: 1, ...specs, ...cost },
    spuExtraDto: {
      docId,
      isPublic: 0,
      orgSuppId: upstream.suppId,
      vxCaption: maySee(Generals.provider, session)
        ? { orgSuppId: caption('suppId', upstream.suppId, session) }
        : {},
    },
    spuProps: [],
    spuBarcodes,
  };
}

/** The goods that were made when a bill was taken in, with their prices. */
export function newGoodsOf(purBillId: unknown, session: Session) {
  const [done] = records('receiptDone', { purBillId: Number(purBillId), flag: 1 }, session);
  const styles = ((done?.newStyles ?? []) as number[]).flatMap(
    (id) => find('dres_style', id, session) ?? [],
  );
  const rows = styles
    .filter(({ flag }) => flag >= 0)
    .map((style) => {
      const { id, code, name, docId } = style;
      const prices = SALE_PRICES.filter((field) => maySeeRow(field, session));
      return { id, code, name, docId, ...Object.fromEntries(prices.map((f) => [f, style[f]])) };
    });
  return withCaptions(rows, session);
}
