import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { showError } from '../popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { FilterButton, type PanelledList, type PanelProps } from './FilterButton';
import { type BarredList, FilterRow } from './FilterRow';
import { SearchView } from './SearchView';

interface SearchedList {
  readonly searchToken: string;
  setSearchToken(text: string): void;
}

/** A list that is searched and narrowed, as its store has it. */
type FilteredList = SearchedList & (BarredList | PanelledList);

interface Props extends PanelProps {
  store: FilteredList;
  /** Under which name earlier searches are kept. */
  historyKey?: string;
  hint?: string;
  /** Goods are found by their barcode too. */
  showScan?: boolean;
  /** The list shows what was found for a text that was finished with Enter. */
  onSearched?: (text: string) => void;
}

/**
 * The search field above a list, the filter bar below it, and the panel with all else that narrows the
 * list. Without a bar the panel's button stands beside the field.
 */
export const ListFilters = observer(function ListFilters(props: Props) {
  const { historyKey, hint = t('goodsSearchWidthBarcodeHint'), showScan = true, ...others } = props;
  const { onSearched, ...panel } = others;
  const { store } = panel;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isBarred = 'filterDataSource' in store;

  async function search(text: string) {
    store.setSearchToken(text);
    await store.reload();
    if (store.searchToken === text.trim()) onSearched?.(text.trim());
  }

  return (
    <>
      <View style={styles.search}>
        <View style={styles.field}>
          <SearchView
            hint={hint}
            showScan={showScan}
            historyKey={historyKey}
            defaultValue={store.searchToken}
            onTextChange={(text) => {
              store.setSearchToken(text);
              store.reload().catch(showError);
            }}
            onSubmitSearch={onSearched && ((text) => void search(text).catch(showError))}
          />
        </View>
        {isBarred ? null : <FilterButton {...panel} />}
      </View>
      {isBarred ? <FilterRow {...panel} store={store} /> : null}
    </>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
  });
}
