import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { CustomerItem } from '../../customer/CustomerItem';
import { PartyPageMode } from '../../customer/PartyPageMode';
import { TargetType } from '../../customer/TargetType';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SupplierFiguresRow } from './SupplierFiguresRow';
import { type OwnSupplier, SupplierListStore } from './SupplierListStore';

const isBound = ({ targetUnitId, targetSn }: OwnSupplier) =>
  new CustomerItem({ targetUnitId, targetSn }).isBound;

interface Props extends Pick<ScreenProps, 'navigation'> {
  listStyle?: ViewStyle;
}

/** The shop's own suppliers; a band marks those who send their bills. */
export const SupplierList = observer(function SupplierList({ navigation, listStyle }: Props) {
  const [store] = useState(() => new SupplierListStore());

  useEffect(() => {
    const renew = () => store.reloadShown().catch(() => undefined);
    return EventBus.on(EventTypes.SUPP_BIND_LOCAL, renew);
  }, [store]);

  return (
    <View style={styles.fill}>
      <SearchBar
        historyKey="SupplierListScreen"
        hint={t('searchByNameAndTel')}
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
              keyword={store.searchToken}
              billsTitle="ownPurchaseCount"
              picture={getUrlFromAllByHeight.docURL(item.fileId)}
              isBound={isBound(item)}
              isStopped={item.flag === 0}
              onPress={() =>
                navigation.navigate('CustomerDetailScreen', {
                  dwxxId: item.id,
                  targetType: TargetType.supplier,
                  dwxxSubType: PartyPageMode.detail,
                })
              }
            />
          )}
        />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
