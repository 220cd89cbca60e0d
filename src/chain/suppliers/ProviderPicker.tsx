import { observer } from 'mobx-react-lite';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { ProviderItemCell } from './ProviderItemCell';
import type { ChainSupplierRow, SelectProviderStore } from './SelectProviderStore';

interface Props {
  store: SelectProviderStore;
  onSelect: (supplier: ChainSupplierRow) => void;
}

/** A page on which one chooses among the shop's upstreams. */
export const ProviderPicker = observer(function ProviderPicker({ store, onSelect }: Props) {
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseProvider')} />
      <DuoContentSafeAreaView>
        <SearchView
          hint={t('chooseProvider')}
          onTextChange={(text) => {
            store.searchToken = text;
            store.reload().catch(showError);
          }}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => <ProviderItemCell item={item} onItemSelected={onSelect} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
