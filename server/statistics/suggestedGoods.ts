import { Generals } from '../../src/core/rights/Generals';
import { costOf } from '../bill/billLines';
import type { Paged } from '../core/forms/form';
import { maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { withCaptions } from '../core/records/captions';
import { rows } from '../core/records/db';
import { find, pageOf, roundMoney } from '../core/records/record';
import { allStyles, type Style, searchedWords } from '../goods/styleFilter';
import { backPrice, supplierOf } from '../purchase/lastBrought';
import { type Sku, skuKey } from '../stock/openGoods';
import type { AskedGoods } from './askedReport';
import { goodsTest } from './methods/goodsAnalysis';

/** Something suggested for a colour and size, with what there is of it. */
export interface SuggestedSku extends Sku {
  stockNum: number;
  puringNum?: number;
  movingNum?: number;
}

export function byStyle<Suggested extends Sku>(found: Suggested[]) {
  const skus = new Map<number, Suggested[]>();
  for (const sku of found) {
    const known = skus.get(sku.tenantSpuId);
    if (known) known.push(sku);
    else skus.set(sku.tenantSpuId, [sku]);
  }
  return skus;
}

/** Goods go back to whoever sent them, but nobody orders from a supplier whom the shop has stopped. */
function partyOf(sku: Sku, num: number, session: Session) {
  const suppId = supplierOf({ ...sku, num }, session);
  const isInUse = num < 0 || find('sc_org_supp', suppId, session)?.flag === 1;
  return isInUse ? suppId : 0;
}

/** Who the goods come from, and what they cost, as far as the person may know. */
function termsOf(sku: Sku & { returnNum?: number }, session: Session) {
  const num = sku.returnNum ? -sku.returnNum : 1;
  const suppId = partyOf(sku, num, session);
  return {
    ...(maySee(Generals.provider, session) ? { suppId } : { hasSupplier: suppId > 0 }),
    ...(maySee(Generals.purprice, session) && {
      purPrice: num < 0 ? backPrice({ ...sku, num }, session) : costOf(sku, session),
    }),
  };
}

/** The records of all colours and sizes of these styles. */
export const skuIds = (styleIds: number[]) =>
  new Map(
    rows<{ id: number; sku: string }>(
      `SELECT id, json_extract(data, '$.tenantSpuId') || '_' || json_extract(data, '$.colorId')
         || '_' || json_extract(data, '$.sizeId') sku
       FROM rec WHERE kind = 'dres_style_detail'
       AND json_extract(data, '$.tenantSpuId') IN (SELECT value FROM json_each(?))`,
      JSON.stringify(styleIds),
    ).map(({ id, sku }) => [sku, id]),
  );

/** A page of the styles that a form asks for, with what is suggested of them; the largest number first. */
export function suggestedPage<Suggested extends SuggestedSku>(
  suggested: Suggested[],
  numOf: (sku: Suggested) => number,
  form: AskedGoods & Paged,
  session: Session,
) {
  const isAsked = goodsTest(form, session);
  const styles = allStyles(session);
  const found = [...byStyle(suggested)].flatMap(([id, skus]) => {
    if (!isAsked(styles.get(id) as Style)) return [];
    return [{ id, skus, num: skus.reduce((sum, sku) => sum + numOf(sku), 0) }];
  });
  found.sort((a, b) => b.num - a.num || a.id - b.id);
  const shown = pageOf(found, form);
  const ids = skuIds(shown.map(({ id }) => id));
  const matchedTokens = searchedWords(form);
  return {
    rows: shown.map(({ id, skus }) => {
      const style = styles.get(id) as Style;
      const { name, code, docId } = style;
      const own = skus.map((sku) => ({
        ...sku,
        ...termsOf(sku, session),
        tenantSkuId: ids.get(skuKey(sku)),
        totalStockNum: roundMoney(sku.stockNum + (sku.puringNum ?? 0) + (sku.movingNum ?? 0)),
      }));
      return {
        id,
        tenantSpuId: id,
        name,
        code,
        docId,
        skus: withCaptions(own, session),
        ...(matchedTokens.length && { matchedTokens }),
      };
    }),
    total: found.length,
  };
}
