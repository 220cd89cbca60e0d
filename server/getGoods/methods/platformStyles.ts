/*
 * Answers for the goods on a buyer's bills: how well they sold on, which of them have pictures,
 * and the pictures themselves. `stylesOn` turns bills into styles, and `styleOfSeller` reads code,
 * name and pictures from the seller's unit, as the ids are his. Sales are booked under the shop's
 * own styles, so `soldByOrigin` leads them back to the seller's ids before the two are compared.
 */
import { Features } from '../../../src/core/rights/Features';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { pictureVariants } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { roundMoney } from '../../core/records/record';
import { originsOf } from '../../goods/originsOf';
import { allStyles } from '../../goods/styleFilter';
import type { AskedPart } from '../boughtGoods';
import { boughtFrom, searchIn, shownPart, styleOfSeller, stylesOn } from '../boughtGoods';
import { listOf, logoOf, ofOne, seen } from '../platformAnswers';

/** What the shop sold of its own goods that came of a supplier's, by his style; returns are taken off. */
function soldByOrigin(styleIds: number[], session: Session) {
  // First maps each of the shop's styles to the supplier's style it came of, then sums sales of
  // just those.
  const wanted = new Set(styleIds);
  const origins = new Map<number, number>();
  for (const style of allStyles(session).values()) {
    // The first origin that was asked for wins, so sales of one style are never counted for two of
    // them.
    const origin = originsOf(style).find((one) => wanted.has(one));
    if (origin) origins.set(style.id, origin);
  }
  const sold = new Map<number, number>();
  for (const { id, num } of rows<{ id: number; num: number }>(
    `SELECT tenantSpuId id, sum(num) num FROM soldLine WHERE unitId = ? AND shopId = ?
     AND tenantSpuId IN (SELECT value FROM json_each(?)) GROUP BY tenantSpuId`,
    session.unitId,
    session.shopId,
    JSON.stringify([...origins.keys()]),
  )) {
    // Always there, because the query was limited to the keys of `origins`. Several own styles may
    // share an origin: 3 and 2 pieces sold of two of them make 5.
    const origin = origins.get(id) as number;
    sold.set(origin, roundMoney((sold.get(origin) ?? 0) + num));
  }
  return sold;
}

/**
 * The fields one may sort by. Any other `sortField` falls back to the first.
 */
const RANKED = ['purNum', 'salesNum', 'sellThroughRate'] as const;

const rankStyles: HandlerOf<'vx-mp-sumEsBillStyleInfo'> = (form, session) => {
  const bought = stylesOn(boughtFrom({ mpErpId: form.mpErpId }, session));
  const sold = soldByOrigin(
    bought.map(({ styleId }) => styleId),
    session,
  );
  const all = bought.map(({ styleId, unitId, num: purNum }) => {
    const salesNum = sold.get(styleId) ?? 0;
    // A share with four decimals: 1 sold of 3 bought gives 0.3333. Where returns leave nothing
    // bought there is no rate, and the empty text counts as 0 when sorted.
    const sellThroughRate = purNum > 0 ? Math.round((salesNum / purNum) * 10_000) / 10_000 : '';
    return { styleId, unitId, purNum, salesNum, sellThroughRate };
  });
  const field = RANKED.find((name) => name === form.sortField) ?? RANKED[0];
  const direction = form.sortOrder === 'asc' ? 1 : -1;
  // Descending unless `asc` is asked for. Equal rows go by `styleId` in both directions, so that
  // their order is the same for each part of the list.
  all.sort((a, b) => direction * (Number(a[field]) - Number(b[field])) || a.styleId - b.styleId);
  const total = (name: 'purNum' | 'salesNum') =>
    roundMoney(all.reduce((sum, row) => sum + row[name], 0));
  return {
    total: all.length,
    rows: shownPart(all, form).map(({ unitId, ...row }) => {
      // Looked up after cutting, so only for the rows shown. Of the pictures just the first is
      // passed on.
      const { code, name, docId } = styleOfSeller(row.styleId, unitId);
      // The platform calls its goods by their code.
      return { ...row, name, tenantSpuId: code, docId: String(docId ?? '').split(',')[0] };
    }),
    sum: { purNum: total('purNum'), salesNum: total('salesNum') },
  };
};

/**
 * A missing value gives an empty list, and empty pieces are dropped: `5,,8` gives `5` and `8`. So
 * the length is the true number of pictures.
 */
const picturesOf = (docId: unknown) =>
  String(docId ?? '')
    .split(',')
    .filter(Boolean);

const listStyles: Handler<Fields<'shopid' | 'epid' | 'sn'> & AskedPart> = (form, session) => {
  const { shopid, epid, sn } = form;
  const isFound = searchIn(form);
  const bills = boughtFrom({ shopid, epid, sn }, session);
  // Lets a style find its seller by the bill that `stylesOn` names for it.
  const sellers = new Map(bills.map(({ id, seller }) => [id, seller]));
  const all = stylesOn(bills)
    .map(({ styleId, unitId, billId }) => {
      const { code, name, docId } = styleOfSeller(styleId, unitId);
      const pictures = picturesOf(docId);
      return { styleId, code, name, pictures, picCount: pictures.length, billId };
    })
    .filter(({ pictures, code, name }) => pictures.length && isFound(code, name));
  // Styles without pictures are gone by now, so `pictures[0]` exists. Variants are made for the
  // shown rows only.
  const shown = shownPart(all, form).map(({ pictures, billId, ...row }) => ({
    ...row,
    mpErpName: sellers.get(billId)?.name,
    vxDocCaptions: { docId: pictureVariants(pictures[0], session) },
  }));
  // Counts the pictures of all styles found, not only of those shown.
  const picCount = all.reduce((sum, row) => sum + row.picCount, 0);
  return listOf(all, shown, { styleCount: all.length, picCount }, session);
};

/** All pictures of a style, or of the styles on a bill; nobody gets those of what he didn't buy. */
const stylePictures: Handler = ({ styleId, billId }, session) => {
  const bought = boughtFrom({}, session);
  // A bill is looked for among the buyer's own only, so somebody else's number leaves no bills and
  // ends in the refusal below.
  const bills = billId ? bought.filter(({ id }) => id === Number(billId)) : bought;
  const styles = stylesOn(bills).filter((style) => !styleId || style.styleId === Number(styleId));
  // With neither id the filters above would let everything through, so that is refused too. What
  // follows needs at least one style.
  if (!styles.length || !(styleId || billId)) refuse('货品不存在');
  // The seller at the head of the answer is that of the first style's bill.
  const last = bills.find(({ id }) => id === styles[0].billId) ?? bills[0];
  const { seller } = last;
  const shop = {
    mpErpId: seller.shopId,
    mpErpName: seller.name,
    shopName: seller.shopName,
    mpErpAvatar: logoOf(seller, session),
  };
  return {
    shop: seen(shop, session),
    rows: styles.map((style) => {
      const { code, name, docId } = styleOfSeller(style.styleId, style.unitId);
      return {
        styleId: style.styleId,
        code,
        name,
        pictures: pictureVariants(docId, session),
      };
    }),
  };
};

const { query } = Features.purchase;

export default {
  'vx-mp-sumEsBillStyleInfo': allow(query, ofOne('mpErpId', rankStyles)),
  'vx-mp-styleList': allow(query, listStyles),
  'vx-mp-stylePics': allow(query, stylePictures),
} satisfies Handlers;
