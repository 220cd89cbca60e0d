/*
 * Puts a customer's page together: header, tabs, the view of the chosen tab, the actions and a
 * menu of further pages. The outer component only keys the inner one by customer; the inner one
 * owns the store, loads it and listens while it is mounted. Until the record has come, the page
 * shows what useReading gives instead. Rights and disableEdit decide what can be changed from
 * here, and the menu is worked out anew each time it opens.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { useReading } from '../../components/list/useReading';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPortraitView } from '../portrait/CustomerPortraitView';
import { CustomerActions } from './CustomerActions';
import { CustomerDetailsBasicView } from './CustomerDetailsBasicView';
import { CustomerDetailsHeaderView } from './CustomerDetailsHeaderView';
import { CustomerDetailsStore, CustomerQueryType } from './CustomerDetailsStore';
import { CustomerStatementView } from './CustomerStatementView';
import { showMemberCard } from './showMemberCard';

interface Params {
  custId: number;
  /** To read: the record isn't changed, here or on the pages behind it. What is done for him asks its own right. */
  disableEdit?: boolean;
}

/** One customer in full, for who has changed over to the newer pages. */
export const CustomerDetailsV2Screen = observer(function CustomerDetailsV2Screen(
  props: ScreenProps<Params>,
) {
  // The key mounts a new page for another custId. Without it useState below would keep the store
  // of the former customer.
  const { custId } = props.route.params;
  return <CustomerDetailsV2Page key={custId} {...props} />;
});

const CustomerDetailsV2Page = observer(function CustomerDetailsV2Page({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { custId, disableEdit } = route.params;
  // The function form makes the store once, at the first render, and not again at later ones.
  const [store] = useState(() => new CustomerDetailsStore(custId));
  const { userCust } = store.custItem ?? {};
  // Both have to agree: a page opened for reading stays so even for a user who may edit.
  const mayEdit = !disableEdit && PermissionSvc.hasPermission(Features.customer.add);

  const { unread } = useReading(() => store.load());
  // addObs returns its own stop function, which React calls as the cleanup, so the listening and
  // the background reads end with the page.
  useEffect(() => store.addObs(), [store]);

  const showOther = () =>
    AppAlert.alert(
      t('otherInfo'),
      [
        captioned(t('registerDate'), DateUtl.dateTimeText(userCust?.createdDate)),
        captioned(t('registerShop'), userCust?.vxCaption?.shopId ?? ''),
      ].join('\n'),
    );

  function openMenu() {
    // Without a record there is nothing to open; the header offers no button then either.
    if (!userCust) return;
    const mayRead = PermissionSvc.hasPermission(Features.customer.query);
    const { custBSItem } = store;
    const labels = { customerLabelData: store.custItem?.labels, id: custId };
    // An entry is its title, whether it is offered now, and what it does. The member card waits
    // for the figures, because showMemberCard is given them; the labels need the right to edit,
    // and addresses and changes the right to query. Other information is open to whoever sees the
    // page.
    const actions: [title: TextKey, isOffered: boolean, run: () => void][] = [
      [
        'vipCard',
        Boolean(custBSItem),
        () => custBSItem && showMemberCard(custId, custBSItem, disableEdit),
      ],
      ['customerLabel', mayEdit, () => navigation.navigate('ChooseCustomerLabel', labels)],
      [
        'customerAddresses',
        mayRead,
        () =>
          navigation.navigate('CustomerAddressBookScreen', {
            compId: custId,
            disabledEdit: disableEdit,
          }),
      ],
      [
        'customerChangeLog',
        mayRead,
        () => navigation.navigate('CustomerChangeLogScreen', { custId }),
      ],
      ['otherInfo', true, showOther],
    ];
    // The sheet answers with a position among the shown options, so the filtered list has to be
    // used for the lookup too. With figures and the query right but no right to edit, index 1 is
    // the addresses and not the labels.
    const offered = actions.filter(([, isOffered]) => isOffered);
    const options = offered.map(([title]) => t(title));
    // An index that has no entry runs nothing.
    ActionSheet.showActionSheetWithOptions({ title: t('more'), options }, (index) =>
      offered[index]?.[2](),
    );
  }

  const tab = store.activeQueryTab;
  // Only the chosen tab's view is mounted, so changing tabs drops the state that the former view
  // kept for itself, while the shared store stays. onEdit is undefined when he may not be edited.
  // CustomerActions isn't given disableEdit, as what is done for him asks its own right; after a
  // payment it calls the store's balance read, which works detached from the store because it is a
  // function field.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('customerDetail')}
        navigationRightItem={userCust ? t('more') : undefined}
        onRightClickHandler={openMenu}
      />
      {userCust ? (
        <DuoContentSafeAreaView>
          <CustomerDetailsHeaderView
            store={store}
            navigation={navigation}
            disabledEdit={disableEdit}
          />
          <TabsView
            items={store.queryTabItems}
            activeItemIndex={store.activeQueryTabIdx}
            onTabItemClick={(index) => store.updateQueryType(index)}
          />
          <Page>
            {tab === CustomerQueryType.basic ? (
              <CustomerDetailsBasicView
                store={store}
                navigation={navigation}
                disabledEdit={disableEdit}
                onEdit={
                  mayEdit ? () => navigation.push('CustomerEditV2Screen', { custId }) : undefined
                }
              />
            ) : null}
            {tab === CustomerQueryType.custPortrait ? (
              <CustomerPortraitView
                custId={custId}
                onOpenTaste={() => navigation.push('CustomerProfileScreen', { custId })}
              />
            ) : null}
            {tab === CustomerQueryType.statement ? (
              <CustomerStatementView
                custId={custId}
                name={userCust.userName}
                navigation={navigation}
              />
            ) : null}
          </Page>
          <CustomerActions
            custId={custId}
            name={userCust.userName}
            navigation={navigation}
            onPaid={store.loadCustScoreAndBalance}
          />
        </DuoContentSafeAreaView>
      ) : (
        unread
      )}
    </Page>
  );
});
