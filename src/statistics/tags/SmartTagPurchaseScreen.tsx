import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { ActivityIndicator, FlatList, KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { endEditing } from '../../components/form/endEditing';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { TickedBar } from '../../components/list/TickedBar';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { track } from '../../core/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StatisticsApi } from '../StatisticsApi';
import { shopIdsField } from '../shopFilter';
import { ReplenishItem } from './ReplenishItem';
import { type ReplenishRow, replenishRows, SmartTagPurchaseStore } from './SmartTagPurchaseStore';

interface Params {
  tagName: string;
  shopId: string;
}

const { purchase, purchaseOrder } = Features;

/** What to order of the goods of a tag, turned into purchases or orders: one for each supplier. */
export function SmartTagPurchaseScreen({ navigation, route }: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tagName, shopId } = route.params;
  const [store, setStore] = useState<SmartTagPurchaseStore>();
  const [hasFailed, setHasFailed] = useState(false);

  const load = useCallback(async () => {
    setHasFailed(false);
    try {
      const jsonParam = { tagName, ...shopIdsField(shopId) };
      const { data } = await StatisticsApi.fetchSpuReplenishmentList({ jsonParam, pageSize: 0 });
      setStore(new SmartTagPurchaseStore(replenishRows(data.rows ?? [])));
    } catch (error) {
      setHasFailed(true);
      showError(error);
    }
  }, [tagName, shopId]);
  useEffect(() => {
    load();
  }, [load]);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('replenish')} />
      <DuoContentSafeAreaView style={styles.page}>
        {store ? <Rows store={store} navigation={navigation} /> : null}
        {hasFailed ? (
          <EmptyView desc={t('listFailed')} containReload onReloadHandler={load} />
        ) : null}
        {store || hasFailed ? null : <ActivityIndicator style={styles.waiting} />}
      </DuoContentSafeAreaView>
    </View>
  );
}

interface RowsProps {
  store: SmartTagPurchaseStore;
  navigation: ScreenProps['navigation'];
}

const Rows = observer(function Rows({ store, navigation }: RowsProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const renderRow = useCallback(
    ({ item }: { item: ReplenishRow }) => <ReplenishItem item={item} store={store} />,
    [store],
  );

  useEffect(() => {
    store.checkFormer().catch(showError);
  }, [store]);

  const ways = [
    {
      ...{ title: t('generatePurchaseBill'), right: purchase.add, step: '成功生成进货单' },
      save: () => store.savePurchaseBill(),
    },
    {
      ...{ title: t('generatePurchaseOrder'), right: purchaseOrder.add, step: '成功生成进货订单' },
      save: () => store.savePurchaseOrder(),
    },
  ];

  async function order({ right, step, save }: (typeof ways)[number]) {
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    try {
      await withLoading(save);
      track('UA_DIARY_GOODS_SMART_TAG', { step });
      Toast.success(`${t('purchaseTitle')}${t('productSuccess')}`);
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  async function choose() {
    await endEditing();
    if (!store.selectedDataSource.length) return Toast.show(t('goodsNotNull'));
    ActionSheet.showActionSheetWithOptions({ options: ways.map(({ title }) => title) }, (index) => {
      if (index >= 0) order(ways[index]);
    });
  }

  return (
    <KeyboardAvoidingView behavior="padding" style={styles.page}>
      <View style={styles.search}>
        <SearchView
          hint={t('searchByNameSku')}
          defaultValue={store.searchToken}
          onTextChange={(text) => store.updateSearchToken(text)}
        />
      </View>
      <FlatList
        style={styles.page}
        data={store.filterDataSource}
        keyExtractor={(row) => store.ticked.keyOf(row)}
        renderItem={renderRow}
        keyboardShouldPersistTaps="handled"
        ItemSeparatorComponent={SeparatorLine}
        ListEmptyComponent={<EmptyView desc={t('nothingToReplenish')} />}
      />
      <TickedBar
        ticked={store.ticked}
        rows={store.filterDataSource}
        renderItem={renderRow}
        action={t('genReplenishmentOrder')}
        onPress={choose}
      />
    </KeyboardAvoidingView>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    waiting: { margin: 40 },
  });
}
