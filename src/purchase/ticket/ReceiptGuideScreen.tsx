import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ElectronSuppStore } from './ElectronSuppStore';
import { ReceiptSuppGuideItem } from './ReceiptSuppGuideItem';

/** Offers suppliers whose receipts the shop could get. */
export const ReceiptGuideScreen = observer(function ReceiptGuideScreen({
  navigation,
}: ScreenProps) {
  const [store] = useState(() => new ElectronSuppStore('all'));

  async function subscribe() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.storage)) return;
    if (!store.chosen.length) return Toast.show(t('chooseReceiptSuppliers'));
    try {
      await withLoading(() => store.subscribe());
      Toast.show(t('subscribedReceipts'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    } finally {
      // Also after a failure: perhaps only the answer was lost.
      EventBus.emit(EventTypes.SUPP_BIND_LOCAL);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('receiptSuppliers')} />
      <DuoContentSafeAreaView>
        <View style={styles.list}>
          <PagedList
            store={store}
            extraData={store.chosen}
            ItemSeparatorComponent={null}
            renderItem={({ item }) => (
              <ReceiptSuppGuideItem
                item={item}
                shouldSubs={store.chosen.includes(item.id)}
                onStateChanged={(changed) => store.toggle(changed)}
              />
            )}
          />
        </View>
        <ConfirmButton style={styles.button} text={t('subscribeReceipts')} onClick={subscribe} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  list: { flex: 1, paddingTop: 10 },
  button: { marginHorizontal: 20, marginTop: 10, marginBottom: 16 },
});
