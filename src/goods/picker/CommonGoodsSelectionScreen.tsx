import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { GoodsRow } from '../GoodsRow';
import {
  type ChosenGoods,
  CommonGoodsSelectionStore,
  type GoodsSelection,
} from './CommonGoodsSelectionStore';
import { GOODS_ROW_HEIGHT, GoodsItemView } from './GoodsItemView';
import { GoodsSelectionSlideConfig } from './GoodsSelectionSlideConfig';
import { GoodsSelectionContext } from './useGoodsSelectionStore';

interface Params extends GoodsSelection {
  /** Offers to choose all goods that match the filters, instead of single ones. */
  enableSelAll?: boolean;
  onValueChanged?: (goods: ChosenGoods[]) => void;
  /** Saves the goods at once: the picker stays until that has succeeded. */
  submitNewlyGoodsFun?: (goods: ChosenGoods[]) => Promise<unknown> | unknown;
  onSelAllWithFilterParams?: (params: Json) => void;
}

const renderGoods = ({ item }: { item: GoodsRow }) => <GoodsItemView goods={item} />;

/** Chooses the goods that an offer applies to, or one style to filter by. */
export const CommonGoodsSelectionScreen = observer(function CommonGoodsSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CommonGoodsSelectionStore(route.params));

  useEffect(() => {
    store.loadSlideFilterConfig();
  }, [store]);

  return (
    <GoodsSelectionContext value={store}>
      <View style={styles.page}>
        <NavigationHeaderWithRoute navigationTitleItem={t('chooseGoods')} />
        <DuoContentSafeAreaView style={styles.page}>
          <ListFilters
            store={store}
            navigation={navigation}
            historyKey="commonGoodsSelection"
            onConfigFilterParams={() =>
              GoodsSelectionSlideConfig.show({
                items: store.slideFilterOrgDataSource,
                onUpdateCompeleted: () => store.loadSlideFilterConfig(),
              })
            }
          />
          <View style={styles.page}>
            <PagedList
              store={store}
              renderItem={renderGoods}
              estimatedItemSize={GOODS_ROW_HEIGHT}
              ItemSeparatorComponent={undefined}
              keyboardShouldPersistTaps="handled"
            />
          </View>
          <Footer store={store} params={route.params} goBack={() => navigation.goBack()} />
        </DuoContentSafeAreaView>
      </View>
    </GoodsSelectionContext>
  );
});

interface FooterProps {
  store: CommonGoodsSelectionStore;
  params: Params;
  goBack: () => void;
}

const Footer = observer(function Footer({ store, params, goBack }: FooterProps) {
  const isConfirming = useRef(false);
  const { enableSelAll, onSelAllWithFilterParams, submitNewlyGoodsFun, onValueChanged } = params;
  const { ticked } = store;

  async function handOver() {
    if (ticked.isAllMatching) {
      onSelAllWithFilterParams?.(store.getSelAllFilterParams());
      return;
    }
    const goods = await store.selectedGoods();
    if (submitNewlyGoodsFun) await submitNewlyGoodsFun(goods);
    else onValueChanged?.(goods);
  }

  async function confirm() {
    if (isConfirming.current) return;
    if (submitNewlyGoodsFun && !ticked.count(store.dataSource, store.matching)) {
      Toast.show(t('pleaseChooseGoods'));
      return;
    }
    isConfirming.current = true;
    try {
      await handOver();
      goBack();
    } catch (error) {
      showError(error);
    } finally {
      isConfirming.current = false;
    }
  }

  return (
    <TickedBar
      ticked={ticked}
      rows={store.dataSource}
      all={store.singleSelection ? 'none' : enableSelAll ? 'either' : 'loaded'}
      total={store.matching}
      action={t('confirm')}
      onPress={confirm}
      loadRows={() => store.tickedGoods()}
      renderItem={({ item }) => (
        <GoodsSelectionContext value={store}>
          <GoodsItemView goods={item} />
        </GoodsSelectionContext>
      )}
    />
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
