import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BluetoothDevice } from '../bluetooth/Connection';
import { isCured } from '../bluetooth/isCured';
import { dealPrintError } from '../dealPrintError';
import { PrinterPairStore } from './PrinterPairStore';

interface Params {
  /** Takes the chosen device, or rejects with the reason why it can't. */
  onSelect: (device: BluetoothDevice) => Promise<unknown>;
}

/** Chooses a Bluetooth printer among the devices around. */
export const PrinterPairScreen = observer(function PrinterPairScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PrinterPairStore());

  const search = useCallback(async () => {
    try {
      await store.search();
    } catch (error) {
      // Who went on to something else isn't disturbed there.
      if (!navigation.isFocused()) return;
      await dealPrintError(error as Error);
      if ((await isCured(error as Error)) && navigation.isFocused()) await search();
    }
  }, [store, navigation]);

  useEffect(() => {
    search();
  }, [search]);

  async function choose(device: BluetoothDevice) {
    try {
      await withLoading(() => route.params.onSelect(device));
    } catch (error) {
      await dealPrintError(error as Error);
      return;
    }
    if (navigation.isFocused()) navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('selPrinter')}
        navigationRightItem={store.isSearching ? undefined : t('searchAgain')}
        onRightClickHandler={search}
      />
      <DuoContentSafeAreaView>
        <Text style={styles.tip}>{t('printerPairTip')}</Text>
        <RefreshableList
          data={store.devices}
          keyExtractor={({ id }) => id}
          refreshState={store.isSearching ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={search}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={
            store.isSearching ? null : (
              <EmptyView desc={t('noBluetoothDevice')} containReload onReloadHandler={search} />
            )
          }
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              title={item.name}
              value={store.addressOf(item)}
              tapHandler={() => choose(item)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, marginHorizontal: 16, marginVertical: 12 },
  });
}
