import { type ReactNode, useEffect } from 'react';
import { ListFilters } from '../../components/filter/ListFilters';
import { PagedList } from '../../components/list/PagedList';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { GoodsRow } from '../GoodsRow';
import type { CommonGoodsSelectionStore } from './CommonGoodsSelectionStore';
import { GOODS_ROW_HEIGHT, GoodsItemView } from './GoodsItemView';
import { GoodsSelectionSlideConfig } from './GoodsSelectionSlideConfig';
import { NoGoodsText } from './NoGoodsText';
import { GoodsSelectionContext } from './useGoodsSelectionStore';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: CommonGoodsSelectionStore;
  /** In place of simply going back. */
  onLeave?: () => void;
  /** What stands below the goods. */
  children: ReactNode;
}

const renderGoods = ({ item }: { item: GoodsRow }) => <GoodsItemView goods={item} />;

/** Goods to be ticked, with search and filters above them. */
export function GoodsSelectionPage({ store, navigation, onLeave, children }: Props) {
  useEffect(() => {
    store.loadSlideFilterConfig();
  }, [store]);

  return (
    <GoodsSelectionContext value={store}>
      <Page>
        <NavigationHeaderWithRoute
          navigationTitleItem={t('chooseGoods')}
          onLeftClickHandler={onLeave}
        />
        <DuoContentSafeAreaView>
          <ListFilters
            store={store}
            navigation={navigation}
            historyKey="commonGoodsSelection"
            onConfigFilterParams={() =>
              GoodsSelectionSlideConfig.show({
                items: store.slideFilterOrgDataSource,
                onUpdateCompleted: () => store.loadSlideFilterConfig(),
              })
            }
          />
          <PagedList
            store={store}
            renderItem={renderGoods}
            emptyText={<NoGoodsText />}
            estimatedItemSize={GOODS_ROW_HEIGHT}
            ItemSeparatorComponent={undefined}
            keyboardShouldPersistTaps="handled"
          />
          {children}
        </DuoContentSafeAreaView>
      </Page>
    </GoodsSelectionContext>
  );
}
