import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { EmptyView } from '../../../components/list/EmptyView';
import { AppAlert } from '../../../components/popup/AppAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/i18n';
import { SmartScannerSvc } from '../../../devices/SmartScannerSvc';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import { NavigationUtl } from '../../../navigation/NavigationUtl';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { DeliveryList } from '../../delivery/DeliveryList';
import { TotalBottomView } from '../../footer/TotalBottomView';
import { isPaidHere, saveUnpaid } from '../saveUnpaid';
import { PurchaseOrderDeliveryStore } from './PurchaseOrderDeliveryStore';

const SHOWN_SECONDS = 2;

/** Takes in what has arrived of an order: typed, stepped or scanned. */
export const PurchaseOrderDeliveryScreen = observer(function PurchaseOrderDeliveryScreen(
  props: ScreenProps<{ orderId: number }>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PurchaseOrderDeliveryStore(Number(route.params.orderId)));
  const [hasFailed, setFailed] = useState(false);
  const isBusy = useRef(false);
  const hasSaved = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.counts.hasCounted && !store.isEmpty,
  });

  function load() {
    setFailed(false);
    withLoading(() => store.loadUnDeliveryData()).catch((error) => {
      setFailed(true);
      showError(error);
    });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page receives one order
  useEffect(() => {
    load();
    let observer: symbol | undefined;
    const stopScanning = () => {
      if (observer) SmartScannerSvc.removeObserver(observer);
      observer = undefined;
    };
    const startScanning = () => {
      observer ??= SmartScannerSvc.addObserver(async (code) => {
        try {
          Toast.show(await store.counts.addDeliverNumByBarCode(code.trim()), SHOWN_SECONDS);
        } catch (error) {
          showError(error);
        }
      });
    };
    if (navigation.isFocused()) startScanning();
    const stopFocus = navigation.addListener('focus', () => {
      startScanning();
      if (hasSaved.current && !store.order) load();
    });
    // What is being paid doesn't change any more.
    const stopBlur = navigation.addListener('blur', stopScanning);
    return () => {
      stopFocus();
      stopBlur();
      stopScanning();
    };
  }, [store]);

  const openPayment = () =>
    navigation.navigate('BillPayingScreen', {
      ...{ store, type: store.billType, subtype: store.subtype(), owners: store.staffs.slice() },
      ...NavigationUtl.put(navigation),
    });

  async function confirm() {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      // What is being typed counts too.
      await endEditing();
      if (store.isEmpty) AppAlert.alert(t('enterStorageNum'));
      else {
        hasSaved.current = true;
        if (isPaidHere(store)) openPayment();
        else await saveUnpaid({ store, navigation, route });
      }
    } finally {
      isBusy.current = false;
    }
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('orderStorage')}
        statusBarStyle="dark-content"
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.page}>
          {store.order ? (
            <DeliveryList
              counts={store.counts}
              openTitle="notInStockNum"
              nowTitle="currentInStockNum"
              emptyText={t('noGoodsToStore')}
            />
          ) : hasFailed ? (
            <EmptyView desc={t('listFailed')} containReload onReloadHandler={load} />
          ) : null}
        </View>
        <TotalBottomView
          buttonTitle={t('confirmStorage')}
          totalNum={store.totalDeliveryNum}
          onPress={confirm}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
