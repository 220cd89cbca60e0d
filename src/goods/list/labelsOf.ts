import { plus } from '../../core/numbers/DecimalMath';

export interface BoughtLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
}

/** A label for each piece that came and wasn't sent back with the same lines. */
export function labelsOf(lines: readonly BoughtLine[]) {
  const numbers = new Map<string, number>();
  for (const { tenantSpuId, colorId, sizeId, num } of lines) {
    const sku = [tenantSpuId, colorId, sizeId].join('_');
    numbers.set(sku, plus(numbers.get(sku) ?? 0, num));
  }
  const wanted = [...numbers].filter(([, num]) => num > 0);
  const spuIds = new Set(wanted.map(([sku]) => sku.split('_')[0]));
  return { SPUID: [...spuIds].join(), details: Object.fromEntries(wanted) };
}
