import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import { correctedCodes } from '../../src/goods/editor/stock/correctedCodes';
import { may } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { stockOf } from '../core/records/ledger';
import { annotate, type Rec, records, update } from '../core/records/record';
import type { Corrections } from './correctedSku';
import { stockKeeper } from './stockKeeper';
import { skuRecords } from './styleDetail';
import type { StyleForm } from './styleForm';
import { carrierOf, skusOf } from './styleSkus';

/** The colour and the size of goods that have neither. */
export function uniform(typeId: number, type: string, session: Session) {
  const entry = records('sc_dict', { typeId }, session).find(({ props }) =>
    String(props).includes(`"type":"${type}"`),
  );
  return String(entry?.codeValue ?? '');
}

/** Where a colour or size is corrected, the pieces of all shops go along, with the labels that they carry. */
export function correctPieces(
  old: Rec<'dres_style'>,
  style: Rec<'dres_style'>,
  { spuBarcodes = [] }: StyleForm,
  session: Session,
) {
  if (old.colorIds === style.colorIds && old.sizeIds === style.sizeIds) return;
  if (!may(Features.goods.modifyInv, session)) return;
  const [former, now] = [skusOf(old), skusOf(style)];
  const corrections: Corrections = { colorId: {}, sizeId: {}, ...old.corrections };
  const correctionOf = (field: keyof SkuId, uniformCode: string) => {
    const [before, after] = [former, now].map((skus) => [
      ...new Set(skus.map((sku) => sku[field])),
    ]);
    const correct = correctedCodes(before, after, Number(uniformCode));
    const wrong = before.filter((code) => correct(code) !== code);
    const found = Object.fromEntries(wrong.map((code) => [code, correct(code)]));
    corrections[field] = { ...corrections[field], ...found };
    return correct;
  };
  const colorOf = correctionOf('colorId', uniform(DictType.color, 'js', session));
  const sizeOf = correctionOf('sizeId', uniform(DictType.size, 'jm', session));
  annotate('dres_style', style.id, { corrections }, session);
  const corrected = <Sku extends SkuId>(skus: Sku[]) =>
    skus
      .map((sku) => {
        const correct = { colorId: colorOf(sku.colorId), sizeId: sizeOf(sku.sizeId) };
        return { ...sku, tenantSpuId: style.id, correct };
      })
      .filter(({ correct, ...sku }) => skuKey(correct) !== skuKey(sku));
  const pieces = corrected(stockOf(style.id).filter(({ num }) => num));
  if (!pieces.length) return;
  stockKeeper.rename(pieces, session);

  const typed = new Set(spuBarcodes.filter(({ barcode }) => barcode).map(skuKey));
  const all = skuRecords('dres_style_detail', style.id);
  const details = new Map(all.map((sku) => [skuKey(sku), sku]));
  for (const { id, barcode, correct } of corrected(all)) {
    const detail = details.get(skuKey(correct));
    // One that is off the card has its label again when it returns.
    if (!detail) update('dres_style_detail', id, correct, session);
    else if (barcode && !typed.has(skuKey(correct)) && !carrierOf(barcode, session))
      update('dres_style_detail', detail.id, { barcode }, session);
  }
}
