import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { FilterBarWithButton } from '../../components/filter/FilterBarWithButton';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { TargetType } from '../TargetType';
import type { CustomerIndexStore } from './CustomerIndexStore';
import { customerFilterOptions } from './partyFilterPanel';

const TYPING_MS = 300;

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: CustomerIndexStore;
  type: TargetType;
}

/** By what a list of customers or suppliers is narrowed, above it. */
export const PartyFilters = observer(function PartyFilters({ store, type, navigation }: Props) {
  const panel = useRef<SlideFilterComponent>(null);
  return (
    <>
      <SearchView
        historyKey={`${type}Record`}
        hint={t('searchByNameAndTel')}
        defaultValue={store.queryOf(type).searchToken}
        throttleTime={TYPING_MS}
        onTextChange={store.setupSearchParam}
      />
      <FilterBarWithButton
        items={store.filterBarDataSource}
        navigation={navigation}
        onUpdateFilterParam={() => undefined}
        renderButton={(isShort) => (
          <OpenFilterButton
            isShort={isShort}
            isFiltered={store.isFiltered(type)}
            onPress={() => panel.current?.show()}
          />
        )}
      />
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        store={store.panels[type]}
        lazyLoadOptions={customerFilterOptions}
        dataSource={store.panelItems[type]}
        onValueChanged={(values) => store.setupFilterParam(type, values)}
      />
    </>
  );
});
