import { t } from '../../../core/texts/i18n';
import { knownSpecOrder } from '../../../db/specOrder';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { GoodsEditStore } from '../GoodsEditStore';

function inOrder(specs: readonly ChosenSpec[], field: 'colorId' | 'sizeId') {
  const order = knownSpecOrder();
  const specOf = ({ codeValue }: ChosenSpec) => ({ [field]: Number(codeValue) });
  return specs.map((spec) => ({ ...spec })).sort((a, b) => order(specOf(a), specOf(b)));
}

/** The colours and sizes of the style, or the uniform ones where it has none of its own. */
export function stockedSpecs({ hasColorSize, colors, sizes, uniformSku }: GoodsEditStore) {
  if (hasColorSize) {
    return { colors: inOrder(colors, 'colorId'), sizes: inOrder(sizes, 'sizeId') };
  }
  const only = (codeValue: number, name: string) => [{ codeValue, codeName: name, name }];
  return {
    colors: only(uniformSku.colorId, t('uniformColor')),
    sizes: only(uniformSku.sizeId, t('uniformSize')),
  };
}
