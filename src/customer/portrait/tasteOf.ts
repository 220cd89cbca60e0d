import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { CustomerPortraitStore } from './CustomerPortraitStore';
import type { Share } from './sharesChart';

const MOST_BARS = 3;

/** Each bar as wide as its share of the largest count so far. */
export function colorBars(colors: Share[] = []) {
  let largest = -1;
  return colors.slice(0, MOST_BARS).map(({ name, count, rgb }) => {
    largest = Math.max(largest, count);
    return { name: name || t('unnamedShare'), rgb, percent: Math.round((count * 100) / largest) };
  });
}

/** What a customer likes to wear, as a few words. */
export function tasteOf({ customerPortraitData }: CustomerPortraitStore) {
  const { preferences, salesIndex, custStat } = customerPortraitData ?? {};
  const first = (shares?: Share[]) => shares?.find(({ name }) => name)?.name ?? '--';
  const { isClothesIndustry, spec1 } = stores.commonStore;
  return {
    material: { name: t('material'), value: first(preferences?.materialPreference) },
    colors: {
      name: isClothesIndustry ? spec1.name : t('productModel'),
      bars: colorBars(preferences?.colorPreference),
    },
    figures: [
      { name: t('goodsStyle'), value: first(preferences?.stylePreference) },
      { name: t('usualSize'), value: first(preferences?.sizePreference) },
      { name: t('avgUnitPrice'), value: moneyText(salesIndex?.avgUnitPrice ?? 0) },
      { name: t('visitsToShop'), value: String(custStat?.purchases ?? 0) },
    ],
  };
}
