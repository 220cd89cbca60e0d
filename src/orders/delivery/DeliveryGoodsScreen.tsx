/*
 * Lets the user count what leaves a saved sale and then saves that count. One
 * SaleBillDeliveryStore, made when the screen mounts, is shared by the header line, the goods rows
 * and the footer, so a number entered in a row shows up in the total below. Loading runs through
 * useReading, whose renew also answers the SYNC_SALE event. Confirming first ends the editing,
 * then checks the total, saves and goes back.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { Touchable } from '../../components/form/Touchable';
import { fieldScroll } from '../../components/list/fieldScroll';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DeliveryGoodsItem } from './DeliveryGoodsItem';
import { SaleBillDeliveryStore } from './SaleBillDeliveryStore';

/** Hands out the goods of a saved sale, all of them or a part. */
export const DeliveryGoodsScreen = observer(function DeliveryGoodsScreen({
  navigation,
  route,
}: ScreenProps<{ billId: number }>) {
  // The function form makes the store once per mount; a billId that changes later in the route
  // would not replace it.
  const [store] = useState(() => new SaleBillDeliveryStore(Number(route.params.billId)));
  // The question is passed as a function, so the total can be read when the user leaves and not
  // just when the screen is drawn.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.totalNum > 0 });
  const { renew, emptiness } = useReading(() => store.load(), {
    nothing: t('noGoodsToDeliver'),
  });

  // Here renew must keep its identity between renders. A new one would run the cleanup, which
  // disposes the store that useState still holds.
  useEffect(() => {
    store.checkFormer().catch(showError);
    // Some of it may have come back meanwhile.
    EventBus.on(EventTypes.SYNC_SALE, renew);
    // Taking the listener off needs the same function that was put on, which is why renew is
    // passed directly and not wrapped.
    return () => {
      EventBus.off(EventTypes.SYNC_SALE, renew);
      store.dispose();
    };
  }, [store, renew]);

  async function confirm() {
    // What is being typed counts too.
    await endEditing();
    // The total is read after the editing has ended, so a number still in a field can count. At 0
    // the alert appears and nothing is saved.
    if (!store.totalNum) return AppAlert.alert(t('enterDeliverNum'));
    try {
      // The toast and the way back wait for the save to succeed. If it fails, the error is shown
      // and the screen stays open.
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  // The list below gets goods.slice(): copying reads the entries inside this observer's render,
  // where MobX can track them, as FlatList itself is not an observer.
  const goods = store.billGoodsDetailInfo;
  // Both must hold for the hint: a sale without a customer, and logistics switched on.
  const isForPost = store.isWithoutCustomer && stores.commonStore.showLogistics;
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('handOutGoods')}
        statusBarStyle="dark-content"
        onLeftClickHandler={leave}
      />
      <FlatList
        data={goods.slice()}
        keyExtractor={({ tenantSpuId }) => String(tenantSpuId)}
        keyboardShouldPersistTaps="handled"
        ListHeaderComponent={goods.length ? <AllGoods store={store} /> : null}
        ListFooterComponent={isForPost ? <PostHint /> : null}
        ListEmptyComponent={emptiness}
        renderItem={({ item }) => <DeliveryGoodsItem store={store} item={item} />}
        renderScrollComponent={fieldScroll}
      />
      <TotalBottomView
        buttonTitle={t('handOutGoods')}
        numTitle={`${t('currentDeliverNum')} `}
        totalNum={store.totalNum}
        onPress={confirm}
      />
      <CustomKeyboardToolbar />
    </DuoContentSafeAreaView>
  );
});

/**
 * The press passes no direction: the store decides whether to fill or clear, and haveDeliveryAll
 * just picks the label. With part of the goods counted and haveDeliveryAll false, the link reads
 * as select all.
 */
const AllGoods = observer(function AllGoods({ store }: { store: SaleBillDeliveryStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.all}>
      <Text style={styles.open}>{`${t('notDeliveryNumber')} ${store.openNum}`}</Text>
      <Touchable hitSlop={12} accessibilityRole="button" onPress={() => store.switchDeliverAll()}>
        <Text style={styles.link}>{t(store.haveDeliveryAll ? 'clear' : 'selectAll')}</Text>
      </Touchable>
    </View>
  );
});

function PostHint() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={styles.hint}>{t('parcelNeedsCustomer', { deed: t('expressShipping') })}</Text>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    all: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    open: text.body,
    hint: { ...text.note, padding: 16 },
    link: text.link,
  });
}
