import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { IconFont } from '../icons/IconFont';
import { showError } from '../popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { FilterBar } from './FilterBar';
import type { FilterBarModel } from './FilterBarModel';
import { SearchView } from './SearchView';
import { SlideFilterComponent, type SlideFilterProps } from './SlideFilterComponent';
import type { SlideFilterItem } from './SlideFilterItem';
import type { SlideFilterStore } from './SlideFilterStore';

/** A list that is searched and narrowed, as its store has it. */
export interface FilteredList {
  readonly searchToken: string;
  setSearchToken(text: string): void;
  /** The choices in the bar, if there is one. */
  readonly filterDataSource?: readonly FilterBarModel[];
  filterChanged?(item: FilterBarModel): void;
  /** What the panel offers. */
  readonly slideFilterDataSource: readonly SlideFilterItem[];
  slideFilterChanged(values: Json): void;
  /** The conditions that came of it: none while the panel narrows nothing. */
  readonly slideFilterParams: Json;
  /** Keeps what was chosen in the panel for longer than the page stands, or shows what it began with. */
  readonly panel?: SlideFilterStore;
  reload(): Promise<unknown>;
}

interface Props
  extends Pick<SlideFilterProps, 'navigation' | 'lazyLoadOptions' | 'onConfigFilterParams'> {
  store: FilteredList;
  /** Under which name earlier searches are kept. */
  historyKey?: string;
  hint?: string;
  /** Goods are found by their barcode too. */
  showScan?: boolean;
}

/** The search field above a list, the bar below it, and the panel with all else that narrows the list. */
export const ListFilters = observer(function ListFilters(props: Props) {
  const { store, navigation, historyKey, lazyLoadOptions, onConfigFilterParams } = props;
  const { hint = t('goodsSearchWidthBarcodeHint'), showScan = true } = props;
  const { filterDataSource, slideFilterDataSource } = store;
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  const button = slideFilterDataSource.length ? (
    <FilterButton store={store} onPress={() => panel.current?.show()} />
  ) : null;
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
              reload();
            }}
          />
        </View>
        {filterDataSource ? null : button}
      </View>
      {filterDataSource ? (
        <View>
          <FilterBar
            style={styles.bar}
            items={filterDataSource}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.filterChanged?.(item);
              reload();
            }}
          />
          <View style={styles.atBar}>{button}</View>
        </View>
      ) : null}
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        store={store.panel}
        dataSource={slideFilterDataSource}
        lazyLoadOptions={lazyLoadOptions}
        onConfigFilterParams={onConfigFilterParams}
        onValueChanged={(values) => {
          store.slideFilterChanged(values);
          reload();
        }}
      />
    </>
  );
});

const FilterButton = observer(function FilterButton(props: {
  store: FilteredList;
  onPress: () => void;
}) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isFiltered = Object.keys(props.store.slideFilterParams).length > 0;
  const color = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  return (
    <TouchableOpacity
      style={styles.button}
      accessibilityRole="button"
      aria-selected={isFiltered}
      onPress={props.onPress}
    >
      <Text style={[styles.buttonText, { color }]}>{t('filter')}</Text>
      <IconFont name="ic_filter" size={16} color={color} />
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    // The bar reaches below the button, for its drop-downs are as wide as itself.
    bar: { paddingRight: 80 },
    atBar: { position: 'absolute', right: 0, height: '100%' },
    button: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    buttonText: texts(theme).note,
  });
}
