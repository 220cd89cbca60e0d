import { observer } from 'mobx-react-lite';
import { useCallback, useEffect } from 'react';
import { FlatList, KeyboardAvoidingView, StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { TickedBar } from '../../components/list/TickedBar';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { makeSuggestedBills } from './makeSuggestedBills';
import { ReplenishItem } from './ReplenishItem';
import { SmartTagPurchaseStore } from './SmartTagPurchaseStore';
import type { ReplenishRow } from './SuggestedPurchase';

interface Params {
  tagName: string;
  /** The shops in which the goods have it. */
  shopIds: string;
  /** What was searched for among them. */
  search: string;
}

/** What to order of the goods of a tag, turned into purchases or orders: one for each supplier. */
export function SmartTagPurchaseScreen({ navigation, route }: ScreenProps<Params>) {
  const { tagName, shopIds, search } = route.params;
  const { answer: store, unread } = useReading(
    () => SmartTagPurchaseStore.load(tagName, shopIds, search),
    { subject: [tagName, shopIds, search].join() },
  );

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('replenish')} />
      <DuoContentSafeAreaView>
        {store ? <Rows store={store} navigation={navigation} /> : unread}
      </DuoContentSafeAreaView>
    </Page>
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

  return (
    <KeyboardAvoidingView behavior="padding" style={styles.fill}>
      <View style={styles.search}>
        <Text style={styles.shop}>
          {t('replenishShop', { shop: stores.userStore.user?.shopName })}
        </Text>
        <SearchView
          hint={t('searchByNameSku')}
          defaultValue={store.searchToken}
          onTextChange={(text) => store.updateSearchToken(text)}
        />
      </View>
      <FlatList
        renderScrollComponent={fieldScroll}
        style={styles.fill}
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
        whyNot={(row) => (store.hasSupplier(row) ? undefined : t('noSupplierToOrder'))}
        action={t('genReplenishmentOrder')}
        onPress={() => makeSuggestedBills(store, () => navigation.goBack())}
      />
    </KeyboardAvoidingView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    fill: { flex: 1 },
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    shop: { ...texts(theme).body, paddingHorizontal: 16, paddingTop: 10 },
  });
}
