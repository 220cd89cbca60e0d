import { stores } from '../../core/stores';
import { isChineseLocale } from '../../core/texts/i18n';

/** The two dimensions of the unit's goods in one word, "颜色尺码", or in two, "Colour/Size". */
export function specsTitle() {
  const { spec1, spec2 } = stores.commonStore;
  return [spec1.name, spec2.name].join(isChineseLocale() ? '' : '/');
}
