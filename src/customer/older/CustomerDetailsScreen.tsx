/*
 * Shows one customer under two tabs, the figures first and the details second, below a header that
 * can lead to the edit page. The route's dwxxId picks the customer for both tabs and for editing.
 * A set disabledEdit takes the edit button off the header and is handed on to both tabs, to the
 * figures as a prop and to the details within the route's params.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { opensStatistics } from '../file/CustomerDetailsStore';
import { PartyPageMode } from '../PartyPageMode';
import { CustomerDetailScreen } from '../page/CustomerDetailScreen';
import { CustomerStatisticalScreen } from '../statistics/CustomerStatisticalScreen';
import { TargetType } from '../TargetType';

interface Params {
  dwxxId: number;
  /** Whoever opened it allows nothing but reading. */
  disabledEdit?: boolean;
}

/** One customer for who keeps the older pages: his figures, and what is known of him. */
export const CustomerDetailsScreen = observer(function CustomerDetailsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { dwxxId, disabledEdit } = route.params;
  // The function form runs on mounting only, so a later change in opensStatistics() doesn't move
  // the user to another tab. 0 and 1 are places in the tabs array below, whose order must stay in
  // step with them.
  const [tab, setTab] = useState(() => (opensStatistics() ? 0 : 1));
  // With disabledEdit set the right isn't even asked for, and the header gets undefined instead of
  // a button text.
  const mayEdit = !disabledEdit && PermissionSvc.hasPermission(Features.customer.add);
  const tabs = [
    { key: 'statistics', item: { title: t('consumptionInfo') } },
    { key: 'information', item: { title: t('customerInfo') } },
  ];
  const edit = () =>
    navigation.push('CustomerDetailScreen', {
      dwxxId,
      targetType: TargetType.customer,
      dwxxSubType: PartyPageMode.edit,
    });
  // The key makes the figures start anew when dwxxId changes. The details page gets a copy of this
  // route with hideNavBar added, since a header already stands above it.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('customerDetail')}
        navigationRightItem={mayEdit ? t('edit') : undefined}
        onRightClickHandler={edit}
      />
      <DuoContentSafeAreaView>
        <TabsView items={tabs} activeItemIndex={tab} onTabItemClick={setTab} />
        {tab === 0 ? (
          <CustomerStatisticalScreen
            key={dwxxId}
            compId={dwxxId}
            navigation={navigation}
            disabledEdit={disabledEdit}
          />
        ) : (
          <CustomerDetailScreen
            navigation={navigation}
            route={{ ...route, params: { ...route.params, hideNavBar: true } }}
          />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
