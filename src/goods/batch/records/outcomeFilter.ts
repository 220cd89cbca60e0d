import { FilterType } from '../../../components/filter/FilterType';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import type { ListParams } from '../../../components/list/ListBaseStore';
import { t } from '../../../core/texts/i18n';

/** Picks out of a batch what was done, or what wasn't. */
export const outcomeFilter = (): SlideFilterItem => ({
  key: 'execFlag',
  title: t('state'),
  filterType: FilterType.RadioType,
  options: [
    { key: '1', title: t('success') },
    { key: '-1', title: t('taskFailed') },
  ],
});

/** The condition that came of it. */
export function outcomeParams({ execFlag }: ListParams): ListParams {
  const [outcome] = [execFlag ?? []].flat();
  return outcome ? { execFlag: outcome } : {};
}
