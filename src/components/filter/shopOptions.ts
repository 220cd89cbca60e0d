/*
 * Builds the options of a shop drop-down, with every shop first, and the result that belongs to
 * the chosen key.
 */
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { FilterType } from './FilterType';
import { ALL_SHOPS } from './firstConditions';

/** What a shop filter offers: every shop or one of them. */
export function shopOptions(chosenKey: string) {
  const shops = stores.commonStore.shops.map(({ id, name }) => ({ key: String(id), title: name }));
  const options = [{ key: ALL_SHOPS, title: t('allShops') }, ...shops];
  // Ids were made text above to match here. A key that no option has leaves `result` undefined.
  const chosen = options.find(({ key }) => key === chosenKey);
  return {
    filterType: FilterType.DropDownType as const,
    options,
    result: chosen && { key: chosen.key, name: chosen.title },
  };
}
