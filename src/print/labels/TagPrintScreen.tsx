import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ListFilters } from '../../components/filter/ListFilters';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { NarrowedGoods } from '../../goods/picker/NarrowedGoods';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TagPrintGoodsStore } from './TagPrintGoodsStore';
import { TagPrintItemView } from './TagPrintItemView';
import { TotalBottomView } from './TotalBottomView';

const Gap = () => <SeparatorLine height={5} transparent />;

/** Chooses goods among all of the shop's, and prints their labels. */
export const TagPrintScreen = observer(function TagPrintScreen({
  navigation,
  route,
}: ScreenProps<{ list?: NarrowedGoods } | undefined>) {
  const [store] = useState(() => new TagPrintGoodsStore(route.params?.list));
  const { searchGoodsWithBarcode } = stores.commonStore;

  // The list doesn't wait for them.
  useEffect(() => {
    store.loadChoices().catch(showError);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('TagPrintScreen')} />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          historyKey="TagPrintScreen"
          hint={t(searchGoodsWithBarcode ? 'goodsSearchWidthBarcodeHint' : 'goodsSearchHint')}
          showScan={searchGoodsWithBarcode}
        />
        <PagedList
          renderScrollComponent={fieldScroll}
          store={store}
          renderItem={({ item }) => <TagPrintItemView row={item} chosen={store.chosen} />}
          estimatedItemSize={110}
          ItemSeparatorComponent={Gap}
          keyboardShouldPersistTaps="handled"
        />
        <TotalBottomView
          chosen={store.chosen}
          isAllSelected={store.isNoMoreData && store.isAllSelected}
          onToggleAll={() =>
            withLoading(() => store.loadAll()).then(() => store.toggleSelectAll(), showError)
          }
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
