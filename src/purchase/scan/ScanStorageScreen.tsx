import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState, FlatList, StyleSheet, Text, View } from 'react-native';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import type { BillResult } from '../../bill/editor/BillResult';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { HeaderStep } from '../../components/guide/newbie/HeaderStep';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { fieldScroll } from '../../components/list/fieldScroll';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import { captureScanOrderCompletion, pushScanOrderScreen } from '../../duo/ScanOrderCompletion';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { KZError } from '../../net/KZError';
import { openScanStorage } from './openScanStorage';
import { ScanStorageBatchImageProgress } from './ScanStorageBatchImageProgress';
import { ScanStorageConflictBar } from './ScanStorageConflictBar';
import { ScanStorageHeader } from './ScanStorageHeader';
import { ScanStorageDetailsItemCell, ScanStorageFooterCell } from './ScanStorageRows';
import { ScanStorageSKUItemCell } from './ScanStorageSKUItemCell';
import { ScanStorageSPUItemCell } from './ScanStorageSPUItemCell';
import { type ScanResult, type ScanRow, ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { submitScanStorage } from './submitScanStorage';

/** The supplier's bill became this bill of the shop before. */
const STORED_BEFORE: Record<number, ((val: number) => [string, object]) | undefined> = {
  [-4006]: (billId) => ['PurchaseDetailsScreen', { billId }],
  [-4007]: (key) => ['PurchaseOrderDetailsScreen', { key }],
};

const isStoredBefore = (error: unknown) =>
  ((error as KZError).extErrorInfo?.subCode ?? 0) in STORED_BEFORE;

/** A supplier's bill, or a photographed ticket, on its way into stock. */
export const ScanStorageScreen = observer(function ScanStorageScreen({
  navigation,
  route,
}: ScreenProps<{ param: ScanResult } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ScanStorageStoreV2(route.params?.param ?? {}));
  const isOpen = useRef(true);
  const { submission, bill } = store;
  const { payment } = bill;
  const isPending = submission.hasPendingSubmission;

  /** Tells why there is nothing to do here, and leads to the bill that is there already. */
  const leaveWith = useCallback(
    (error: unknown) => {
      if (!isOpen.current) return;
      const { message, extErrorInfo } = error as KZError;
      const id = extErrorInfo?.data?.val;
      const pageOf = STORED_BEFORE[extErrorInfo?.subCode ?? 0];
      if (pageOf) store.stash.disableStashAfterCommit();
      AppAlert.alert(t('hint'), message, [
        { text: t('close'), onPress: () => navigation.goBack() },
        ...(pageOf && id
          ? [{ text: t('scanShowBill'), onPress: () => navigation.replace(...pageOf(id)) }]
          : []),
      ]);
    },
    [navigation, store],
  );

  useEffect(() => {
    isOpen.current = true;

    async function open() {
      if (!PermissionSvc.hasPermission(Features.purchase.storage)) {
        throw new Error(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
      }
      stores.priceTypeStore.getPriceItems();
      await openScanStorage(store, () => isOpen.current);
      // Colours and sizes that came with the bill can be chosen from now on.
      DbSyncSvc.execTasks(['sc_dict'], true).catch(() => undefined);
    }

    open().catch(leaveWith);
    const background = AppState.addEventListener('change', (state) => {
      if (state !== 'active') store.stash.stash();
    });
    return () => {
      isOpen.current = false;
      background.remove();
      store.stash.stash();
      store.stash.stop();
    };
  }, [store, leaveWith]);

  function showSuccess(data: BillResult) {
    const { isOrder } = data;
    pushScanOrderScreen(navigation, 'BillSuccessScreen', {
      type: BillType.PURCHASE,
      isOrder,
      data,
      subtype: isOrder ? BillSubType.PURCHASE_ORDER : BillSubType.PURCHASE,
      scanOrderCompletion: captureScanOrderCompletion(navigation, route.key),
    } as object);
    const isTicket = store.storageType === StorageType.AI;
    NewbieTaskManager.shared().report(isTicket ? 'imageScanDone' : 'usePurScanSave');
  }

  async function submit(isPaid: boolean) {
    endEditing();
    // A field that is left by this tap still takes over its text.
    await new Promise((resolve) => setTimeout(resolve));
    try {
      const stored = await submitScanStorage(store, isPaid);
      if (stored && isOpen.current) showSuccess(stored);
    } catch (error) {
      if (!isOpen.current) return;
      if (isStoredBefore(error)) leaveWith(error);
      else showError(error);
    }
  }

  async function pay() {
    const { navigate } = ownedNavigation(navigation);
    endEditing();
    await withLoading(() => payment.begin());
    const isOrder = store.convertToOrder;
    navigate('ScanStoragePayScreen', { payment, isOrder, onConfirm: () => submit(true) });
  }

  function confirm() {
    endEditing();
    if (isPending || !payment.isUnclear) return submit(false);
    try {
      bill.check();
    } catch (error) {
      return showError(error);
    }
    payment.ask({ pay, owe: () => submit(false) });
  }

  const renderRow = ({ item }: { item: ScanRow }) => {
    const { type, style, place = 0 } = item;
    const props = { store, style, navigation };
    if (type === 'SPU') return <ScanStorageSPUItemCell {...props} />;
    if (type === 'DETAILS') return <ScanStorageDetailsItemCell {...props} />;
    if (type === 'SKU') return <ScanStorageSKUItemCell {...props} place={place} />;
    return <ScanStorageFooterCell {...props} />;
  };

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={store.navigationTitle}
        navigationRightItem={
          <HeaderStep text={t('setting')} taskStepKey="usePurScanEditUI" autoDone />
        }
        onRightClickHandler={() => navigation.navigate('ScanStorageUIConfigScreen', { store })}
      />
      <DuoContentSafeAreaView>
        {isPending ? <Text style={styles.notice}>{t('scanPendingNotice')}</Text> : null}
        {isPending ? null : <ScanStorageConflictBar store={store} />}
        <Page pointerEvents={isPending ? 'none' : 'auto'}>
          <FlatList
            renderScrollComponent={fieldScroll}
            data={store.dataSource}
            keyExtractor={({ key }) => key}
            keyboardShouldPersistTaps="handled"
            // A field that is scrolled far away is gone, and what was typed in it with it.
            onScrollBeginDrag={endEditing}
            initialNumToRender={12}
            windowSize={7}
            contentContainerStyle={styles.list}
            ListHeaderComponent={<ScanStorageHeader store={store} navigation={navigation} />}
            renderItem={renderRow}
          />
          <ScanStorageBatchImageProgress store={store} navigation={navigation} />
        </Page>
        {store.scanPrewData ? (
          <View style={styles.bar}>
            {payment.isOffered && !isPending ? (
              <SecondaryButton
                style={styles.confirm}
                text={t(store.convertToOrder ? 'scanOrderAndPay' : 'scanStoreAndPay')}
                onPress={pay}
              />
            ) : null}
            <NewbieTaskWrapper
              taskStepKey="usePurScanSave"
              isAbove
              autoDone={false}
              style={styles.confirm}
            >
              <ConfirmButton
                title={t(
                  isPending
                    ? 'scanStorageRecover'
                    : store.convertToOrder
                      ? 'scanConfirmOrder'
                      : 'scanConfirmStorage',
                )}
                onPress={confirm}
              />
            </NewbieTaskWrapper>
          </View>
        ) : null}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { paddingBottom: 76 },
    notice: {
      ...text.note,
      paddingHorizontal: 16,
      paddingVertical: 10,
      color: colors.qk_orangeColor,
      backgroundColor: colors.qk_secondaryNoticeBackgroundColor,
    },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 20,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    confirm: { flex: 1 },
  });
}
