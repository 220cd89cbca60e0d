/*
 * Lists customers or suppliers, one kind at a time, with a tab bar when there is more than one to
 * choose from. The outer component does no more than set a key; the inner one creates the store
 * that both lists share while the page stays mounted. usePartyTabs says which kind is in view, and
 * that kind decides the title, the list, and which right and which search text count when
 * something is added.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askHowToAdd } from '../contacts/askHowToAdd';
import { CustomerIndexStore } from '../index/CustomerIndexStore';
import type { PartyStart } from '../index/partyFilterBar';
import { SupplierListView } from '../index/SupplierListView';
import { useBirthdayReminder } from '../index/useBirthdayReminder';
import { usePartyTabs } from '../index/usePartyTabs';
import { OperationsButton } from '../operations/OperationsButton';
import { PartyPageMode } from '../PartyPageMode';
import { TargetType } from '../TargetType';
import { VisitorCustomerListView } from './VisitorCustomerListView';

interface Params {
  /** Of the two tabs the one to begin with. */
  kind?: TargetType;
  /** Opened for the customers of a rank. */
  custRank?: number | string;
  /** Begins with who owes most, or has his birthday soon. */
  start?: PartyStart;
}

/** The older page of customers and suppliers, for who hasn't changed over. */
export function CustomerIndexScreen(props: ScreenProps<Params | undefined>) {
  // A changed start mounts Parties anew and so builds a new store with it. Without the key, the
  // useState inside would hold on to the store of the first start.
  return <Parties key={props.route.params?.start} {...props} />;
}

const Parties = observer(function Parties(props: ScreenProps<Params | undefined>) {
  const { navigation, route } = props;
  // The page can be opened without params, and then both values are undefined.
  const { custRank, start } = route.params ?? {};
  // Kept in state, so that switching tabs or rendering again doesn't throw away what the store
  // holds.
  const [store] = useState(() => new CustomerIndexStore(custRank, start));
  const { tabs, kind, index, setIndex } = usePartyTabs(props);
  useBirthdayReminder(navigation, kind);

  function add() {
    const { customer, provider } = Features;
    // Adding a supplier and adding a customer are separate rights, so the one asked for follows
    // the tab in view at the press.
    const right = kind === TargetType.supplier ? provider.add : customer.add;
    if (!PermissionSvc.hasPermission(right)) {
      return Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
    }
    // What was searched for goes along as sought, so that the page for adding knows what the user
    // was looking for.
    const { searchToken: sought } = store.queryOf(kind);
    const params = { targetType: kind, dwxxSubType: PartyPageMode.add, sought };
    const addOne = () => navigation.navigate('CustomerDetailScreen', params);
    // Reloads the shared list of the kind that was in view when adding began, even if the tab has
    // changed since. Nobody waits for this call, so it has to show its own failure.
    const onSaveCb = () => stores.partyLists[kind].reload().catch(showError);
    askHowToAdd(navigation, { type: kind, addOne, onSaveCb });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(kind === TargetType.supplier ? 'suppliers' : 'customers')}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        {tabs.length > 1 ? (
          <TabsView items={tabs} activeItemIndex={index} onTabItemClick={setIndex} />
        ) : null}
        {kind === TargetType.customer ? (
          <>
            <VisitorCustomerListView store={store} navigation={navigation} />
            <OperationsButton navigation={navigation} />
          </>
        ) : (
          <SupplierListView store={store} navigation={navigation} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
