import { plus } from '../../core/numbers/DecimalMath';

export interface BoughtLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  num: number;
}

/** A label for each piece that came; what was sent back gets none. */
export function labelsOf(lines: readonly BoughtLine[]) {
  const details: Record<string, number> = {};
  const spuIds = new Set<number>();
  for (const { tenantSpuId, colorId, sizeId, num } of lines) {
    if (!(num > 0)) continue;
    const sku = [tenantSpuId, colorId, sizeId].join('_');
    details[sku] = plus(details[sku] ?? 0, num);
    spuIds.add(tenantSpuId);
  }
  return { SPUID: [...spuIds].join(), details };
}
