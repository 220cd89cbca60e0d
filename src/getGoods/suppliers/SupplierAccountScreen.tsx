import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BillHistoryFooterBar } from '../../bill/history/BillHistoryFooterBar';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/EventBus';
import { EventTypes } from '../../core/EventTypes';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { sumText } from '../boughtFigures';
import { useGetGoodsV3Store } from '../GetGoodsV3Context';
import { PlatformListStore } from '../PlatformListStore';
import type { SupplierShop } from '../supplierPlatform';
import { SupplierFiguresRow } from './SupplierFiguresRow';
import { useListHeight } from './useListHeight';

/** What the shop got from each wholesaler, and from all together. */
export const SupplierAccountScreen = observer(function SupplierAccountScreen({
  navigation,
  route,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const platform = useGetGoodsV3Store();
  const [store] = useState(() => new PlatformListStore<SupplierShop>(platform, 'vx-mp-shopList'));
  const listStyle = useListHeight(route.name);
  const { billCount = 0, totalNum = 0, totalSum } = store.sumInfo;

  useEffect(() => {
    const renew = () => store.reloadShown().catch(() => undefined);
    EventBus.on(EventTypes.SUPP_BIND_LOCAL, renew);
    return () => EventBus.off(EventTypes.SUPP_BIND_LOCAL, renew);
  }, [store]);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('supplierAccounts')} />
      <DuoContentSafeAreaView duoEdges={[]} style={styles.page}>
        <SearchBar
          historyKey="SupplierAccountScreen"
          hint={t('inputName')}
          value={store.searchToken}
          onChangeText={(text) => store.setSearchToken(text)}
          onSubmitSearch={() => store.reload().catch(showError)}
        />
        <View style={styles.page}>
          <PagedList
            store={store}
            {...(listStyle && { contentContainerStyle: listStyle })}
            renderItem={({ item }) => (
              <SupplierFiguresRow
                {...item}
                name={item.mpErpName}
                picture={item.mpErpAvatar}
                isBound={Boolean(item.suppId)}
                onPress={() => navigation.navigate('GetGoodsShopDetailScreenV3', { item })}
              />
            )}
          />
        </View>
        <BillHistoryFooterBar
          isUnknown={store.isUnknown}
          options={[
            { key: 'billCount', title: t('incomingNumber'), value: billCount },
            { key: 'totalNum', title: t('num'), value: totalNum },
            { key: 'totalSum', title: t('money'), value: sumText(totalSum) },
          ]}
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
