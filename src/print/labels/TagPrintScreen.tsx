import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TagPrinItemView } from './TagPrinItemView';
import { TagPrintGoodsStore } from './TagPrintGoodsStore';
import { TotalBottomView } from './TotalBottomView';

const Gap = () => <SeparatorLine height={5} transparent />;

/** Chooses goods among all of the shop's, and prints their labels. */
export const TagPrintScreen = observer(function TagPrintScreen({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new TagPrintGoodsStore());
  const panel = useRef<SlideFilterComponent>(null);
  const { searchGoodsWithBarcode } = stores.commonStore;
  const reload = () => store.reload().catch(showError);

  // The list doesn't wait for them.
  useEffect(() => {
    store.loadChoices().catch(showError);
  }, [store]);

  const isFiltered = Object.values(store.slideFilterValues).some(Boolean);
  const filterColor = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('TagPrintScreen')} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.search}>
          <SearchView
            hint={t(searchGoodsWithBarcode ? 'goodsSearchWidthBarcodeHint' : 'goodsSearchHint')}
            showScan={searchGoodsWithBarcode}
            historyKey="TagPrintScreen"
            onTextChange={(text) => {
              store.setSearchToken(text);
              reload();
            }}
          />
        </View>
        <View>
          <FilterBar
            style={styles.filterBar}
            items={store.filterItems}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.updateClassFilter(item);
              reload();
            }}
          />
          <TouchableOpacity
            style={styles.filterButton}
            accessibilityRole="button"
            aria-selected={isFiltered}
            onPress={() => panel.current?.show()}
          >
            <Text style={[styles.filterText, { color: filterColor }]}>{t('filter')}</Text>
            <IconFont name="ic_filter" size={16} color={filterColor} />
          </TouchableOpacity>
        </View>
        <SlideFilterComponent
          ref={panel}
          navigation={navigation}
          dataSource={store.slideFilterDataSource}
          onValueChanged={(values) => {
            store.setSlideFilter(values);
            reload();
          }}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            renderItem={({ item }) => <TagPrinItemView row={item} chosen={store.chosen} />}
            estimatedItemSize={110}
            ItemSeparatorComponent={Gap}
            keyboardShouldPersistTaps="handled"
          />
        </View>
        <TotalBottomView
          chosen={store.chosen}
          isAllSelected={store.isAllSelected}
          onToggleAll={() => store.toggleSelectAll()}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    // The bar reaches below the button, for its drop-downs are as wide as itself.
    filterBar: { paddingRight: 80 },
    filterButton: {
      position: 'absolute',
      right: 0,
      height: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    filterText: texts(theme).note,
  });
}
