import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ProviderItemCell } from './ProviderItemCell';
import type { ChainSupplierRow, SelectProviderStore } from './SelectProviderStore';

interface Props {
  store: SelectProviderStore;
  onSelect: (supplier: ChainSupplierRow) => void;
}

/** A page on which one chooses among the shop's upstreams. */
export const ProviderPicker = observer(function ProviderPicker({ store, onSelect }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseProvider')} />
      <DuoContentSafeAreaView style={styles.page}>
        <SearchView
          hint={t('chooseProvider')}
          onTextChange={(text) => {
            store.searchToken = text;
            store.reload().catch(showError);
          }}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            renderItem={({ item }) => <ProviderItemCell item={item} onItemSelected={onSelect} />}
          />
        </View>
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
