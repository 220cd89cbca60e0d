import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { HeaderStep } from '../../components/guide/newbie/HeaderStep';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { askHowToAdd } from '../contacts/askHowToAdd';
import { PartyPageMode } from '../PartyPageMode';
import { TargetType } from '../TargetType';
import { CustomerIndexStore } from './CustomerIndexStore';
import { CustomerListView } from './CustomerListView';
import { CustomerRecordStore } from './CustomerRecordStore';
import type { PartyStart } from './partyFilterBar';
import { SupplierListView } from './SupplierListView';
import { useBirthdayReminder } from './useBirthdayReminder';
import { usePartyTabs } from './usePartyTabs';

interface Params {
  /** Of the two tabs the one to begin with. */
  kind?: TargetType;
  /** Shows the customers of a rank. */
  custRank?: number | string;
  /** Begins with who owes most, or has his birthday soon. */
  start?: PartyStart;
  /** Somebody has just changed over from the older page. */
  needShowOldCustAlert?: boolean;
}

/** The customers and, beside them, the suppliers of the shop. Open beside home, it begins anew with another choice. */
export function CustomerIndexV2Screen(props: ScreenProps<Params | undefined>) {
  return <Parties key={props.route.params?.start} {...props} />;
}

const Parties = observer(function Parties(props: ScreenProps<Params | undefined>) {
  const { navigation, route } = props;
  const { custRank, start, needShowOldCustAlert } = route.params ?? {};
  const [customers] = useState(() => new CustomerRecordStore(custRank, start));
  const [suppliers] = useState(() => new CustomerIndexStore(undefined, start));
  const { tabs, kind, index, setIndex } = usePartyTabs(props);
  useBirthdayReminder(navigation, kind);
  const isCustomer = kind === TargetType.customer;
  const { customer, provider } = Features;
  const mayAdd = PermissionSvc.hasPermission(isCustomer ? customer.add : provider.add);

  useEffect(() => {
    if (needShowOldCustAlert) AppAlert.alert(t('newCustomerPagesOn'));
  }, [needShowOldCustAlert]);

  const onSaveCb = () =>
    isCustomer ? customers.reload() : stores.partyLists.supplier.reload().catch(showError);

  const addOne = () =>
    isCustomer
      ? navigation.navigate('CustomerEditV2Screen', { onSaveCb, sought: customers.searchToken })
      : navigation.navigate('CustomerDetailScreen', {
          targetType: TargetType.supplier,
          dwxxSubType: PartyPageMode.add,
          sought: suppliers.queryOf(TargetType.supplier).searchToken,
          onSaveCb,
        });

  const add = () => askHowToAdd(navigation, { type: kind, addOne, onSaveCb });
  const emptyOffer = mayAdd ? { title: t('add'), onPress: add } : undefined;
  const hasNobody = isCustomer && !customers.isUnknown && !customers.total;
  const mayReadStatement =
    !isCustomer || PermissionSvc.hasPermission(Features.customer.balanceNote);
  const isBatchEditing = isCustomer && customers.isBatchEditing;
  const actions = [
    {
      isOffered: !isBatchEditing && mayReadStatement,
      title: t('balanceNote'),
      run: () => navigation.navigate('BalanceNoteScreen', { targetType: kind }),
    },
    {
      isOffered: isCustomer && mayAdd,
      title: t(isBatchEditing ? 'finish' : 'batch'),
      run: () => customers.setBatchEditing(!isBatchEditing),
    },
    {
      isOffered: mayAdd && !isBatchEditing,
      title: hasNobody ? (
        <HeaderStep text={t('add')} taskStepKey="createRechargeBillAddCust" />
      ) : (
        t('add')
      ),
      run: add,
    },
  ].filter(({ isOffered }) => isOffered);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isCustomer ? 'customers' : 'suppliers')}
        navigationRightItems={actions.map(({ title }) => title)}
        onRightItemsClickHandler={(index) => actions[index].run()}
      />
      <DuoContentSafeAreaView>
        {tabs.length > 1 ? (
          <TabsView items={tabs} activeItemIndex={index} onTabItemClick={setIndex} />
        ) : null}
        {isCustomer ? (
          <CustomerListView store={customers} navigation={navigation} emptyOffer={emptyOffer} />
        ) : (
          <SupplierListView store={suppliers} navigation={navigation} emptyOffer={emptyOffer} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
