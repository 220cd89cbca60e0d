import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { PagedList } from '../../components/list/PagedList';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ElectronSuppStore, type ReceiptSuppTab } from './ElectronSuppStore';
import { ReceiptSuppItem } from './ReceiptSuppItem';
import type { ReceiptSupplier } from './ReceiptSuppSvc';
import { chooseSupplier } from './TicketSupplier';

const TABS = [
  { key: 'subscribed', title: 'subscribedReceipts' },
  { key: 'unsubscribed', title: 'unsubscribed' },
] as const satisfies { key: ReceiptSuppTab; title: string }[];

const { purchase, provider } = Features;

/** Whose receipts the shop gets, and who these are in its own books. */
export const ReceiptSuppScreen = observer(function ReceiptSuppScreen({ navigation }: ScreenProps) {
  const [store] = useState(() => new ElectronSuppStore('subscribed'));
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.SUPP_BIND_LOCAL, renew);
  }, [store]);

  async function change(right: string, work: () => Promise<unknown>) {
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    try {
      await withLoading(work);
    } catch (error) {
      showError(error);
    } finally {
      // Also after a failure: perhaps only the answer was lost.
      EventBus.emit(EventTypes.SUPP_BIND_LOCAL);
    }
  }

  function bind({ id }: ReceiptSupplier) {
    if (!PermissionSvc.hasPermissionAndShowMessage(provider.update)) return;
    chooseSupplier(navigation, (supplier) =>
      change(provider.update, () => store.bindLocal(id, supplier.id)),
    );
  }

  async function cancel({ id, suppShopName: name }: ReceiptSupplier) {
    const message = t('cancelReceiptSupplier', { name });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    change(purchase.storage, () => store.cancel(id));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('receiptSuppliers')}
        navigationRightItem={t('add')}
        onRightClickHandler={() => navigation.navigate('ReceiptGuideScreen')}
      />
      <DuoContentSafeAreaView>
        <UseGuideView title={t('receiptSuppliersGuide')} storageKey="receiptSuppliers" />
        <TabsView
          items={TABS.map(({ key, title }) => {
            const count = store.countOf(key);
            return { key, item: { title: count ? t(title) + counted(count) : t(title) } };
          })}
          activeItemIndex={TABS.findIndex(({ key }) => key === store.tab)}
          onTabItemClick={(_index, { key }) => {
            store.setTab(key);
            reload();
          }}
        />
        <SearchView
          hint={t('searchReceiptSupplier')}
          historyKey="ReceiptSuppScreen"
          onTextChange={(text) => {
            store.setSearchKey(text);
            reload();
          }}
        />
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ReceiptSuppItem
              item={item}
              onBind={() => bind(item)}
              onSubscribe={() => change(purchase.storage, () => store.subscribe([item.id]))}
              onCancel={() => cancel(item)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
