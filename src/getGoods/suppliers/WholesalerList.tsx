import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PlatformListStore } from '../PlatformListStore';
import type { QueryType } from '../shop/GetGoodsShopDetailStore';
import type { SupplierShop } from '../supplierPlatform';
import { SupplierFiguresRow } from './SupplierFiguresRow';

interface Props extends Pick<ScreenProps, 'navigation'> {
  store: PlatformListStore<SupplierShop>;
  /** Under this name the device keeps what was searched for. */
  historyKey: string;
  /** What of a wholesaler's shop is shown first. */
  queryType?: QueryType;
  listStyle?: ViewStyle;
}

/** The wholesalers who sold to the shop, with the way into the shop of each. */
export const WholesalerList = observer(function WholesalerList(props: Props) {
  const { navigation, store, historyKey, queryType, listStyle } = props;

  useEffect(() => {
    const renew = () => store.reloadShown().catch(() => undefined);
    return EventBus.on(EventTypes.SUPP_BIND_LOCAL, renew);
  }, [store]);

  return (
    <>
      <SearchBar
        historyKey={historyKey}
        hint={t('inputName')}
        value={store.searchToken}
        onChangeText={(text) => store.setSearchToken(text)}
        onSubmitSearch={() => store.reload().catch(showError)}
      />
      <View style={styles.fill}>
        <PagedList
          store={store}
          {...(listStyle && { contentContainerStyle: listStyle })}
          renderItem={({ item }) => (
            <SupplierFiguresRow
              {...item}
              name={item.mpErpName}
              keyword={store.searchToken}
              picture={item.mpErpAvatar}
              isBound={Boolean(item.suppId)}
              onPress={() => navigation.navigate('GetGoodsShopDetailScreenV3', { item, queryType })}
            />
          )}
        />
      </View>
    </>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
