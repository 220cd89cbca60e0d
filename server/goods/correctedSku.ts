import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import type { Style } from './styleFilter';

/** By each colour and size that was a mistake, the one that has taken its place. */
export type Corrections = Record<keyof SkuId, Record<string, number>>;

const isOn = (codes: string, code: number) => codes.split(',').includes(String(code));

/** Older bills name pieces by a colour or size that turned out to be wrong: what they are by now, if so. */
export function correctedSku<Sku extends SkuId>(
  sku: Sku,
  { corrections, colorIds, sizeIds }: Style,
): Sku | undefined {
  if (!corrections) return undefined;
  const correct = (field: keyof SkuId, codes: string) => {
    let code = Number(sku[field]) || 0;
    const passed = new Set<number>();
    while (code && !isOn(codes, code) && !passed.has(code)) {
      passed.add(code);
      code = (corrections as Corrections)[field][code] ?? code;
    }
    return code;
  };
  const now = { colorId: correct('colorId', colorIds), sizeId: correct('sizeId', sizeIds) };
  return skuKey(now) === skuKey(sku) ? undefined : { ...sku, ...now };
}
