import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { BillHistoryRow } from '../../bill/history/BillHistoryRow';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { OrderBillHistoryCell } from '../../bill/history/OrderBillHistoryCell';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChosenBills } from './ChosenBills';
import { ShippingSelectStore } from './ShippingSelectStore';
import { SimpleCheckBox } from './SimpleCheckBox';

const SEARCHED = ['customer', 'tenantSpu', 'billNo'] as const;

/** Chooses the sales whose goods go out as parcels. */
export const LogisShippingSelectScreen = observer(function LogisShippingSelectScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new ShippingSelectStore());
  const { customers, chosen } = store;

  useEffect(() => {
    const reload = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.SYNC_SALE, reload);
  }, [store]);

  function ship() {
    navigation.navigate('LogisShippingConfirmScreen', {
      selected: [...chosen.values()],
      onDone(orderedIds: number[]) {
        runInAction(() => {
          for (const id of orderedIds) chosen.delete(id);
        });
        store.reload().catch(showError);
      },
    });
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('expressShipping')}
        statusBarStyle="dark-content"
      />
      <HistoryPage
        store={store}
        navigation={navigation}
        placeholder={t('searchSaleBills')}
        searchHistoryKey="logisShipping"
        autoTypes={SEARCHED}
        emptyText={t('noBillsToShip')}
        extraData={[...chosen.keys()].join()}
        sections={customers}
        renderSectionHeader={({ section }) => {
          const customer = section as (typeof customers)[0];
          return (
            <TouchableOpacity
              style={styles.customer}
              onPress={() => store.toggleCustomer(customer)}
            >
              <SimpleCheckBox
                {...store.stateOf(customer)}
                onChange={() => store.toggleCustomer(customer)}
              />
              <Text style={styles.name} numberOfLines={1}>
                {`${customer.dwname} (${customer.data.length})`}
              </Text>
            </TouchableOpacity>
          );
        }}
        onFound={(bill) => store.choose(bill)}
        renderItem={({ item }) => <Row store={store} item={item} />}
        footer={
          <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
            <TouchableOpacity
              style={styles.chosen}
              accessibilityRole="button"
              disabled={!chosen.size}
              onPress={() => ChosenBills.show(store)}
            >
              <Text style={styles.link}>{t('chosenBills', { num: chosen.size })}</Text>
            </TouchableOpacity>
            <ConfirmButton
              style={styles.ship}
              text={t('nextShip')}
              disabled={!chosen.size}
              onPress={ship}
            />
          </View>
        }
      />
    </DuoContentSafeAreaView>
  );
});

interface RowProps {
  store: ShippingSelectStore;
  item: BillHistoryRow;
}

const Row = observer(function Row({ store, item }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const toggle = () => store.toggle(item);
  return (
    <TouchableOpacity style={styles.row} activeOpacity={0.7} onPress={toggle}>
      <SimpleCheckBox checked={store.chosen.has(Number(item.key))} onChange={toggle} />
      <View style={styles.bill}>
        <OrderBillHistoryCell billInfo={item} />
      </View>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    customer: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 14,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    name: { ...text.heading, flex: 1 },
    row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 14 },
    bill: { flex: 1 },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingTop: 10,
      paddingHorizontal: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    chosen: { flex: 1, minHeight: 44, justifyContent: 'center' },
    link: text.link,
    ship: { flex: 1 },
  });
}
