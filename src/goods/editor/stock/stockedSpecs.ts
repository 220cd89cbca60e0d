import { t } from '../../../core/texts/i18n';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { GoodsEditStore } from '../GoodsEditStore';

const copies = (specs: readonly ChosenSpec[]) => specs.map((spec) => ({ ...spec }));

/** The colours and sizes of the style, or the uniform ones where it has none of its own. */
export function stockedSpecs({ hasColorSize, colors, sizes, uniformSku }: GoodsEditStore) {
  if (hasColorSize) return { colors: copies(colors), sizes: copies(sizes) };
  const only = (codeValue: number, name: string) => [{ codeValue, codeName: name, name }];
  return {
    colors: only(uniformSku.colorId, t('uniformColor')),
    sizes: only(uniformSku.sizeId, t('uniformSize')),
  };
}
