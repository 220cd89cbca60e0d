import { ListFilters } from '../../components/filter/ListFilters';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { AiTryOnSelectStore } from './AiTryOnSelectStore';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: AiTryOnSelectStore;
}

/** Searches and narrows the goods that can be tried on. */
export const FilterHeader = ({ store, navigation }: Props) => (
  <ListFilters
    store={store}
    navigation={navigation}
    historyKey="aiTryOn"
    hint={t('aiTryOnSearchPlaceholder')}
  />
);
