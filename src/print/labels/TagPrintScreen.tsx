import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TagPrintGoodsStore } from './TagPrintGoodsStore';
import { TagPrintItemView } from './TagPrintItemView';
import { TotalBottomView } from './TotalBottomView';

const Gap = () => <SeparatorLine height={5} transparent />;

/** Chooses goods among all of the shop's, and prints their labels. */
export const TagPrintScreen = observer(function TagPrintScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new TagPrintGoodsStore());
  const { searchGoodsWithBarcode } = stores.commonStore;

  // The list doesn't wait for them.
  useEffect(() => {
    store.loadChoices().catch(showError);
  }, [store]);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('TagPrintScreen')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="TagPrintScreen"
          hint={t(searchGoodsWithBarcode ? 'goodsSearchWidthBarcodeHint' : 'goodsSearchHint')}
          showScan={searchGoodsWithBarcode}
        />
        <View style={styles.page}>
          <PagedList
            renderScrollComponent={fieldScroll}
            store={store}
            renderItem={({ item }) => <TagPrintItemView row={item} chosen={store.chosen} />}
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

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
