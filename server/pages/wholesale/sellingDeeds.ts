/*
 * Sells goods to the shop on behalf of the wholesaler: one SKU, a mass of new styles, or goods
 * made to clash with the shop's own. Each deed gathers pairs of SKU and number and hands them to
 * one function, which builds the form, saves the bill and words the result with the address of its
 * ticket. New styles are stored as the seller's goods first, since the sale needs their records.
 */
import { randomUUID } from 'node:crypto';
import { DictType } from '../../../src/db/DictType';
import { callAs } from '../../call';
import { type Pieces, sendingForm } from '../../chain/sendingForm';
import { escaped } from '../../core/documents/html';
import type { Session } from '../../core/people/session';
import { shownMoney } from '../../core/places/shownMoney';
import { sum } from '../../core/records/amounts';
import { caption } from '../../core/records/captions';
import { insert, type Rec, records, update } from '../../core/records/record';
import { styleOf } from '../../goods/styles';
import { ticketAddress } from '../../purchase/ticketPaper';
import type { PageForm } from '../PageForm';
import type { Deed, Trade } from './Deed';

export const skus = ({ session }: Trade) => records('dres_style_detail', {}, session);

const skuName = ({ tenantSpuId, colorId, sizeId }: Rec<'dres_style_detail'>, session: Session) => {
  const style = styleOf(tenantSpuId, session);
  const parts = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
  return [style?.code, style?.name, ...parts].join(' ');
};

/** Sells pieces to the shop, or takes them back. */
export function sellGoods(pieces: Pieces[], { session, buyer }: Trade) {
  // The sign of the numbers decides the direction: 3 sells three pieces, -3 takes three back.
  const form = sendingForm(pieces, buyer, session);
  const { code, msg, data } = callAs(session, 'vx-rofa-saveBill', form);
  if (code) return msg;
  const num = sum(pieces.map(([, some]) => some));
  const address = ticketAddress(data.val, session);
  return `${data.billNo}：${num}件，${shownMoney(form.main.totalMoney, session)}。小票：${address}`;
}

/**
 * Cuts fractions towards zero and turns blank, unreadable or zero input into 1: "3.7" gives 3,
 * "-2" stays -2, "" and "0" give 1. Callers therefore never pass on a zero.
 */
export const wholeNumber = (given: unknown) => Math.trunc(Number(given)) || 1;

function sell({ sku, num }: PageForm, trade: Trade) {
  const [goods] = records('dres_style_detail', { id: sku }, trade.session);
  return sellGoods([[goods, wholeNumber(num)]], trade);
}

/** A style of his, in so many colours and sizes that he has. */
function addStyle(code: string, name: string, skuNum: number, { session }: Trade, barcode = '') {
  // The first style found serves as pattern, so that a new one has all the usual fields. Its id,
  // style id and version stay behind because they belong to that record.
  const [pattern] = records('dres_style', {}, session);
  const { id: _id, tenantSpuId: _own, ver: _ver, ...fields } = pattern;
  const entry = insert('dres_style', { ...fields, code, name, stdprice1: 59 }, session);
  // A style refers to itself by its own id, which is known only after the insert.
  update('dres_style', entry.id, { tenantSpuId: entry.id }, session);
  const codes = (typeId: number) =>
    records('sc_dict', { typeId }, session).map(({ codeValue }) => Number(codeValue));
  // Pairs each colour with all sizes before the next colour. Asked for 2 where there are 3 sizes,
  // it gives the first colour in two sizes; with fewer pairs than asked, all of them.
  const specs = codes(DictType.color).flatMap((colorId) =>
    codes(DictType.size).map((sizeId) => ({ colorId, sizeId })),
  );
  return specs.slice(0, skuNum).map((spec, index) => {
    // Only the first SKU takes a given barcode. For style 812 without one they are 812000, 812001
    // and so on.
    const own = index ? `${entry.id}${String(index).padStart(3, '0')}` : '';
    const sku = { tenantSpuId: entry.id, ...spec, barcode: own || barcode || `${entry.id}000` };
    return insert('dres_style_detail', sku, session);
  });
}

const SKUS_OF_MANY = 20;

/** A delivery as large as they come. */
function sellMany({ num }: PageForm, trade: Trade) {
  // A random part in the codes keeps one run's styles apart from another's. At 20 SKUs a style, 50
  // styles make up to 1000 lines.
  const day = randomUUID().slice(0, 4).toUpperCase();
  const added = Array.from({ length: Math.min(500, wholeNumber(num)) }, (_, index) =>
    addStyle(`D${day}-${index + 1}`, `新款${index + 1}`, SKUS_OF_MANY, trade),
  ).flat();
  return sellGoods(
    added.map((sku) => [sku, 1]),
    trade,
  );
}

/** Goods with codes and barcodes that the shop uses for others. */
function sellClashing(_form: PageForm, trade: Trade) {
  const { buyerUnitId: unitId, buyerShopId: shopId } = trade.buyer;
  // Reads with the shop's unit and shop in the session, to find what it uses itself; the new
  // styles below are still added under the seller.
  const shop = { ...trade.session, unitId, shopId };
  const [used, other] = records('dres_style', { flag: 1 }, shop);
  // Where the shop has stopped no style, its second active one stands in.
  const stopped = records('dres_style', { flag: 0 }, shop)[0] ?? other;
  const [{ barcode }] = records('dres_style_detail', { tenantSpuId: used.id }, shop);
  // Each call adds two SKUs, but only the first is sold. For the barcode clash that is the one
  // that carries the shop's barcode.
  const [sameCode] = addStyle(used.code, '同款号的新货', 2, trade);
  const [sameAsStopped] = addStyle(stopped.code, '同停用款号的新货', 2, trade);
  const [sameBarcode] = addStyle(`T${randomUUID().slice(0, 6)}`, '同条码的新货', 2, trade, barcode);
  return sellGoods(
    [sameCode, sameAsStopped, sameBarcode].map((sku) => [sku, 3]),
    trade,
  );
}

/** What a business that sells to the shop can do. */
export const sellingDeeds: Record<string, Deed> = {
  sell: {
    title: '卖货（赊账）',
    fields: (trade) =>
      `<select name="sku">${skus(trade)
        .map((sku) => `<option value="${sku.id}">${escaped(skuName(sku, trade.session))}</option>`)
        .join('')}</select> <input name="num" type="number" value="3"> 件（退货填负数）`,
    run: sell,
  },
  many: {
    title: '一次卖出很多新款',
    fields: () => '<input name="num" type="number" min="1" max="500" value="50"> 款',
    run: sellMany,
  },
  clash: {
    title: '卖出与店里款号、条码冲突的货品',
    fields: () => '',
    run: sellClashing,
  },
};
