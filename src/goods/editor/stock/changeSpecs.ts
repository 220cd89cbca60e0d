import { runInAction } from 'mobx';
import type { ChosenSpec } from '../../specs/ColorSizeStore';
import type { GoodsEditStore } from '../GoodsEditStore';
import { skusOf } from '../goodsForm';
import { skuKey } from '../skuKey';

/** The bounds of all colours and sizes, where none has others. */
function sharedWarning(store: GoodsEditStore) {
  const known = new Map(store.skuInvWarnings.map((warning) => [skuKey(warning), warning]));
  const [first, ...others] = skusOf(store).map((sku) => known.get(skuKey(sku)));
  const isShared = others.every(
    (other) =>
      other?.invWarningLower === first?.invWarningLower &&
      other?.invWarningUpper === first?.invWarningUpper,
  );
  return isShared ? first : undefined;
}

/** Gives a style other colours or sizes. The shop is warned of new ones too, if it is of all others alike. */
export function changeSpecs(
  store: GoodsEditStore,
  field: 'colors' | 'sizes',
  chosen: ChosenSpec[] = [],
) {
  const warning = sharedWarning(store);
  runInAction(() => {
    store[field] = chosen;
    if (warning) store.skuInvWarnings = skusOf(store).map((sku) => ({ ...warning, ...sku }));
  });
}
